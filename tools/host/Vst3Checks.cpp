/*
 * Checks what is particular to VST3: the factory, the counting of references, the life of an
 * instance and the odd blocks, changes, events and streams that hosts send. RunVst3Checks loads
 * the module anew for each check, and most of them make a Vst3Instance from it. The host's own
 * objects count their references as well, and a count back at 1 shows that the plug-in has let go.
 * Where no answer is compared, the check is passed by surviving.
 */
#include "host/Checks.h"
#include "host/Vst3Instance.h"

#include <cmath>
#include <cstring>
#include <set>

using namespace Vst3;

namespace {

const char* const mediaNames[] = {"audio", "event"};

// Media and direction serve as indices here, with 0 for audio and for input. GetBusName(1, 0, 0)
// gives "event input 0".
std::string GetBusName(int media, int direction, int index)
{
    return std::string(mediaNames[media]) + (direction ? " output " : " input ") + std::to_string(index);
}

// Collects all buses and checks the record of each on the way, so the checks that use it for a
// count repeat this too.
std::vector<BusInfo> GetBuses(IComponent& component)
{
    std::vector<BusInfo> buses;
    for (int media : {AudioMedia, EventMedia})
        for (int direction : {Input, Output})
            for (int i = 0; i < component.getBusCount(media, direction); i++) {
                BusInfo info, again;
                std::memset((void*)&info, 0, sizeof info);
                // The two records start with different bytes. A field that the plug-in doesn't
                // write keeps them and makes the comparison fail.
                std::memset((void*)&again, 0xFF, sizeof again);
                std::string name = GetBusName(media, direction, i);
                Expect(component.getBusInfo(media, direction, i, info) == Ok, name + " is not reported");
                component.getBusInfo(media, direction, i, again);
                Expect(!std::memcmp(&info, &again, sizeof info), name + " is reported differently each time");
                Expect(info.name[0] && info.media == media && info.direction == direction,
                       name + " is reported wrongly");
                buses.push_back(info);
            }
    return buses;
}

std::string CheckFactory(const Vst3Module& module)
{
    IPluginFactory* factory = module.GetFactory();
    Reference<IPluginFactory> again;
    // The call hands over a reference of its own, which Take keeps without counting again.
    again.Take(module.GetLibrary().Get<FactoryFunction>("GetPluginFactory")());
    Expect(again.Get() == factory, "there are two factories");
    FactoryInfo info = {};
    Expect(factory->getFactoryInfo(&info) == Ok && info.vendor[0], "the factory has no vendor");

    Reference<IPluginFactory3> newest;
    Expect(newest.Query(factory), "the newest form of class data is missing");
    HostApplication application;
    newest->setHostContext(&application);
    newest->setHostContext(nullptr);
    // The application lives on the stack and holds one reference to itself. More than one means
    // that setting the context to null didn't release it.
    Expect(application.references == 1, "the host's context isn't released");
    for (int i = 0; i < factory->countClasses(); i++) {
        ClassInfo first = {};
        ClassInfo2 second = {};
        ClassInfoW wide = {};
        Expect(factory->getClassInfo(i, &first) == Ok && newest->getClassInfo2(i, &second) == Ok &&
                   newest->getClassInfoUnicode(i, &wide) == Ok,
               "a class is not reported");
        // ClassInfo2 begins with the same fields as ClassInfo, so the bytes of the first form can
        // be compared with the start of the second. The wide form is compared field by field after
        // conversion.
        Expect(!std::memcmp(&first, &second, sizeof first) && first.id == wide.id &&
                   ToUTF8(wide.name) == first.name && ToUTF8(wide.version) == second.version &&
                   ToUTF8(wide.vendor) == second.vendor &&
                   !std::strcmp(wide.subcategories, second.subcategories),
               "the forms of class data differ");
        Expect(first.cardinality == ManyInstances && first.name[0] && second.vendor[0] &&
                   second.sdkVersion[0],
               "class data is missing");
    }
    ClassInfo beyond = {};
    Expect(factory->getClassInfo(factory->countClasses(), &beyond) != Ok,
           "a class beyond the last is reported");
    // Starts as a valid address, so that a plug-in which refuses but doesn't set the pointer to
    // null is noticed.
    void* object = &beyond;
    Expect(factory->createInstance(Id(1, 2, 3, 4), IComponent::IID, &object) != Ok && !object,
           "an unknown class is created");
    object = &beyond;
    Expect(factory->createInstance(module.GetEffectClass().id, Id(1, 2, 3, 4), &object) != Ok && !object,
           "an unknown interface is created");
    return "";
}

// Enters three more times and leaves as often, while the module itself stays entered. The instance
// made afterwards shows that the further exits didn't tear down what it needs.
std::string CheckReentry(const Vst3Module& module)
{
    const Library& library = module.GetLibrary();
    for (int i = 0; i < 3; i++)
        Expect(library.Get<EntryFunction>("ModuleEntry")(library.GetHandle()),
               "a further ModuleEntry is refused");
    for (int i = 0; i < 3; i++)
        Expect(library.Get<ExitFunction>("ModuleExit")(), "ModuleExit fails");
    Vst3Instance instance(module);
    return "";
}

std::string CheckIdentity(const Vst3Module& module)
{
    Vst3Instance instance(module);
    // addRef returns the new count. The same call at the end must give the same number once all
    // references taken in between are returned.
    uint32_t before = instance.component->addRef();
    instance.component->release();
    Reference<FUnknown> first, other;
    // By the rules of such interfaces, asking any of them for FUnknown gives the same pointer if
    // one object stands behind them.
    Expect(first.Query(instance.component.Get()) && other.Query(instance.controller.Get()) &&
               first.Get() == other.Get(),
           "one object has two identities");
    for (const Id& id : {IPluginBase::IID, IComponent::IID, IAudioProcessor::IID, IEditController::IID,
                         IConnectionPoint::IID}) {
        void* object = nullptr;
        // Both interfaces must lead to all the others. Each pointer gained counts as a reference
        // and is released at once.
        for (FUnknown* from : {(FUnknown*)instance.component.Get(), (FUnknown*)instance.controller.Get()}) {
            Expect(from->queryInterface(id, &object) == Ok && object, "an interface is missing");
            ((FUnknown*)object)->release();
        }
    }
    // Not null at first, so that the plug-in has to clear it.
    void* object = &object;
    Expect(first->queryInterface(Id(1, 2, 3, 4), &object) == NoInterface && !object,
           "an unknown interface is given");
    // Both references are given up first, or the count below would be too high by two.
    first.Set(nullptr);
    other.Set(nullptr);
    Expect(instance.component->addRef() == before, "references are lost or kept");
    instance.component->release();
    Id controllerClass;
    // The controller is the same object as the component, so there is no class to name for it.
    Expect(instance.component->getControllerClassId(controllerClass) != Ok,
           "a separate controller is reported");
    return "";
}

std::string CheckCycles(const Vst3Module& module)
{
    Vst3Instance instance(module);
    size_t buses = GetBuses(*instance.component.Get()).size();
    int parameters = instance.controller->getParameterCount();
    std::vector<uint8_t> state = instance.Save();
    // A host that takes the controller for an object of its own initialises it as well. One
    // terminate has to be enough afterwards, as the loop begins with it.
    Expect(instance.controller->initialize(&instance.application) == Ok, "the controller's initialize fails");
    for (int i = 0; i < 5; i++) {
        Expect(instance.component->terminate() == Ok, "terminate fails");
        Expect(instance.component->initialize(&instance.application) == Ok,
               "initialize fails after terminate");
        Expect(GetBuses(*instance.component.Get()).size() == buses, "the number of buses changes");
        Expect(instance.controller->getParameterCount() == parameters, "the number of parameters changes");
        // Each round also plays a block, since a second initialize could succeed and still leave
        // something unprepared.
        instance.Start();
        Vst3Block(instance).Play();
        instance.Stop();
    }
    // The state is compared byte by byte with that from before the five rounds.
    Expect(instance.Save() == state, "the settings are lost");
    instance.component->terminate();
    // The instance still exists here, so terminate itself must release the context and not leave
    // it to the destructor.
    Expect(instance.application.references == 1, "the host's context isn't released");
    return "";
}

std::string CheckUnusedInstances(const Vst3Module& module)
{
    // The reference returned is dropped at the end of this statement.
    module.Create(); // scanners release without initialize
    // Declared before the component and so destroyed after it. The component may still hold the
    // context when it is released.
    HostApplication application;
    Reference<IComponent> component = module.Create();
    component->initialize(&application); // and without terminate
    return "";
}

std::string CheckBuses(const Vst3Module& module)
{
    Vst3Instance instance(module);
    std::vector<BusInfo> buses = GetBuses(*instance.component.Get());
    for (int media : {AudioMedia, EventMedia})
        for (int direction : {Input, Output}) {
            int count = instance.component->getBusCount(media, direction);
            for (int i = 0; i < count; i++)
                for (int state : {1, 0, 1})
                    Expect(instance.component->activateBus(media, direction, i, state) == Ok,
                           GetBusName(media, direction, i) + " can't be switched");
            BusInfo info = {};
            // The indices just outside of the range. Without any bus of a kind, count is 0 and
            // must be refused as well.
            for (int i : {-1, count})
                Expect(instance.component->getBusInfo(media, direction, i, info) != Ok &&
                           instance.component->activateBus(media, direction, i, 1) != Ok,
                       GetBusName(media, direction, i) + " exists");
        }
    // The remark printed behind the result: the name of each bus with its number of channels.
    std::string names;
    for (const BusInfo& bus : buses)
        names += (names.empty() ? "" : ", ") + ToUTF8(bus.name) + " " + std::to_string(bus.channelCount);
    return names;
}

// The number of channels is told in two places, by the component and as speakers by the processor.
// Hosts use either, so they must agree after each change.
void CheckArrangementsAgree(Vst3Instance& instance)
{
    for (int direction : {Input, Output})
        for (int i = 0; i < instance.component->getBusCount(AudioMedia, direction); i++) {
            SpeakerArrangement arrangement = 0;
            BusInfo info = {};
            Expect(instance.processor->getBusArrangement(direction, i, arrangement) == Ok,
                   "an arrangement is missing");
            instance.component->getBusInfo(AudioMedia, direction, i, info);
            Expect(GetChannelCount(arrangement) == info.channelCount,
                   GetBusName(AudioMedia, direction, i) + " has other channels than speakers");
        }
}

// Tries seven arrangements for the main input, the side-chain and the output, 7 * 7 * 7 = 343 in
// all. The plug-in may refuse any of them, but must stay consistent and able to play after each
// answer.
std::string CheckArrangements(const Vst3Module& module)
{
    constexpr SpeakerArrangement All[] = {Mono, Stereo, Surround50, Surround51, Music71, Music80, Empty};
    Vst3Instance instance(module);
    int inputs = instance.component->getBusCount(AudioMedia, Input);
    int outputs = instance.component->getBusCount(AudioMedia, Output);
    int accepted = 0;
    for (SpeakerArrangement main : All)
        for (SpeakerArrangement side : All)
            for (SpeakerArrangement out : All) {
                // All inputs get the side arrangement first, then the main one replaces that of
                // bus 0. With a single input, side therefore makes no difference.
                std::vector<SpeakerArrangement> in(inputs, side), outs(outputs, out);
                if (inputs)
                    in[0] = main;
                Result result =
                    instance.processor->setBusArrangements(in.data(), inputs, outs.data(), outputs);
                Expect(instance.component->getBusCount(AudioMedia, Input) == inputs &&
                           instance.component->getBusCount(AudioMedia, Output) == outputs,
                       "the number of buses changes");
                CheckArrangementsAgree(instance);
                for (int direction : {Input, Output}) {
                    const auto& wanted = direction == Input ? in : outs;
                    // Looks at the buses only if the plug-in accepted. After a refusal it may have
                    // kept or chosen another arrangement.
                    for (int i = 0; i < (int)wanted.size() && result == Ok; i++) {
                        SpeakerArrangement now = 0;
                        instance.processor->getBusArrangement(direction, i, now);
                        Expect(now == wanted[i], "an accepted arrangement isn't there");
                    }
                }
                accepted += result == Ok;
                // Also after a refusal, since hosts go on with what the plug-in then reports.
                // Processing is stopped again before the next arrangement is set.
                instance.Start();
                Vst3Block(instance).Play();
                instance.Stop();
            }
    // Null pointers with counts of 0. The plug-in may refuse this too, but not by an internal
    // error.
    Expect(instance.processor->setBusArrangements(nullptr, 0, nullptr, 0) != InternalError,
           "no buses: error");
    return std::to_string(accepted) + " of 343 accepted";
}

std::string CheckParameters(const Vst3Module& module)
{
    Vst3Instance instance(module);
    IEditController& controller = *instance.controller.Get();
    std::set<uint32_t> ids;
    int bypasses = 0;
    for (int i = 0; i < controller.getParameterCount(); i++) {
        ParameterInfo info = {};
        Expect(controller.getParameterInfo(i, info) == Ok, "a parameter is not reported");
        std::string name = '"' + ToUTF8(info.title) + "\" (" + std::to_string(info.id) + ") ";
        Expect(info.title[0], name + "has no title");
        // insert tells whether the id is new, so this finds doubles too. Ids from
        // FirstHostParameterId on are left to hosts.
        Expect(info.id < FirstHostParameterId && ids.insert(info.id).second, name + "has a wrong or used id");
        Expect(info.stepCount >= 0 && info.unitId == 0, name + "has a wrong step count or unit");
        Expect(info.defaultValue >= 0 && info.defaultValue <= 1, name + "has a wrong default");
        // Fails only if both flags are set: what can only be read can't be automated.
        Expect((info.flags & (CanAutomate | IsReadOnly)) != (CanAutomate | IsReadOnly),
               name + "is contradictory");
        bypasses += bool(info.flags & IsBypass);
        // A bypass may be automated but must carry no other flag.
        Expect(!(info.flags & IsBypass) || !(info.flags & ~(IsBypass | CanAutomate)),
               name + "has wrong flags");

        double current = controller.getParamNormalized(info.id);
        Expect(current >= 0 && current <= 1, name + "has a value outside of 0 to 1");
        for (double value : {0., 0.3, 1.}) {
            // The guard lies directly behind the text and catches what is written beyond its 128
            // characters.
            struct {
                Text128 text;
                char16_t guard[128];
            } buffer;
            std::memset(&buffer, 0x55, sizeof buffer);
            controller.getParamStringByValue(info.id, value, buffer.text);
            // Each unit of the pattern is 0x5555, so a zero found before the guard was written by
            // the plug-in.
            Expect(std::find(buffer.text, buffer.guard, 0) != buffer.guard && buffer.guard[0] == 0x5555,
                   name + "has a text without end");
            double plain = controller.normalizedParamToPlain(info.id, value);
            // There and back must give the same value up to rounding. Parameters with steps are
            // exempt, since 0.3 on a switch rightly comes back as one of its ends.
            Expect(std::abs(controller.plainParamToNormalized(info.id, plain) - value) < 1e-6 ||
                       info.stepCount,
                   name + "is not converted back");
            // A plug-in that doesn't parse the text leaves this 0.5, which passes. What it does
            // parse must lie between 0 and 1.
            double parsed = 0.5;
            controller.getParamValueByString(info.id, buffer.text, parsed);
            Expect(parsed >= 0 && parsed <= 1, name + "parses its own text to " + std::to_string(parsed));
        }
        Text128 nothing;
        controller.getParamStringByValue(info.id, NAN, nothing); // as of a host that has none
    }
    ParameterInfo beyond = {};
    for (int i : {-1, controller.getParameterCount()})
        Expect(controller.getParameterInfo(i, beyond) != Ok, "a parameter beyond the last is reported");
    Expect(bypasses <= 1, "there is more than one bypass");

    Reference<IMidiMapping> mapping;
    // The mapping is optional. Where it exists, a controller that is assigned must lead to one of
    // the ids collected above.
    if (mapping.Query(&controller))
        for (int number = 0; number < ControllerCount; number++) {
            uint32_t id = 0;
            if (mapping->getMidiControllerAssignment(0, 0, (int16_t)number, id) == Ok)
                Expect(ids.contains(id), "MIDI controller " + std::to_string(number) + " has no parameter");
        }
    return std::to_string(ids.size()) + " parameters";
}

// Returns the id of the first parameter with the flag. Without one it throws, so the check of the
// bypass fails instead of being skipped.
uint32_t FindBypass(IEditController& controller)
{
    for (int i = 0; i < controller.getParameterCount(); i++) {
        ParameterInfo info = {};
        controller.getParameterInfo(i, info);
        if (info.flags & IsBypass)
            return info.id;
    }
    throw Failure("there is no bypass");
}

std::string CheckBypass(const Vst3Module& module)
{
    Vst3Instance instance(module);
    uint32_t id = FindBypass(*instance.controller.Get());
    instance.Start();
    // The state is saved with the bypass on, then the bypass is switched off, so that loading has
    // something to bring back.
    instance.Flush(id, 1);
    std::vector<uint8_t> state = instance.Save();
    instance.Flush(id, 0);
    Expect(instance.controller->getParamNormalized(id) == 0, "it can't be switched off");
    instance.Load(state);
    Expect(instance.controller->getParamNormalized(id) == 1, "it is lost with the state");

    Vst3Block block(instance);
    uint32_t latency = instance.processor->getLatencySamples();
    // The comparison below stays within one block of 512 samples. A longer latency would leave
    // nothing in it to compare.
    Expect(latency < 512, "the latency is too long for this check");
    for (int i = 0; i < 100; i++)
        block.Play(); // until any fade is over
    std::vector<float> last(block.outputs[0].channels[0], block.outputs[0].channels[0] + 512);
    // The output must be the input delayed by the latency, exactly to the bit pattern's value and
    // without tolerance. With a latency of 64, output 64 is compared with input 0 and output 511
    // with input 447. The samples before that belong to the previous block.
    for (uint32_t i = latency; i < 512; i++)
        Expect(last[i] == block.inputs[0].channels[0][i - latency], "the bypassed sound is changed");
    return "";
}

std::string CheckEmptyBlocks(const Vst3Module& module)
{
    Vst3Instance instance(module);
    instance.Start();
    // No buses, no events, no changes and no frames, as hosts do to pass on parameters.
    ProcessData none = {};
    Expect(instance.processor->process(none) == Ok, "a block without anything fails");
    none.frames = 64;
    Expect(instance.processor->process(none) == Ok, "a block without buses fails");

    // Eight cases: with and without frames, with buses that have channels or none, and with the
    // outputs missing or real. The inputs have no buffers in any of them, so a channel count alone
    // must not be taken as a promise of pointers.
    for (int frames : {0, 64})
        for (bool channels : {false, true})
            for (int outputs : {0, 1}) {
                Vst3Block block(instance, 64);
                for (AudioBusBuffers& bus : block.inputs)
                    bus = {channels ? bus.channelCount : 0, 0, nullptr};
                for (AudioBusBuffers& bus : block.outputs)
                    if (!outputs)
                        bus = {channels ? bus.channelCount : 0, 0, nullptr};
                block.data.frames = frames;
                Expect(instance.processor->process(block.data) == Ok, "a block without buffers fails");
            }
    Vst3Block fewer(instance); // hosts may leave the side-chain away
    // Tells of the first input at most, although the component has reported more.
    fewer.data.inputCount = std::min(fewer.data.inputCount, 1);
    fewer.Play();
    return "";
}

std::string CheckSilence(const Vst3Module& module)
{
    Vst3Instance instance(module);
    instance.Start();
    Vst3Block block(instance);
    for (int flags = 0; flags < 16; flags++) {
        // Two bits for each input, one per channel. For flags 6 the first bus gets 2, its second
        // channel silent, and the second bus gets 1, its first channel silent. The 16 values cover
        // all cases of two stereo buses.
        for (size_t i = 0; i < block.inputs.size(); i++)
            block.inputs[i].silence = flags >> 2 * i & 3;
        for (AudioBusBuffers& bus : block.outputs)
            bus.silence = flags; // left from the block before
        block.Play();
    }
    return "";
}

std::string CheckSampleSizes(const Vst3Module& module)
{
    Vst3Instance instance(module);
    Expect(instance.processor->canProcessSampleSize(Sample32) == Ok, "32 bit is refused");
    ProcessSetup setup = {Realtime, Sample64, 512, 48000};
    bool wide = instance.processor->canProcessSampleSize(Sample64) == Ok;
    // Asking and setting up must agree. A host that trusts the first answer would otherwise send
    // samples of a size the plug-in can't read.
    Expect(wide == (instance.processor->setupProcessing(setup) == Ok), "64 bit is answered in two ways");
    // Each mode must be accepted with 32 bit.
    for (int mode : {Prefetch, Offline, Realtime}) {
        setup = {mode, Sample32, 512, 48000};
        Expect(instance.processor->setupProcessing(setup) == Ok, "a mode is refused");
    }
    return wide ? "32 and 64 bit" : "32 bit";
}

// Hosts send queues for ids that aren't parameters, and queues without points.
std::string CheckOddChanges(const Vst3Module& module)
{
    Vst3Instance instance(module);
    // Taken before anything is sent. The state is what shows whether an odd queue had an effect.
    std::vector<uint8_t> state = instance.Save();
    instance.Start();
    ParameterChanges changes;
    int32_t index;
    // These queues get no points, so even an id that does belong to a parameter must change
    // nothing. The second list has points and therefore leaves out 0.
    for (uint32_t id : {0u, 0xFFFFFFFFu, 5000u, 9999u, 20000u, 0x80000000u})
        changes.addParameterData(id, index);
    Vst3Block block(instance);
    block.data.inputChanges = &changes;
    block.Play();
    Expect(instance.Save() == state, "queues without points change something");
    changes.Clear();
    for (uint32_t id : {0xFFFFFFFFu, 5000u, 9999u, 10130u, 20000u, 0x80000000u})
        changes.Add(id, 0.7);
    block.Play();
    Expect(instance.Save() == state, "ids that don't exist change something");
    // The controller is asked directly as well. Its answers aren't compared, as it only has to
    // cope with ids it doesn't know.
    for (uint32_t id : {0xFFFFFFFFu, 9999u, 20000u}) {
        Text128 text = {};
        instance.controller->getParamNormalized(id);
        instance.controller->setParamNormalized(id, 0.5);
        instance.controller->getParamStringByValue(id, 0.5, text);
    }
    return "";
}

std::string CheckOddEvents(const Vst3Module& module)
{
    Vst3Instance instance(module);
    instance.Start();
    EventList events, output;
    const uint8_t bytes[] = {0xF0, 1, 0xF7};
    // Six pitches with seven channels, each pair as a note that starts and ends: 84 events. Some
    // of the pairs are valid, so odd events come mixed with ordinary ones.
    for (int16_t pitch : {-1, 0, 127, 128, 200, 32767})
        for (int16_t channel : {-1, 0, 15, 16, 17, 255, 32767}) {
            Event event = {};
            // The type is still 0 from the braces above, which is that of a note that starts.
            event.noteOn = {channel, pitch, 0, 1, 0, -1};
            events.addEvent(event);
            event.type = NoteOffEvent;
            event.noteOff = {channel, pitch, 0, -1, 0};
            events.addEvent(event);
        }
    // Takes ever more of the three bytes, so sizes 1 and 2 are messages cut short. Size 0 comes
    // with a null pointer.
    for (uint32_t size = 0; size <= 3; size++) {
        Event event = {};
        event.type = DataEvent;
        event.data = {size, 0, size ? bytes : nullptr};
        events.addEvent(event);
    }
    // The fields of these events stay zero, pointers included, so the plug-in must not follow one
    // without looking.
    for (uint16_t type : {3, 4, 5, 6, 7, 65535}) {
        Event event = {};
        event.type = type;
        events.addEvent(event);
    }
    Vst3Block block(instance);
    block.data.inputEvents = &events;
    block.data.outputEvents = &output;
    for (int i = 0; i < 20; i++)
        block.Play();
    return "";
}

std::string CheckStreams(const Vst3Module& module)
{
    Vst3Instance instance(module);
    std::vector<uint8_t> state = instance.Save();
    ByteStream slow;
    // The stream takes seven bytes at a time, so the plug-in has to go on writing until all are
    // out.
    slow.mostAtOnce = 7;
    Expect(instance.component->getState(&slow) == Ok && slow.bytes == state, "short writes lose data");
    ByteStream later;
    // Hosts may keep data of their own in front. The state must begin behind these three bytes,
    // for writing and for reading.
    later.bytes = {1, 2, 3};
    later.position = 3;
    instance.component->getState(&later);
    // Writing has moved the position to the end, so it is set back to where the state begins for
    // setState below.
    later.position = 3;
    Expect(std::equal(later.bytes.begin() + 3, later.bytes.end(), state.begin(), state.end()),
           "the state isn't written where the stream stands");
    // A second instance reads the state, since the first has it already and would hide a failure.
    Vst3Instance other(module);
    Expect(other.component->setState(&later) == Ok && other.Save() == state,
           "the state isn't read where the stream stands");

    ByteStream failing;
    failing.failing = true;
    Expect(instance.component->getState(&failing) != Ok, "a failed write is answered as success");
    // The answer isn't looked at. What counts is that reading doesn't wait for bytes forever and
    // that the settings stay as they were.
    instance.component->setState(&failing); // must end
    Expect(instance.Save() == state, "a stream that fails changes something");
    return "";
}

std::string CheckHandler(const Vst3Module& module)
{
    class : public HostObject<IComponentHandler> {
        Result beginEdit(uint32_t) override { return Ok; }
        Result performEdit(uint32_t, double) override { return Ok; }
        Result endEdit(uint32_t) override { return Ok; }
        Result restartComponent(int32_t) override { return Ok; }
    } first, second;
    Vst3Instance instance(module);
    // The same handler twice, then another, then none. A plug-in that counts a repeated one twice,
    // or forgets to release the one it replaces, leaves a count other than 1.
    for (IComponentHandler* handler : {(IComponentHandler*)&first, (IComponentHandler*)&first,
                                       (IComponentHandler*)&second, (IComponentHandler*)nullptr})
        instance.controller->setComponentHandler(handler);
    Expect(first.references == 1 && second.references == 1, "a replaced handler isn't released");
    instance.controller->setComponentHandler(&first);
    instance.component->terminate();
    // terminate must release the handler although nobody has set it to null.
    Expect(first.references == 1, "the handler is kept beyond terminate");
    return "";
}

std::string CheckViews(const Vst3Module& module)
{
    // Outside of the inner braces, so that the last view outlives the instance that made it.
    Reference<IPlugView> last;
    {
        Vst3Instance instance(module);
        Expect(!instance.controller->createView("no view"), "an unknown view is created");
        for (int i = 0; i < 20; i++) {
            // Takes over the reference that createView returns and gives up the view before it.
            // Twenty views are made one after another without being attached to a window.
            last.Take(instance.controller->createView(EditorView));
            if (!last)
                return "there is no editor";
            Expect(last->isPlatformTypeSupported(X11Window) == Ok, "X11 is refused");
            Expect(last->isPlatformTypeSupported("HWND") != Ok, "another system's window is accepted");
        }
    }
    last->removed(); // a host may keep the view longer than the effect
    return "";
}

} // namespace

