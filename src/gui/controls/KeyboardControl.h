#pragma once

#include "gui/controls/CheckBox.h"
#include "gui/controls/Edit.h"
#include "gui/controls/WindowMenu.h"

// Keys on the screen that type into an edit, as many as its filter has use for, or whose events only the
// receiver gets.
class OxKeyboardControl : public OxControl {
public:
    OxKeyboardControl(OxControl* parent, const OxString& id, const OxEditOptions& options,
                      OxEdit* edit = nullptr);
    OxKeyboardControl(OxControl* parent, const OxString& id, OxEdit& edit)
        : OxKeyboardControl(parent, id, edit.GetOptions(), &edit)
    {
    }

    OxControl* receiver = nullptr; // gets each event before the edit

private:
    class Key;

    OxControl* AddBlock(const char* id, int ratio);
    void AddRows(OxControl& block, std::initializer_list<const char*> rows, int indent = 0);
    void AddCapsOptions();
    void AddLetters();
    void AddSpecialKeys();
    bool TypesCapitals() const;
    void OnKey(OxOnClickParams* params);
    void Send(const OxSystemEvent& event);

    const OxEditOptions options; // the filter and whether there are several lines
    OxEdit* edit;                // null: none
    OxCheckBox *autoCaps = nullptr, *capsLock = nullptr;
    OxCheckBoxGroup caps;
};

// Opens over an edit with a larger copy of it, to work without a keyboard.
class OxKeyboardWindow : public OxWindowMenu {
public:
    explicit OxKeyboardWindow(OxEdit& original);
    OxEdit& GetEdit() { return *edit; } // with what was typed

private:
    OxEdit* edit;
};
