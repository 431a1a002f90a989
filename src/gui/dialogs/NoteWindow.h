#pragma once

#include "core/WebForm.h"
#include "gui/Window.h"
#include "gui/controls/Edit.h"

// A note to the maker. RunModal returns OK when it is to be sent.
class OxNoteWindow : public OxWindow {
public:
    OxNoteWindow(OxControl* owner, const OxString& id, const OxContentDataRef& explanation,
                 const OxString& title = OxString());
    OxNoteWindow(OxControl* owner, const OxString& id, const OxString& explanation = OxString(),
                 const OxString& title = OxString());

    const OxString& GetNote() const { return note->GetText(); }
    const OxString& GetEmail() const { return email->GetText(); }

private:
    OxEdit *email, *note;
};

// What the user tells about a preset that goes to the maker.
class OxNoteWindowWithAttachement : public OxWindow {
public:
    explicit OxNoteWindowWithAttachement(const OxString& id, const OxString& title = OxString());

    OxPresetNote GetNote() const;

private:
    OxEdit *name, *email, *website, *notes;
};
