#pragma once

#include "gui/Window.h"
#include "gui/controls/Edit.h"
#include "gui/files/FileSelector.h"

class OxMenu;

// Lets the user choose a file to open, or a place to save to. RunModal returns OK when GetFilePath is the
// answer. Dialogs with the same id remember folder, file and type together.
class OxFileDialog : public OxWindow {
public:
    enum Mode { Open, Save };

    // Without types all files are shown. Names of types are translated. The path is shown from the root on,
    // and only when folders are shown.
    OxFileDialog(const OxString& id, Mode mode, const OxString& title,
                 const OxFileTypeList& types = OxFileTypeList(), const OxString& rootPath = "/",
                 OxFileSelectorOptions options = {});
    ~OxFileDialog() override;

    OxString GetFilePath() const;
    OxString GetFileName() const;
    // `keep`: what is remembered doesn't replace it when the dialog opens.
    void SetFileName(const OxString& name, bool keep = false);
    void SetDirectory(const OxString& folder, bool keep = false); // whole, or below the root

    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    OxContainer* custom; // for controls of the caller, which are remembered, too
    bool asksToOverwrite = true;

private:
    void AddPath();
    void AddFileName();
    void AddFilter();
    void SetFilter(int index);
    OxString GetFilterText(int index) const;
    void ShowDirectory() { path->SetText(selector->GetRelativePath()); }

    void OnPathEnter(OxOnNotifyParams*);
    bool GoToDirectory(const OxString& folder); // false after telling that it can't be read
    void OnDirectoryChange(OxOnNotifyParams*) { ShowDirectory(); }
    void OnFileClick(OxOnClickParams*) { SetFileName(selector->GetSelectedName()); }
    void OnFileActivate(OxOnClickParams*);
    void OnFilterClick(OxOnClickParams*);
    void OnFilterChoice(OxOnNotifyParams*);
    void OnOK(OxOnClickParams*);

    OxEdit* path;
    OxFileSelector* selector;
    OxEdit* fileName = nullptr; // when saving
    OxButton* filterButton = nullptr;
    OxFileTypeList fileTypes;
    OxFileTypeList filter; // the current one of them
    int filterIndex = 0;
    OxString keptDirectory, keptFileName;
    OxOwnedPointer<OxMenu> filterMenu; // the last that was shown
};
