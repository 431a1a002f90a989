/*
 * Works on trees in which "Directory" elements are folders and "preset" elements are either plain
 * or compressed into hex text. Merging adds what the target lacks, judged by name and, when
 * renaming, by settings. Taking over compares three trees, the own one, theirs and the base both
 * started from, to tell who changed what. OxHaveSameSettings looks inside compressed presets,
 * whereas taking over compares elements as they stand.
 */
#include "presets/PresetTree.h"

#include "core/Format.h"
#include "core/MemoryStream.h"
#include "core/NameHashTable.h"
#include "presets/PresetDocument.h"

namespace {

bool AreEqual(const OxXMLItem& a, const OxXMLItem& b)
{
    return a.GetName() == b.GetName() && a.HasSameContents(b);
}

bool Contains(const OxXMLItem& folder, const OxXMLItem& element)
{
    for (const OxXMLItem* child : folder.GetChildren())
        if (AreEqual(*child, element))
            return true;
    return false;
}

// Those of one name are told apart by their order.
void CollectFolders(const OxXMLItem& parent, const OxString& name, OxPresetList& folders)
{
    for (OxXMLItemIterator i(parent, "Directory"); OxXMLItem* folder = i.Next();)
        if (folder->GetAttribute("Name").EqualsNoCase(name))
            folders.Add(folder);
}

void TakeOverPreset(OxXMLItem& own, const OxXMLItem& base, const OxXMLItem& preset)
{
    // One that the base holds was not changed by them; if it is missing here, it was removed here
    // and must not come back.
    if (Contains(base, preset) || Contains(own, preset))
        return;
    OxString name = preset.GetAttribute("name");
    OxXMLItem* mine = name.IsEmpty() ? nullptr : own.FindSubItemWithAttribute("preset", "name", name);
    // With "Pad" as A in the base and here, and as B in theirs, ours becomes B. If ours is C by
    // now, both sides have changed it, and B is added beside C under the same name.
    if (mine && Contains(base, *mine) && !Contains(*preset.GetParent(), *mine)) // changed by them alone
        mine->CopyFrom(preset);
    else
        own.AppendSubItem("preset").CopyFrom(preset);
}

} // namespace

void CollectPresetElements(const OxXMLItem& folder, OxPresetList& presets)
{
    // A folder's own presets come before those of its subfolders. Positions such as currentPreset
    // count in this order, so changing it would make them point to other presets. The list is
    // added to, not cleared.
    for (OxXMLItemIterator i(folder, "preset"); OxXMLItem* preset = i.Next();)
        presets.Add(preset);
    for (OxXMLItemIterator i(folder, "Directory"); OxXMLItem* child = i.Next();)
        CollectPresetElements(*child, presets);
}

OxString GetPresetName(const OxXMLItem& preset)
{
    // An empty name gets the substitute, while a preset without the attribute gives an empty
    // string.
    OxString name = preset.GetAttribute("name");
    return name.IsEmpty() && preset.HasAttribute("name") ? "Unnamed preset" : name;
}

// Presets without a name end the walk: trees of such presets stay plain.
int CompressPresetElements(OxXMLItem& folder)
{
    int count = 0;
    for (OxXMLTreeIterator i(folder); OxXMLItem* item = i.Next();) {
        if (!item->GetName().EqualsNoCase("preset"))
            continue;
        if (!item->HasAttribute("name"))
            return 0;
        OxString name = item->GetAttribute("name");
        if (item->HasAttribute("compressed"))
            continue;
        OxMemoryStream payload;
        // The payload takes the whole element, attributes included, so it must be made before
        // Clear. The name and index are then repeated outside, where they can be read without
        // expanding.
        item->SaveCompressed(payload);
        OxString element = item->GetName(), text = payload.ReadAllAsHex(true);
        OxString exchangeIndex = item->GetAttribute("ExchangeIndex");
        item->Clear();
        item->SetName(element);
        item->SetText(text);
        item->SetAttribute("name", name);
        item->SetAttribute("compressed", "1");
        if (!exchangeIndex.IsEmpty())
            item->SetAttribute("ExchangeIndex", exchangeIndex);
        count++;
    }
    return count;
}

void ExpandPresetElement(const OxXMLItem& preset, OxXMLItem& target)
{
    if (!preset.HasAttribute("compressed")) {
        target.CopyFrom(preset);
        return;
    }
    // The target gets the element as it was when compressed. A name or index changed on the
    // outside since then isn't carried over.
    OxMemoryStream payload;
    payload.WriteFromHex(preset.GetText());
    payload.Seek(0, OxStream::FromStart);
    if (!target.LoadCompressed(payload))
        OxThrowInvalidFile("The preset is empty.");
}

int SetPresetExchangeIndex(OxXMLItem& folder, const OxString& index)
{
    OxPresetList presets;
    CollectPresetElements(folder, presets);
    for (OxXMLItem* preset : presets)
        preset->SetAttribute("ExchangeIndex", index);
    return presets.GetCount();
}

