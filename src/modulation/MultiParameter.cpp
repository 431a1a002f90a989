/*
 * Moves a group of target parameters from one value. A slider or banks apply Value directly,
 * whereas a switch or trigger turns it into a direction and lets ProcessBlock glide the position
 * from cell to cell; both ways end in ApplyValue. What was last applied or accepted is remembered
 * in knownValue, so a value that merely comes back from the host isn't taken for an edit. For a
 * switch, SyncSwitchWithValue has to run before ProcessBlock, so that a change by the host starts
 * the glide.
 */
#include "modulation/MultiParameter.h"

#include "core/Format.h"
#include "gui/lists/Menu.h"
#include "gui/richtext/STML.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/Settings.h"
#include "plugin/parameters/ParameterBaseCustom.h"

#include <algorithm>
#include <cmath>
#include <utility>

static constexpr const char* ClipboardFormat = "KorvantaMultiParameter";

OxMultiParameter::OxMultiParameter(OxAudioEffectPluginToAudioPluginAdapter& adapter, int index)
    : OxParameterToEditContainer(adapter), Index(index)
{
    Enabled.InitSwitch("Enabled", OxString(), OxString(), false);
    OxInitSetting(Value, "Value", 0, 1, 0.5, valueUnit);
    OxInitSetting(SwitchTime, "Switch time", 0, 60, 1, OxUnits::TimeMS, 1);
}

void OxMultiParameter::Reset()
{
    ResetTargets();
    // A document may have loaded another default, so it is put back before the settings are reset.
    Value.Float.Default = 0.5;
    OxResetSettings({&Enabled, &Value, &SwitchTime});
    Name = Group = Info = OxString();
    ValueMode = OxMultiParameterValueMode::Percents;
    Mode = OxMultiParameterMode::Normal;
    BankCount = 4;
    Learning = false;
    AcceptValue();
}

OxString OxMultiParameter::GetParameterID() const
{
    return OxString("MultiParameter ") + OxString::FromInt64(Index + 1);
}

// Value

// Hosts send all values again after a load, with six digits.
void OxMultiParameter::OnValueChanged(OxOnNotifyParams*)
{
    OxLocker locker(Adapter.GetStateLock());
    // While morphing the value is only noted and no target moves. Switches are left to
    // SyncSwitchWithValue.
    if (Adapter.IsMorphing)
        AcceptValue();
    else if (!IsSwitch() && std::fabs(Value.Float.Value - knownValue) > OxAudioPlugin::SameValue)
        ApplyValue();
}

void OxMultiParameter::OnRangeChanged(OxOnNotifyParams* params)
{
    const OxParameterInfo* changed = static_cast<ParameterBaseCustom*>(params->sender)->info;
    OxLocker locker(Adapter.GetStateLock());
    for (int target = 0; target < std::min(Targets.GetCount(), +AutomatedTargets); target++)
        for (int setting = 0; setting < SettingCount; setting++)
            if (&GetSetting(target, setting) == changed)
                OnTargetEdited();
}

void OxMultiParameter::OnTargetEdited()
{
    // Bank positions come from the stored banks and not from a target's range, so there is nothing
    // to apply.
    if (Mode != OxMultiParameterMode::Banks && !Adapter.IsMorphing)
        ApplyValue();
}

void OxMultiParameter::AcceptValue()
{
    position = knownValue = Value.Float.Value;
    direction = 0;
}

void OxMultiParameter::ApplyValue()
{
    // For a switch knownValue belongs to Press and SyncSwitchWithValue, which compare it with
    // Value and not with the gliding position.
    if (!IsSwitch())
        knownValue = Value.Float.Value;
    // Setting a target can lead back to this multiparameter; the flag ends the circle at the first
    // return.
    if (Learning || applying)
        return;
    applying = true;
    SyncTargetEditValues();
    // Halfway through a glide a switch has position 0.5 while Value is already 0 or 1.
    double value = IsSwitch() ? position : Value.GetFloat();
    for (OxMultiParameterParameter* target : Targets) {
        if (!target->ParameterEnabled)
            continue;
        double place = Mode == OxMultiParameterMode::Banks ? target->GetBankPosition(value, BankCount)
                                                           : target->GetPosition(value, GetFirstTarget());
        Adapter.SetParameter(target->ParameterIndex, place, false);
        Adapter.SendMovedValue(target->ParameterIndex);
    }
    applying = false;
}

