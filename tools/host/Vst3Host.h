/*
 * Runs one VST3 effect behind the general Host interface. The module loads the bundle and creates
 * the component, and the references declared after it hold the component, its other interfaces and
 * the editor's view. Blocks of audio travel with the bus buffers, parameter changes, events and
 * context kept here as members, so they persist from one block to the next. In the other direction
 * the plug-in calls the nested Handler and Frame, which each refer back to the host that contains
 * them.
 */
#pragma once

#include "host/Host.h"
#include "host/Library.h"
#include "host/Vst3Objects.h"
#include "platform/vst3/Component.h"
#include "platform/vst3/Factory.h"
#include "platform/vst3/View.h"

#include <mutex>

// A loaded VST3 bundle.
class Vst3Module {
public:
    explicit Vst3Module(const std::string& bundle);
    ~Vst3Module();

    Vst3::IPluginFactory* GetFactory() const { return factory.Get(); }
    const Library& GetLibrary() const { return library; }
    Vst3::ClassInfo GetEffectClass() const; // of the first effect
    Vst3::Reference<Vst3::IComponent> Create() const;

private:
    Library library;
    // Declared after the library and so released before it: the factory's code lives in the
    // library and has to be loaded when the last reference goes.
    Vst3::Reference<Vst3::IPluginFactory> factory;
};

class Vst3Host : public Host {
public:
    explicit Vst3Host(const std::string& bundle);
    ~Vst3Host() override;

    std::string GetFormat() const override { return "VST3"; }
    void SetUp(double sampleRate, int maxFrames, bool sideChain) override;
    void Process(float** inputs, float** outputs, int frames, std::span<const MidiMessage> midi) override;
    // Asked anew on each call rather than cached, so a latency that the plug-in has changed shows
    // at once.
    int GetLatency() override { return (int)processor->getLatencySamples(); }

    double GetValue(uint32_t id) override { return controller->getParamNormalized(id); }
    void SetValue(uint32_t id, double value) override;
    void ApplyValues() override;
    std::string GetText(uint32_t id, double value) override;
    std::optional<double> ParseText(uint32_t id, const std::string& text) override;

    std::vector<uint8_t> SaveState() override;
    void LoadState(const std::vector<uint8_t>& state) override;

    EditorSize GetEditorSize() override;
    bool OpenEditor(uintptr_t window, EventLoop& loop) override;
    void ResizeEditor(EditorSize size) override;
    void CloseEditor() override;

private:
    // The editor's window, and the loop that it runs in.
    class Frame : public HostObject<Vst3::IPlugFrame> {
    public:
        explicit Frame(Vst3Host& host) : host(host) {}
        Vst3::Result queryInterface(const Vst3::Id& id, void** object) override;
        Vst3::Result resizeView(Vst3::IPlugView* view, Vst3::Rect* size) override;

        // A separate object with a count of its own. The inherited queryInterface knows nothing
        // but the frame's own interface and FUnknown, so handing out this one takes the override
        // in Frame.
        struct Loop : HostObject<Vst3::IRunLoop> {
            Vst3::Result registerEventHandler(Vst3::IEventHandler* handler, int descriptor) override;
            Vst3::Result unregisterEventHandler(Vst3::IEventHandler* handler) override;
            Vst3::Result registerTimer(Vst3::ITimerHandler* handler, uint64_t milliseconds) override;
            Vst3::Result unregisterTimer(Vst3::ITimerHandler* handler) override;

            // Null until a loop is assigned; OpenEditor is the method that receives one.
            EventLoop* events = nullptr;
        } loop;

    private:
        Vst3Host& host;
    };

    Vst3::IPlugView* GetView(); // null when there is none

    // Does what hosts do while the plug-in waits for the answer.
    class Handler : public HostObject<Vst3::IComponentHandler> {
    public:
        explicit Handler(Vst3Host& host) : host(host) {}
        Vst3::Result beginEdit(uint32_t) override { return Vst3::Ok; }
        Vst3::Result performEdit(uint32_t id, double value) override;
        Vst3::Result endEdit(uint32_t) override { return Vst3::Ok; }
        Vst3::Result restartComponent(int32_t) override { return Vst3::Ok; }

    private:
        Vst3Host& host;
    };

    void ReadParameters();
    void Stop();
    void ConnectBuses(int direction, std::vector<Vst3::AudioBusBuffers>& buses, bool sideChain,
                      int& channels);
    void TakeChanges();
    void AddMidi(std::span<const MidiMessage> midi);

    HostApplication application;
    // Both objects get the host while it is still being constructed. That works because their
    // constructors merely keep the reference and call nothing on it.
    Handler handler{*this};
    Frame frame{*this};
    // Destruction runs backwards through these members: the view goes first, then the other
    // interfaces, then the module with the plug-in's code. The application, handler and frame
    // above outlive them all, so a plug-in can still release those while it is torn down.
    Vst3Module module;
    Vst3::Reference<Vst3::IComponent> component;
    Vst3::Reference<Vst3::IAudioProcessor> processor;
    Vst3::Reference<Vst3::IEditController> controller;
    Vst3::Reference<Vst3::IMidiMapping> mapping;
    Vst3::Reference<Vst3::IPlugView> view;
    bool isEditorOpen = false;

    std::vector<Vst3::AudioBusBuffers> inputBuses;
    std::vector<Vst3::AudioBusBuffers> outputBuses;
    // Room for 4096 different parameters between two calls of Clear; Add drops changes of further
    // ones.
    ParameterChanges changes{4096};
    EventList events;
    Vst3::ProcessContext context = {};
    bool running = false;

    std::mutex waitingLock; // only tried by the processing thread
    // Parameter ids with their new values, guarded by waitingLock. As the processing thread may
    // fail to get that lock, it must cope with a block in which it can't look here.
    std::vector<std::pair<uint32_t, double>> waiting;
};
