#pragma once

#include "core/Event.h"
#include "core/Lock.h"
#include "core/Random.h"
#include "core/Relaxed.h"
#include "dsp/RealFFT.h"
#include "dsp/SmoothingKernel.h"
#include "dsp/audiofiles/AudioSample.h"
#include "presets/PresetManager.h"
#include "shapes/EnvelopeComputer.h"
#include "shapes/ShapeLibrary.h"

#include <atomic>

class OxControl;
class OxXMLItem;

// What a signal generator plays. Only the settings of the present mode count.
struct OxSignalGeneratorSettings {
    static constexpr int TableSize = OxShapeLibrary::TableSize;
    static constexpr int MaxSteps = 32;
    static constexpr int MaxHarmonics = 256;

    // What happens to the period after its layers are mixed, in this order.
    struct OperationsRecord {
        OperationsRecord();

        OxRelaxed<double> Phase = 0, Skew = 0, FullSkew = 0, Halve = 0; // -1..1
        OxRelaxed<double> HarmonicLevel[9] = {}; // 2..8: copies at that many times the frequency
        OxRelaxed<double> HarmonicPhase[9] = {}; // periods
        OxEnvelope Transform;                    // bends the phase
        OxEnvelope AmplitudeTransform{-1, 1, -1, 1};
        bool TransformEnable = false, AmplitudeTransformEnable = false;
    };

    struct HarmonicsData {
        OxRelaxed<int> Count = 32;
        float Magnitudes[MaxHarmonics] = {1}; // square roots of the amplitudes
        float Phases[MaxHarmonics] = {};      // periods

        // What GenerateHarmonics makes them from
        OxRelaxed<double> Harmonicity = 0.5, Slope = -0.5; // -1..1
        OxRelaxed<double> Fullness = 0.5, FundamentalMinimum = 0.75;
        uint64_t Seed = 0;
        OxRelaxed<double> SampleRatio = 1;      // share of the analysed sample
        OxRelaxed<double> SamplePosition = 0.2; // where the analysis starts, 0..1 of the sample
        OxRelaxed<double> Sharpen = 0;          // -1..1
        OxRelaxed<double> Noise = 0, Clean = 0, Compress = 0, Harmonize = 0;
    };

    OxSignalGeneratorSettings();
    static float GetInitialStep(int index) { return index % 2 ? -1 : 1; }

    int Mode = OxSignalGeneratorMode::Normal;

    OxRelaxed<double> Shape = OxSignalShape::Sine; // a fraction lies between two shapes of the library
    OxRelaxed<double> Smoothness = 0;
    OxRelaxed<double> EnvelopeDepth = 0;
    OxEnvelope Envelope{0, 1, -1, 1};
    OxRelaxed<double> StepDepth = 0;
    int StepItemCount = 8;
    bool StepBaseLowest = true; // steps rise from -1, not from 0
    OxRelaxed<float> StepValues[MaxSteps];
    OxRelaxed<int8_t> StepTypes[MaxSteps] = {}; // step curves of the library
    bool CustomSampleEnabled = false;
    OxRelaxed<double> CustomSampleDepth = 0;
    OxList<float> CustomTable; // one period, while there is one
    OxString CustomText;       // as documents hold it; no block waits while it is compressed
    OperationsRecord Operations;

    HarmonicsData Harmonics;
    OxString SampleFilePath; // where the source sample was read
};

// Plays one period of a shape again and again. The settings are mixed and reshaped into a table, which
// GetValue reads without a lock even while the next one is built. After a change of settings, which is made
// under the lock, either call RebuildWaveform or set UpdatePending for the audio thread.
class OxSignalGenerator : public OxSignalGeneratorSettings, public OxPresetBase {
public:
    OxSignalGenerator();
    OxSignalGenerator(const OxSignalGenerator& other);
    OxSignalGenerator& operator=(const OxSignalGenerator& other)
    {
        CopyFrom(other);
        return *this;
    }

