#include "dsp/MovingSection.h"

#include "dsp/ProcessorFeatures.h"
#include "dsp/SectionDesign.h"
#include "dsp/SineCosine.h"

#include <algorithm>

namespace OxAudioFilters {
void MovingSection::Design(int newType, double sampleRate, int count, const MovingSection* neighbour)
{
    type = newType;
    if (IsFirstOrder(type)) {
        for (int i = 0; i < count; i++)
            Set(i, GetFirstOrder(type, frequency[i], sampleRate));
        return;
    }
    ComputeAngles(sampleRate, count, neighbour);
    double amplitudes[MaxPoints], amplitude = 1;
    for (int i = 0; i < count; i++) {
        if (i == 0 || gain[i] != gain[i - 1])
            amplitude = GetAmplitude(gain[i]);
        amplitudes[i] = amplitude;
    }
    WithSectionType(type, [&](auto constant) {
        OxRunForProcessor([&]() OX_INLINE {
            for (int i = 0; i < count; i++) // several at once
                Set(i,
                    Normalise(GetSectionParts<constant()>(cosine[i], sine[i] / (2 * q[i]), amplitudes[i])));
        });
    });
}

void MovingSection::ComputeAngles(double sampleRate, int count, const MovingSection* neighbour)
{
    if (neighbour && !IsFirstOrder(neighbour->type) &&
        std::equal(frequency, frequency + count, neighbour->frequency)) {
        std::copy_n(neighbour->cosine, count, cosine);
        std::copy_n(neighbour->sine, count, sine);
        return;
    }
    double angles[MaxPoints];
    for (int i = 0; i < count; i++)
        angles[i] = GetRadians(frequency[i], sampleRate);
    OxSineCosine(angles, count, sine, cosine);
}

SectionCoefficients MovingSection::Get(int point) const
{
    return {b0[point], b1[point], b2[point], negA1[point], negA2[point]};
}
} // namespace OxAudioFilters
