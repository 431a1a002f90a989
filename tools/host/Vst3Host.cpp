/*
 * Loads a VST3 effect from a bundle, feeds it audio, MIDI and parameter values, and embeds its X11
 * editor. The module wrapper finds the factory and creates the effect, which the host then queries
 * for its processor and controller sides. SetUp has to run before Process, since it activates the
 * effect and sets the sample rate that the timing maths divides by. New values go to the
 * controller at once and into a locked queue, which Process or ApplyValues drains into the change
 * list for the processor. Editor calls share one cached view, and its frame passes the effect's
 * timers and descriptors to the caller's event loop.
 */
#include "host/Vst3Host.h"

#include <cmath>
#include <cstring>
#include <stdexcept>

using namespace Vst3;

Vst3Module::Vst3Module(const std::string& bundle) : library(Library::GetBundleBinary(bundle))
{
    library.Get<ExitFunction>("ModuleExit");
    if (!library.Get<EntryFunction>("ModuleEntry")(library.GetHandle()))
        throw std::runtime_error("The module refused to start.");
    factory.Take(library.Get<FactoryFunction>("GetPluginFactory")());
    if (!factory)
        throw std::runtime_error("The module has no factory.");
}

Vst3Module::~Vst3Module()
{
    // The factory's code lives in the library, so it is released before ModuleExit. The library
    // member itself is destroyed only after this body, so the exit function can still be called.
    factory.Take(nullptr);
    library.Get<ExitFunction>("ModuleExit")();
}

// Returns the first class whose category matches, so later effects in the same module are not
// reachable. Classes whose info can't be read are skipped.
ClassInfo Vst3Module::GetEffectClass() const
{
    for (int i = 0; i < factory->countClasses(); i++) {
        ClassInfo info = {};
        if (factory->getClassInfo(i, &info) == Ok && std::strcmp(info.category, ModuleCategory) == 0)
            return info;
    }
    throw std::runtime_error("The module has no effect.");
}

Reference<IComponent> Vst3Module::Create() const
{
    Reference<IComponent> component;
    void* object = nullptr;
    if (factory->createInstance(GetEffectClass().id, IComponent::IID, &object) != Ok || !object)
        throw std::runtime_error("The effect can't be created.");
    // createInstance hands over a reference the caller owns, hence Take.
    component.Take((IComponent*)object);
    return component;
}

// The component is made from the module, so the module must be declared before it in the class;
// that order also destroys the component first.
Vst3Host::Vst3Host(const std::string& bundle) : module(bundle), component(module.Create())
{
    name = module.GetEffectClass().name;
    FactoryInfo info = {};
    module.GetFactory()->getFactoryInfo(&info);
    vendor = info.vendor;

    if (component->initialize(&application) != Ok)
        throw std::runtime_error("The effect can't be initialised.");
    if (!processor.Query(component.Get()) || !controller.Query(component.Get()))
        throw std::runtime_error("Only effects whose processor and controller are one object can be loaded.");
    // Optional, unlike the two interfaces above: without it AddMidi drops controllers and pitch
    // bend but still sends notes.
    mapping.Query(component.Get());
    controller->setComponentHandler(&handler);
    // The controller starts from the component's current state, so that the parameter values it
    // shows agree with the processor.
    ByteStream state(SaveState());
    controller->setComponentState(&state);
    ReadParameters();
    // Room for at least 65536 values is set aside here because SetValue never lets the queue grow
    // past its capacity.
    waiting.reserve(65536);

    context.tempo = 120;
    context.numerator = context.denominator = 4;
    // Gives channel counts before the first SetUp. Side chains are off at this point; SetUp
    // connects the buses again with the caller's choice.
    ConnectBuses(Input, inputBuses, false, inputCount);
    ConnectBuses(Output, outputBuses, false, outputCount);
}

Vst3Host::~Vst3Host()
{
    if (!controller)
        return;
    // Teardown runs from the outside in: editor, view, processing, handler, and terminate last,
    // because the earlier steps still call into the effect.
    CloseEditor();
    view.Take(nullptr);
    Stop();
    controller->setComponentHandler(nullptr);
    component->terminate();
}

// Appends in the controller's index order without clearing, so a second call would list every
// parameter twice.
void Vst3Host::ReadParameters()
{
    for (int i = 0; i < controller->getParameterCount(); i++) {
        ParameterInfo info = {};
        if (controller->getParameterInfo(i, info) != Ok)
            throw std::runtime_error("The effect does not tell its parameters.");
        parameters.push_back({info.id, ToUTF8(info.title), ToUTF8(info.units), info.stepCount,
                              info.defaultValue, bool(info.flags & CanAutomate),
                              bool(info.flags & IsBypass)});
    }
}

// Undoes the end of SetUp in reverse order. The flag makes repeated calls harmless, which lets
// SetUp and the destructor call it unconditionally.
void Vst3Host::Stop()
{
    if (!running)
        return;
    processor->setProcessing(0);
    component->setActive(0);
    running = false;
}

