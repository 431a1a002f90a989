#pragma once

// Finds the fundamental in the spectra of frames of up to N samples that follow each other at a fixed
// distance.
template <int N>
class OxPitchFFTBase {
public:
    void Configure(double hopFactor, double sampleRate, int size); // hop factor: frame size / distance

    void Analyze(int size, const float* spectrum);
    void TakeAnalysis(const OxPitchFFTBase& other); // of the same frame

protected:
    float Peak = 0;       // the greatest magnitude
    double Frequency = 0; // of the fundamental; 0 when there is none in the searched range

private:
    int FindFundamental(int size); // its bin, or -1
    double GetFrequency(int bin) const;
    void IsolatePeaks(int n);
    int MultiplyHarmonics(int n, int peak, float threshold);
    int FindGreatest(int from, int to) const;

    int MinBin = 0, MaxBin = 0; // 50 Hz and 2000 Hz
    double HopFactor = 1;
    double PhaseStep = 0; // of the first bin, from frame to frame
    double BinWidth = 0;  // Hz
    float Magnitude[N / 2] = {};
    float Work[N / 2];
    float Bins[2][N] = {}; // of the searched range, in this frame and in the last one
};

extern template class OxPitchFFTBase<4096>;
