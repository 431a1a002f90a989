/*
 * Turns notes into positions of one parameter. ApplyNote takes the position from NoteToValue in
 * the pitch modes, or picks Value or MaxValue when its own note comes, and hands it to the
 * plug-in. It doesn't ask Listens, so Enabled and the channel are for the caller to check. Store
 * keeps the parameter by name and holds channel and note in their ranges.
 */
#include "modulation/NoteController.h"

#include "modulation/Settings.h"
#include "plugin/AudioPlugin.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

OxNoteController::OxNoteController()
{
    Enabled.InitSwitch("Enabled", OxString(), OxString(), false);
    OxInitSetting(Value, "Value", 0, 1, 0, OxUnits::Percent);
    OxInitSetting(MaxValue, "MaxValue", 0, 1, 1, OxUnits::Percent);
}

// From 20 Hz to 20 kHz; notes outside lead outside of the range.
double OxNoteController::NoteToValue(int playedNote, double bend) const
{
    constexpr double Lowest = 20, Highest = 20000;
    double frequency = OxNote60Frequency * std::exp2((playedNote + bend - 60) / 12);
    // The range spans a factor of 1000 = 10^3, hence the 3: 200 Hz lies at log10(10) / 3 = 1/3,
    // but at 180 / 19980, about 0.009, on the linear scale. A MaxValue below Value reverses the
    // direction.
    double place = Mode == OxNoteControllerMode::Logarithmic ? std::log10(frequency / Lowest) / 3
                                                             : (frequency - Lowest) / (Highest - Lowest);
    return Value.GetFloat() + place * (MaxValue.GetFloat() - Value.GetFloat());
}

void OxNoteController::ApplyNote(int playedNote, bool on, double bend, OxAudioPlugin& plugin) const
{
    bool allOctaves =
        Mode == OxNoteControllerMode::OnOffAllOctaves || Mode == OxNoteControllerMode::SwitchAllOctaves;
    // Relies on the order of the enum: modes from Switch on toggle, those up to Logarithmic follow
    // the pitch.
    bool isSwitch = Mode >= OxNoteControllerMode::Switch;
    double position;
    if (FollowsPitch()) {
        // The end of a note leaves the parameter where the pitch has led it.
        if (!on)
            return;
        position = NoteToValue(playedNote, bend);
    } else {
        // With Note 48, the modes for all octaves also take 36 and 60, since each leaves 0 when
        // divided by 12.
        if (allOctaves ? playedNote % 12 != Note % 12 : playedNote != Note)
            return;
        if (isSwitch && !on)
            return;
        // A switch goes by where the parameter is now, not by its own last move, so changes from
        // elsewhere count.
        bool high = isSwitch ? plugin.GetParameter(ParameterIndex) < 0.5 : on;
        position = (high ? MaxValue : Value).GetFloat();
    }
    plugin.SetParameter(ParameterIndex, position, false);
}

void OxNoteController::Store(const OxStoreContext& context, OxAudioPlugin& plugin)
{
    OxStoreParameter(context, plugin, ParameterName, ParameterIndex);
    OxStoreSettings(context, {{"Enabled", Enabled}, {"Value", Value}, {"MaxValue", MaxValue}});
    OxStoreMode<OxNoteControllerMode>(context, "Mode", Mode, OxNoteControllerMode::Logarithmic);
    // Comes after Mode has been read, so that the old attribute wins where a document has it.
    const OxString* logarithmic = context.GetItem().FindAttribute("Logarithmic"); // of older versions
    if (logarithmic && !context.IsSaving())
        Mode = logarithmic->ToInt64() ? OxNoteControllerMode::Logarithmic : OxNoteControllerMode::Linear;
    context.Store("Channel", Channel, 0);
    context.Store("Note", Note, 48);
    Channel = std::clamp<int>(Channel, 0, 16);
    Note = std::clamp<int>(Note, 0, 127);
}
