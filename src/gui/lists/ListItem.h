#pragma once

#include "core/Event.h"
#include "gui/Content.h"

// A row of a list: what it shows and what state it is in.
class OxListItem : public OxEventTarget {
public:
    OxListItem() = default;
    OxListItem(const OxListItem&) = delete;

    virtual OxContentDataRef GetContent() = 0;
    virtual OxString GetText() { return OxString(); } // by which it is found and saved; empty: it is not
    virtual OxCheckBoxState GetCheck() { return check; }
    virtual void SetCheck(OxCheckBoxState state) { check = state; }

    bool isEnabled = true;
    bool isSelected = false; // in lists where several can be
    bool hasCheckBox = true; // in lists that show them

private:
    OxCheckBoxState check = OxCheckBoxState::Off;
};

// Shows any content; may carry an object for its owner.
class OxListBoxItem : public OxListItem {
public:
    explicit OxListBoxItem(const OxContentDataRef& content, OxObject* attached = nullptr,
                           bool ownsAttached = true)
        : content(content), attached(attached, ownsAttached)
    {
    }
    OxContentDataRef GetContent() override { return content; }
    OxString GetText() override { return content.GetText(); }

    OxContentDataRef content;
    OxOwnedPointer<OxObject> attached;
};

class OxStringListBoxItem : public OxListItem {
public:
    explicit OxStringListBoxItem(const OxString& text, OxObject* attached = nullptr, bool ownsAttached = true)
        : text(text), attached(attached, ownsAttached)
    {
    }
    OxContentDataRef GetContent() override { return OxContentDataRef::FromLabel(text); }
    OxString GetText() override { return text; }

    OxString text;
    OxOwnedPointer<OxObject> attached;
};
