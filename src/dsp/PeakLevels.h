#pragma once

#include "core/Relaxed.h"

#include <cmath>

// What a level meter shows of its channels: levels that rise at once and fall slowly, and the last peaks,
// held for a while. One thread at a time feeds them; others may read and reset them meanwhile.
class OxPeakLevels {
public:
    static constexpr int MaxChannels = 8;

    void SetSampleRate(double rate);
    void Reset();
    void ResetHighest() { highest = 0; }
    void Feed(int channel, double peak, int samples);

    double GetLevel(int channel) const { return std::sqrt(channels[channel].energy); }
    double GetHeld(int channel) const { return channels[channel].held; }
    double GetHighest() const { return highest; } // of all channels since the last reset

private:
    struct Channel {
        OxRelaxed<double> energy; // squared level
        OxRelaxed<double> held;
        OxRelaxed<int> heldFor; // samples
    };

    Channel channels[MaxChannels];
    OxRelaxed<double> highest = 0;
    OxRelaxed<double> fallTime = 256; // samples until a squared level has fallen to 1/e
    OxRelaxed<int> holdTime = 256;    // samples

    // Fall over a block; most blocks are as long as the one before.
    OxRelaxed<double> fall = 1;
    OxRelaxed<double> fallOverTime = 0; // blocks by fall times
};
