/*
 * Lets the plug-in's gain compensation listen for a fixed time per preset and then takes over the
 * gain it found. The owner calls Continue repeatedly; a call moves the progress window and, once
 * the time is over, stores the result and starts the next preset. Destruction ends the
 * compensation.
 */
#include "korvanta/GainMeasurement.h"

#include "gui/windows/Windows.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "platform/Clock.h"

OxGainMeasurement::OxGainMeasurement(OxAudioEffectPluginToAudioPluginAdapter& plugin, OxControl& owner,
                                     bool forAllPresets)
    : plugin(plugin), owner(owner)
{
    constexpr double ComparedTime = 3; // s
    if (forAllPresets) {
        batch.Set(new OxPresetGainBatch(plugin, plugin.Presets));
        count = batch->GetCount();
    } else {
        plugin.StartGainCompensation(ComparedTime);
        OxWindows::Get()->SetCursorOverride(OxStdCursor::Wait); // in all editors, so only for a moment
    }
    window.Set(new OxProgressWindow(
        &owner, OxTranslate(batch ? "Processing presets" : "Computing optimal output gain using AGC"), 0,
        (double)count * OxPresetGainBatch::MeasuringTime));
    window->isTimed = true;
    StartPreset();
}

OxGainMeasurement::~OxGainMeasurement()
{
    plugin.EndGainCompensation();
    if (!batch)
        OxWindows::Get()->SetCursorOverride(-1);
}

void OxGainMeasurement::StartPreset()
{
    if (batch && current < count)
        batch->LoadPreset(current, &owner);
    // Read after LoadPreset, so that the batch's own loading isn't taken for a change from
    // outside, which would end the measurement.
    loadCount = plugin.GetLoadCount();
    startTime = platform::GetMilliseconds();
}

bool OxGainMeasurement::Continue()
{
    if (current >= count || loadCount != plugin.GetLoadCount())
        return false;
    int time = int(platform::GetMilliseconds() - startTime);
    window->SetPosition((double)current * OxPresetGainBatch::MeasuringTime + time);
    if (time < OxPresetGainBatch::MeasuringTime)
        return true;
    if (batch)
        batch->StoreGain(&owner);
    else
        plugin.AdjustOutputGain(plugin.GetCompensationGain());
    current++;
    // After the last preset, current equals count, so this loads nothing more and the return value
    // says that it is done.
    StartPreset();
    return current < count;
}