// Runs the checks in the order of the table. Their names are what the text on the command line is
// compared with.
void RunVst3Checks(Report& report, const std::string& plugin)
{
    const struct {
        const char* name;
        std::string (*run)(const Vst3Module&);
    } checks[] = {
        {"The factory tells one class in all forms", CheckFactory},
        {"The module is entered several times", CheckReentry},
        {"One object behind all interfaces", CheckIdentity},
        {"Terminated and initialised again", CheckCycles},
        {"Instances that hosts only look at", CheckUnusedInstances},
        {"Buses", CheckBuses},
        {"Speaker arrangements", CheckArrangements},
        {"Parameters and MIDI controllers", CheckParameters},
        {"Bypass is clean and saved", CheckBypass},
        {"Blocks without samples, buses or buffers", CheckEmptyBlocks},
        {"Flags of silence", CheckSilence},
        {"Sample sizes and modes", CheckSampleSizes},
        {"Changes of what isn't a parameter", CheckOddChanges},
        {"Events out of range", CheckOddEvents},
        {"Streams that are slow, long or broken", CheckStreams},
        {"The host's handler is counted", CheckHandler},
        {"Views", CheckViews},
    };
    for (const auto& check : checks)
        report.Check(check.name, [&] {
            // Outlives all that the check makes from it, so the library isn't unloaded under an
            // object that is still in use.
            Vst3Module module(plugin);
            return check.run(module);
        });
}
