#pragma once

#include "core/Event.h"
#include "core/OwnedPointer.h"
#include "core/Relaxed.h"
#include "core/StoreContext.h"
#include "core/StringList.h"
#include "core/Thread.h"
#include "presets/PresetDocument.h"

class OxContentDataRef;
class OxControl;

// The presets of one owner, in a file that all managers of the same identifier share. For the GUI thread.
// Every operation reads the file again; presets are counted by their position in it.
class OxPresetManagerBase : public OxEventTarget {
public:
    OxString GetPresetFileName() const;
    OxString GetPresetFilePath() const; // moves presets from their older place first
    OxString GetRootName() const;
    OxPresetDocument GetDocument() const; // gives an empty document for the file, to be loaded
    static int MergePresetFile(const OxString& targetPath, const OxString& sourcePath, int exchangeIndex);

    // Loading. False when there is nothing to load; a damaged preset throws, after the next readable one has
    // been loaded by offset or at random. The parent is handed to the owner.
    int GetPresetCount() const;
    bool LoadPreset(const OxXMLItem& preset, OxControl* parent); // leaves the current position alone
    bool LoadPresetByOffset(OxControl* parent, int offset);      // wraps around
    bool LoadPresetByIndex(OxControl* parent, int index);
    bool LoadRandomPreset(OxControl* parent);

    // Storing the owner's settings
    void AddPreset();
    bool ReplacePreset(const OxXMLItem& stored, OxControl* parent); // wherever it lies now; false when gone
    void StoreCurrentPresetIndex(const OxStoreContext& context);

    // The same within a document that is open, which is saved. When that fails it stays as it was.
    OxXMLItem* AddPreset(OxPresetDocument& document, OxXMLItem& folder, int presetCount,
                         OxControl* parent); // null when cancelled
    void ReplacePreset(OxPresetDocument& document, OxXMLItem& preset, int presetCount,
                       OxControl* parent); // keeps its name

    // Loads settings mixed from randomly chosen presets; 0 when there are too few of them.
    virtual int RandomizeUsingPresets();
    int MixRandomPresets(OxXMLItem& settings) const;
    bool LoadSettings(OxXMLItem& settings, OxControl* parent);

    // Shares presets with a server; returns the number of new ones. Failures throw. For any thread, as it
    // waits; StartExchange does it in one of its own.
    int OnlinePresetExchange(const OxString& address) const;
    void StartExchange();
    bool IsExchangeDue(const OxXMLItem& root) const; // never without an address

    // How lists show a preset: by its name, or by a picture that the owner makes; false when it can't.
    virtual bool HasNames() const { return true; }
    virtual bool GetPresetContent(OxXMLItem&, OxContentDataRef&, OxControl* /*window*/) { return false; }

    OxString identifier;                  // names the presets file
    const char* factoryPresets = nullptr; // the resource with those that it has until there is a file
    OxControl* refreshControl = nullptr;  // laid out anew after each load, in the thread that loads
    OxString exchangeAddress;             // empty: windows exchange nothing by themselves
    int exchangeInterval = 7;             // days
    OxOnNotify presetLoaded;              // posted; sent by the owner when that is an OxObject
    OxRelaxed<int> currentPreset = 0;     // position of the one loaded last; -1 when it has none
    OxOwnedPointer<OxObject> window;      // the one opened last
    bool ownsWindow = true;               // else whoever opens them deletes them, before the manager
    OxStringList toldDamages;             // that the user has heard of

protected:
    virtual bool StoreOwner(OxXMLItem&, int /*presetCount*/, OxControl* /*parent*/, bool /*keepName*/)
    {
        return false;
    }
    virtual bool LoadOwner(OxXMLItem&, OxControl* /*parent*/) { return false; }
    virtual OxObject* GetOwnerObject() { return this; }

private:
    static bool LoadPresets(OxPresetDocument& document, OxPresetList& presets);
    template <class Choose>
    bool LoadChosen(OxControl* parent, int step, Choose choose);

    class Exchange;
    OxOwnedPointer<OxThread> exchange; // the one started last
};

// Random settings for several owners: mixed from their files at once, and loaded later by who holds a lock
// that the audio thread needs.
class OxPresetMixes {
public:
    OxPresetMixes() = default;
    OxPresetMixes(const OxPresetMixes&) = delete;
    ~OxPresetMixes() { mixes.Clear(); }

    void Add(OxPresetManagerBase& manager);
    void Load();

private:
    struct Mix {
        OxPresetManagerBase& manager;
        OxXMLItem settings;
    };
    OxList<Mix*> mixes;
};
