#pragma once

#include <cstddef>
#include <cstdint>

// What the data pointers of the VST 2.4 calls refer to.
namespace Vst2 {

enum TimeFlags : int32_t {
    TransportChanged = 0x1,
    TransportPlaying = 0x2,
    CycleActive = 0x4,
    Recording = 0x8,
    AutomationWriting = 0x40,
    AutomationReading = 0x80,
    QuartersValid = 0x200,
    TempoValid = 0x400,
    BarsValid = 0x800,
    CyclePositionValid = 0x1000,
    TimeSignatureValid = 0x2000,
};

// Owned by the host and valid during the call; musical positions are in quarter notes.
struct TimeInfo {
    double samplePosition;
    double sampleRate;
    double nanoseconds;
    double quarters;
    double tempo;
    double barStart;
    double cycleStart;
    double cycleEnd;
    int32_t numerator;
    int32_t denominator;
    int32_t smpteOffset;
    int32_t smpteRate;
    int32_t samplesToClock;
    int32_t flags;
};
static_assert(sizeof(TimeInfo) == 88 && offsetof(TimeInfo, numerator) == 64);

enum EventType : int32_t { MidiEventType = 1, SystemExclusiveType = 6 };

struct MidiEvent {
    int32_t type = MidiEventType;
    int32_t size = 32;
    int32_t frameOffset = 0;
    int32_t flags = 0;
    int32_t noteLength = 0;
    int32_t noteOffset = 0;
    uint8_t bytes[4] = {};
    int8_t detune = 0;
    uint8_t offVelocity = 0;
    uint8_t reserved[2] = {};
};
static_assert(sizeof(MidiEvent) == 32 && offsetof(MidiEvent, bytes) == 24);

// The pointers go on behind the record.
struct EventList {
    int32_t count;
    intptr_t reserved;
    MidiEvent* events[1];
};
static_assert(offsetof(EventList, reserved) == 8 && offsetof(EventList, events) == 16);

enum ArrangementType : int32_t {
    UserArrangement = -2,
    EmptyArrangement = -1,
    Mono = 0,
    Stereo = 1,
    Music80 = 25, // L R C Ls Rs Cs Sl Sr
};

enum PinFlags : int32_t { PinIsActive = 1, PinIsStereo = 2, PinUsesArrangement = 4 };

struct PinProperties {
    char label[64];
    int32_t flags;
    int32_t arrangement;
    char shortLabel[8];
    char reserved[48];
};
static_assert(sizeof(PinProperties) == 128 && offsetof(PinProperties, shortLabel) == 72);

// Longer when there are more than eight channels.
struct Arrangement {
    int32_t type;
    int32_t channelCount;
    char speakers[8][112];
};
static_assert(sizeof(Arrangement) == 904);

struct Rect {
    int16_t top;
    int16_t left;
    int16_t bottom;
    int16_t right;
};

} // namespace Vst2
