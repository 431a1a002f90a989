#pragma once

#include "gui/Window.h"
#include "gui/controls/Edit.h"

using OxOnText = OxEvent<OxOnStringParams>;

// Asks for one text, of one line or several, in a window with keys on the screen.
class OxEditTextDialog : public OxWindow {
public:
    OxEditTextDialog(OxControl* owner, const OxContentDataRef& explanation, const OxString& text,
                     const OxString& title = OxString(), const OxEditOptions& options = OxEditOptions(),
                     bool canCancel = true); // with a button; Escape always does

    void PlaceBelow(OxControl& control); // rather than where the last one stood
    const OxString& GetText() const { return editor->GetText(); }

    void NotifyClose() override;

    OxOnText OnText; // of one that nobody waits for, when it closes with OK; called after OnClose

private:
    void TellText(OxOnNotifyParams*);

    OxEdit* editor;
};

// Waits for the user. The text stays as it was unless the result is true.
bool OxAskText(const OxContentDataRef& explanation, OxString& text, OxControl* owner,
               const OxString& title = OxString(), const OxEditOptions& options = OxEditOptions(),
               bool canCancel = true);
inline bool OxAskText(const OxString& explanation, OxString& text, OxControl* owner,
                      const OxString& title = OxString(), const OxEditOptions& options = OxEditOptions())
{
    return OxAskText(OxContentDataRef::FromText(explanation), text, owner, title, options);
}

// These don't wait: the handler is told the text. The caller owns the dialog.
OxEditTextDialog* OxAskTextAsync(const OxContentDataRef& explanation, const OxString& text,
                                 const OxOnText::Handler& handler, OxControl* owner,
                                 const OxString& title = OxString(),
                                 const OxEditOptions& options = OxEditOptions(), bool canCancel = true);
OxEditTextDialog* OxAskMultiLineTextAsync(const OxContentDataRef& explanation, const OxString& text,
                                          const OxOnText::Handler& handler, OxControl* owner,
                                          const OxString& title = OxString(),
                                          const OxEditOptions& options = OxEditOptions(),
                                          bool canCancel = true);