// Refills the bus list and sets channels to the sum over active buses. An inactive bus keeps its
// entry with 0 channels, so that indices still match the effect's: a stereo main bus with an
// unused side chain gives entries of 2 and 0, and a total of 2.
void Vst3Host::ConnectBuses(int direction, std::vector<AudioBusBuffers>& buses, bool sideChain, int& channels)
{
    buses.clear();
    channels = 0;
    for (int i = 0; i < component->getBusCount(AudioMedia, direction); i++) {
        BusInfo info = {};
        component->getBusInfo(AudioMedia, direction, i, info);
        bool active = info.type == MainBus || sideChain;
        component->activateBus(AudioMedia, direction, i, active);
        buses.push_back({active ? info.channelCount : 0, 0, nullptr});
        channels += buses.back().channelCount;
    }
    for (int i = 0; i < component->getBusCount(EventMedia, direction); i++)
        component->activateBus(EventMedia, direction, i, 1);
}

void Vst3Host::SetUp(double sampleRate, int maxFrames, bool sideChain)
{
    // Buses and the processing setup may only change while the effect is inactive. If the setup is
    // refused below, the host stays stopped.
    Stop();
    ConnectBuses(Input, inputBuses, sideChain, inputCount);
    ConnectBuses(Output, outputBuses, sideChain, outputCount);
    ProcessSetup setup = {Realtime, Sample32, maxFrames, sampleRate};
    if (processor->setupProcessing(setup) != Ok)
        throw std::runtime_error("The effect refused " + std::to_string(sampleRate) + " Hz.");
    component->setActive(1);
    processor->setProcessing(1);
    running = true;
    context.sampleRate = sampleRate;
    context.projectSamples = context.continuousSamples = 0;
}

void Vst3Host::Process(float** inputs, float** outputs, int frames, std::span<const MidiMessage> midi)
{
    // The flat pointer array is shared out in bus order, so the caller must pass at least
    // inputCount input and outputCount output pointers. With buses of 2 and 1 channels, the first
    // starts at pointer 0 and the second at pointer 2.
    for (AudioBusBuffers& bus : inputBuses) {
        bus.silence = 0;
        bus.channels = bus.channelCount ? inputs : nullptr;
        inputs += bus.channelCount;
    }
    for (AudioBusBuffers& bus : outputBuses) {
        bus.silence = 0;
        bus.channels = bus.channelCount ? outputs : nullptr;
        outputs += bus.channelCount;
    }
    changes.Clear();
    events.Clear();
    TakeChanges();
    AddMidi(midi);

    context.state = Playing | QuartersValid | TempoValid | BarStartValid | TimeSignatureValid;
    // At 48000 Hz and a tempo of 120, sample 120000 is 2.5 seconds, or 5 quarters.
    context.quarters = (double)context.projectSamples / context.sampleRate * context.tempo / 60;
    // A bar is four quarters here, which holds only for the 4/4 set in the constructor. 5 quarters
    // give a bar start of 4.
    context.barStart = context.quarters - std::fmod(context.quarters, 4);
    ProcessData data = {};
    data.frames = frames;
    data.inputCount = (int)inputBuses.size();
    data.outputCount = (int)outputBuses.size();
    data.inputs = inputBuses.data();
    data.outputs = outputBuses.data();
    data.inputChanges = &changes;
    data.inputEvents = &events;
    data.context = &context;
    // The optional callbacks sit directly around the process call, so the preparation above falls
    // outside them.
    if (beforeBlock)
        beforeBlock();
    processor->process(data);
    if (afterBlock)
        afterBlock();
    // Advanced after the call, so the effect sees the position of the block's first sample.
    context.projectSamples += frames;
    context.continuousSamples += frames;
}

void Vst3Host::SetValue(uint32_t id, double value)
{
    controller->setParamNormalized(id, value);
    std::lock_guard guard(waitingLock);
    // When the queue is full the value is dropped for the processor, though the controller already
    // has it. This keeps emplace_back from reallocating while the lock is held.
    if (waiting.size() < waiting.capacity())
        waiting.emplace_back(id, value);
}

void Vst3Host::TakeChanges()
{
    // Never waits for SetValue: if the lock is taken, the values stay queued for a later call.
    std::unique_lock guard(waitingLock, std::try_to_lock);
    if (!guard)
        return;
    for (const auto& [id, value] : waiting)
        changes.Add(id, value);
    waiting.clear();
}

// Values reach the processor by `process` only: hosts send blocks without samples while nothing plays.
void Vst3Host::ApplyValues()
{
    changes.Clear();
    TakeChanges();
    ProcessData data = {};
    data.inputChanges = &changes;
    processor->process(data);
}

void Vst3Host::AddMidi(std::span<const MidiMessage> midi)
{
    for (const MidiMessage& message : midi) {
        // The low four bits of the status are the channel and the high four the kind: 0x92 is a
        // note-on for channel 2, counted from 0. Kinds without a case are ignored.
        auto [status, first, second] = message.bytes;
        int16_t channel = status & 0x0F;
        uint32_t id;
        Event event = {};
        event.sampleOffset = message.offset;
        switch (status >> 4) {
        case 0x9:
            event.type = NoteOnEvent;
            event.noteOn = {channel, first, 0, second / 127.f, 0, -1};
            events.addEvent(event);
            break;
        case 0x8:
            event.type = NoteOffEvent;
            event.noteOff = {channel, first, second / 127.f, -1, 0};
            events.addEvent(event);
            break;
        case 0xB:
            if (mapping && mapping->getMidiControllerAssignment(0, channel, first, id) == Ok)
                changes.Add(id, second / 127., message.offset);
            break;
        case 0xE:
            if (mapping && mapping->getMidiControllerAssignment(0, channel, PitchBend, id) == Ok)
                changes.Add(id, (first | second << 7) / 16383., message.offset);
            break;
        }
    }
}

