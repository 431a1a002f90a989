/*
 * Drives a VST 2.4 plug-in through the one function its effect offers for most calls, and answers
 * what the plug-in asks in return. The constructor opens the effect and reads its names, channels
 * and parameters once. SetUp must come before Process, and Process keeps the time that the plug-in
 * may ask for during a block. Answer is static and finds its host through the first field that the
 * effect keeps for hosts.
 */
#include "host/Vst2Host.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

using namespace Vst2;

Vst2Host::Vst2Host(const std::string& path) : library(path)
{
    auto entry = library.Find<EntryFunction>("VSTPluginMain");
    if (!entry)
        entry = library.Get<EntryFunction>("main");
    // The plug-in calls Answer already in here, before the effect is known, so Answer must do
    // without a host.
    effect = entry(Answer);
    if (!effect || effect->magic != Magic)
        throw std::runtime_error("The plug-in refused to start.");

    time.sampleRate = 44100;
    time.tempo = 120;
    time.numerator = time.denominator = 4;
    // Set before Open, during which the plug-in may ask for the time or the sample rate.
    effect->hostData[0] = (intptr_t)this;
    Call(EffectOp::Open);
    name = GetCallText(EffectOp::GetEffectName);
    vendor = GetCallText(EffectOp::GetVendorName);
    inputCount = effect->inputCount;
    outputCount = effect->outputCount;
    for (int i = 0; i < effect->parameterCount; i++) {
        Parameter parameter;
        parameter.id = i;
        parameter.name = GetCallText(EffectOp::GetParameterName, i);
        parameter.units = GetCallText(EffectOp::GetParameterLabel, i);
        // The interface has no call for defaults, so the value right after opening is taken for
        // it.
        parameter.defaultValue = GetValue(i);
        parameter.automatable = Call(EffectOp::CanBeAutomated, i);
        parameters.push_back(parameter);
    }
}

// The editor goes first, then the processing, then the effect. The library is a member and is
// released after this body, when no more calls are made.
Vst2Host::~Vst2Host()
{
    CloseEditor();
    Stop();
    Call(EffectOp::Close);
}

// Switches off just what SetUp switched on, so it can be called at any time, also twice.
void Vst2Host::Stop()
{
    if (running)
        Call(EffectOp::SetMains, 0, 0);
    running = false;
}

void Vst2Host::SetUp(double sampleRate, int maxFrames, bool)
{
    // The rate and the block size are told while the effect is off, and SetMains comes last.
    Stop();
    time.sampleRate = sampleRate;
    time.samplePosition = 0;
    Call(EffectOp::SetSampleRate, 0, 0, nullptr, (float)sampleRate);
    Call(EffectOp::SetBlockSize, 0, maxFrames);
    Call(EffectOp::SetMains, 0, 1);
    running = true;
}

void Vst2Host::Process(float** inputs, float** outputs, int frames, std::span<const MidiMessage> midi)
{
    // At 48000 Hz and a tempo of 120, position 72000 is 1.5 s or 3 quarters.
    time.quarters = time.samplePosition / time.sampleRate * time.tempo / 60;
    // The start of the 4/4 bar: 9.5 quarters lie in the bar that began at 8.
    time.barStart = time.quarters - std::fmod(time.quarters, 4);
    if (beforeBlock)
        beforeBlock();
    // Events go out directly before the block whose frames their offsets count.
    if (!midi.empty())
        SendMidi(midi);
    effect->processReplacing(effect, inputs, outputs, frames);
    if (afterBlock)
        afterBlock();
    // Moved on after the block, so that a question for the time during it gets its start.
    time.samplePosition += frames;
}

// Builds the list of the interface on the stack, so it is gone after the call and the plug-in has
// to copy what it wants to keep. Messages beyond the first 256 are left out.
void Vst2Host::SendMidi(std::span<const MidiMessage> midi)
{
    constexpr size_t Most = 256;
    struct {
        int32_t count = 0;
        intptr_t reserved = 0;
        MidiEvent* pointers[Most];
    } list;
    MidiEvent events[Most];
    for (const MidiMessage& message : midi.first(std::min(midi.size(), Most))) {
        MidiEvent& event = events[list.count];
        event.frameOffset = message.offset;
        std::memcpy(event.bytes, message.bytes, 3);
        list.pointers[list.count++] = &event;
    }
    Call(EffectOp::ProcessEvents, 0, 0, &list);
}

