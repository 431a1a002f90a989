#pragma once

#include "gui/Window.h"
#include "gui/controls/Edit.h"

// Asks for one text, of one line or several, in a window with keys on the screen.
class OxEditTextDialog : public OxWindow {
public:
    OxEditTextDialog(OxControl* owner, const OxString& explanation, const OxString& text,
                     const OxString& title = OxString(), const OxEditOptions& options = OxEditOptions());

    void PlaceBelow(OxControl& control); // rather than where the last one stood
    const OxString& GetText() const { return editor->GetText(); }

private:
    OxEdit* editor;
};

// Waits for the user. The text stays as it was unless the result is true.
bool OxAskText(const OxString& explanation, OxString& text, OxControl* owner,
               const OxString& title = OxString(), const OxEditOptions& options = OxEditOptions());
