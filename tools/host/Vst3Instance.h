/*
 * Drives an effect's interfaces directly and reports what goes wrong through Expect. An instance
 * is initialised on construction, then Start, some blocks and Stop follow, and its destructor
 * stops it if need be before terminating it. Vst3Block reads the bus layout once, when it is
 * built, and fills the inputs with sines; Play then processes them and examines the output. A
 * block refers to its instance, so it must not outlive it, and a changed bus layout needs a new
 * block.
 */
#pragma once

#include "host/Checks.h"
#include "host/Vst3Host.h"

#include <cmath>

// One initialised effect with its interfaces, called directly.
class Vst3Instance {
public:
    // Processor and controller are both queried from the component itself, so an effect that keeps
    // its controller in a separate class doesn't pass.
    explicit Vst3Instance(const Vst3Module& module) : component(module.Create())
    {
        Expect(component->initialize(&application) == Vst3::Ok, "initialize fails");
        Expect(processor.Query(component.Get()), "there is no processor");
        Expect(controller.Query(component.Get()), "there is no controller");
    }
    ~Vst3Instance()
    {
        Stop();
        component->terminate();
    }

    // VST3 wants the setup while the component is inactive, then activation, then processing.
    // Blocks may hold up to maxFrames; the default equals that of Vst3Block.
    void Start(int maxFrames = 512, double rate = 48000)
    {
        Vst3::ProcessSetup setup = {Vst3::Realtime, Vst3::Sample32, maxFrames, rate};
        Expect(processor->setupProcessing(setup) == Vst3::Ok, "setupProcessing fails");
        Expect(component->setActive(1) == Vst3::Ok, "setActive fails");
        processor->setProcessing(1);
        started = true;
    }
    // Undoes Start in reverse order. The flag makes a second call do nothing, so the destructor
    // can call it whatever happened before.
    void Stop()
    {
        if (!started)
            return;
        processor->setProcessing(0);
        component->setActive(0);
        started = false;
    }
    void Flush(uint32_t id, double value) // as hosts change a value while nothing plays
    {
        ParameterChanges changes;
        changes.Add(id, value);
        Vst3::ProcessData data = {};
        // With no frames and no buses, the changes are all that this call carries. They are a
        // local object, which the plug-in can use during the call but not afterwards.
        data.inputChanges = &changes;
        Expect(processor->process(data) == Vst3::Ok, "a block without samples fails");
    }
    std::vector<uint8_t> Save()
    {
        ByteStream stream;
        Expect(component->getState(&stream) == Vst3::Ok, "getState fails");
        return stream.bytes;
    }
    void Load(const std::vector<uint8_t>& state)
    {
        // Reading moves a stream's position, so the controller gets its own copy that still starts
        // at the first byte.
        ByteStream stream(state), copy(state);
        Expect(component->setState(&stream) == Vst3::Ok, "setState fails");
        controller->setComponentState(&copy);
    }

    // Declared before the component, so it still exists when the component is released, which may
    // hold on to it since initialize.
    HostApplication application;
    Vst3::Reference<Vst3::IComponent> component;
    Vst3::Reference<Vst3::IAudioProcessor> processor;
    Vst3::Reference<Vst3::IEditController> controller;

private:
    bool started = false;
};

// Buffers for all buses as they are now.
class Vst3Block {
public:
    explicit Vst3Block(Vst3Instance& instance, int frames = 512) : instance(instance)
    {
        data.frames = frames;
        Connect(Vst3::Input, inputs);
        Connect(Vst3::Output, outputs);
        // Taken after both calls of Connect, since a growing vector moves its elements and would
        // leave these pointers behind.
        data.inputCount = (int)inputs.size();
        data.outputCount = (int)outputs.size();
        data.inputs = inputs.data();
        data.outputs = outputs.data();
        // The channel number shifts the phase, so channels differ: at frame 0 channel 0 has 0 and
        // channel 1 has about 0.84. Swapped or mixed channels thus show.
        for (int i = 0; i < frames; i++)
            for (Vst3::AudioBusBuffers& bus : inputs)
                for (int c = 0; c < bus.channelCount; c++)
                    bus.channels[c][i] = (float)std::sin(i * 0.1 + c);
    }

    void Play()
    {
        Expect(instance.processor->process(data) == Vst3::Ok, "process fails");
        for (const Vst3::AudioBusBuffers& bus : outputs)
            for (int c = 0; c < bus.channelCount; c++)
                for (int i = 0; i < data.frames; i++) {
                    Expect(std::isfinite(bus.channels[c][i]), "NaN or infinity at the output");
                    // Bit c of the mask stands for channel c. With a mask of 2, channel 1 must
                    // hold zeros while channel 0 may sound.
                    Expect(!(bus.silence >> c & 1) || bus.channels[c][i] == 0,
                           "a channel reported as silent has sound");
                }
    }

    Vst3::ProcessData data = {};
    std::vector<Vst3::AudioBusBuffers> inputs, outputs;

private:
    void Connect(int direction, std::vector<Vst3::AudioBusBuffers>& buses)
    {
        for (int i = 0; i < instance.component->getBusCount(Vst3::AudioMedia, direction); i++) {
            Vst3::BusInfo info = {};
            instance.component->getBusInfo(Vst3::AudioMedia, direction, i, info);
            // The pointer list lives on the heap, so its address survives when holders grows for
            // the next bus.
            auto& pointers = *holders.emplace_back(new std::vector<float*>);
            // The samples start as zeros. The list's address is taken after this loop, because
            // adding pointers may move its contents.
            for (int c = 0; c < info.channelCount; c++)
                pointers.push_back(samples.emplace_back(new float[data.frames]()).get());
            buses.push_back({info.channelCount, 0, pointers.data()});
        }
    }

    Vst3Instance& instance;
    std::vector<std::unique_ptr<float[]>> samples;
    std::vector<std::unique_ptr<std::vector<float*>>> holders;
};
