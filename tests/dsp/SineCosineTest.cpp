/*
 * Compares block computation of sines and cosines with the standard library, exactly, for a
 * million angles.
 */
#include "dsp/SineCosine.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(SineCosine, EqualsTheStandardFunctionsToTheLastBit)
{
    constexpr int Count = 1000003; // no multiple of any block
    std::vector<double> angles(Count), sines(Count), cosines(Count);
    // Odd places spread evenly up to 3.141, even ones crowd towards 0, down to 3.141 / 4096.
    for (int i = 0; i < Count; i++)
        angles[i] = i % 2 ? 3.141 * i / Count : 3.141 * std::exp2(-12.0 * i / Count);
    OxSineCosine(angles.data(), Count, sines.data(), cosines.data());
    int different = 0;
    for (int i = 0; i < Count; i++)
        different += sines[i] != std::sin(angles[i]) || cosines[i] != std::cos(angles[i]);
    EXPECT_EQ(different, 0);
}
