#pragma once

#include <cstddef>
#include <cstdint>

// The record through which a VST 2.4 host and a plug-in call each other.
namespace Vst2 {

// Host to plug-in. Every unknown code is answered by 0.
enum class EffectOp : int32_t {
    Open = 0,
    Close = 1, // deletes the plug-in
    SetProgram = 2,
    GetProgram = 3,
    SetProgramName = 4,
    GetProgramName = 5,
    GetParameterLabel = 6,
    GetParameterDisplay = 7,
    GetParameterName = 8,
    SetSampleRate = 10, // option
    SetBlockSize = 11,  // value
    SetMains = 12,      // value: 1 resume, 0 suspend
    GetEditorRect = 13, // data: Rect**
    OpenEditor = 14,    // data: the parent window's id
    CloseEditor = 15,
    IdleEditor = 19,
    GetChunk = 23, // data: void**; index: 1 program, 0 bank; answers the size
    SetChunk = 24, // data, value: size
    ProcessEvents = 25,
    CanBeAutomated = 26,
    ParseParameter = 27, // index, data: text; sets it and answers 1 when it can be read
    GetInputProperties = 33,
    GetOutputProperties = 34,
    GetCategory = 35,
    SetSpeakerArrangement = 42, // value: input, data: output
    GetEffectName = 45,
    GetVendorName = 47,
    GetProductName = 48,
    GetVendorVersion = 49,
    CanDo = 51, // 1 yes, -1 no, 0 unknown
    GetTailSize = 52,
    GetInterfaceVersion = 58,
    KeyDown = 59, // index: character, value: virtual key, option: modifiers
    KeyUp = 60,
    GetSpeakerArrangement = 69, // value, data: Arrangement**
};

// Plug-in to host.
enum class HostOp : int32_t {
    Automate = 0, // index, option
    GetVersion = 1,
    WantEvents = 6,
    GetTime = 7, // value: TimeFlags wanted; answers a TimeInfo* or 0
    ProcessEvents = 8,
    IoChanged = 13,
    SizeWindow = 15, // index: width, value: height
    GetSampleRate = 16,
    GetBlockSize = 17,
    GetProcessLevel = 23, // answers a ProcessLevel
    GetVendorName = 32,
    GetProductName = 33,
    GetVendorVersion = 34,
    CanDo = 37,
    UpdateDisplay = 42,
    BeginEdit = 43,
    EndEdit = 44,
};

enum ProcessLevel : int32_t { UnknownLevel = 0, OfflineLevel = 4 };

struct Effect;

using Dispatcher = intptr_t (*)(Effect*, EffectOp, int32_t index, intptr_t value, void* data, float option);
using HostCallback = intptr_t (*)(Effect*, HostOp, int32_t index, intptr_t value, void* data, float option);
using ProcessFunction = void (*)(Effect*, float** inputs, float** outputs, int32_t frames);
using SetParameterFunction = void (*)(Effect*, int32_t index, float value);
using GetParameterFunction = float (*)(Effect*, int32_t index);
using EntryFunction = Effect* (*)(HostCallback);

constexpr int32_t MakeId(const char (&code)[5])
{
    return int32_t((uint32_t)(uint8_t)code[0] << 24 | (uint8_t)code[1] << 16 | (uint8_t)code[2] << 8 |
                   (uint8_t)code[3]);
}

constexpr int32_t Magic = MakeId("VstP");
constexpr int32_t InterfaceVersion = 2400;

enum EffectFlags : int32_t {
    HasEditor = 0x1,
    CanReplace = 0x10,
    HasChunks = 0x20,
    IsSynth = 0x100,
};

enum Category : int32_t { CategoryUnknown = 0, CategoryEffect = 1, CategorySynth = 2 };

// Owned by the plug-in until it is closed.
struct Effect {
    int32_t magic = Magic;
    Dispatcher dispatch = nullptr;
    ProcessFunction processAccumulating = nullptr;
    SetParameterFunction setParameter = nullptr;
    GetParameterFunction getParameter = nullptr;
    int32_t programCount = 0;
    int32_t parameterCount = 0;
    int32_t inputCount = 0;
    int32_t outputCount = 0;
    int32_t flags = 0;
    int64_t hostData[2] = {}; // the host's, never touched here
    int32_t latency = 0;
    int32_t unused[2] = {};
    float rateRatio = 1;
    void* object = nullptr;
    void* user = nullptr;
    int32_t uniqueId = 0;
    int32_t version = 0;
    ProcessFunction processReplacing = nullptr;
    void* processDouble = nullptr;
    char reserved[56] = {};
};

static_assert(sizeof(Effect) == 192);
static_assert(offsetof(Effect, dispatch) == 8);
static_assert(offsetof(Effect, programCount) == 40);
static_assert(offsetof(Effect, hostData) == 64);
static_assert(offsetof(Effect, latency) == 80);
static_assert(offsetof(Effect, object) == 96);
static_assert(offsetof(Effect, uniqueId) == 112);
static_assert(offsetof(Effect, processReplacing) == 120);
static_assert(offsetof(Effect, reserved) == 136);

// Room that hosts are known to give for texts, terminator included.
constexpr int ParameterTextSize = 24;
constexpr int EffectNameSize = 32;
constexpr int VendorTextSize = 64;

} // namespace Vst2
