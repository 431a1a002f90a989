/*
 * Lets a VST 3 host find and create the plug-in. GetPluginFactory hands out a single static
 * factory, which describes one class from the constants in Product and makes instances of it. An
 * instance is a plug-in object wrapped in an adapter, with a reference count apart from that of
 * the factory. The entry and exit functions just report success.
 */
#include "hosts/Product.h"
#include "hosts/vst3/AudioPluginVST3Adapter.h"
#include "hosts/vst3/TextFields.h"
#include "platform/vst3/Factory.h"

#include <atomic>

using namespace Vst3;

namespace {

constexpr char SdkVersion[] = "VST 3.5.2";

FUnknown* CreateVst3Plugin()
{
    return OxGuard((FUnknown*)nullptr, [&]() -> FUnknown* {
        OxLibraryUse use; // the plug-in is made before its adapter
        OxAudioPlugin* plugin = CreatePluginObject();
        // Goes by way of IComponent, as a class with several interfaces has several FUnknown bases
        // and the direct conversion would be ambiguous.
        return plugin ? (IComponent*)new OxAudioPluginVST3Adapter(plugin) : nullptr;
    });
}

// Offers the one class of this library. Lives as long as the library itself; the count is kept for hosts.
class Factory final : public IPluginFactory3 {
public:
    Result queryInterface(const Id& id, void** object) override
    {
        bool known = id == FUnknown::IID || id == IPluginFactory::IID || id == IPluginFactory2::IID ||
                     id == IPluginFactory3::IID;
        *object = known ? this : nullptr;
        // A bool adds 1 or 0, so a refused request leaves the count as it was.
        references += known;
        return known ? Ok : NoInterface;
    }
    uint32_t addRef() override { return ++references; }
    // Reaching zero deletes nothing, as the factory is a static object.
    uint32_t release() override { return --references; }

    Result getFactoryInfo(FactoryInfo* info) override
    {
        *info = {};
        SetField(info->vendor, Product.vendor);
        SetField(info->url, Product.url);
        SetField(info->email, Product.email);
        info->flags = FactoryIsUnicode;
        return Ok;
    }
    int32_t countClasses() override { return 1; }

    Result getClassInfo(int32_t index, ClassInfo* info) override { return Fill(index, *info); }
    Result getClassInfo2(int32_t index, ClassInfo2* info) override { return FillAll(index, *info); }
    Result getClassInfoUnicode(int32_t index, ClassInfoW* info) override { return FillAll(index, *info); }

    Result createInstance(const Id& classId, const Id& interfaceId, void** object) override
    {
        *object = nullptr;
        if (classId != Product.vst3Id)
            return InvalidArgument;
        FUnknown* created = CreateVst3Plugin();
        if (!created)
            return OutOfMemory;
        // The query takes the caller's reference, and the release below gives back the one from
        // creation. When the interface is unknown, that release leaves no owner, so the new
        // instance goes away with it.
        Result result = created->queryInterface(interfaceId, object);
        created->release();
        return result;
    }
    Result setHostContext(FUnknown*) override { return Ok; }

private:
    template <class Info>
    static Result Fill(int32_t index, Info& info)
    {
        if (index != 0)
            return InvalidArgument;
        info = {};
        info.id = Product.vst3Id;
        info.cardinality = ManyInstances;
        SetField(info.category, ModuleCategory);
        SetField(info.name, Product.name);
        return Ok;
    }
    template <class Info>
    static Result FillAll(int32_t index, Info& info)
    {
        // Fill comes first because it clears the whole record; fields set before it would be lost.
        if (Fill(index, info) != Ok)
            return InvalidArgument;
        SetField(info.subcategories, Product.subcategories);
        SetField(info.vendor, Product.vendor);
        SetField(info.version, Product.version);
        SetField(info.sdkVersion, SdkVersion);
        return Ok;
    }

    std::atomic<uint32_t> references = 0;
};

Factory factory;

} // namespace

#define EXPORT extern "C" __attribute__((visibility("default")))

EXPORT IPluginFactory* GetPluginFactory()
{
    // The caller gets a reference of its own, to be given back with release.
    factory.addRef();
    return &factory;
}

// The library starts with its first instance and ends with the last.
EXPORT bool ModuleEntry(void*)
{
    return true;
}
EXPORT bool ModuleExit()
{
    return true;
}
EXPORT bool InitDll()
{
    return true;
}
EXPORT bool ExitDll()
{
    return true;
}
