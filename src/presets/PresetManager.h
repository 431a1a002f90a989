#pragma once

#include "presets/PresetManagerBase.h"
#include "presets/PresetUI.h"

// Marks the owners of presets.
class OxPresetBase {};

// The presets of an owner of type T, which has the operations
//   bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
//   bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
// Presets with names start storing with OxAskNewPresetName and return false when that does. For others it has
// GetPresetContent as in the base.
template <class T>
class OxPresetManagerT : public OxPresetManagerBase {
public:
    OxPresetManagerT() = default;
    OxPresetManagerT(T* owner, const OxString& identifier, OxControl* refreshControl = nullptr)
    {
        Bind(owner, identifier, refreshControl);
    }
    void Bind(T* newOwner, const OxString& newIdentifier, OxControl* newRefreshControl = nullptr)
    {
        owner = newOwner;
        identifier = newIdentifier;
        refreshControl = newRefreshControl;
    }

    static constexpr bool HasPictures =
        requires(T& owner, OxXMLItem& preset, OxContentDataRef& content, OxControl* window) {
            owner.GetPresetContent(preset, content, window);
        };
    bool HasNames() const override { return !HasPictures; }
    bool GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window) override
    {
        if constexpr (HasPictures)
            return owner->GetPresetContent(preset, content, window);
        return false;
    }

    T* owner = nullptr;

protected:
    bool StoreOwner(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName) override
    {
        return owner->StorePresetElement(preset, presetCount, parent, keepName);
    }
    bool LoadOwner(OxXMLItem& preset, OxControl* parent) override
    {
        return owner->LoadPresetElement(preset, parent);
    }
    OxObject* GetOwnerObject() override
    {
        if constexpr (std::is_convertible_v<T*, OxObject*>)
            return owner;
        return this;
    }
};
