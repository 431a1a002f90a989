/*
 * Declares the interfaces through which a host drives a VST3 effect: the component with its buses
 * and state, the audio side, the parameter side, and links for messages and MIDI controllers.
 * Calls go through the virtual tables by position, so a method may be renamed here but not moved
 * or given other arguments. A host gets from one interface to another through queryInterface and
 * the IID. Setup and activation come before the blocks of audio.
 */
#pragma once

#include "platform/vst3/Records.h"

// What a VST3 effect offers to its host.
namespace Vst3 {

class IComponentHandler;
class IPlugView;

// A class that also implements IEditController contains IPluginBase twice. One initialize then
// serves both tables, and queryInterface must answer with the pointer converted to the very base
// asked for, since void** loses the type.
class IComponent : public IPluginBase {
public:
    static constexpr Id IID{0xE831FF31, 0xF2D54301, 0x928EBBEE, 0x25697802};

    virtual Result getControllerClassId(Id& id) = 0;
    virtual Result setIoMode(int32_t mode) = 0;
    virtual int32_t getBusCount(int32_t media, int32_t direction) = 0;
    virtual Result getBusInfo(int32_t media, int32_t direction, int32_t index, BusInfo& info) = 0;
    virtual Result getRoutingInfo(RoutingInfo& input, RoutingInfo& output) = 0;
    virtual Result activateBus(int32_t media, int32_t direction, int32_t index, Bool state) = 0;
    virtual Result setActive(Bool state) = 0;
    virtual Result setState(IBStream* stream) = 0;
    virtual Result getState(IBStream* stream) = 0;

protected:
    ~IComponent() = default;
};

class IAudioProcessor : public FUnknown {
public:
    static constexpr Id IID{0x42043F99, 0xB7DA453C, 0xA569E79D, 0x9AAEC33D};

    virtual Result setBusArrangements(SpeakerArrangement* inputs, int32_t inputCount,
                                      SpeakerArrangement* outputs, int32_t outputCount) = 0;
    virtual Result getBusArrangement(int32_t direction, int32_t index, SpeakerArrangement& arrangement) = 0;
    virtual Result canProcessSampleSize(int32_t size) = 0;
    virtual uint32_t getLatencySamples() = 0;
    virtual Result setupProcessing(ProcessSetup& setup) = 0;
    virtual Result setProcessing(Bool state) = 0;
    virtual Result process(ProcessData& data) = 0;
    virtual uint32_t getTailSamples() = 0;

protected:
    ~IAudioProcessor() = default;
};

// Values are normalised to 0…1.
class IEditController : public IPluginBase {
public:
    static constexpr Id IID{0xDCD7BBE3, 0x7742448D, 0xA874AACC, 0x979C759E};

    virtual Result setComponentState(IBStream* stream) = 0;
    virtual Result setControllerState(IBStream* stream) = 0; // setState, apart from the component's
    // Same signature as in IComponent, so a class that implements both has a single getState for
    // the two.
    virtual Result getState(IBStream* stream) = 0;
    virtual int32_t getParameterCount() = 0;
    virtual Result getParameterInfo(int32_t index, ParameterInfo& info) = 0;
    virtual Result getParamStringByValue(uint32_t id, double value, char16_t* text) = 0; // Text128
    virtual Result getParamValueByString(uint32_t id, char16_t* text, double& value) = 0;
    virtual double normalizedParamToPlain(uint32_t id, double value) = 0;
    virtual double plainParamToNormalized(uint32_t id, double value) = 0;
    virtual double getParamNormalized(uint32_t id) = 0;
    virtual Result setParamNormalized(uint32_t id, double value) = 0;
    virtual Result setComponentHandler(IComponentHandler* handler) = 0;
    // The caller receives a reference and has to release the view; null means that there is none.
    virtual IPlugView* createView(const char* name) = 0;

protected:
    ~IEditController() = default;
};

class IConnectionPoint : public FUnknown {
public:
    static constexpr Id IID{0x70A4156F, 0x6E6E4026, 0x989148BF, 0xAA60D8D1};

    virtual Result connect(IConnectionPoint* other) = 0;
    virtual Result disconnect(IConnectionPoint* other) = 0;
    virtual Result notify(FUnknown* message) = 0;

protected:
    ~IConnectionPoint() = default;
};

class IMidiMapping : public FUnknown {
public:
    static constexpr Id IID{0xDF0FF9F7, 0x49B74669, 0xB63AB732, 0x7ADBF5E5};

    // `controller` goes past MIDI's 0 to 127: 128 is channel pressure and 129 pitch bend. Ok means
    // that `id` was filled.
    virtual Result getMidiControllerAssignment(int32_t bus, int16_t channel, int16_t controller,
                                               uint32_t& id) = 0;

protected:
    ~IMidiMapping() = default;
};

} // namespace Vst3
