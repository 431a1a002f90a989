#pragma once

#include "gui/controls/CheckBox.h"
#include "gui/controls/Edit.h"
#include "gui/controls/WindowMenu.h"

// Keys on the screen that type into an edit, as many as its filter has use for.
class OxKeyboardControl : public OxControl {
public:
    OxKeyboardControl(OxControl* parent, const OxString& id, OxEdit& edit);

private:
    class Key;

    OxControl* AddBlock(const char* id, int ratio);
    void AddRows(OxControl& block, std::initializer_list<const char*> rows, int indent = 0);
    void AddCapsOptions();
    void AddLetters();
    void AddSpecialKeys();
    bool TypesCapitals() const;
    void OnKey(OxOnClickParams* params);

    OxEdit& edit;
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
