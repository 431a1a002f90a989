/*
 * Presents a plug-in to hosts of the VST 2 interface: the host's calls arrive through static
 * functions that find the adapter from the effect record, and the plug-in's edits go back through
 * CallHost. In the GUI thread the host is told of edits at once; from other threads they wait in
 * pendingValues for the blocks. Much of the work is to keep the two sides' values apart: what the
 * host knows, what the plug-in has moved since, and what a loaded project says the host still
 * held. Without that, a host repeating an old value would undo a change.
 */
#include "hosts/vst2/AudioPluginVSTAdapter.h"

#include "core/Characters.h"
#include "core/StoreContext.h"
#include "core/Thread.h"
#include "hosts/PluginState.h"
#include "platform/Clock.h"
#include "platform/Thread.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

namespace Vst2 {

namespace {

// Can't be mistaken for a value, since those from the host are clamped to 0 to 1.
constexpr float NoValue = -1;
constexpr int MidiReserve = 256; // events a block, so that the audio thread need not allocate

// As hosts on this system read it: UTF-8. Only whole characters are left of a text that is too long.
void CopyText(void* target, int size, const OxString& text)
{
    OxByteBufferRef bytes = text.ToUTF8();
    const uint8_t* data = bytes.GetData();
    // The byte at `length` is the first that is left out. If it continues a character, the loop
    // goes back to where that character begins. With a size of 8, a two-byte character at bytes 6
    // and 7 is dropped whole and 6 bytes remain.
    int length = std::min(bytes.GetSize(), size) - 1;
    while (length > 0 && (data[length] & 0xC0) == 0x80)
        length--;
    std::memcpy(target, data, length);
    ((char*)target)[length] = 0;
}

// Some hosts know parameters by their names alone, so each part of a long one has to leave something.
OxString ShortenName(OxString name, int length)
{
    if (name.GetLength() > length)
        name.ReplaceNoCase(" - ", " ");
    // Each round takes the last letter of the longest word, the first of them when several are
    // equal. "Filter Cutoff" cut to 8 becomes "Fil Cuto".
    while (name.GetLength() > length) {
        int longestEnd = 0, longest = 0;
        for (int start = 0, end; start < name.GetLength(); start = end + 1) {
            for (end = start; end < name.GetLength() && name[end] != ' ';)
                end++;
            // Words that begin with a digit stay whole, as they may be all that tells two
            // parameters apart.
            if (end - start > longest && !OxIsDigit(name[start])) {
                longest = end - start;
                longestEnd = end;
            }
        }
        // Only numbers and spaces are left. The name may still be too long then, and CopyText cuts
        // its end.
        if (!longest)
            break;
        name.Delete(longestEnd - 1, 1);
    }
    return name;
}

std::atomic<bool> hostServesEditors = false; // until one has, nobody knows

} // namespace

// Some hosts open an editor and never serve it. Blocks then tell them of edits.
class OxAudioPluginVSTAdapter::EditorServer final : public OxThread {
public:
    explicit EditorServer(OxAudioPluginVSTAdapter& adapter) : adapter(adapter)
    {
        Start();
        OxLocker locker(lock);
        next = std::exchange(newest, this);
    }
    ~EditorServer() override
    {
        Stop();
        OxLocker locker(lock);
        // Walks the links rather than the servers, so that the newest needs no case of its own.
        // There is no test for the end: the constructor has put each server into the chain.
        EditorServer** link = &newest;
        while (*link != this)
            link = &(*link)->next;
        *link = next;
    }

protected:
    int Run() override
    {
        constexpr int Patience = 300, Period = 20; // milliseconds
        // The long first wait gives the host time to show that it serves editors itself. As soon
        // as it does, for whichever editor, the loop ends for good.
        for (WaitForWakeUp(Patience); !IsStopRequested() && !hostServesEditors; WaitForWakeUp(Period))
            OxGuard([this] { adapter.ServeEditor(); });
        return 0;
    }

private:
    // Hosts may unload the library, or end, with an editor open. No static object of ours is left in the end.
    [[gnu::destructor]] static void StopAll()
    {
        for (EditorServer* server = newest; server; server = server->next)
            server->Stop();
    }