void Vst2Host::SetValue(uint32_t id, double value)
{
    effect->setParameter(effect, (int32_t)id, (float)value);
}

std::string Vst2Host::GetCallText(EffectOp op, int index) const
{
    char text[256] = {}; // more than any limit, for the plug-ins that know none
    Call(op, index, 0, text);
    return std::string(text, strnlen(text, sizeof text));
}

// The interface knows the texts of current values only.
std::string Vst2Host::GetText(uint32_t id, double value)
{
    // The effect really takes the other value for a moment, so a block played meanwhile in another
    // thread can hear it.
    double before = GetValue(id);
    if (value != before)
        SetValue(id, value);
    std::string text = GetCallText(EffectOp::GetParameterDisplay, (int)id);
    if (value != before)
        SetValue(id, before);
    return text;
}

std::optional<double> Vst2Host::ParseText(uint32_t id, const std::string& text)
{
    double before = GetValue(id);
    // The call sets the parameter instead of returning a number. The result is therefore read back
    // and the old value restored. A refused text gives nothing.
    if (!Call(EffectOp::ParseParameter, (int)id, 0, (void*)text.c_str()))
        return {};
    double value = GetValue(id);
    SetValue(id, before);
    return value;
}

std::vector<uint8_t> Vst2Host::SaveState()
{
    uint8_t* bytes = nullptr;
    intptr_t size = Call(EffectOp::GetChunk, 0, 0, &bytes);
    // The bytes belong to the plug-in, so they are copied at once. No chunk or an empty one gives
    // an empty state.
    return bytes && size > 0 ? std::vector<uint8_t>(bytes, bytes + size) : std::vector<uint8_t>();
}

void Vst2Host::LoadState(const std::vector<uint8_t>& state)
{
    std::vector<uint8_t> lent = state; // exactly as long as told, and gone after the call
    Call(EffectOp::SetChunk, 0, (intptr_t)lent.size(), lent.data());
}

Host::EditorSize Vst2Host::GetEditorSize()
{
    Rect* rect = nullptr;
    if (!(effect->flags & HasEditor) || !Call(EffectOp::GetEditorRect, 0, 0, &rect) || !rect)
        return {};
    return {rect->right - rect->left, rect->bottom - rect->top};
}

bool Vst2Host::OpenEditor(uintptr_t window, EventLoop& loop)
{
    constexpr int Period = 10; // milliseconds
    if (!Call(EffectOp::OpenEditor, 0, 0, (void*)window))
        return false;
    editorLoop = &loop;
    // The plug-in's editor gets its idle calls from the loop, so they stop while nobody serves it.
    loop.Repeat(this, Period, [this] { Call(EffectOp::IdleEditor); });
    return true;
}

void Vst2Host::CloseEditor()
{
    if (!editorLoop)
        return;
    // The idle calls end before the editor does, so that none reaches a closed one. A second
    // CloseEditor returns early, as editorLoop is null by then.
    editorLoop->Forget(this);
    editorLoop = nullptr;
    Call(EffectOp::CloseEditor);
}

intptr_t Vst2Host::Answer(Effect* effect, HostOp op, int32_t index, intptr_t value, void* data, float)
{
    // Without an effect, or before the constructor has set the field, there is no host. Questions
    // that need one are then answered by 0.
    auto* host = effect ? (Vst2Host*)effect->hostData[0] : nullptr;
    switch (op) {
    case HostOp::GetVersion:
        return InterfaceVersion;
    case HostOp::GetTime:
        if (!host)
            return 0;
        host->time.flags = TransportPlaying | QuartersValid | TempoValid | BarsValid | TimeSignatureValid;
        // Points into the host itself, so it is valid as long as the host and changes with the
        // next block.
        return (intptr_t)&host->time;
    case HostOp::GetSampleRate:
        return host ? (intptr_t)host->time.sampleRate : 0;
    case HostOp::GetVendorName:
    case HostOp::GetProductName:
        std::strcpy((char*)data, "host");
        return 1;
    case HostOp::SizeWindow:
        if (!host || !host->onEditorResized)
            return 0;
        // The width comes as index and the height as value.
        host->onEditorResized({index, (int)value});
        return 1;
    case HostOp::WantEvents:
    case HostOp::IoChanged:
    case HostOp::UpdateDisplay:
        return 1;
    default:
        return 0;
    }
}
