/*
 * Maps a MIDI value of 0..1 onto one plug-in parameter and stores that mapping. AssignParameter
 * looks the identifier up and keeps the index, so that Apply needs no search for each event. Store
 * reads and writes the same fields and clamps the plain numbers afterwards.
 */
#include "modulation/Controller.h"

#include "modulation/LFOParameter.h"
#include "modulation/Settings.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

OxController::OxController()
{
    Enabled.InitSwitch("Enabled", OxString(), OxString(), false);
    OxInitSetting(Value, "Value", 0, 1, 0, OxUnits::Percent);
    OxInitSetting(MaxValue, "MaxValue", 0, 1, 1, OxUnits::Percent);
    OxInitSetting(Range, "Range", 0, 1, 1, OxUnits::Percent);
    Invert.InitSwitch("Invert", OxString(), OxString(), false);
}

// Over its whole range
void OxController::AssignParameter(const OxString& identifier, OxAudioPlugin& plugin)
{
    ParameterName = identifier;
    ParameterIndex = plugin.FindParameterIndexCompatible(identifier);
    OxResetSettings({&Value, &MaxValue});
    RangeMode = OxRangeMode::Interval;
}

void OxController::Apply(double value, OxAudioPlugin& plugin) const
{
    // 2 * value - 1 spreads 0..1 over the modulation range -1..1: 0 gives -1, 0.5 gives 0 and 1
    // gives 1.
    double position = OxMapModulationToTarget(2 * value - 1, Value.GetFloat(), MaxValue.GetFloat(),
                                              Range.GetFloat(), RangeMode, Invert.Switch.Value);
    plugin.SetParameter(ParameterIndex, position, false);
}

void OxController::Store(const OxStoreContext& context, OxAudioPlugin& plugin)
{
    OxStoreParameter(context, plugin, ParameterName, ParameterIndex);
    OxStoreSettings(context, {{"Enabled", Enabled},
                              {"Value", Value},
                              {"MaxValue", MaxValue, 0},
                              {"Range", Range},
                              {"Invert", Invert}});
    context.Store("Channel", Channel, 0);
    context.Store("Controller", Controller, 1);
    OxXMLItem& item = context.GetItem();
    // Saving writes the mode whatever it is, since a document without the attribute is read as
    // UpOnly while a new record starts with Interval.
    if (context.IsSaving())
        item.SetAttribute("FullRange", RangeMode);
    else
        context.Store("FullRange", RangeMode, OxRangeMode::UpOnly);
    Channel = std::clamp<int>(Channel, 0, 16);
    // The highest source is NoteOnVelocity, 131, as SourceCount is 132.
    Controller = std::clamp<int>(Controller, 0, SourceCount - 1);
    RangeMode = std::clamp<int>(RangeMode, OxRangeMode::UpAndDown, OxRangeMode::Interval);
}
