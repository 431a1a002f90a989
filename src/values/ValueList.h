#pragma once

#include "core/StringList.h"
#include "values/ValueIndex.h"

// Selects one of the texts that its owner keeps unchanged for it. A text that is none of them changes
// nothing.
class OxValueList : public OxValueIndex {
public:
    OxValueList(const OxValueBinding<int>& binding, const char* const* names, int count)
        : OxValueIndex(binding, count), names(names)
    {
    }
    OxValueList(const OxValueBinding<int>& binding, const OxStringList& texts)
        : OxValueIndex(binding, texts.GetCount()), texts(&texts)
    {
    }

    OxString GetValueText() const override { return FormatValue(); }
    bool SetValueText(const OxString& text) override { return ParseText(text); }
    bool ParseText(const OxString& text) override;

protected:
    OxString GetEntry(int index) const override;

private:
    const char* const* names = nullptr;
    const OxStringList* texts = nullptr;
};
