#pragma once

#include "core/BorrowedPointer.h"
#include "core/XMLItem.h"

// A presets tree holds "preset" elements and folders, "Directory" elements that hold the same. Presets have a
// position: those of a level come before those of its folders.

// Elements of a tree, which owns them.
using OxPresetList = OxList<OxBorrowed<OxXMLItem>>;

void CollectPresetElements(const OxXMLItem& folder, OxPresetList& presets);
OxString GetPresetName(const OxXMLItem& preset); // to be shown; empty where presets have no names

// A compressed preset keeps its name and exchange index; the whole element is its text. Returns how many
// presets it has compressed.
int CompressPresetElements(OxXMLItem& folder);
void ExpandPresetElement(const OxXMLItem& preset, OxXMLItem& target); // copies plain ones

// The exchange index marks presets that were shared; those from the server carry the number of the exchange.
int SetPresetExchangeIndex(OxXMLItem& folder, const OxString& index);

// Adds what has a new name. With `Rename`, also other settings under a name that exists; they get a new one.
enum class OxSameName { Skip, Rename };
int OxMergePresets(OxXMLItem& target, const OxXMLItem& source, int64_t exchangeIndex,
                   OxSameName sameName = OxSameName::Skip);
bool OxHaveSameSettings(const OxXMLItem& a, const OxXMLItem& b); // two presets, compressed or not

// Adds to `own` what `theirs` has gained since both were `base`: new and changed presets. Nothing is removed.
void OxTakeOverPresets(OxXMLItem& own, const OxXMLItem& base, const OxXMLItem& theirs);

// A folder in a file of its own. Loading refuses folders without a name, and where `named` presets without
// one, since such a tree could not be shown or merged any more.
void OxExportPresetFolder(const OxXMLItem& folder, const OxString& path);
void OxLoadPresetFolder(OxXMLItem& target, const OxString& path, bool named);
