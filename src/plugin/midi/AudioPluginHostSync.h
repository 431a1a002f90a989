#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"

#include <cmath>

class OxMIDIState;

// Runs an oscillator at a note length of the host's tempo. Its settings are descriptors, which owners keep
// among their own.
class OxAudioPluginHostSyncBase : public OxEventTarget {
public:
    static constexpr int LengthCount = 15;

    virtual void Update() = 0; // call it after each change of a setting
    double GetPhase() const { return Phase->GetFloat(); }

    // Increment per sample, and the phase at the start of the block as far as the host knows where it is.
    void ComputeRateAndPhase(const OxMIDIState& host, double& phase, double& increment,
                             double sampleRate) const;

    OxRelaxed<bool> Enabled = false;
    double Rate = 0; // cycles per whole note
    OxParameterInfo *Group = &ownGroup, *Length = &ownLength, *Phase = &ownPhase;

protected:
    OxAudioPluginHostSyncBase();
    void Initialize(OxParameterInfo& group, OxParameterInfo& length, OxParameterInfo& phase,
                    const char* const* lengthNames, int lengthCount, int defaultLength,
                    const OxString& suffix);
    static double GetRate(int length) { return std::ldexp(1, length - 7); }

    enum NoteType { Straight, Triplets, Dotted, Tuplets, NoteTypeCount };
    static constexpr double TypeFactors[NoteTypeCount] = {1, 1.5, 4 / 3.0, 1.25};

private:
    OxParameterInfo ownGroup, ownLength, ownPhase;
};

// With separate settings of length and note type
class OxAudioPluginHostSync : public OxAudioPluginHostSyncBase {
public:
    OxAudioPluginHostSync();
    void Initialize(OxParameterInfo& group, OxParameterInfo& length, OxParameterInfo& type,
                    OxParameterInfo& phase, const OxString& suffix, bool shiftedNames);
    void Update() override;
    void Store(const OxStoreContext& context);

    OxParameterInfo* Type = &ownType;

private:
    OxParameterInfo ownType;
};

// With both in one list
class OxAudioPluginHostSyncSimple : public OxAudioPluginHostSyncBase {
public:
    OxAudioPluginHostSyncSimple();
    void Initialize(OxParameterInfo& group, OxParameterInfo& length, OxParameterInfo& phase,
                    const OxString& suffix);
    void Update() override;
};
