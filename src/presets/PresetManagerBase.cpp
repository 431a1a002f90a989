/*
 * Loads and stores an owner's settings as presets in a shared file. Operations that aren't given a
 * document build one, load it and list its presets; a preset's place in that list is its position.
 * Loading passes an expanded copy of the chosen preset to LoadOwner, storing lets StoreOwner fill
 * an element that the document then saves. Listed presets belong to their document and must not be
 * used after it. currentPreset links one load to the next.
 */
#include "presets/PresetManagerBase.h"

#include "core/File.h"
#include "core/Format.h"
#include "core/Random.h"
#include "platform/File.h"
#include "presets/PresetUI.h"

// The file

OxString OxPresetManagerBase::GetPresetFileName() const
{
    return identifier + "presets.xml";
}

OxString OxPresetManagerBase::GetPresetFilePath() const
{
    OxString folder = OxFile::GetSystemPath(OxFile::UserData);
    OxString path = OxFile::CombinePath(folder, GetPresetFileName());
    OxString olderPath = OxFile::CombinePath(OxFile::GetDirectory(folder), GetPresetFileName());
    if (!OxFile::Exists(olderPath))
        return path;
    // The older file lies one folder up. It is deleted only once the merge has returned, so a
    // merge that throws leaves it for the next call. Index 0 marks the added presets as shared,
    // which keeps them from being sent to the server.
    OxGuard([&] {
        platform::FileLock lock(olderPath.ToUTF8().GetChars()); // others may be at it
        MergePresetFile(path, olderPath, 0);
        OxFile::DeleteFile(olderPath);
    });
    return path;
}

OxString OxPresetManagerBase::GetRootName() const
{
    return identifier + "presets";
}

OxPresetDocument OxPresetManagerBase::GetDocument() const
{
    return {GetPresetFilePath(), GetRootName(), factoryPresets};
}

int OxPresetManagerBase::MergePresetFile(const OxString& targetPath, const OxString& sourcePath,
                                         int exchangeIndex)
{
    // The source is loaded first, so an unreadable one throws before the target is touched. A
    // "Pad" in both with different settings arrives as "Pad 2"; with the same settings it is left
    // out.
    OxXMLItem source;
    OxPresetDocument::LoadFile(source, sourcePath);
    if (!OxFile::Exists(targetPath))
        OxThrow(OxException::CannotOpen, "File \"{0}\" could not be opened. Make sure it exists.",
                targetPath);
    OxPresetDocument target(targetPath, OxString());
    target.Load();
    int count = OxMergePresets(target.GetRoot(), source, exchangeIndex, OxSameName::Rename);
    if (count > 0)
        target.Save(false);
    return count;
}

// Loading

bool OxPresetManagerBase::LoadPresets(OxPresetDocument& document, OxPresetList& presets)
{
    OxGuard([&] { document.Load(); }); // what was readable counts
    CollectPresetElements(document.GetRoot(), presets);
    return !presets.IsEmpty();
}

int OxPresetManagerBase::GetPresetCount() const
{
    OxPresetDocument document = GetDocument();
    OxPresetList presets;
    LoadPresets(document, presets);
    return presets.GetCount();
}

bool OxPresetManagerBase::LoadPreset(const OxXMLItem& preset, OxControl* parent)
{
    OxXMLItem settings; // a copy, since owners may add to what they read
    ExpandPresetElement(preset, settings);
    return LoadSettings(settings, parent);
}

bool OxPresetManagerBase::LoadSettings(OxXMLItem& settings, OxControl* parent)
{
    struct Keeper { // the settings of a plug-in hold the position that was current when they were stored
        OxRelaxed<int>& position;
        int old = position;
        ~Keeper() { position = old; }
    };
    {
        // The old position is back when this block ends, also when LoadOwner throws, and so before
        // presetLoaded is posted. LoadChosen sets the new position afterwards.
        Keeper keeper{currentPreset};
        if (!LoadOwner(settings, parent))
            return false;
    }
    presetLoaded.Post({nullptr, GetOwnerObject()});
    if (refreshControl)
        OxGetPresetUI().UpdateLayout(*refreshControl);
    return true;
}