void OxMultiParameter::SetValue(double newValue)
{
    {
        OxLocker locker(Adapter.GetStateLock());
        Value.Float.Value = newValue;
        Value.Clamp();
        ApplyValue();
    }
    OxReportEdit(Value);
    ShowValue();
}

// Not every host sends edits back.
void OxMultiParameter::ShowValue()
{
    Adapter.RefreshView(OxModulationView::MultiParameterControls << Index);
}

void OxMultiParameter::OnKnob(OxOnNotifyParams*)
{
    {
        OxLocker locker(Adapter.GetStateLock());
        ApplyValue();
    }
    ShowValue();
}

void OxMultiParameter::OnButton(OxOnClickParams*)
{
    // Makes TellArrival report the targets once the glide has ended; a press that comes from the
    // host doesn't set it.
    isPressed = true;
    Press();
    OxReportEdit(Value);
    ShowValue();
}

void OxMultiParameter::TellArrival()
{
    if (!isPressed)
        return;
    OxLocker locker(Adapter.GetStateLock());
    isPressed = direction != 0;
    if (isPressed)
        return;
    for (const OxMultiParameterParameter* target : Targets)
        if (target->ParameterEnabled)
            Adapter.SendMovedValue(target->ParameterIndex);
}

void OxMultiParameter::CaptureBank(int bank)
{
    OxLocker locker(Adapter.GetStateLock());
    // The bank is used as an index without a check, so the caller must keep it below BankCount.
    for (OxMultiParameterParameter* target : Targets)
        target->Banks[bank] = (float)Adapter.GetParameter(target->ParameterIndex);
}

// Switch

bool OxMultiParameter::IsOn() const
{
    // While gliding the goal counts: on its way up at 0.2 a switch is on. A trigger is never on.
    return Mode == OxMultiParameterMode::Switch && (direction ? direction > 0 : position >= 0.5);
}

// A trigger turns back by itself, so pressing it only ever leads up.
bool OxMultiParameter::Press()
{
    OxLocker locker(Adapter.GetStateLock());
    // At rest a switch heads for the other end. In motion it turns around at any time, a trigger
    // only on its way down, so pressing a rising trigger changes nothing.
    if (!direction)
        direction = position < 0.5 || Mode == OxMultiParameterMode::Trigger ? 1 : -1;
    else if (Mode == OxMultiParameterMode::Switch || direction < 0)
        direction = -direction;
    // Both are set, so that SyncSwitchWithValue doesn't take this for a change by the host. For a
    // trigger they return to 0, ready for the host's next 1.
    Value.Float.Value = knownValue = IsOn();
    return IsOn();
}

bool OxMultiParameter::SyncSwitchWithValue()
{
    if (!IsSwitch())
        return false;
    double value = Value.GetFloat();
    // A new value presses only if it asks for the other state: 0.6 to 0.9 leaves a switch that is
    // on alone, 1 to 0 turns it off. For a trigger only 0.5 and above presses.
    if (std::exchange(knownValue, value) != value && (value >= 0.5) != IsOn())
        Press();
    return direction != 0;
}

void OxMultiParameter::ProcessBlock(const OxModulationBlock& block)
{
    if (!direction || !block.StartsCell)
        return;
    // A cell of 441 samples at 44100 Hz moves a glide of 0.1 seconds by 0.1. A time of 0 gives an
    // infinite step, which the clamp below turns into the end position.
    position += direction * block.CellLength / (SwitchTime.GetFloat() * SampleRate);
    // Past the top a trigger starts back, and below 0 it rests. The comparisons are strict, so
    // landing exactly on an end takes one more cell.
    if (position > 1 && Mode == OxMultiParameterMode::Trigger)
        direction = -1;
    else if (position < 0 || position > 1)
        direction = 0;
    position = std::clamp(position, 0.0, 1.0);
    ApplyValue();
}

// Documents

