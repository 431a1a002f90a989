/*
 * Runs one envelope from either of two triggers: MIDI notes, which ProcessNote passes on at once,
 * or the input's power, which Listen smooths and compares with two thresholds. Listen merely flips
 * gateOpen; GetValue, due once per cell after its samples were heard, tells the envelope of the
 * flip, advances it and starts the count for the next cell. InitProcessing comes before all of
 * these, as it supplies the sample rate and the lock.
 */
#include "modulation/LFOEnvelope.h"

#include "modulation/Settings.h"

#include <algorithm>
#include <cmath>

OxLFOEnvelope::OxLFOEnvelope()
{
    // The defaults, about 0.178 and 0.056, lie 5 dB apart, so a level that wavers around one of
    // them doesn't trigger again and again.
    OxInitSetting(ThresholdOn, "Envelope - Threshold on", 0, 1, std::pow(10, -0.75), OxUnits::SummedPower, 1);
    OxInitSetting(ThresholdOff, "Envelope - Threshold off", 0, 1, std::pow(10, -1.25), OxUnits::SummedPower,
                  1);
    OxInitSetting(RMSLength, "Envelope - RMS length", 0, 0.1, 0.01, OxUnits::TimeMS, 1);
    Reset();
}

void OxLFOEnvelope::Reset()
{
    Projection.Reset();
    OxResetSettings({&ThresholdOn, &ThresholdOff, &RMSLength});
    EnvelopeMode = OxLFOEnvelopeMode::Audio;

    // A fresh envelope would lose the sample rate and the lock that InitProcessing gave it, so
    // both are carried over.
    OxADSR defaults;
    defaults.SampleRate = Envelope.SampleRate;
    defaults.Lock = Envelope.Lock;
    Envelope = defaults;
    Envelope.Update();
}

void OxLFOEnvelope::InitProcessing(double sampleRate, OxLock& lock)
{
    Envelope.SampleRate = sampleRate;
    Envelope.Lock = &lock;
    Envelope.Update();
    state = {};
    level.value = 0;
    heldChannels = 0;
    gateOpen = wasOpen = false;
}

double OxLFOEnvelope::GetValue(const OxModulationBlock& block)
{
    if (gateOpen != wasOpen) {
        // If 64 samples were heard and the gate opened at sample 40, the envelope learns that its
        // note began 24 samples ago.
        if (gateOpen)
            Envelope.NoteOn(state, heard - lastChange);
        else
            Envelope.NoteOff(state, 0);
        wasOpen = gateOpen;
    }
    heard = lastChange = 0;
    return std::clamp(Envelope.Advance(state, block.CellLength), 0.0, 1.0);
}

// The first note starts the envelope, the last one releases it. A channel whose first note comes while it
// counts as held has lost its last one, when another mode was on.
void OxLFOEnvelope::ProcessNote(const OxMIDINote& note)
{
    // With channels 0 and 2 held, heldChannels is 5. The last release on channel 2 leaves others
    // at 1, so the envelope goes on.
    uint32_t channel = 1u << note.Channel, others = heldChannels & ~channel;
    if (note.NoteOn && note.ChannelNoteCount <= 1) {
        if (!others)
            Envelope.NoteOn(state);
        heldChannels |= channel;
    } else if (!note.NoteOn && note.ChannelNoteCount == 0) {
        if (heldChannels && !others)
            Envelope.NoteOff(state, 0);
        heldChannels = others;
    }
}

void OxLFOEnvelope::Listen(const OxModulationBlock& block, float* const* inputs)
{
    if (EnvelopeMode != OxLFOEnvelopeMode::Audio)
        return;
    if (block.StartsCell)
        level.SetTimeConstant(RMSLength.GetFloat() * Envelope.SampleRate);
    double on = ThresholdOn.GetFloat(), off = ThresholdOff.GetFloat(), mean = level.value;
    for (int i = 0; i < block.Length; i++) {
        double power = 0;
        for (int channel = 0; channel < block.ChannelCount; channel++)
            power += (double)inputs[channel][i] * inputs[channel][i];
        // The tiny addend keeps the mean out of the slow denormal range during silence.
        mean = level.feedbackWeight * mean + level.inputWeight * power + 1e-15f;
        // Between the two thresholds the gate stays as it is.
        if (gateOpen ? mean < off : mean > on) {
            gateOpen = !gateOpen;
            lastChange = heard + i;
        }
    }
    // NaN fails this comparison as well and gives 0.
    level.value = mean < 1e6 ? mean : 0; // nothing endless may stay in it
    heard += block.Length;
}

void OxLFOEnvelope::Store(const OxStoreContext& context)
{
    Envelope.Store(context.GetSubContext("MIDIEnvelope"));
    OxStoreContext audio = context.GetSubContext("AudioEnvelope");
    Projection.Store(audio);
    OxStoreMode<OxLFOEnvelopeMode>(audio, "Threshold", EnvelopeMode, OxLFOEnvelopeMode::Audio);
    OxStoreSettings(audio,
                    {{"ThresholdOn", ThresholdOn}, {"ThresholdOff", ThresholdOff}, {"RMSLength", RMSLength}});
}
