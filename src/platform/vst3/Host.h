/*
 * Declares what an effect calls on its host: the application object, the handler that is told of
 * edits, and the lists of parameter changes and events that come with a block. In a block, the
 * effect walks from the changes to the queue of a parameter and from there to its points. The same
 * list interfaces serve both directions: get methods read the input, add methods fill the output.
 */
#pragma once

#include "platform/vst3/Records.h"

// What a VST3 host offers to an effect.
namespace Vst3 {

class IHostApplication : public FUnknown {
public:
    static constexpr Id IID{0x58E595CC, 0xDB2D4969, 0x8B6AAF8C, 0x36A664E5};

    virtual Result getName(char16_t* name) = 0; // Text128
    virtual Result createInstance(const Id& classId, const Id& interfaceId, void** object) = 0;

protected:
    ~IHostApplication() = default;
};

// Bits to be combined: 0xC reports changed values and latency in one restartComponent call.
enum RestartFlags : int32_t {
    ReloadComponent = 0x1,
    BusesChanged = 0x2,
    ParameterValuesChanged = 0x4,
    LatencyChanged = 0x8,
    ParameterTitlesChanged = 0x10,
    MidiAssignmentChanged = 0x20,
};

// Called from the host's GUI thread only.
class IComponentHandler : public FUnknown {
public:
    static constexpr Id IID{0x93A0BEA3, 0x0BD045DB, 0x8E890B0C, 0xC1E46AC6};

    virtual Result beginEdit(uint32_t id) = 0;
    virtual Result performEdit(uint32_t id, double value) = 0;
    virtual Result endEdit(uint32_t id) = 0;
    virtual Result restartComponent(int32_t flags) = 0;

protected:
    ~IComponentHandler() = default;
};

// The objects of a block live until `process` returns.
class IParamValueQueue : public FUnknown {
public:
    static constexpr Id IID{0x01263A18, 0xED074F6F, 0x98C9D356, 0x4686F9BA};

    virtual uint32_t getParameterId() = 0;
    virtual int32_t getPointCount() = 0;
    virtual Result getPoint(int32_t index, int32_t& sampleOffset, double& value) = 0;
    virtual Result addPoint(int32_t sampleOffset, double value, int32_t& index) = 0;

protected:
    ~IParamValueQueue() = default;
};

class IParameterChanges : public FUnknown {
public:
    static constexpr Id IID{0xA4779663, 0x0BB64A56, 0xB44384A8, 0x466FEB9D};

    virtual int32_t getParameterCount() = 0;
    // Borrowed from the list: no reference is added for the caller, so it is not to be released.
    virtual IParamValueQueue* getParameterData(int32_t index) = 0;
    virtual IParamValueQueue* addParameterData(const uint32_t& id, int32_t& index) = 0;

protected:
    ~IParameterChanges() = default;
};

class IEventList : public FUnknown {
public:
    static constexpr Id IID{0x3A2C4214, 0x346349FE, 0xB2C4F397, 0xB9695A44};

    virtual int32_t getEventCount() = 0;
    // Fills the caller's record, but a DataEvent holds just a pointer: bytes needed after the
    // block must be copied.
    virtual Result getEvent(int32_t index, Event& event) = 0;
    virtual Result addEvent(Event& event) = 0;

protected:
    ~IEventList() = default;
};

} // namespace Vst3
