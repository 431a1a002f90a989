#include "shapes/ADSR.h"
#include "shapes/SignalGenerator.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

static thread_local int allocationCount = 0;

static void* Allocate(size_t size, size_t alignment)
{
    allocationCount++;
    size = (size + alignment - 1) / alignment * alignment;
    if (void* memory = std::aligned_alloc(alignment, size))
        return memory;
    throw std::bad_alloc();
}

void* operator new(size_t size)
{
    return Allocate(size, alignof(std::max_align_t));
}
void* operator new(size_t size, std::align_val_t alignment)
{
    return Allocate(size, std::max((size_t)alignment, sizeof(void*)));
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept
{
    std::free(memory);
}

// What a modulator may drive on the audio thread, from the first block on.
TEST(Allocation, RebuildingTakesNoMemory)
{
    OxSignalGenerator generator;
    OxADSR adsr;
    adsr.Update();
    int before = allocationCount;

    generator.EnvelopeDepth = generator.StepDepth = 0.5;
    generator.Operations.TransformEnable = generator.Operations.AmplitudeTransformEnable = true;
    for (double value = -1; value <= 1; value += 0.25) {
        generator.Operations.Skew = generator.Operations.FullSkew = generator.Operations.Halve = value;
        generator.Smoothness = std::abs(value);
        generator.RebuildWaveform();
    }
    generator.Harmonics.Fullness = 0.7;
    generator.Mode = OxSignalGeneratorMode::Harmonics;
    generator.UpdatePending = generator.RegenerateHarmonics = true;
    generator.Prepare();

    adsr.Delay = adsr.Hold = adsr.Smoothing = 0.1;
    adsr.Update();
    EXPECT_EQ(allocationCount, before);
}
