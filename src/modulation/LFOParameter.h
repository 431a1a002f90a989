#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"
#include "shapes/EnvelopeComputer.h"
#include "values/Enums.h"

class OxAudioPlugin;

// Leads a modulation of -1..1 to a parameter's position, as the range mode says. The result isn't clamped.
double OxMapModulationToTarget(double modulation, double value, double maxValue, double range, int rangeMode,
                               bool invert);

// A parameter that a modulator moves, and how. Positions are 0..1. Whoever changes it holds the plug-in's
// state lock.
struct OxLFOParameter {
    OxLFOParameter();

    void AssignParameter(int index, OxAudioPlugin& plugin);
    bool ResolveParameter(OxAudioPlugin& plugin); // false: it is gone, and the first parameter stands in
    void Randomize(OxAudioPlugin& plugin);        // another parameter
    void Assign(const OxLFOParameter& other);

    // The parameter's position for a modulation of 0..1, within the range of this target or of the first one.
    double GetPosition(double modulation, const OxLFOParameter& first);

    void LearnRange(double position); // widens it
    bool HasLearnedRange() const;     // whether the target stays when learning ends
    bool IsAssigned() const { return ParameterEnabled || Chosen; }

    void Store(const OxStoreContext& context, OxAudioPlugin& plugin);
    void StoreCommon(const OxStoreContext& context, OxAudioPlugin& plugin);

    OxRelaxed<int> ParameterIndex = 0;
    OxString ParameterName; // its identifier
    OxParameterInfo Value, MaxValue, Range;
    OxRelaxed<int> RangeMode = OxRangeMode::UpAndDown;
    OxRelaxed<bool> Invert = false;
    OxRelaxed<bool> UseFirstRange = false;
    bool ParameterEnabled = true;
    bool Chosen = false; // stands for its parameter even while it is off; else it is free to use
    OxRelaxed<bool> ShapeEnabled = false;
    OxEnvelope Shape{0, 1, 0, 1};
    OxEnvelopeComputer ShapeComputer;
    double LearnedMin = -1, LearnedMax = -1; // -1: nothing
    bool LearnRequired = false;
    double ValueBackup = -1; // before modulation; -1: its modulator doesn't run
};
