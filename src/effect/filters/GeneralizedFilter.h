#pragma once

#include "dsp/Delay.h"
#include "dsp/MovingSection.h"

// A filter of one of 98 types. It holds the coefficients, which any number of channels share; the memory of a
// channel is a state of its own.
class OxGeneralizedFilter {
public:
    static constexpr int TypeCount = 98;
    static constexpr int MaxInterval = 512;  // samples from one look at the parameters to the next
    static constexpr int StorageSize = 1440; // bytes, enough for the largest filter
    static const char* const* GetTypeNames();

    enum Parameter { Resonance = 1, Gain = 2, Character = 4, CharacterRange = 8 };
    static bool Uses(int type, Parameter parameter); // else it means nothing to the type

    struct FilterParameters {
        double Frequency;  // Hz
        double SampleRate; // Hz
        double Resonance;  // the Q of a section
        double Gain;       // dB
        double Character;  // 0..1

        bool operator==(const FilterParameters&) const = default;
    };

    struct ChannelState {
        // Silence, and memory for the delay of every type. Nothing else allocates.
        void Reset(double sampleRate);
        // What the filter works with from now on. What the last one left alone starts silent.
        void Use(int sections, bool delay);
        void Forget()
        {
            Use(0, false);
            UpdateCounter = 0;
        }

        // Before sections run that rest, or that move: turns their memory into what these need.
        void Rest(const OxAudioFilters::Filter<double>* sections, int count);
        void Move();

        OxIIRState Sections[10];
        OxAudioFilters::Delay<float> DelayLine;
        unsigned UpdateCounter = 0; // samples since the filter started; says when parameters are looked at

    private:
        bool isMoving = false;
        OxAudioFilters::SectionCoefficients resting[10] = {}; // what sections last rested with
        int sectionsInUse = 0;
        bool isDelayInUse = false;
    };

    // Samples of some channels. The outputs may be the inputs.
    struct Block {
        ChannelState* States; // one for each channel
        const float* const* Inputs;
        float* const* Outputs;
        int ChannelCount;
        int Start;
        int Length;
        bool Clipped = true; // what a section gives to -10..10, what a delay gives to -100..100
    };

    class FilterBase {
    public:
        virtual ~FilterBase() = default;
        virtual void SetParameters(const FilterParameters& parameters) = 0;
        // The result doesn't depend on how samples are cut into blocks, nor on the other channels.
        virtual void ProcessBlock(const Block& block) = 0;
        // With other parameters at each point, `interval` samples after the one before it. At most
        // MaxInterval samples and MovingSection::MaxPoints points.
        virtual void ProcessMoving(Block block, const FilterParameters* points, int count, int interval);
        // Which memory that takes
        virtual int GetSectionCount() const = 0;
        virtual bool HasDelay() const { return false; }
        void UseStates(const Block& block) const; // before either of the operations above
    };

    class BlockProcessor; // runs a filter whose parameters move
    struct BlockContext;
    struct Sweep;

    OxGeneralizedFilter() = default;
    OxGeneralizedFilter(const OxGeneralizedFilter&) = delete;
    OxGeneralizedFilter& operator=(const OxGeneralizedFilter&) = delete;
    ~OxGeneralizedFilter();

    // False when the filter is of this type already, or there is no such type. Design before processing.
    bool CreateFilter(int type);
    int GetType() const { return type; }

    bool RestsAt(const FilterParameters& parameters) const { return !isMoving && designed == parameters; }
    void SetParameters(const FilterParameters& parameters);
    void ProcessBlock(const Block& block);
    void ProcessMoving(const Block& block, const FilterParameters* points, int count, int interval);

private:
    FilterBase* filter = nullptr; // lies in `storage`
    int type = -1;
    FilterParameters designed = {};
    bool isMoving = false; // until it is designed to rest
    alignas(16) char storage[StorageSize];
};
