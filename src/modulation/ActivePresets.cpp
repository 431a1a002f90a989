/*
 * Reads a list of presets from an XML file, unpacks the current one into a settings document and
 * stores which one is chosen.
 */
#include "modulation/ActivePresets.h"

#include "core/MemoryStream.h"

void OxActivePresets::LoadList(const OxString& path)
{
    Entries.Clear();
    OxXMLItem root;
    try {
        root.LoadFromFile(path);
    } catch (const OxException&) { // what could be read counts
    }
    OxString prefix = root.GetAttribute("NamePrefix");
    for (OxXMLItemIterator i(root, "preset"); OxXMLItem* preset = i.Next();)
        Entries.Add({prefix + preset->GetAttribute("Name"), preset->GetText()});
}

bool OxActivePresets::LoadSettings(OxXMLItem& settings) const
{
    // Covers an empty list too, where a Current of 0 already equals the count.
    if (Current < 0 || Current >= Entries.GetCount())
        return false;
    // The item only serves to turn the text into bytes, which LoadCompressed then reads.
    OxXMLItem item;
    item.SetText(Entries[Current].data);
    OxMemoryStream stream;
    item.GetPayload(stream, false);
    return settings.LoadCompressed(stream);
}

void OxActivePresets::Store(const OxStoreContext& context)
{
    // A state without the element sets Edit and leaves Current as it was.
    if (!context.IsSaving() && !context.GetItem().HasSubItem("ActivePreset")) {
        Edit = true;
        return;
    }
    OxStoreContext item = context.GetSubContext("ActivePreset");
    item.Store("Edit", Edit, false);
    item.Store("CurrentActivePreset", Current, 0);
}