    static inline OxLock lock; // of the chain
    static inline EditorServer* newest = nullptr;

    OxAudioPluginVSTAdapter& adapter;
    EditorServer* next = nullptr;
};

// The thread that creates the adapter counts as the GUI thread from here on. A plug-in that fails
// in the guarded part still leaves an adapter that can be closed.
OxAudioPluginVSTAdapter::OxAudioPluginVSTAdapter(HostCallback host, OxAudioPlugin* newPlugin)
    : host(host), plugin(newPlugin), guiThread(platform::GetCurrentThreadId())
{
    effect.dispatch = Dispatch;
    effect.processAccumulating = Process<false>;
    effect.processReplacing = Process<true>;
    effect.setParameter = SetParameter;
    effect.getParameter = GetParameter;
    effect.object = this;
    effect.version = 1;
    midiOutQueue.EnsureCapacity(MidiReserve);
    midiOutSending.EnsureCapacity(MidiReserve);

    OxGuard([&] {
        effect.parameterCount = plugin->GetParameterCount();
        // The tables for the parameters come before SetAdapter, since the plug-in's calls to this
        // adapter use them by index.
        pendingValues.SetCount(effect.parameterCount);
        // Not filled with NoValue: the entries are read only once expectsOldValues is set, and
        // loading a state writes them all before that.
        oldValues.reset(new std::atomic<float>[effect.parameterCount]);
        distantEdits.reset(new DistantEdit[effect.parameterCount]);
        for (int i = 0; i < effect.parameterCount; i++)
            pendingValues.SetKnown(i, plugin->GetHostValue(i));
        plugin->SetAdapter(this, "VST");
        if (host)
            SetupChannels();
        plugin->InitProcessing();
        ReportLatency();
    });
}

OxAudioPluginVSTAdapter::~OxAudioPluginVSTAdapter()
{
    // First, since its thread calls ServeEditor on this object.
    editorServer.Release();
    OxEditorAccess windowsHeld;
    editor.Close();
    delete plugin.Get(); // its threads may still call here
    plugin.Detach();
}

void OxAudioPluginVSTAdapter::SetupChannels()
{
    // Asked without the effect's record, which the host doesn't know yet.
    int version = std::max<int>(1, (int)host(nullptr, HostOp::GetVersion, 0, 0, nullptr, 0));
    int inputs = plugin->GetInputChannelNames().GetCount();
    int outputs = plugin->GetOutputChannelNames().GetCount();
    if (version < 2300 && inputs > 0) {
        // Old hosts get at most two channels of each input bus, and a stereo output. With 8
        // channels per bus, 16 inputs become 2 * (16 / 8) = 4.
        inputs = std::min(inputs, 2 * (inputs / plugin->GetChannelsPerBus()));
        outputs = std::min(outputs, 2);
        plugin->CutToStereoGroups(inputs, outputs);
    }
    if (version < 100)
        inputs = std::max(inputs, 2);

    effect.inputCount = inputs;
    effect.outputCount = outputs;
    effect.flags = CanReplace | HasChunks | (plugin->HasEditor() ? HasEditor : 0);
    // Asks the plug-in's names and not inputCount, which may have been raised just above for a
    // plug-in without inputs.
    if (plugin->ReceivesMIDI() && plugin->GetInputChannelNames().IsEmpty())
        effect.flags |= IsSynth;
}

intptr_t OxAudioPluginVSTAdapter::Dispatch(Effect* effect, EffectOp op, int32_t index, intptr_t value,
                                           void* data, float option)
{
    // Deletes the adapter together with the record that the host passed, so nothing may use either
    // afterwards. Other calls that throw are answered with 0.
    if (op == EffectOp::Close) {
        delete &Get(effect);
        return 1;
    }
    return OxGuard(intptr_t(0), [&] { return Get(effect).Answer(op, index, value, data, option); });
}

intptr_t OxAudioPluginVSTAdapter::Answer(EffectOp op, int32_t index, intptr_t value, void* data, float option)
{
    switch (op) {
    case EffectOp::Open:
        Open();
        return 0;
    case EffectOp::SetSampleRate:
        SetSampleRate(option);
        return 0;
    case EffectOp::SetBlockSize:
        plugin->SetHostBlockSize((int)value);
        return 0;
    case EffectOp::SetMains:
        if (value)
            Resume();
        return 0;

    case EffectOp::GetEditorRect:
        return GetEditorRect((Rect**)data);
    case EffectOp::OpenEditor:
        return OpenEditor((uintptr_t)data);
    case EffectOp::CloseEditor:
        CloseEditor();
        return 0;
    case EffectOp::IdleEditor:
        // Ends the threads of all editor servers, as the host has now proved that it does their
        // work.
        hostServesEditors = true;
        // A change that came up while an editor was being served was put off to here, where the
        // host can be called.
        if (latencyChanged)
            ReportLatency();
        ServeEditor();
        return 0;
    case EffectOp::KeyDown:
    case EffectOp::KeyUp:
        // The two arguments swap their usual parts here: `index` carries the character, and
        // `value` the key's number.
        return editor.ForwardKey(op == EffectOp::KeyDown, (int)value, (char16_t)index);

    case EffectOp::GetProgramName:
        *(char*)data = 0;
        return 0;
    case EffectOp::GetParameterName:
        *(char*)data = 0; // stands when the plug-in fails
        CopyText(data, ParameterTextSize, ShortenName(plugin->GetParameterID(index), ParameterTextSize - 1));
        return 0;
    case EffectOp::GetParameterDisplay:
        *(char*)data = 0;
        CopyText(data, ParameterTextSize, plugin->GetParameterValueName(index));
        return 0;
    case EffectOp::GetParameterLabel:
        *(char*)data = 0;
        CopyText(data, ParameterTextSize, plugin->GetParameterUnitsName(index));
        return 0;
    case EffectOp::CanBeAutomated:
        return index >= 0 && index < effect.parameterCount;

    case EffectOp::ParseParameter:
        return ParseParameter(index, (const char*)data);

    case EffectOp::GetEffectName:
        CopyText(data, EffectNameSize, plugin->GetName());
        return 1;
    case EffectOp::GetProductName:
        CopyText(data, VendorTextSize, plugin->GetName());
        return 1;
    case EffectOp::GetVendorName:
        CopyText(data, VendorTextSize, plugin->GetVendor());
        return 1;
    case EffectOp::GetVendorVersion:
        return 1;
    case EffectOp::GetInterfaceVersion:
        return InterfaceVersion;
    case EffectOp::GetCategory:
        return effect.flags & IsSynth ? CategorySynth : CategoryUnknown;
    case EffectOp::CanDo:
        return CanDo((const char*)data);

    case EffectOp::GetInputProperties:
        return GetPinProperties(plugin->GetInputChannelNames(), index, *(PinProperties*)data);
    case EffectOp::GetOutputProperties:
        return GetPinProperties(plugin->GetOutputChannelNames(), index, *(PinProperties*)data);
    case EffectOp::SetSpeakerArrangement:
        return SetSpeakerArrangement((const Arrangement*)value, (const Arrangement*)data);
    case EffectOp::GetSpeakerArrangement:
        *(Arrangement**)value = nullptr;
        *(Arrangement**)data = nullptr;
        return 0;

    case EffectOp::ProcessEvents:
        // Has a guard of its own so that the host gets its 1 even when an event fails.
        OxGuard([&] { ProcessEvents(*(const EventList*)data); });
        return 1;
    case EffectOp::GetChunk:
        return GetChunk((void**)data);
    case EffectOp::SetChunk:
        // Success in any case: hosts drop a project's whole track otherwise.
        OxGuard([&] {
            OxLoadPluginState(*plugin, data, (int)value, [this](auto& context) { StoreOldValues(context); });
        });
        return 1;
    default:
        return 0;
    }
}

void OxAudioPluginVSTAdapter::Open()
{
    // From here on ReportLatency may call the host. A latency found in the constructor has waited
    // for this.
    opened = true;
    if (latencyChanged)
        ReportLatency();
}

void OxAudioPluginVSTAdapter::SetSampleRate(double rate)
{
    // Written as a negation so that NaN is refused too.
    if (!(rate > 100))
        return;
    plugin->SetSampleRate(rate);
    plugin->InitProcessing();
}

void OxAudioPluginVSTAdapter::Resume()
{
    // Hosts of this interface send events only to plug-ins that ask for them, so this is repeated
    // at each start.
    if (plugin->ReceivesMIDI())
        CallHost(HostOp::WantEvents, 0, 1);
    plugin->InitProcessing();
    plugin->Restart();
}

bool OxAudioPluginVSTAdapter::GetPinProperties(const OxStringList& names, int32_t index,
                                               PinProperties& pin) const
{
    if (index < 0 || index >= names.GetCount())
        return false;
    std::memset(&pin, 0, offsetof(PinProperties, reserved)); // some hosts' records end there
    CopyText(pin.label, sizeof pin.label, names[index]);
    switch (plugin->GetChannelsPerBus()) {
    case 1:
        pin.flags = PinIsActive;
        pin.arrangement = Mono;
        break;
    case 2:
        pin.flags = PinIsActive | PinIsStereo;
        pin.arrangement = Stereo;
        break;
    default:
        pin.flags = PinIsActive | PinUsesArrangement;
        pin.arrangement = Music80;
    }
    return true;
}

int OxAudioPluginVSTAdapter::CanDo(const char* text) const
{
    // Compares whole texts. The answers below are 1 for yes, -1 for no and 0 for a question that
    // isn't known.
    auto isOneOf = [text](std::initializer_list<const char*> texts) {
        return std::any_of(texts.begin(), texts.end(),
                           [text](const char* t) { return !std::strcmp(t, text); });
    };
    if (isOneOf({"receiveVstEvents", "receiveVstEvent", "receiveVstMidiEvents", "receiveVstMidiEvent"}))
        return plugin->ReceivesMIDI() ? 1 : -1;
    if (isOneOf({"sendVstEvents", "sendVstEvent", "sendVstMidiEvents", "sendVstMidiEvent"}))
        return plugin->SendsMIDI() ? 1 : -1;
    if (isOneOf({"plugAsChannelInsert", "canMono", "plugAsSend", "receiveVstTimeInfo"}))
        return 1;
    return isOneOf({"bypass"}) ? -1 : 0;
}

bool OxAudioPluginVSTAdapter::SetSpeakerArrangement(const Arrangement* input, const Arrangement* output)
{
    const OxStringList& inputNames = plugin->GetInputChannelNames();
    const OxStringList& outputNames = plugin->GetOutputChannelNames();
    // Refused only when it exceeds the channels of all buses together. What is accepted is then
    // limited to a single bus: of 6 channels, a plug-in with stereo buses and 8 inputs is asked
    // for 2.
    if ((input && input->channelCount > inputNames.GetCount()) ||
        (output && output->channelCount > outputNames.GetCount()))
        return false;
    int most = plugin->GetChannelsPerBus();
    // -1 stands for a host that said nothing about inputs, unlike 0, which asks for none.
    int inputs = input ? std::clamp(input->channelCount, 0, most) : -1;
    if (inputNames.GetCount() < most)
        inputs = 0;
    int outputs = output ? std::clamp(output->channelCount, 1, most) : 1;
    plugin->SetRequestedChannels(inputs, outputs);
    return true;
}

// What the host still holds of a parameter that the plug-in has moved since; NoValue when they agree.
float OxAudioPluginVSTAdapter::GetOldValue(int index) const
{
    // A value from the loaded project that the host has neither repeated nor replaced yet; it has
    // to survive another save.
    if (expectsOldValues && oldValues[index] != NoValue)
        return oldValues[index];
    bool isOld = pendingValues.IsMoved(index) && !pendingValues.IsKnown(index, plugin->GetHostValue(index));
    return isOld ? pendingValues.GetKnown(index) : NoValue;
}

void OxAudioPluginVSTAdapter::StoreOldValues(const OxStoreContext& context)
{
    // Serves saving and loading alike. Parameter 3 is kept as "P3", and one for which both sides
    // agree has NoValue.
    OxStoreContext values = context.GetSubContext("HostValues");
    for (int i = 0; i < effect.parameterCount; i++) {
        float value = context.IsSaving() ? GetOldValue(i) : NoValue;
        values.Store("P" + OxString::FromInt64(i), value, NoValue);
        if (!context.IsSaving())
            oldValues[i] = value;
    }
    // Set only after all entries are in place, since TakeOldValue relies on them from then on.
    if (!context.IsSaving())
        expectsOldValues = true;
    else if (values.GetItem().GetAttributes().IsEmpty())
        values.GetItem().Delete();
}

// Whether the host has only repeated it.
bool OxAudioPluginVSTAdapter::TakeOldValue(int index, float value)
{
    // The first value after loading uses the entry up, whether it matches or not. If the project
    // says that the host held 0.3 while the plug-in has 0.7, a first 0.3 is taken for a repetition
    // and 0.7 stays. A second 0.3 meets NoValue and is set.
    return expectsOldValues &&
           std::abs(oldValues[index].exchange(NoValue) - value) <= OxAudioPlugin::SameValue;
}

intptr_t OxAudioPluginVSTAdapter::GetChunk(void** data)
{
    // Kept in a member because the host gets a bare pointer, which has to stay valid after this
    // returns. The next save replaces it.
    chunk = OxSavePluginState(*plugin, [this](auto& context) { StoreOldValues(context); });
    *data = (void*)chunk.GetData();
    return chunk.GetSize();
}

// Hosts play automation before each block, also over an edit of which that block is to tell them. Without
// blocks nobody would, and what they set counts.
bool OxAudioPluginVSTAdapter::IsEditAhead(int index) const
{
    constexpr uint64_t LongestBlock = 1000; // milliseconds
    // With the last block at 5000 ms, the edit holds against the host until 5999; from 6000 on the
    // host's value is taken.
    return pendingValues.IsEdited(index) && platform::GetMilliseconds() < lastBlock + LongestBlock;
}

void OxAudioPluginVSTAdapter::SetParameter(Effect* effect, int32_t index, float value)
{
    OxGuard([&] {
        OxAudioPluginVSTAdapter& adapter = Get(effect);
        bool exists = index >= 0 && index < effect->parameterCount;
        // sentParameter catches hosts that answer Automate by setting the same parameter from
        // within the call. NaN has to go before the clamp, which would let it through.
        if (!exists || std::isnan(value) || index == adapter.sentParameter || adapter.IsEditAhead(index))
            return;
        value = std::clamp(value, 0.0f, 1.0f); // automation may overshoot
        adapter.pendingValues.SetKnown(index, value);
        // SetKnown has just cleared the mark, so it is set again: the host still holds something
        // else, and the next save must store that once more.
        if (adapter.TakeOldValue(index, value))
            return adapter.pendingValues.SetMoved(index);
        adapter.pendingValues.SetByHost(*adapter.plugin, index, value);
    });
}

bool OxAudioPluginVSTAdapter::ParseParameter(int32_t index, const char* text)
{
    if (!text) // hosts ask like this whether texts are read at all
        return true;
    double value = plugin->ParseParameterValueName(index, OxString::FromUTF8(text));
    // The plug-in couldn't read the text, and its value stays.
    if (std::isnan(value))
        return false;
    plugin->SetParameter(index, std::clamp(value, 0.0, 1.0), false);
    return true;
}

float OxAudioPluginVSTAdapter::GetParameter(Effect* effect, int32_t index)
{
    return OxGuard(0.0f, [&] {
        OxAudioPluginVSTAdapter& adapter = Get(effect);
        double value = adapter.plugin->GetHostValue(index);
        // What the host has read need not be told to it again, so TellValue passes over it.
        adapter.pendingValues.SetKnown(index, value);
        return (float)value;
    });
}

void OxAudioPluginVSTAdapter::BeginEdit(int index)
{
    if (index < 0 || index >= plugin->GetParameterCount())
        return;
    // The host can't be called from here. The beginning is queued for the blocks, and isHeld
    // remembers that an end has to follow.
    if (!IsGuiThread()) {
        distantEdits[index].isHeld = true;
        return pendingValues.Add(index, OxPendingValues::Edited);
    }
    // The host hears of one beginning, however often controls report it.
    if (openEdits.IndexOf(index) >= 0)
        return;
    openEdits.Add(index);
    CallHost(HostOp::BeginEdit, index);
}

void OxAudioPluginVSTAdapter::SendAutomation(int index, double value)
{
    if (index < 0 || index >= plugin->GetParameterCount())
        return;
    if (!IsGuiThread()) {
        // Queued before the value is restored: from then on IsEditAhead turns the host's
        // automation away, which could otherwise write over it again.
        pendingValues.Add(index, OxPendingValues::Changed | OxPendingValues::Edited);
        return (void)pendingValues.RestoreEdit(*plugin, index);
    }
    // Inside an open edit only the value is sent; without one it gets a beginning and an end
    // around it.
    openEdits.IndexOf(index) >= 0 ? Automate(index, value) : AutomateAsEdit(index, value);
}

void OxAudioPluginVSTAdapter::EndEdit(int index)
{
    if (index < 0 || index >= plugin->GetParameterCount())
        return;
    // The exchange lets one caller alone queue the end, even when CloseEditor and another thread
    // come here together.
    if (distantEdits[index].isHeld.exchange(false))
        pendingValues.Add(index, OxPendingValues::Edited);
    int place = IsGuiThread() ? openEdits.IndexOf(index) : -1;
    if (place < 0)
        return;
    openEdits.RemoveAt(place);
    CallHost(HostOp::EndEdit, index);
}

bool OxAudioPluginVSTAdapter::OpenEditor(uintptr_t hostWindow)
{
    if (!editor.Open(hostWindow))
        return false;
    if (!hostServesEditors)
        editorServer.Set(new EditorServer(*this));
    return true;
}

void OxAudioPluginVSTAdapter::ServeEditor()
{
    // Comes before the editor is served, and waits while the user drags. In the server's thread
    // the values are queued instead of told directly.
    if (!OxHostedEditor::IsDragging())
        TellMovedValues();
    editor.Serve(); // another thread may close the plug-in when this is done
}

void OxAudioPluginVSTAdapter::CloseEditor()
{
    // The server has to be gone before the window closes. Edits are ended after that, so that no
    // control can begin another, and the moved values follow last.
    editorServer.Release();
    editor.Close();
    for (int i = 0; i < effect.parameterCount; i++) // the user was dragging
        EndEdit(i);
    TellMovedValues();
}

void OxAudioPluginVSTAdapter::SendAllValues()
{
    for (int i = 0; i < effect.parameterCount; i++)
        TellValue(i);
}

void OxAudioPluginVSTAdapter::TellValue(int index)
{
    double value = plugin->GetHostValue(index);
    if (pendingValues.IsKnown(index, value))
        return;
    if (IsGuiThread())
        Automate(index, value);
    else
        SendValue(index);
}

void OxAudioPluginVSTAdapter::SendMovedValue(int index)
{
    pendingValues.SetMoved(index);
    // A serving thread holds the windows' lock, which guards the list. Other threads only leave
    // the mark that GetOldValue reads when a project is saved.
    if (OxHostedEditor::IsServing() && movedValues.IndexOf(index) < 0)
        movedValues.Add(index);
}

// Some hosts read all values when they are asked to. Others keep what they are told, and would bring that
// back with the project. Those that know their position, but never say that they read automation, also record
// it while they play, and ramp from each such value to the next.
void OxAudioPluginVSTAdapter::TellMovedValues()
{
    OxList<int> moved; // hosts may come back here meanwhile
    // The lock is held just for the swap and not while the host is called. If another thread has
    // it, the list stays for the next time.
    if (OxEditorAccess windowsHeld(0); windowsHeld)
        std::swap(moved, movedValues);
    if (moved.IsEmpty())
        return;
    // A host that reads its values in this call makes them known through GetParameter, and
    // TellValue then has nothing left to send.
    if (IsGuiThread())
        CallHost(HostOp::UpdateDisplay);
    if (recordsTargets)
        return;
    for (int index : moved)
        TellValue(index);
}

void OxAudioPluginVSTAdapter::WriteAutomation(int index, bool on)
{
    if (!on)
        return EndEdit(index);
    // The current value follows the beginning at once, so that the host has a starting point even
    // if nothing moves.
    BeginEdit(index);
    SendAutomation(index, plugin->GetParameter(index));
}

bool OxAudioPluginVSTAdapter::IsGuiThread() const
{
    return platform::GetCurrentThreadId() == guiThread;
}

void OxAudioPluginVSTAdapter::Automate(int index, double value)
{
    // All three are set before the call, because the host may come back from within it. The old
    // value goes since the host is now given the current one.
    sentParameter = index;
    pendingValues.SetKnown(index, value);
    oldValues[index] = NoValue;
    CallHost(HostOp::Automate, index, 0, nullptr, (float)value);
    sentParameter = -1;
}

// A click, which has no beginning and end of its own.
void OxAudioPluginVSTAdapter::AutomateAsEdit(int index, double value)
{
    CallHost(HostOp::BeginEdit, index);
    Automate(index, value);
    CallHost(HostOp::EndEdit, index);
}

void OxAudioPluginVSTAdapter::ReportLatency()
{
    OxGuard([&] {
        effect.latency = plugin->GetLatency();
        // Before Open only a latency above 0 is worth telling later. Afterwards it is told at
        // once, except within an editor's handler, where the host might wait for a thread that
        // waits for the windows.
        latencyChanged = opened ? OxHostedEditor::IsServing() : effect.latency > 0;
        if (opened && !latencyChanged)
            CallHost(HostOp::IoChanged);
    });
}

// Hosts ask before they open the editor, and after.
bool OxAudioPluginVSTAdapter::GetEditorRect(Rect** rect)
{
    OxHostedEditor::Size size;
    if (!editor.GetSize(size))
        return false;
    // Height comes before width: an editor of 800 by 600 gives {0, 0, 600, 800}.
    editorRect = {0, 0, (int16_t)size.y, (int16_t)size.x};
    *rect = &editorRect;
    return true;
}

bool OxAudioPluginVSTAdapter::ChangeEditorSize(int width, int height)
{
    if (!editor.IsOpen())
        return false;
    // editorRect changes only when the host agrees, so after a refusal it still has the last size
    // that the host knows, and the editor goes back to that.
    if (CallHost(HostOp::SizeWindow, width, height)) {
        editorRect = {0, 0, (int16_t)height, (int16_t)width};
        return true;
    }
    // What lies outside of the host's window is out of reach.
    editor.SetSize({editorRect.right, editorRect.bottom});
    return false;
}

} // namespace Vst2