void OxMultiParameter::Store(const OxStoreContext& context)
{
    context.Store("Name", Name, OxString());
    context.Store("Group", Group, OxString());
    context.Store("Info", Info, OxString());
    OxStoreMode<OxMultiParameterMode>(context, "Mode", Mode, OxMultiParameterMode::Normal);
    OxStoreMode<OxMultiParameterValueMode>(context, "ValueMode", ValueMode,
                                           OxMultiParameterValueMode::Percents);
    OxStoreSettings(context, {{"Enabled", Enabled}, {"SwitchTime", SwitchTime}});
    context.Store("DefaultValue", Value.Float.Default, 0.5);
    context.StoreAlways("Value", Value.Float.Value);
    if (Mode == OxMultiParameterMode::Banks)
        context.Store("BankCount", BankCount, 4);
    // Has to be final before StoreTargets, which passes it on as the number of banks to read or
    // write.
    BankCount =
        std::clamp<int>(BankCount, OxMultiParameterParameter::MinBanks, OxMultiParameterParameter::MaxBanks);
    StoreTargets(context);
    if (!context.IsSaving()) {
        Value.Float.Default = std::clamp(Value.Float.Default, 0.0, 1.0);
        Value.Clamp();
        Learning = false;
        AcceptValue();
    }
    if (!IsSwitch())
        return;
    // Documents without a position put the switch at the end nearer to Value, so 0.7 gives 1.
    context.Store("SwitchPosition", position, Value.Float.Value >= 0.5 ? 1.0 : 0.0);
    context.Store("SwitchDirection", direction, 0);
    // Written so that NaN becomes 0 too.
    position = position > 0 ? std::min(position, 1.0) : 0;
    direction = std::clamp(direction, -1, 1);
}

void OxMultiParameter::StoreTarget(const OxStoreContext& context, OxMultiParameterParameter& target)
{
    target.Store(context, Adapter, Mode == OxMultiParameterMode::Banks ? BankCount.Get() : 0);
}

void OxMultiParameter::CopyToClipboard()
{
    OxStoreContext context("MultiParameter");
    {
        OxLocker locker(Adapter.GetStateLock());
        Store(context);
    }
    OxCopySettings(ClipboardFormat, context.GetRoot());
}

void OxMultiParameter::PasteFromClipboard()
{
    OxStoreContext context;
    OxPasteSettings(ClipboardFormat, context.GetRoot());
    {
        OxLocker locker(Adapter.GetStateLock());
        Store(context);
    }
    Adapter.SendAllParameterValues();
}

// Editor

void OxMultiParameter::CloseEditor()
{
    Adapter.RefreshView(OxModulationView::CloseMultiParameter << Index);
}

void OxMultiParameter::BuildMenu(OxMenu& menu)
{
    menu.AddItem(
        new OxMenuItem(OxTranslate("Attach MIDI controller"),
                       OxTranslate("Opens MIDI settings, selects a free parameter and activates MIDI learn."),
                       OxStdIcon::Process, AttachController));
    menu.AddSeparator();
    for (int i = 0; i < Count; i++) {
        OxString text = OxTranslate("Reorder -> Multiparameter ") + OxString::FromInt64(i + 1);
        // The command carries the place: 22 asks for place 2.
        auto* item = new OxMenuItem(OxSTML::Escape(text), OxStdIcon::Process, MoveToFirst + i);
        item->isEnabled = i != Index;
        menu.AddItem(item);
    }
}

void OxMultiParameter::OnMenuCommand(int id)
{
    if (id == AttachController)
        Adapter.AssignFreeController(GetParameterID());
    else if (id >= MoveToFirst && id < MoveToFirst + Count)
        MoveTo(id - MoveToFirst);
}

// Only settings move, since the host knows each multiparameter by its parameters.
void OxMultiParameter::MoveTo(int place)
{
    {
        OxLocker locker(Adapter.GetStateLock());
        // All are saved before any is loaded, as each load overwrites what another place needs.
        // Moving the last to the front makes the order 3 0 1 2, so place 1 gets what place 0 had.
        OxXMLItem settings[Count];
        OxList<int> order;
        for (OxMultiParameter& multiParameter : Adapter.MultiParameters) {
            multiParameter.Store({true, settings[multiParameter.Index]});
            order.Add(multiParameter.Index);
        }
        order.MoveItem(Index, place);
        for (OxMultiParameter& multiParameter : Adapter.MultiParameters)
            multiParameter.Store({false, settings[order[multiParameter.Index]]});
    }
    Adapter.SendAllParameterValues();
    Adapter.RefreshView(OxModulationView::MultiParameterButtons | OxModulationView::MultiParameterEditors);
}
