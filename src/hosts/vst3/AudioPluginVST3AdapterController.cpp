/*
 * Lists the plug-in's parameters, a bypass switch and MIDI controllers to the host and carries
 * value changes both ways. What the host sets here goes to waitingValues, which ApplyWaitingValues
 * hands to the plug-in. Edits by the plug-in reach the component handler at once on the GUI
 * thread, while those from other threads queue in pendingValues for the next block. Wider changes
 * are flagged and told by TellChanges. RegisterParameters comes first, since FindValue works from
 * the length of its list.
 */
#include "hosts/vst3/AudioPluginVST3Editor.h"
#include "hosts/vst3/TextFields.h"
#include "platform/Thread.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>
#include <cstring>

// The controller's half of the adapter: parameters and what the plug-in reports.
using namespace Vst3;

namespace {

constexpr uint32_t FirstController = OxAudioPluginVST3Adapter::FirstControllerId;
constexpr uint32_t Bypass = OxAudioPluginVST3Adapter::BypassId;

// NaN fails the comparison and becomes 0, so the result lies in 0 to 1 for whatever input.
double ClampTo01(double value)
{
    return value > 0 ? std::min(value, 1.0) : 0;
}

} // namespace

// The order is a rule: the plug-in's own parameters with their index as ID, then bypass, then the
// controllers. With 10 parameters bypass has place 10, hence the extra slot in waitingValues.
void OxAudioPluginVST3Adapter::RegisterParameters()
{
    parameters.Clear();
    int count = plugin->GetParameterCount();
    pendingValues.SetCount(count);
    waitingValues.SetCount(count + 1);
    parameters.EnsureCapacity(count + 1 + ControllerCount);
    for (int i = 0; i < count; i++) {
        double value = plugin->GetHostValue(i); // the default: hosts list the parameters of a new plug-in
        parameters.Add({(uint32_t)i, plugin->GetParameterID(i),
                        plugin->GetParameterType(i) == OxParameterInfo::SwitchKind, (float)value,
                        CanAutomate});
        pendingValues.SetKnown(i, value);
    }
    parameters.Add({Bypass, "Bypass", 1, 0, CanAutomate | IsBypass});
    for (int i = 0; i < ControllerCount; i++)
        parameters.Add({FirstController + i, "Controller " + OxString::FromInt64(i + 1), 0, 0, 0});
}

Result OxAudioPluginVST3Adapter::getParameterInfo(int32_t index, ParameterInfo& info)
{
    if (index < 0 || index >= parameters.GetCount())
        return InvalidArgument;
    const Parameter& parameter = parameters[index];
    info = {};
    info.id = parameter.id;
    SetText128(info.title, parameter.title);
    info.stepCount = parameter.stepCount;
    info.defaultValue = parameter.defaultValue;
    info.flags = parameter.flags;
    return Ok;
}

Result OxAudioPluginVST3Adapter::getParamStringByValue(uint32_t id, double value, char16_t* text)
{
    text[0] = 0;
    value = ClampTo01(value);
    OxGuard([&] {
        // Bypass and controllers are no parameters of the plug-in, so their text is made here. A
        // controller at 1.0 reads 127, and a bypass of exactly 0.5 is still Off.
        if (id == Bypass)
            SetText128(text, value > 0.5 ? "On" : "Off");
        else if (IsController(id))
            SetText128(text, OxString::FromInt64(OxRoundHalfUp(value * 127)));
        else
            SetText128(text, plugin->GetParameterValueNameFrom01((int)id, value));
    });
    return Ok;
}

Result OxAudioPluginVST3Adapter::getParamValueByString(uint32_t id, char16_t* text, double& value)
{
    return OxGuard((Result)False, [&] {
        OxString given(text);
        double typed = id == Bypass       ? ParseSwitch(given)
                       : IsController(id) ? ParseNumber(given) / 127
                                          : plugin->ParseParameterValueName((int)id, given);
        // NaN stands for unreadable text and must be caught before ClampTo01, which would make it
        // 0. A controller typed as 200 gives 1.57 and is cut to 1.
        if (std::isnan(typed))
            return False;
        value = ClampTo01(typed);
        return Ok;
    });
}