bool OxHaveSameSettings(const OxXMLItem& a, const OxXMLItem& b)
{
    // Both are expanded, so a plain preset can equal a compressed one, and the two marks are
    // ignored, so a renamed copy still matches. If either is damaged, the elements are compared as
    // they stand, names included.
    OxXMLItem settings[2];
    try {
        ExpandPresetElement(a, settings[0]);
        ExpandPresetElement(b, settings[1]);
    } catch (const OxException&) { // damaged
        return a.HasSameContents(b);
    }
    for (OxXMLItem& item : settings)
        for (const char* mark : {"name", "ExchangeIndex"})
            item.RemoveAttribute(mark);
    return settings[0].HasSameContents(settings[1]);
}

int OxMergePresets(OxXMLItem& target, const OxXMLItem& source, int64_t exchangeIndex, OxSameName sameName)
{
    struct Named {
        OxString name;
        OxXMLItem* item;
    };
    OxString index = OxString::FromInt64(exchangeIndex);
    OxNameHashTable<Named> presets;
    for (OxXMLItemIterator i(target, "preset"); OxXMLItem* preset = i.Next();)
        presets.Add({preset->GetRequiredAttribute("name"), preset});
    int count = 0;
    for (OxXMLItemIterator i(source, "preset"); OxXMLItem* preset = i.Next();) {
        OxString name = preset->GetRequiredAttribute("name"), freeName = name;
        const Named* same = presets.Find(name);
        // If "Pad" is taken by other settings, "Pad 2", "Pad 3" and so on are tried until a name
        // is free or its holder has the same settings. In the latter case the preset is there
        // already and is skipped.
        if (sameName == OxSameName::Rename)
            for (int n = 2; same && !OxHaveSameSettings(*same->item, *preset); n++) {
                freeName = name + " " + OxString::FromInt64(n);
                same = presets.Find(freeName);
            }
        if (same)
            continue;
        OxXMLItem& copy = target.AppendSubItem("preset");
        copy.CopyFrom(*preset);
        copy.SetAttribute("name", freeName);
        copy.SetAttribute("ExchangeIndex", index);
        // Later presets of the source must see the names given here. Without renaming, the table
        // holds just what the target had before.
        if (sameName == OxSameName::Rename)
            presets.Add({freeName, &copy});
        count++;
    }

    OxNameHashTable<Named, 8> folders;
    for (OxXMLItemIterator i(target, "Directory"); OxXMLItem* folder = i.Next();)
        folders.Add({folder->GetRequiredAttribute("Name"), folder});
    for (OxXMLItemIterator i(source, "Directory"); OxXMLItem* folder = i.Next();) {
        if (const Named* same = folders.Find(folder->GetRequiredAttribute("Name"))) {
            count += OxMergePresets(*same->item, *folder, exchangeIndex, sameName);
            continue;
        }
        // A folder that the target lacks is copied whole, without looking at the names in it, and
        // each of its presets is marked and counted.
        OxXMLItem& copy = target.AppendSubItem("Directory");
        copy.CopyFrom(*folder);
        count += SetPresetExchangeIndex(copy, index);
    }
    return count;
}

void OxTakeOverPresets(OxXMLItem& own, const OxXMLItem& base, const OxXMLItem& theirs)
{
    for (OxXMLItemIterator i(theirs, "preset"); OxXMLItem* preset = i.Next();)
        TakeOverPreset(own, base, *preset);
    // Stands for the base of folders that can't be paired. Nothing then counts as removed or
    // unchanged here, so their presets are added and none of ours is overwritten.
    OxXMLItem nothing{};
    for (OxXMLItemIterator i(theirs, "Directory"); OxXMLItem* folder = i.Next();) {
        OxString name = folder->GetAttribute("Name");
        OxPresetList mine, old, same;
        CollectFolders(own, name, mine);
        CollectFolders(base, name, old);
        CollectFolders(theirs, name, same);
        int index = same.IndexOf(folder);
        // Folders of one name are paired by order, the second "Bass" with the second, which holds
        // only while all three trees have equally many. Otherwise an equal folder anywhere in the
        // base counts as the old one.
        bool isPaired = old.GetCount() == same.GetCount() && old.GetCount() == mine.GetCount();
        if (isPaired ? AreEqual(*old[index], *folder) : Contains(base, *folder)) // unchanged, or removed here
            continue;
        if (index < mine.GetCount())
            OxTakeOverPresets(*mine[index], isPaired ? *old[index] : nothing, *folder);
        else
            own.AppendSubItem("Directory").CopyFrom(*folder);
    }
}

void OxExportPresetFolder(const OxXMLItem& folder, const OxString& path)
{
    folder.SaveToFile(path);
}

void OxLoadPresetFolder(OxXMLItem& target, const OxString& path, bool named)
{
    OxPresetDocument::LoadFile(target, path);
    if (target.GetName().IsEmpty())
        OxThrow(OxException::General, "The XML does not contain any elements.");
    // Names are demanded right after loading, so a file without them fails here and not halfway
    // through a later merge, which needs them too.
    for (OxXMLTreeIterator i(target); OxXMLItem* item = i.Next();)
        if (item->GetName().EqualsNoCase("Directory"))
            item->GetRequiredAttribute("Name");
    OxPresetList presets;
    CollectPresetElements(target, presets);
    for (const OxXMLItem* preset : presets)
        if (named)
            preset->GetRequiredAttribute("name");
}
