#pragma once

#include "dsp/Cascade.h"
#include "effect/filters/GeneralizedFilter.h"

// The filters made of second-order sections.

class Filter_BiQuad : public OxGeneralizedFilter::FilterBase {
public:
    explicit Filter_BiQuad(int kind) : kind(kind) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    int GetSectionCount() const override { return 1; }

private:
    const int kind;
    OxAudioFilters::Filter<double> section;
};

// Sections in series, by itself a Butterworth filter of order 2 x `order` whose first section resonates.
class Filter_Multi : public OxGeneralizedFilter::FilterBase {
public:
    enum SeriesType { Octaves, Multiples };

    explicit Filter_Multi(int kind = 0, int order = 0) : kind(kind), order(order) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    int GetSectionCount() const override { return count; }

protected:
    static constexpr int MaxSections = 10;

    void AddSection(int sectionKind, const OxGeneralizedFilter::FilterParameters& parameters);
    void AddCascade(int cascadeKind, int sections, const OxGeneralizedFilter::FilterParameters& parameters);
    // Peaks over a base frequency up to half the sample rate, each with the gain of the one before it times
    // `factor`. They take up all the sections that are left.
    void AddPeaks(SeriesType series, OxGeneralizedFilter::FilterParameters parameters, double factor);
    void AddPeaksBelow(SeriesType series, OxGeneralizedFilter::FilterParameters parameters); // an edge

    const int kind;
    const int order;
    int count = 0;
    OxAudioFilters::Filter<double> sections[MaxSections];
};

// Nothing but peaks; with sign -1 every other one is a dip.
class Filter_Harmonics : public Filter_Multi {
public:
    Filter_Harmonics(SeriesType series, int sign) : series(series), sign(sign) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;

private:
    const SeriesType series;
    const int sign;
};

// An edge, with peaks from below it.
class Filter_Scream : public Filter_Multi {
public:
    Filter_Scream(int kind, int order, SeriesType series) : Filter_Multi(kind, order), series(series) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;

private:
    const SeriesType series;
};

class Filter_BandScream : public Filter_Multi {
public:
    explicit Filter_BandScream(int order) : Filter_Multi(OxAudioFilters::LowPass, order) {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
};

// Two bands side by side, which move over the range of a vowel while the frequency goes from 20 Hz to 20 kHz.
class Filter_Formant : public OxGeneralizedFilter::FilterBase {
public:
    Filter_Formant(double lowest, double highest, double ratio);
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    int GetSectionCount() const override { return 2; }

private:
    const double lowest, exponent;
    const double ratio; // between the bands
    OxAudioFilters::Filter<double> bands[2];
};
