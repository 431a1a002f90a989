/*
 * Describes a module's factory: the host asks for the number of classes, reads a record for each
 * index and creates an object by class id. The later record forms carry more detail, and the
 * factory interfaces extend one another in step. The records cross the module boundary as raw
 * memory, so the asserts pin their layout.
 */
#pragma once

#include "platform/vst3/Base.h"

#include <cstddef>

// What a module tells about itself and its classes. Hosts read the newest form that they know.
namespace Vst3 {

// A cardinality for classes without a limit on instances.
constexpr int32_t ManyInstances = 0x7FFFFFFF;
constexpr int32_t FactoryIsUnicode = 16;
constexpr char ModuleCategory[] = "Audio Module Class";

struct FactoryInfo {
    char vendor[64];
    char url[256];
    char email[128];
    int32_t flags;
};
static_assert(sizeof(FactoryInfo) == 452);

struct ClassInfo {
    Id id;
    int32_t cardinality;
    char category[32];
    char name[64];
};
static_assert(sizeof(ClassInfo) == 116);

struct ClassInfo2 {
    Id id;
    int32_t cardinality;
    char category[32];
    char name[64];
    uint32_t flags;
    char subcategories[128];
    char vendor[64];
    char version[64];
    char sdkVersion[64];
};
static_assert(sizeof(ClassInfo2) == 440 && offsetof(ClassInfo2, vendor) == 248);

// The same fields as ClassInfo2, but not all texts are wide: both category texts stay char. The 64
// characters of `name` take 128 bytes, which moves `vendor` from 248 to 312.
struct ClassInfoW {
    Id id;
    int32_t cardinality;
    char category[32];
    char16_t name[64];
    uint32_t flags;
    char subcategories[128];
    char16_t vendor[64];
    char16_t version[64];
    char16_t sdkVersion[64];
};
static_assert(sizeof(ClassInfoW) == 696 && offsetof(ClassInfoW, vendor) == 312);

class IPluginFactory : public FUnknown {
public:
    static constexpr Id IID{0x7A4D811C, 0x52114A1F, 0xAED9D2EE, 0x0B43BF9F};

    virtual Result getFactoryInfo(FactoryInfo* info) = 0;
    virtual int32_t countClasses() = 0;
    virtual Result getClassInfo(int32_t index, ClassInfo* info) = 0;
    virtual Result createInstance(const Id& classId, const Id& interfaceId, void** object) = 0;

protected:
    ~IPluginFactory() = default;
};

// Its table starts with that of IPluginFactory, so an object of the newest kind can answer for the
// older IIDs with the same pointer.
class IPluginFactory2 : public IPluginFactory {
public:
    static constexpr Id IID{0x0007B650, 0xF24B4C0B, 0xA464EDB9, 0xF00B2ABB};

    virtual Result getClassInfo2(int32_t index, ClassInfo2* info) = 0;

protected:
    ~IPluginFactory2() = default;
};

class IPluginFactory3 : public IPluginFactory2 {
public:
    static constexpr Id IID{0x4555A2AB, 0xC1234E57, 0x9B122910, 0x36878931};

    virtual Result getClassInfoUnicode(int32_t index, ClassInfoW* info) = 0;
    virtual Result setHostContext(FUnknown* context) = 0;

protected:
    ~IPluginFactory3() = default;
};

using EntryFunction = bool (*)(void* library);
using ExitFunction = bool (*)();
using FactoryFunction = IPluginFactory* (*)();

} // namespace Vst3
