#pragma once

// Finds the fundamental in the spectra of frames of up to N samples that follow each other at a fixed
// distance.
template <int N>
class OxPitchFFTBase {
public:
    void Configure(double newHopFactor, double sampleRate, int size); // hop factor: frame size / distance

    void Analyze(int size, const float* spectrum);
    void
    SetLastSpectrum(const float* spectrum); // call it with the frame before the one that is analysed next

protected:
    struct Analysis {
        float peak = 0;       // the greatest magnitude
        double frequency = 0; // Hz, the fundamental; 0 when there is none in the searched range
    };
    Analysis analysis;

private:
    int FindFundamental(int size); // its bin, or -1
    double GetFrequency(int bin) const;
    void IsolatePeaks(int n);
    int MultiplyHarmonics(int n, int start, float threshold);
    int FindFirstHarmonic(int n, int bin, int number) const;
    int FindSummit(int n, int place, float least) const;
    int FindGreatest(int from, int to) const;

    int minBin = 0, maxBin = 0; // 50 Hz and 2000 Hz
    double hopFactor = 1;
    double phaseStep = 0;    // radians by which the first bin turns from frame to frame
    double binWidth = 0;     // Hz
    float *magnitude, *work; // on the stack of Analyze
    float bins[2][N];        // spectra of this frame and of the last one, in the searched range
};

extern template class OxPitchFFTBase<4096>;