Result Vst3Host::Handler::performEdit(uint32_t id, double value)
{
    host.controller->getParamNormalized(id);
    host.SetValue(id, value);
    return Ok;
}

std::string Vst3Host::GetText(uint32_t id, double value)
{
    Text128 text = {};
    controller->getParamStringByValue(id, value, text);
    // Ends the text even if the effect filled all 128 characters.
    text[127] = 0;
    return ToUTF8(text);
}

std::optional<double> Vst3Host::ParseText(uint32_t id, const std::string& text)
{
    std::u16string wide = FromUTF8(text);
    // Cuts long text and pads short text with zeros, so the effect gets a buffer of 128 characters
    // including the terminator.
    wide.resize(127);
    double value = 0;
    if (controller->getParamValueByString(id, wide.data(), value) != Ok)
        return {};
    return value;
}

std::vector<uint8_t> Vst3Host::SaveState()
{
    ByteStream stream;
    if (component->getState(&stream) != Ok)
        throw std::runtime_error("The effect can't save its state.");
    return stream.bytes;
}

// One object gets its state twice, as component and as controller.
void Vst3Host::LoadState(const std::vector<uint8_t>& state)
{
    // Reading moves a stream's position, so each call gets its own copy that starts at the
    // beginning.
    ByteStream first(state), second(state), third(state);
    if (component->setState(&first) != Ok)
        throw std::runtime_error("The effect refused the state.");
    controller->setComponentState(&second);
    controller->setControllerState(&third);
}

// Editor

IPlugView* Vst3Host::GetView()
{
    if (!view)
        view.Take(controller->createView(EditorView));
    if (view && view->isPlatformTypeSupported(X11Window) != Ok)
        view.Take(nullptr);
    return view.Get();
}

Host::EditorSize Vst3Host::GetEditorSize()
{
    Rect size = {};
    if (!GetView() || view->getSize(&size) != Ok)
        return {};
    return {size.right - size.left, size.bottom - size.top};
}

bool Vst3Host::OpenEditor(uintptr_t window, EventLoop& loop)
{
    if (!GetView())
        return false;
    // Set before the frame is handed over, since the effect may ask it for the run loop and
    // register handlers during setFrame or attached. The loop has to outlive the open editor.
    frame.loop.events = &loop;
    view->setFrame(&frame);
    isEditorOpen = view->attached((void*)window, X11Window) == Ok;
    return isEditorOpen;
}

void Vst3Host::ResizeEditor(EditorSize size)
{
    Rect rect = {0, 0, size.width, size.height};
    // The effect may adjust the rectangle in the check, and onSize then gets the adjusted one.
    if (isEditorOpen && view->checkSizeConstraint(&rect) == Ok)
        view->onSize(&rect);
}

void Vst3Host::CloseEditor()
{
    if (!isEditorOpen)
        return;
    // Cleared first, so that a ResizeEditor call arriving during removal does nothing.
    isEditorOpen = false;
    view->setFrame(nullptr); // some hosts do that first
    view->removed();
    view.Take(nullptr);
}

Result Vst3Host::Frame::queryInterface(const Id& id, void** object)
{
    // On Linux, effects ask the frame for the run loop, which is a separate object here.
    return id == IRunLoop::IID ? loop.queryInterface(id, object) : HostObject::queryInterface(id, object);
}

Result Vst3Host::Frame::resizeView(IPlugView* view, Rect* size)
{
    if (!host.onEditorResized)
        return False;
    // The window is resized before the view is told its new size. Without a callback the request
    // is refused and the view is left alone.
    host.onEditorResized({size->right - size->left, size->bottom - size->top});
    return view->onSize(size);
}

Result Vst3Host::Frame::Loop::registerEventHandler(IEventHandler* handler, int descriptor)
{
    // The handler's address is the key that Forget later uses. The callback holds the bare
    // pointer, so the effect must unregister a handler before destroying it; timers work the same
    // way.
    events->Watch(handler, descriptor, [=] { handler->onFDIsSet(descriptor); });
    return Ok;
}

Result Vst3Host::Frame::Loop::unregisterEventHandler(IEventHandler* handler)
{
    events->Forget(handler);
    return Ok;
}

Result Vst3Host::Frame::Loop::registerTimer(ITimerHandler* handler, uint64_t milliseconds)
{
    events->Repeat(handler, (int)milliseconds, [=] { handler->onTimer(); });
    return Ok;
}

Result Vst3Host::Frame::Loop::unregisterTimer(ITimerHandler* handler)
{
    events->Forget(handler);
    return Ok;
}
