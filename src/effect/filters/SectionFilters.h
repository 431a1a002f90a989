#pragma once

#include "dsp/Cascade.h"
#include "effect/filters/GeneralizedFilter.h"

// The filters made of second-order sections.

// Sections in series, as a filter arranges them.
class OxSectionChain {
public:
    using Parameters = OxGeneralizedFilter::FilterParameters;
    enum SeriesType { Octaves, Multiples };
    static constexpr int MaxSections = 10;

    void Add(int type, const Parameters& p) { sections[count++] = {type, p.Frequency, p.Resonance, p.Gain}; }
    // A Butterworth filter of order 2 x `length` whose first section resonates.
    void AddCascade(int type, int length, const Parameters& parameters);
    // Peaks over a base frequency up to half the sample rate, each with the gain of the one before it times
    // `factor`. They take up all the sections that are left.
    void AddPeaks(SeriesType series, Parameters parameters, double factor);
    void AddPeaksBelow(SeriesType series, Parameters parameters); // an edge

    struct Section {
        int type;
        double frequency, q, gain;
    };
    Section sections[MaxSections];
    int count = 0;
};

// By itself a cascade.
class Filter_Multi : public OxGeneralizedFilter::FilterBase {
public:
    using Parameters = OxGeneralizedFilter::FilterParameters;

    explicit Filter_Multi(int kind = 0, int order = 0) : kind(kind), order(order) {}
    void SetParameters(const Parameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    void ProcessMoving(OxGeneralizedFilter::Block block, const Parameters* points, int pointCount,
                       int interval) override;
    int GetSectionCount() const override { return count; }

protected:
    // While a filter moves, neither the number of sections nor their types change.
    virtual void Arrange(OxSectionChain& chain, const Parameters& parameters) const;

    const int kind;
    const int order;

private:
    int count = 0;
    OxAudioFilters::Filter<double> sections[OxSectionChain::MaxSections];
};

class Filter_BiQuad : public Filter_Multi {
public:
    explicit Filter_BiQuad(int kind) : Filter_Multi(kind) {}

protected:
    void Arrange(OxSectionChain& chain, const Parameters& parameters) const override;
};

// Nothing but peaks; with sign -1 every other one is a dip.
class Filter_Harmonics : public Filter_Multi {
public:
    Filter_Harmonics(OxSectionChain::SeriesType series, int sign) : series(series), sign(sign) {}

protected:
    void Arrange(OxSectionChain& chain, const Parameters& parameters) const override;

private:
    const OxSectionChain::SeriesType series;
    const int sign;
};

// An edge, with peaks from below it.
class Filter_Scream : public Filter_Multi {
public:
    Filter_Scream(int kind, int order, OxSectionChain::SeriesType series)
        : Filter_Multi(kind, order), series(series)
    {
    }

protected:
    void Arrange(OxSectionChain& chain, const Parameters& parameters) const override;

private:
    const OxSectionChain::SeriesType series;
};

class Filter_BandScream : public Filter_Multi {
public:
    explicit Filter_BandScream(int order) : Filter_Multi(OxAudioFilters::LowPass, order) {}

protected:
    void Arrange(OxSectionChain& chain, const Parameters& parameters) const override;
};

// Two bands side by side, which move over the range of a vowel while the frequency goes from 20 Hz to 20 kHz.
class Filter_Formant : public OxGeneralizedFilter::FilterBase {
public:
    Filter_Formant(double lowest, double highest, double ratio);
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    void ProcessMoving(OxGeneralizedFilter::Block block, const OxGeneralizedFilter::FilterParameters* points,
                       int pointCount, int interval) override;
    int GetSectionCount() const override { return 2; }

private:
    struct Band {
        double frequency, level;
    };
    Band GetBand(int band, const OxGeneralizedFilter::FilterParameters& parameters) const;

    const double lowest, exponent;
    const double ratio; // the second band's frequency over the first one's
    OxAudioFilters::Filter<double> sections[2];
};