    void CopyFrom(const OxSignalGenerator& other); // shares a lock that the other one was given
    void Reset();
    void Save(OxXMLItem& item);
    void Load(OxXMLItem& item); // a damaged data block throws and changes nothing

    // As an owner of presets
    OxPresetManagerT<OxSignalGenerator> Presets{this, "OxSignalGenerator"};
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

    // The shape as it is set, also while another one is still heard
    float GetValue(double phase) const; // in periods, 0 to 2^18
    void GetCycle(float* values, int count) const;

    // Playing, under the lock. Each new shape is blended in, and waits until the one before it is there.
    void StartPlaying(double sampleRate); // nothing has been heard: the first shape holds at once
    bool Prepare() { return !previous && ApplyChanges(); }
    void Render(float* values, double phase, double step, int count) const;
    float Render(double phase) const;
    void Advance(int count);  // what has been rendered, by all channels
    bool BlendsShapes = true; // else a new one is heard at once

    bool ApplyChanges();    // those that are pending, at once; true when there were any
    void RebuildWaveform(); // allocates nothing
    void RenderSteps(float* table, double level) const;

    // Harmonics. Callers rebuild afterwards; SetHarmonicsFromCycle does so itself.
    void SetSourceSample(const OxAudioSample& sample); // analyses it for the harmonics too
    const OxAudioSample& GetSourceSample() const { return sourceSample; }
    const OxAudioSample& GetPeriodSample() const { return periodSample; } // found in it
    void GenerateHarmonics();
    void SetHarmonicsFromCycle(const float* cycle);
    void Randomize(double amount); // below 1 moves the settings, from 1 on draws new ones
    OxString GetAnalysisText() const;

    void SetCustomSample(const OxAudioSample& sample);

    OxLock* Lock = &ownLock; // held while rebuilding; owners set the one that guards their processing
    std::atomic<bool> UpdatePending = false;
    std::atomic<bool> RegenerateHarmonics = false; // the harmonics are out of date too

    std::atomic<int> ReplaceCount = 0; // times that all settings were loaded or reset

    OxOnEdit Edited;

private:
    static constexpr int MaxSmoothing = 256; // entries

    struct Analysis {
        enum { None, NoSample, NoPitch, Done } Result = None;
        double Pitch = 0;
        int Length = 0; // samples of one period in the source
        float Magnitudes[MaxHarmonics] = {}, Phases[MaxHarmonics] = {};

        void Measure(const float* cycle);
    };

    void ShowSine(); // when all else is at rest
    float* GetTableBeside(const float* first, const float* second);
    float* GetNextTable() { return GetTableBeside(current, previous); }
    void Show(const float* table);
    void ReserveEnvelopes();
    void MixLayers();
    void RenderEnvelope(const OxEnvelope& envelope, float* table, double dx);
    void ApplyOperations();
    void AddHarmonicCopies();
    void SynthesizeHarmonics(float* table);

    void CombineHarmonics();
    Analysis AnalyzeSource();
    int ExtractPeriod(int start, int expectedLength);
    void UseAnalysis(const Analysis& result);
    void MixParametric(double share, OxRandomState64& random);
    void PostProcess(OxRandomState64& random);

    void SaveNormal(OxXMLItem& item);
    void SaveHarmonics(OxXMLItem& item) const;
    void LoadNormal(OxXMLItem& item);
    void LoadSteps(OxXMLItem& item);
    void LoadOperations(OxXMLItem& item);
    void LoadHarmonics(OxXMLItem& item);

    OxLock ownLock;
    // Only the memory of these lists counts, and takes none before it is used.
    OxList<float> tables[3];           // the first value stands at the end once more
    std::atomic<const float*> current; // the one to read, which may be shared
    const float* previous = nullptr;   // while the current one is blended in
    int blendLength = 1, blended = 0;  // samples
    bool isHeard = false;
    float *work, *source, *layer; // on the stack of RebuildWaveform
    OxEnvelopeComputer computer;
    OxSmoothingKernel smoothing;
    OxAudioSample sourceSample, periodSample; // never read by the audio thread
    Analysis analysis;                        // describes the source sample
};
