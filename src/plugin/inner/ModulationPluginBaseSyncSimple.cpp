#include "plugin/inner/ModulationPluginBaseSyncSimple.h"

#include "core/Format.h"
#include "gui/Control.h"
#include "plugin/parameters/ParameterBaseCustom.h"

#include <algorithm>
#include <cmath>

OxModulationPluginBaseSyncSimple::OxModulationPluginBaseSyncSimple()
{
    MIDIReset.Owner = this;
    parameters.LinkedObject = &MIDIReset;
}

void OxModulationPluginBaseSyncSimple::InitShapeParameters(int rateIndex, const RateRange& range,
                                                           int syncIndex, OxSpecialParameterInfo& shape)
{
    RateIndex = rateIndex;
    SyncIndex = syncIndex;
    GetRate().InitFloat(OxTranslate("Rate"), "rate",
                        OxTranslate("<name>Rate</name> defines speed of the low frequency oscillator. This "
                                    "is available only when synchronization to host is disabled."),
                        std::log10(range.Min), std::log10(range.Max), std::log10(range.Default), OxString(),
                        &OxUnits::FrequencyLog);
    OxParameterInfo* sync = parameters.Descriptors + syncIndex;
    HostSync.Initialize(sync[0], sync[1], sync[2], OxString());

    shape.Kind = OxSpecialParameterInfo::SignalGenerator;
    shape.Name = "Shape";
    shape.Object = &Generator;
    shape.EditorSlot = &SignalEditor;
    shape.PresetManager = &Generator.Presets;
}

int OxModulationPluginBaseSyncSimple::SetupProcessing(int channels, double sampleRate)
{
    ChannelCount = channels;
    SampleRate = sampleRate;
    Phase = PhaseIncrement = 0;
    Generator.Lock = lockRef;
    Generator.StartPlaying(sampleRate);
    return 0;
}

void OxModulationPluginBaseSyncSimple::Update()
{
    if (SampleRate <= 0)
        return;
    bool changed;
    {
        OxLocker locker(lockRef);
        changed = UpdateSettings();
    }
    if (changed)
        NotifyParametersChanged();
}

bool OxModulationPluginBaseSyncSimple::UpdateSettings()
{
    PhaseIncrement = OxGlide::Round(std::pow(10, GetRate().GetFloat()) / SampleRate);
    HostSync.Update();
    return SetInUse(GetRate(), !HostSync.Enabled);
}

bool OxModulationPluginBaseSyncSimple::SetInUse(OxParameterInfo& info, bool inUse)
{
    if (info.Has(OxParameterInfo::InUse) == inUse)
        return false;
    info.Set(OxParameterInfo::InUse, inUse);
    return true;
}

// Once notes reset the phase, it runs on from there and no longer follows the host's position.
void OxModulationPluginBaseSyncSimple::StepLFO(const OxMIDIState& host)
{
    double phase = Phase;
    HostSync.ComputeRateAndPhase(host, phase, PhaseIncrement, SampleRate);
    PhaseIncrement = OxGlide::Round(PhaseIncrement);
    if (!MIDIReset.ResetEnabled)
        Phase = phase >= 0 && phase <= 1 ? OxGlide::Round(phase) : 0; // hosts may send anything
}

void OxModulationPluginBaseSyncSimple::AdvanceSamples(int count)
{
    OxLocker locker(lockRef);
    Generator.Advance(count);
    Phase += count * PhaseIncrement;
    Phase -= std::floor(Phase);
}

void OxModulationPluginBaseSyncSimple::ResetPhase()
{
    OxLocker locker(lockRef);
    Phase = OxGlide::Round(std::clamp(MIDIReset.Phase, 0.0, 1.0));
}

void OxModulationPluginBaseSyncSimple::SetRateFromSync()
{
    double rate;
    {
        OxLocker locker(lockRef); // while a block begins, it isn't the synchronised one
        rate = PhaseIncrement * SampleRate;
    }
    if (rate <= 0)
        return;
    GetRate().Float.Value = std::log10(rate);
    GetRate().Clamp();
    NotifyParametersChanged();
    OxReportEdit(GetRate());
}

bool OxModulationPluginBaseSyncSimple::StoreSettings(OxXMLItem& item)
{
    bool result = OxAudioEffectPlugin::StoreSettings(item);
    Generator.Save(item.AddSubItem("shape"));
    return result;
}

bool OxModulationPluginBaseSyncSimple::LoadSettings(OxXMLItem& item)
{
    OxGuard([&] { // a damaged shape leaves the rest
        OxLocker locker(lockRef);
        if (OxXMLItem* shape = item.FindSubItem("shape"))
            return Generator.Load(*shape);
        Generator.EnvelopeDepth = 0; // as older versions stored it
        if (const OxString* text = item.FindAttribute("shape"))
            Generator.Shape = std::clamp(text->ToDouble(), 0.0, OxShapeLibrary::ShapeCount - 1.0);
        Generator.RebuildWaveform();
    });
    return OxAudioEffectPlugin::LoadSettings(item);
}

void OxModulationPluginBaseSyncSimple::StoreCustom(const OxStoreContext& context)
{
    MIDIReset.Store(context.GetSubContext("MIDIReset"));
}
