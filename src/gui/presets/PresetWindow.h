#pragma once

#include "gui/Window.h"
#include "gui/lists/ListBox.h"
#include "gui/presets/PresetTreeItem.h"
#include "presets/PresetDocument.h"

class OxButton;
class OxPresetManagerBase;

// The presets of an owner in their folders, to be loaded, added, sorted and exchanged. Every change is stored
// at once, and what others store meanwhile appears by itself.
class OxPresetWindow : public OxWindow {
public:
    static void Open(OxPresetManagerBase& presets, OxControl& owner); // in place of the last one

    ~OxPresetWindow() override;

    void ArrangeChildren() override;
    void Actualise() override; // shows the presets of the selected folder
    void LoadState(OxXMLItem& element) override;
    void OnTimer() override;

private:
    class PresetItem;
    struct ButtonKind;

    OxPresetWindow(OxPresetManagerBase& presets, OxControl& owner);
    void LoadDocument();
    void CreateFolders(OxControl& splitter);
    void CreateList(OxControl& splitter);
    void AddButtons(OxControl& control, std::initializer_list<ButtonKind> kinds);

    void ShowFolders();
    void SelectPreset(OxXMLItem& preset);
    OxXMLItem* GetSelectedPreset(); // null when there is none
    void SelectCurrentPreset();
    void SetCurrentPreset(OxXMLItem& preset);
    template <class Change>
    bool Apply(Change change);

    void OnFolder(OxOnNotifyParams*) { Actualise(); }
    void OnNewFolder(OxOnClickParams*);
    void OnRenameFolder(OxOnClickParams*);
    void OnDeleteFolder(OxOnClickParams*);
    void OnExportFolder(OxOnClickParams*);
    void OnImportFolder(OxOnClickParams*);
    void OnLoadPreset(OxOnClickParams*);
    void OnActivate(OxOnNotifyParams*) { OnLoadPreset(nullptr); }
    void OnAddPreset(OxOnClickParams*);
    void OnReplacePreset(OxOnClickParams*);
    void OnDeletePreset(OxOnClickParams*);

    OxPresetManagerBase& presets;
    OxPresetDocument document;
    OxString loadError; // empty unless the file is damaged
    OxPresetTreeControl* folders;
    OxListBoxT<PresetItem>* list;
    OxControlList folderButtons, presetButtons; // for a folder that has a name, and for a preset
};
