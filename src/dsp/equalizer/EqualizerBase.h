#pragma once

#include "core/Event.h"
#include "core/Relaxed.h"
#include "dsp/equalizer/FrequencyArea.h"

// Settings of an equalizer: six bands, and an edge at either end. Whoever changes one calls Update then.
class OxEqualizerBase : public OxObject {
public:
    static constexpr int BandCount = 6, HarmonicCount = 16, MaxOrder = 9;
    static constexpr double MinX = 1.3010299956639813, MaxX = 4.301029995663981; // log10 of 20 Hz and 20 kHz
    static constexpr double MaxGain = 24;                                        // dB, up and down

    // The width of a band is kept as a position: 0 is Q 20, the narrowest, and 1 is Q 0.05.
    static constexpr double DefaultQ = 0.8746168546108518; // Q 0.7071
    static double GetQ(double position);
    static double GetQPosition(double q);

    struct BandPoint {
        void Store(const OxStoreContext& context);
        void Clamp();

        OxRelaxed<double> x = MinX; // log10 of the frequency in Hz
        OxRelaxed<double> y = 0;    // gain in dB
        OxRelaxed<bool> enabled = false;
        OxRelaxed<double> q = DefaultQ;
        OxRelaxed<int> type = 0;  // OxAudioFilters::FilterType, up to Notch
        OxRelaxed<int> order = 0; // further copies of the filter
        OxRelaxed<bool> channelL = true, channelR = true;

        // Copies at higher frequencies, of the types that have a gain
        OxRelaxed<double> harmonicsDepth = 0; // gain from one to the next, -1 to 1
        OxRelaxed<int> harmonicsMaxCount = HarmonicCount;
        OxRelaxed<double> harmonicsSemitones = 12;
        OxRelaxed<bool> harmonicOn[HarmonicCount] = {true, true, true, true, true, true, true, true,
                                                     true, true, true, true, true, true, true, true};
        OxRelaxed<bool> harmonicsLinear = false;
    };

    // Edits the q of a band; shown and typed as Q.
    class OxValueQ : public OxValueNumber<double> {
    public:
        explicit OxValueQ(BandPoint& band);

    protected:
        OxString FormatNumber(double position) const override;
        bool ReadNumber(const OxString& text, double& position) const override;
    };

    // Settings that matter to a type of filter
    static bool HasGain(int type);
    static bool HasOrder(int type);
    static bool HasQ(int type);
    static bool StartsTypeRow(int type); // tells where the selector of types begins a new row
    static OxString FormatFilterTypeName(int type, int slopeFactor, const OxString& separator);

    struct Edge {
        double* position = nullptr; // log10 of the frequency in Hz, bound by the owner; null is no edge
        int order = 1;              // 0 is 6 dB per octave, k is 12 k dB
    };

    // The parameters of each band for the host, in this order
    enum BandParameter {
        EnableParameter,
        FrequencyParameter,
        GainParameter,
        QParameter,
        TypeParameter,
        HarmonicsParameter,
        HarmonicsSemitonesParameter,
        BandParameterCount
    };
    class AutomationAdapterType; // their group, in plugin/parameters/ParameterEqualizer.h

    OxEqualizerBase() { ResetBands(); }
    OxEqualizerBase(const OxEqualizerBase&) = delete;

    virtual void Update() = 0;      // applies the settings; any thread
    virtual void UpdateLater() = 0; // the next block applies the changes
    void ResetBands();
    void Store(const OxStoreContext& context); // updates after loading

    BandPoint bands[BandCount];
    Edge highPassEdge, lowPassEdge;
    OxFrequencyAreas areas;

    // What the user hears alone while editing
    OxRelaxed<bool> autoListenEnabled = false;
    OxRelaxed<int> autoListenBand = -1; // the band that is being dragged
    OxRelaxed<bool> listenAtFrequency = false;
    OxRelaxed<double> listenFrequency = 1000; // Hz
    OxRelaxed<double> listenQ = DefaultQ;     // position

    OxOnEdit Edited;
    OxOnNotify bandsChanged; // the host has moved them; called on the GUI thread
};
