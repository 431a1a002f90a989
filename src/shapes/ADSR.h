#pragma once

#include "core/Event.h"
#include "core/Lock.h"
#include "core/Relaxed.h"
#include "shapes/EnvelopeComputer.h"

// Delay, attack, hold, decay, sustain, release: an envelope over time in samples that is triggered by notes.
// Between decay and release it has a stretch at the sustain level, where it stays while the note is held.
class OxADSR {
public:
    static constexpr double Longest = 10; // seconds of each stage

    // One running envelope; it starts as one that has ended.
    struct RunState {
        double Position = 1e50;         // samples
        double ReleaseCountdown = 1e50; // samples to wait in the held stretch
    };

    OxADSR();

    void Update(); // call it after each change of a setting or of the sample rate
    void Store(const OxStoreContext& context);

    void NoteOn(RunState& state, double startPosition = 0); // goes on from the present value
    void NoteOff(RunState& state, double offset);
    double Advance(RunState& state, double step); // the value, before the step

    OxOnEdit Edited;

    double GetReleaseEnd() const { return releaseEnd; }
    const OxEnvelope& GetShape() const { return shape; }

    // Seconds
    OxRelaxed<double> Delay = 0, Attack = 0.01, Hold = 0, Decay = 0.01, Release = 0.05;
    OxRelaxed<double> Sustain = 0.5; // level
    OxRelaxed<double> Smoothing = 0;
    OxRelaxed<double> AttackShape = 0, DecayShape = 0, ReleaseShape = 0; // curvatures
    double SampleRate = 44100;
    bool CustomShape = false; // made of the two drawn envelopes
    OxEnvelope EnvelopeAttack, EnvelopeRelease;
    OxSynchronizer* Lock = nullptr; // held while the shape is rebuilt

private:
    static constexpr int MaxPoints = 7; // the most that a shape has which isn't drawn

    void UpdateStages();
    void BuildShape();
    void BuildCustomShape();
    double GetValue(double position);
    double FindInAttack(double value);

    // Ends of the stages, in samples
    double delayEnd = 0, attackEnd = 0, holdEnd = 0, decayEnd = 0, sustainEnd = 0, releaseEnd = 0;
    OxEnvelope shape, releaseStage; // the second is scratch that keeps its memory
    OxEnvelopeComputer computer;
};
