/*
 * Binds an integer variable to the entries of the enumeration E, whose static GetCount and Parse
 * supply the number of entries and the index for a text. Parsed indexes pass through the inherited
 * MoveTo, which keeps them within the entries.
 */
#pragma once

#include "values/Enums.h"
#include "values/ValueIndex.h"

// Edits a variable of an enumeration. A text that names none of its values selects the first.
template <class E>
class OxValueEnum : public OxValueIndex {
public:
    OxValueEnum(const OxValueBinding<int>& binding = 0) : OxValueIndex(binding, E::GetCount()) {}

    OxString GetValueText() const override { return GetDisplayText(); }
    bool SetValueText(const OxString& text) override { return SetFromDisplayText(text); }
    bool ParseText(const OxString& text) override { return MoveTo(E::Parse(text)); }

    void LoadDefinition(OxXMLItem& item) override
    {
        OxValueIndex::LoadDefinition(item);
        const OxString* defaultText = item.FindAttribute("default");
        if (defaultText)
            MoveTo(defaultIndex = E::Parse(*defaultText));
        if (const OxString* text = item.FindAttribute("value")) {
            MoveTo(E::Parse(*text));
            // Without a default attribute the starting value also becomes the default, read back
            // from the variable after MoveTo has limited it.
            if (!defaultText)
                defaultIndex = binding.Get();
        }
    }

protected:
    OxString GetEntry(int index) const override { return OxEnumIdentifierFromIndex<E>(index); }
};
