/*
 * Lets one routine describe both saving and loading: each Store call either writes its value to
 * the current XML element or reads it back, depending on the context's direction. The scalar
 * overloads share StoreKey and differ in how they parse and compare, while bool goes through the
 * int overload. Flag blocks and arrays build numbered keys themselves and also accept an older
 * layout when loading.
 */
#include "core/StoreContext.h"

#include "core/Rounding.h"

#include <charconv>
#include <iterator>

OxStoreContext::OxStoreContext(const OxString& rootName) : saving(true), root(rootName), current(&root) {}

OxStoreContext::OxStoreContext() : saving(false), current(&root) {}

// The caller works out isDefault because types compare differently; it plays no part in loading.
// When saving, a default value also removes the attribute, or an element that is saved again would
// keep its old value.
template <class T, class Parse>
static void StoreKey(const OxStoreContext& context, const OxString& name, T& value, const T& defaultValue,
                     bool isDefault, Parse parse)
{
    OxXMLItem& item = context.GetItem();
    if (!context.IsSaving()) {
        const OxString* text = item.FindAttribute(name);
        // The parser runs only for an attribute that exists, so a missing one gives the exact
        // default.
        value = text ? (T)parse(*text) : defaultValue;
    } else if (isDefault)
        item.RemoveAttribute(name);
    else
        item.SetAttribute(name, value);
}

static int64_t ParseInteger(const OxString& text)
{
    return text.ToInt64();
}

static double ParseDouble(const OxString& text)
{
    return text.ToDouble();
}

void OxStoreContext::Store(const OxString& name, int& value, int defaultValue) const
{
    StoreKey(*this, name, value, defaultValue, value == defaultValue, ParseInteger);
}

void OxStoreContext::Store(const OxString& name, int64_t& value, int64_t defaultValue) const
{
    StoreKey(*this, name, value, defaultValue, value == defaultValue, ParseInteger);
}

void OxStoreContext::Store(const OxString& name, bool& value, bool defaultValue) const
{
    int number = value;
    // The default turns into 0 or 1 here, and when loading any number but 0 counts as true.
    Store(name, number, defaultValue);
    if (!saving)
        value = number != 0;
}

void OxStoreContext::Store(const OxString& name, double& value, double defaultValue) const
{
    // Compared with a tolerance of 1e-50, unlike float, which must match exactly.
    StoreKey(*this, name, value, defaultValue, OxAreEqual(value, defaultValue), ParseDouble);
}

void OxStoreContext::Store(const OxString& name, float& value, float defaultValue) const
{
    StoreKey(*this, name, value, defaultValue, value == defaultValue, ParseDouble);
}

void OxStoreContext::Store(const OxString& name, OxString& value, const OxString& defaultValue) const
{
    StoreKey(*this, name, value, defaultValue, value == defaultValue,
             [](const OxString& text) { return text; });
}

// Older documents keep the value in the attribute "value" of a child.
static OxString GetNumberedValue(OxXMLItem& item, const OxString& name)
{
    // The child wins when both forms are present.
    if (const OxXMLItem* child = item.FindSubItem(name))
        return child->GetRequiredAttribute("value");
    return item.GetAttribute(name);
}

void OxStoreContext::StoreFlagBlock(uint8_t* flags, int count, const OxString& prefix, int first,
                                    bool defaultValue) const
{
    // Taken once, before the loop adds attributes. It lets default flags of a fresh element be
    // skipped without building their names.
    bool isNew = current->GetAttributes().IsEmpty(); // there is nothing to remove
    for (int i = 0; i < count; i++) {
        if (saving && isNew && (flags[i] != 0) == defaultValue)
            continue;
        // With first 1, the flag at index 2 gets the prefix followed by 3.
        OxString name = prefix + OxString::FromInt32(first + i);
        if (!saving) {
            OxString text = GetNumberedValue(*current, name);
            // A stored byte keeps its value, while a missing key gives 1 or 0. Saving compares
            // only zero with non-zero, so a 5 whose default is true is not written and loads as 1.
            flags[i] = text.IsEmpty() ? defaultValue : (uint8_t)text.ToInt64();
        } else if ((flags[i] != 0) == defaultValue) {
            current->RemoveAttribute(name);
        } else {
            current->SetAttribute(name, flags[i]);
        }
    }
}

void OxStoreContext::StoreArray32(float* values, const OxString& prefix, int first) const
{
    // There is no default here, so saving writes all 32 keys, and loading overwrites all 32
    // values.
    for (int i = 0; i < 32; i++) {
        OxString name = prefix + OxString::FromInt32(first + i);
        if (saving)
            current->SetAttribute(name, values[i]);
        else
            values[i] = (float)GetNumberedValue(*current, name).ToDouble();
    }
}
