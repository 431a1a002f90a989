#pragma once

#include "core/XMLItem.h"

// Direction and element of a Store routine, which both saves and loads. A key that equals its default is not
// written; a missing key sets the default.
class OxStoreContext {
public:
    explicit OxStoreContext(const OxString& rootName); // saves into a new document
    OxStoreContext();                                  // loads; fill GetRoot() first
    OxStoreContext(bool saving, OxXMLItem& current) : saving(saving), current(&current) {}

    bool IsSaving() const { return saving; }
    OxXMLItem& GetItem() const { return *current; }
    OxXMLItem& GetRoot() { return root; }
    OxStoreContext GetSubContext(const OxString& name) const { return {saving, current->AddSubItem(name)}; }

    OxString GetAttribute(const OxString& name) const { return current->GetAttribute(name); }

    // One key of the current element, in either direction.
    void Store(const OxString& name, int& value, int defaultValue) const;
    void Store(const OxString& name, int64_t& value, int64_t defaultValue) const;
    void Store(const OxString& name, bool& value, bool defaultValue) const; // "1" and "0"
    void Store(const OxString& name, double& value, double defaultValue) const;
    void Store(const OxString& name, float& value, float defaultValue) const;
    void Store(const OxString& name, OxString& value, const OxString& defaultValue) const;

    template <class T>
    void Store(const OxString& name, OxRelaxed<T>& value, std::type_identity_t<T> defaultValue) const
    {
        T number = value;
        Store(name, number, defaultValue);
        if (!saving)
            value = number;
    }

    // A key that is always written; a missing one changes nothing.
    template <class T>
    void StoreAlways(const OxString& name, T& value) const
    {
        if (saving)
            current->SetAttribute(name, value);
        else if (current->HasAttribute(name))
            Store(name, value, value);
    }

    // Keys "{prefix}{first}"… of a block of byte flags; those that are set or clear by default are not
    // written.
    void StoreFlagBlock(uint8_t* flags, int count, const OxString& prefix, int first,
                        bool defaultValue) const;

    // 32 numbers of 6 significant digits under the same kind of keys, always written.
    void StoreArray32(float* values, const OxString& prefix, int first) const;

    void SaveCompressedToFile(const OxString& path) const { current->SaveCompressedToFile(path); }

private:
    bool saving;
    OxXMLItem root;
    OxXMLItem* current;
};
