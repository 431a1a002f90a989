#pragma once

#include "core/XMLItem.h"

// Something that saves itself as one attribute. Operations that set it tell whether it changed.
class OxStorable : public OxObject {
public:
    OxStorable() = default;
    OxStorable(const OxStorable&) = delete;
    ~OxStorable() override { delete ownedTag; }

    virtual OxString GetValueText() const { return OxString(); } // the stored form
    virtual bool SetValueText(const OxString&) { return false; }
    virtual bool SetDefault() { return false; }
    virtual void Store(OxXMLItem& item) const { item.SetAttribute(key, GetValueText()); }
    virtual void Load(OxXMLItem& item); // the default when the attribute is missing

    // What the owner attaches for its own use
    template <class T>
    void SetTag(T* newTag, bool owned = false)
    {
        delete ownedTag;
        ownedTag = nullptr;
        if constexpr (std::derived_from<T, OxObject>)
            ownedTag = owned ? newTag : nullptr;
        tag = newTag;
    }
    void* GetTag() const { return tag; }

    OxString key = "value"; // the attribute's name

private:
    void* tag = nullptr;
    OxObject* ownedTag = nullptr;
};