double OxAudioPluginVST3Adapter::getParamNormalized(uint32_t id)
{
    return OxGuard(0.0, [&] {
        int index = FindValue(id);
        if (index < 0)
            return 0.0;
        double value =
            waitingValues.Get(index, id == Bypass ? plugin->GetBypass() : plugin->GetHostValue(index));
        // The host learns the value by reading it, so a getter changes pendingValues too.
        pendingValues.SetKnown(index, value);
        return value;
    });
}

// The plug-in itself changes through `process`, to which the host sends the same value.
Result OxAudioPluginVST3Adapter::setParamNormalized(uint32_t id, double value)
{
    int index = FindValue(id);
    if (index < 0)
        return IsController(id) ? Ok : False;
    if (std::isnan(value) || value == getParamNormalized(id))
        return Ok;
    waitingValues.Set(index, ClampTo01(value));
    pendingValues.SetKnown(index, value);
    loadedState = 0;
    return Ok;
}

int OxAudioPluginVST3Adapter::FindValue(uint32_t id) const
{
    // Negative until the parameters are registered. The 64-bit cast below keeps the comparison
    // signed; without it a negative count would become a huge unsigned one and accept nearly any
    // ID.
    int count = parameters.GetCount() - ControllerCount - 1; // of the plug-in's own
    if (id == Bypass)
        return std::max(count, -1);
    return (int64_t)id < count ? (int)id : -1;
}

bool OxAudioPluginVST3Adapter::IsController(uint32_t id)
{
    return id >= FirstController && id < FirstController + ControllerCount;
}

void OxAudioPluginVST3Adapter::ApplyWaitingValues()
{
    waitingValues.Finish([this](int index, double value) {
        // Bypass has the slot behind the last parameter, an index that the plug-in itself does not
        // have.
        if (index == FindValue(Bypass))
            plugin->SetBypass(value > 0.5);
        else
            plugin->SetParameterIfChanged(index, value, false);
    });
}

// Bus and channel are ignored: controller 7 gives FirstController + 7 on whichever channel it
// arrives.
Result OxAudioPluginVST3Adapter::getMidiControllerAssignment(int32_t, int16_t, int16_t controller,
                                                             uint32_t& id)
{
    if (controller < 0 || controller >= ControllerCount)
        return False;
    id = FirstController + controller;
    return Ok;
}

Result OxAudioPluginVST3Adapter::setComponentHandler(IComponentHandler* handler)
{
    guiThread = platform::GetCurrentThreadId();
    componentHandler.Set(handler);
    return Ok;
}

// Makes nothing else yet: hosts do it to see whether there is an editor.
IPlugView* OxAudioPluginVST3Adapter::createView(const char* name)
{
    bool isKnown = name && !std::strcmp(name, EditorView);
    return isKnown && plugin->HasEditor() ? new OxEditor(*this) : nullptr;
}

// Sends one value, inside the open edit if BeginEdit began one, else with a begin and end of its
// own. Meanwhile sentParameter makes ApplyParameterChange leave the plug-in alone if the host
// hands the same parameter back.
void OxAudioPluginVST3Adapter::PerformEdit(uint32_t id, double value)
{
    if (!componentHandler)
        return;
    bool isOpen = openEdits.IndexOf((int)id) >= 0;
    waitingValues.Forget(FindValue(id));
    pendingValues.SetKnown(FindValue(id), value);
    sentParameter = id;
    if (!isOpen)
        componentHandler->beginEdit(id);
    componentHandler->performEdit(id, value);
    if (!isOpen)
        componentHandler->endEdit(id);
    sentParameter = -1;
}