// Damaged presets are skipped in steps of that size; the first of them is thrown when the next one is loaded.
template <class Choose>
bool OxPresetManagerBase::LoadChosen(OxControl* parent, int step, Choose choose)
{
    OxPresetDocument document = GetDocument();
    OxPresetList presets;
    if (!LoadPresets(document, presets))
        return false;
    int count = presets.GetCount(), index = choose(count);
    if (index < 0 || index >= count)
        return false;
    OxString damage;
    // Step 0 means a single try. Otherwise each preset gets at most one, so when all are damaged
    // the loop ends with the position unchanged.
    for (int left = step ? count : 1; left > 0; left--) {
        try {
            LoadPreset(*presets[index], parent);
            currentPreset = index;
            break;
        } catch (const OxException&) {
            if (damage.IsEmpty())
                damage = OxFormat(OxTranslate("Preset \"{0}\" is damaged."))
                             .Arg(GetPresetName(*presets[index]))
                             .GetString();
        }
        // Adding count keeps the index from going negative: from 0 of 5 with step -1 it becomes (0
        // - 1 + 5) % 5 = 4.
        index = (index + step + count) % count;
    }
    if (!damage.IsEmpty())
        throw OxException(damage, OxException::InvalidData);
    return true;
}

bool OxPresetManagerBase::LoadPresetByOffset(OxControl* parent, int offset)
{
    return LoadChosen(parent, offset < 0 ? -1 : 1, [&](int count) {
        // With 8 presets, position 0 and offset -3 the index is -3, then 797, and 797 % 8 gives 5.
        // Going back more than a hundred rounds ends at 0. The 64 bits keep the sum from
        // overflowing.
        int64_t index = (int64_t)currentPreset + offset;
        if (index < 0)
            index += (int64_t)count * 100;
        return index < 0 ? 0 : int(index % count);
    });
}

bool OxPresetManagerBase::LoadPresetByIndex(OxControl* parent, int index)
{
    return LoadChosen(parent, 0, [&](int) { return index; });
}

bool OxPresetManagerBase::LoadRandomPreset(OxControl* parent)
{
    // The remainder needs a count above 0; LoadChosen returns before it calls this when there are
    // no presets.
    return LoadChosen(parent, 1, [](int count) { return int(OxGetRandom().Next() % count); });
}

// Storing

void OxPresetManagerBase::AddPreset()
{
    OxPresetDocument document = GetDocument();
    document.Load();
    AddPreset(document, document.GetRoot(), 0, nullptr);
}

OxXMLItem* OxPresetManagerBase::AddPreset(OxPresetDocument& document, OxXMLItem& folder, int presetCount,
                                          OxControl* parent)
{
    // The element is appended first, so the owner writes straight into the tree. It must go again
    // when the owner declines or anything throws, or a later save would write it.
    OxXMLItem& preset = folder.AppendSubItem("preset");
    try {
        if (StoreOwner(preset, presetCount, parent, false)) {
            document.Save();
            return &preset;
        }
    } catch (...) {
        preset.Delete();
        throw;
    }
    preset.Delete();
    return nullptr;
}

bool OxPresetManagerBase::ReplacePreset(const OxXMLItem& stored, OxControl* parent)
{
    OxPresetDocument document = GetDocument();
    OxPresetList presets;
    LoadPresets(document, presets);
    // The position may have changed since the preset was listed, so it is found by name and
    // settings. Of several that match, the first is replaced.
    for (int i = 0; i < presets.GetCount(); i++) {
        if (GetPresetName(*presets[i]) != GetPresetName(stored) || !OxHaveSameSettings(*presets[i], stored))
            continue;
        ReplacePreset(document, *presets[i], presets.GetCount(), parent);
        currentPreset = i;
        return true;
    }
    return false;
}

// Settings that equal their default aren't written, so none of the old ones may stay.
void OxPresetManagerBase::ReplacePreset(OxPresetDocument& document, OxXMLItem& preset, int presetCount,
                                        OxControl* parent)
{
    OxXMLItem replacement(preset.GetName());
    bool isCompressed = preset.HasAttribute("compressed");
    // A compressed preset has its settings in the text, so its attributes are kept, except for the
    // mark removed below. On a plain one the attributes are settings too, and just these two may
    // stay.
    for (const OxAttribute* attribute : preset.GetAttributes())
        if (isCompressed || attribute->name.EqualsNoCase("name") ||
            attribute->name.EqualsNoCase("ExchangeIndex"))
            replacement.SetAttribute(attribute->name, attribute->value);
    replacement.RemoveAttribute("compressed");
    StoreOwner(replacement, presetCount, parent, true);
    document.ReplaceElement(preset, replacement);
}

void OxPresetManagerBase::StoreCurrentPresetIndex(const OxStoreContext& context)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute("CurrentPresetIndex", currentPreset);
    else if (const OxString* text = item.FindAttribute("CurrentPresetIndex"))
        currentPreset = text->ToInt32();
}
