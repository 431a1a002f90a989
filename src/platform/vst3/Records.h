/*
 * Defines the plain data that host and effect exchange, from bus and parameter descriptions to the
 * audio, events and transport state of a process call. ProcessData is the root of a block: it
 * points to the buffers, change lists, event lists and context. Both sides read the same bytes, so
 * field order, widths and padding are fixed, and the asserts check them for 64-bit pointers.
 * Flags, type codes and counts tell which parts of a record may be read.
 */
#pragma once

#include "platform/vst3/Base.h"

#include <bit>
#include <cstddef>

// The records that VST3 calls pass. Hosts compare some of them whole: clear one before it is filled.
namespace Vst3 {

enum MediaType : int32_t { AudioMedia = 0, EventMedia = 1 };
enum BusDirection : int32_t { Input = 0, Output = 1 };
enum BusType : int32_t { MainBus = 0, AuxiliaryBus = 1 };
enum BusFlags : uint32_t { DefaultActive = 1 };
enum SampleSize : int32_t { Sample32 = 0, Sample64 = 1 };
enum ProcessMode : int32_t { Realtime = 0, Prefetch = 1, Offline = 2 };

constexpr uint32_t InfiniteTail = 0xFFFFFFFF;

// One bit a speaker; channels come in the order of the bits.
using SpeakerArrangement = uint64_t;
constexpr SpeakerArrangement Empty = 0;
constexpr SpeakerArrangement Mono = 0x80000;
constexpr SpeakerArrangement Stereo = 0x3;
// Surround51 without bit 3, the low-frequency channel: 0x3F has six bits, 0x37 five. The left
// surround thus moves from channel index 4 to 3.
constexpr SpeakerArrangement Surround50 = 0x37;
constexpr SpeakerArrangement Surround51 = 0x3F;
constexpr SpeakerArrangement Music71 = 0x63F;
constexpr SpeakerArrangement Music80 = 0x737; // L R C Ls Rs Cs Sl Sr
// Music80 is 0x737, with 3 + 2 + 3 bits set, thus 8 channels; Empty gives 0.
constexpr int GetChannelCount(SpeakerArrangement arrangement)
{
    return std::popcount(arrangement);
}

struct BusInfo {
    int32_t media;
    int32_t direction;
    int32_t channelCount;
    Text128 name;
    int32_t type;
    uint32_t flags;
};
static_assert(sizeof(BusInfo) == 276 && offsetof(BusInfo, type) == 268);

struct RoutingInfo {
    int32_t media;
    int32_t bus;
    int32_t channel;
};

enum ParameterFlags : int32_t {
    CanAutomate = 0x1,
    IsReadOnly = 0x2,
    IsWrapping = 0x4,
    IsList = 0x8,
    IsHidden = 0x10,
    IsProgramChange = 0x8000,
    IsBypass = 0x10000,
};

// Ids with the top bit set belong to the host, which leaves an effect 0 to 0x7FFFFFFF.
constexpr uint32_t FirstHostParameterId = 0x80000000;

struct ParameterInfo {
    uint32_t id;
    Text128 title;
    Text128 shortTitle;
    Text128 units;
    // One less than the number of states: 3 means four states, at 0, 1/3, 2/3 and 1 when
    // normalised.
    int32_t stepCount; // 0 continuous, 1 switch
    double defaultValue;
    int32_t unitId; // 0 root
    int32_t flags;
};
static_assert(sizeof(ParameterInfo) == 792 && offsetof(ParameterInfo, shortTitle) == 260);
static_assert(offsetof(ParameterInfo, stepCount) == 772 && offsetof(ParameterInfo, defaultValue) == 776);
static_assert(offsetof(ParameterInfo, flags) == 788);

struct ProcessSetup {
    int32_t mode;
    int32_t sampleSize;
    int32_t maxFrames;
    double sampleRate;
};
static_assert(sizeof(ProcessSetup) == 24);

struct AudioBusBuffers {
    int32_t channelCount;
    // Channel 0 is bit 0, so 0x3 marks both channels of a stereo bus.
    uint64_t silence; // one bit a channel; a hint, the samples are valid all the same
    float** channels;
};
static_assert(sizeof(AudioBusBuffers) == 24);

enum ContextState : uint32_t {
    Playing = 0x2,
    CycleActive = 0x4,
    Recording = 0x8,
    SystemTimeValid = 0x100,
    QuartersValid = 0x200,
    TempoValid = 0x400,
    BarStartValid = 0x800,
    CycleValid = 0x1000,
    TimeSignatureValid = 0x2000,
    SmpteValid = 0x4000,
    ClockValid = 0x8000,
    ContinuousTimeValid = 0x20000,
};

// Musical positions are in quarter notes.
struct ProcessContext {
    // Made of ContextState bits. A field with a Valid bit has meaning only while that bit is set;
    // sampleRate and projectSamples have none.
    uint32_t state;
    double sampleRate;
    int64_t projectSamples;
    int64_t systemTime; // nanoseconds
    int64_t continuousSamples;
    double quarters;
    double barStart;
    double cycleStart;
    double cycleEnd;
    double tempo;
    int32_t numerator;
    int32_t denominator;
    uint8_t chord[4];
    int32_t smpteOffset;
    uint32_t frameRate[2];
    int32_t samplesToClock;
};
static_assert(sizeof(ProcessContext) == 112 && offsetof(ProcessContext, quarters) == 40);
static_assert(offsetof(ProcessContext, tempo) == 72 && offsetof(ProcessContext, samplesToClock) == 104);

class IParameterChanges;
class IEventList;

// Every pointer may be null.
struct ProcessData {
    int32_t mode;
    int32_t sampleSize;
    // May be 0, when the host only passes parameter changes.
    int32_t frames;
    int32_t inputCount;
    int32_t outputCount;
    AudioBusBuffers* inputs;
    AudioBusBuffers* outputs;
    IParameterChanges* inputChanges;
    IParameterChanges* outputChanges;
    IEventList* inputEvents;
    IEventList* outputEvents;
    ProcessContext* context;
};
// Five int32_t take 20 bytes and four of padding follow, which puts the first pointer at 24.
static_assert(sizeof(ProcessData) == 80 && offsetof(ProcessData, inputs) == 24);

enum EventType : uint16_t {
    NoteOnEvent = 0,
    NoteOffEvent = 1,
    DataEvent = 2,
    PolyPressureEvent = 3,
    MidiControllerEvent = 65535, // output only
};

struct NoteOn {
    int16_t channel;
    int16_t pitch;
    float tuning;
    float velocity;
    int32_t length;
    int32_t noteId;
};

// Not laid out like the start of NoteOn: `tuning` comes last here but third there, so the two
// cannot be read through each other.
struct NoteOff {
    int16_t channel;
    int16_t pitch;
    float velocity;
    int32_t noteId;
    float tuning;
};

struct DataBytes {
    uint32_t size;
    uint32_t type; // 0 system exclusive
    const uint8_t* bytes;
};
static_assert(sizeof(NoteOn) == 20 && sizeof(NoteOff) == 16 && sizeof(DataBytes) == 16);

struct Event {
    int32_t bus;
    int32_t sampleOffset;
    double quarters;
    uint16_t flags;
    uint16_t type;
    // `type` selects the member; PolyPressureEvent and MidiControllerEvent have none here. The
    // pointer in DataBytes aligns the union to 8, so it starts at 24 and not at 20.
    union {
        NoteOn noteOn;
        NoteOff noteOff;
        DataBytes data;
    };
};
static_assert(sizeof(Event) == 48 && offsetof(Event, type) == 18 && offsetof(Event, noteOn) == 24);

// Controller numbers beyond those of MIDI.
constexpr int ChannelPressure = 128;
constexpr int PitchBend = 129;
constexpr int ControllerCount = 130;

// Not interchangeable with the Vst2 record of that name, which has 16-bit fields and starts with
// `top`.
struct Rect {
    int32_t left;
    int32_t top;
    int32_t right;
    int32_t bottom;
};
static_assert(sizeof(Rect) == 16);

} // namespace Vst3