void OxAudioPluginVST3Adapter::BeginEdit(int index)
{
    if (!IsGuiThread() || !componentHandler || FindValue(index) < 0 || openEdits.IndexOf(index) >= 0)
        return;
    openEdits.Add(index);
    componentHandler->beginEdit(index);
}

void OxAudioPluginVST3Adapter::SendAutomation(int index, double value)
{
    if (index < 0 || index >= plugin->GetParameterCount())
        return;
    loadedState = 0;
    if (pendingValues.RestoreEdit(*plugin, index))
        value = plugin->GetHostValue(index);
    IsGuiThread() ? PerformEdit(index, value) : SendValue(index);
}

void OxAudioPluginVST3Adapter::EndEdit(int index)
{
    int place = IsGuiThread() ? openEdits.IndexOf(index) : -1;
    if (place < 0)
        return;
    openEdits.RemoveAt(place);
    if (componentHandler)
        componentHandler->endEdit(index);
}

void OxAudioPluginVST3Adapter::CloseEditor()
{
    editor.Close();
    // Backwards, because EndEdit removes the entry it ends.
    for (int i = openEdits.GetCount() - 1; i >= 0; i--) // the user was dragging
        EndEdit(openEdits[i]);
    if (hasNews)
        TellChanges();
}

void OxAudioPluginVST3Adapter::SendValue(int index)
{
    if (index < 0 || index >= plugin->GetParameterCount())
        return;
    loadedState = 0;
    waitingValues.Forget(index);
    pendingValues.Add(index);
}

// On the GUI thread the host is asked to read everything again. On another thread only the values
// it does not know yet are queued for the next block.
void OxAudioPluginVST3Adapter::SendAllValues()
{
    loadedState = 0;
    bool asksToRead = IsGuiThread(); // what blocks bring, some hosts forget
    for (int i = 0; i < plugin->GetParameterCount(); i++) {
        waitingValues.Forget(i);
        if (!asksToRead && !pendingValues.IsKnown(i, plugin->GetHostValue(i)))
            pendingValues.Add(i);
    }
    if (!asksToRead)
        return;
    valuesChanged = true;
    TellChanges();
}

void OxAudioPluginVST3Adapter::SendMovedValue(int)
{
    if (!OxHostedEditor::IsServing())
        return;
    loadedState = 0;
    valuesChanged = true; // from another thread the host hears of it when it calls next
    if (IsGuiThread())
        hasNews = true;
}

void OxAudioPluginVST3Adapter::SendBypassAutomation(bool on)
{
    PerformEdit(Bypass, on);
}

void OxAudioPluginVST3Adapter::ReportLatency()
{
    if (activating || !componentHandler)
        return;
    latencyChanged = true; // from another thread the host hears of it when it calls next
    if (IsGuiThread())
        TellChanges();
}

// False while a block runs on the GUI thread, so automation sent from within it is queued instead
// of calling the host.
bool OxAudioPluginVST3Adapter::IsGuiThread() const
{
    uint64_t thread = platform::GetCurrentThreadId();
    return thread == guiThread && thread != blockThread; // some hosts render there
}

void OxAudioPluginVST3Adapter::TellChanges()
{
    // While the editor is being served the host is not called; hasNews makes the view's Serve or
    // CloseEditor try again. The flags stay set until then, and likewise while there is no
    // handler.
    hasNews = OxHostedEditor::IsServing();
    if (hasNews || !componentHandler)
        return;
    // The single | runs both operands. With || a successful Clear would leave valuesChanged set
    // and cause a second restart later.
    int changes = (latencyChanged.exchange(false) ? LatencyChanged : 0) |
                  (pendingValues.Clear() | valuesChanged.exchange(false) ? ParameterValuesChanged : 0);
    if (changes)
        componentHandler->restartComponent(changes);
}

bool OxAudioPluginVST3Adapter::ChangeEditorSize(int width, int height)
{
    return view && view->ChangeSize(width, height);
}
