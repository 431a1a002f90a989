/*
 * Runs the phase of a low frequency oscillator at its own rate or at the host's tempo. Update
 * derives the step per sample from the rate parameter, StepLFO lets the host's position replace
 * step and phase, and AdvanceSamples moves the phase on by the frames played. Phase and step are
 * shared between threads, so Update, AdvanceSamples, ResetPhase and SetRateFromSync take the lock;
 * StepLFO takes none itself.
 */
#include "plugin/inner/ModulationPluginBase_NoSignalGenerator.h"

#include "core/Format.h"
#include "gui/Control.h"
#include "plugin/parameters/ParameterBaseCustom.h"

#include <algorithm>
#include <cmath>

OxModulationPluginBase_NoSignalGenerator::OxModulationPluginBase_NoSignalGenerator()
{
    MIDIReset.Owner = this;
    parameters.LinkedObject = &MIDIReset;
}

void OxModulationPluginBase_NoSignalGenerator::InitRateParameter(int rateIndex, const RateRange& range,
                                                                 int syncIndex)
{
    RateIndex = rateIndex;
    SyncIndex = syncIndex;
    // The parameter holds the logarithm of the rate, so 0.1 Hz is stored as -1 and 10 Hz as 1. The
    // limits of the range must therefore be above 0.
    GetRate().InitFloat(OxTranslate("Rate"), "rate",
                        OxTranslate("<name>Rate</name> defines speed of the low frequency oscillator. This "
                                    "is available only when synchronization to host is disabled."),
                        std::log10(range.Min), std::log10(range.Max), std::log10(range.Default), OxString(),
                        &OxUnits::FrequencyLog);
    OxParameterInfo* sync = parameters.Descriptors + syncIndex;
    HostSync.Initialize(sync[0], sync[1], sync[2], OxString());
}

int OxModulationPluginBase_NoSignalGenerator::SetupProcessing(int channels, double sampleRate)
{
    ChannelCount = channels;
    SampleRate = sampleRate;
    Phase = PhaseIncrement = 0;
    return 0;
}

void OxModulationPluginBase_NoSignalGenerator::Update()
{
    // Before the setup there is no rate to divide by.
    if (SampleRate <= 0)
        return;
    bool changed;
    {
        OxLocker locker(lockRef);
        changed = UpdateSettings();
    }
    // The host is told after the lock is released, so its handler doesn't run under it.
    if (changed)
        NotifyParametersChanged();
}

bool OxModulationPluginBase_NoSignalGenerator::UpdateSettings()
{
    // At 2 Hz and 48000 samples per second the step is 1/24000 of a period.
    PhaseIncrement = OxGlide::Round(std::pow(10, GetRate().GetFloat()) / SampleRate);
    HostSync.Update();
    // The rate parameter matters just while synchronisation is off.
    return SetInUse(GetRate(), !HostSync.Enabled);
}

bool OxModulationPluginBase_NoSignalGenerator::SetInUse(OxParameterInfo& info, bool inUse)
{
    if (info.Has(OxParameterInfo::InUse) == inUse)
        return false;
    info.Set(OxParameterInfo::InUse, inUse);
    return true;
}

// Once notes reset the phase, it runs on from there and no longer follows the host's position.
void OxModulationPluginBase_NoSignalGenerator::StepLFO(const OxMIDIState& host)
{
    // The synchronisation works on a copy, so that Phase can keep its own course when notes reset
    // it. The step is taken over either way.
    double phase = Phase;
    HostSync.ComputeRateAndPhase(host, phase, PhaseIncrement, SampleRate);
    PhaseIncrement = OxGlide::Round(PhaseIncrement);
    // The test is written so that a NaN fails it and gives 0 as well.
    if (!MIDIReset.ResetEnabled)
        Phase = phase >= 0 && phase <= 1 ? OxGlide::Round(phase) : 0; // hosts may send anything
}

void OxModulationPluginBase_NoSignalGenerator::AdvanceSamples(int count)
{
    OxLocker locker(lockRef);
    Phase += count * PhaseIncrement;
    // Removes whole periods, however many a long block has added: 0.9 + 1.3 = 2.2 becomes 0.2.
    Phase -= std::floor(Phase);
}

void OxModulationPluginBase_NoSignalGenerator::ResetPhase()
{
    OxLocker locker(lockRef);
    Phase = OxGlide::Round(std::clamp(MIDIReset.Phase, 0.0, 1.0));
}

void OxModulationPluginBase_NoSignalGenerator::SetRateFromSync()
{
    double rate;
    {
        OxLocker locker(lockRef); // while a block begins, it isn't the synchronised one
        rate = PhaseIncrement * SampleRate;
    }
    // Before the setup the product is 0, which has no logarithm.
    if (rate <= 0)
        return;
    // A step of 1/24000 at 48000 samples per second is 2 Hz, stored as about 0.301. Clamp then
    // brings it into the parameter's range, so a very fast or slow tempo may not be kept exactly.
    GetRate().Float.Value = std::log10(rate);
    GetRate().Clamp();
    NotifyParametersChanged();
    OxReportEdit(GetRate());
}

void OxModulationPluginBase_NoSignalGenerator::StoreCustom(const OxStoreContext& context)
{
    MIDIReset.Store(context.GetSubContext("MIDIReset"));
}
