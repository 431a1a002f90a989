#pragma once

#include "gui/ControlContent.h"
#include "gui/controls/BoolRef.h"

// Push button. A switchable one keeps a state, its own or a flag of its owner's; buttons of a group share a
// number, of which each stands for one value.
class OxButton : public OxControlContent {
public:
    enum Standard { OK, Cancel, Close, Yes, No, Process };

    OxButton(OxControl* parent, const OxString& id, const OxContentDataRef& content);
    template <class T>
    OxButton(OxControl* parent, const OxString& id, const OxContentDataRef& content, T* target,
             void (T::*onClick)(OxOnClickParams*))
        : OxButton(parent, id, content)
    {
        OnClick.AddHandler(target, onClick);
    }
    OxButton(OxControl* parent, const OxString& id, Standard type);

    virtual void Click(Point position); // as if the user had clicked there, in the window

    bool IsSwitched() const;
    void SetSwitched(bool on);                        // of a group: selects the button whatever is given
    void SetSwitchedState(const OxBoolRef& newState); // empty: its own again
    void SetSwitchedContent(const OxContentDataRef& newContent); // shown while it is switched; null: the same
    void SetGroupValue(int* newGroupValue) { groupValue = newGroupValue; } // null: no group

    OxContentDataRef GetContent() override;
    void LoadFromXml(OxXMLItem& element) override;
    uint8_t GetDrawState() override;
    void PaintFrame(OxDrawer& drawer) override;
    bool OnWindowMouseDown(const OxSystemEvent& event) override;
    bool PreviewEvent(OxControl* child, const OxSystemEvent& event) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    bool switchable = false;
    bool unswitchable = false; // of a group: a second click sets the unswitched value
    int switchedValue = 0;     // of the group
    int unswitchedValue = -1;
    int modalValue = OxModalValue::None;         // a click ends its window's modal run with it
    OxStdColor overlayColor = OxStdColor::Shape; // of one without background, under the mouse

protected:
    enum Holder : uint8_t { Mouse = 1, Key = 2 };

    virtual void OnHeld(Point /*position*/) {}
    virtual void OnReleased(Point position, bool clicks);
    void OnContentChanged(OxContentDataRef& changed) override;

    uint8_t heldBy = 0; // of Holder

private:
    void Hold(Holder holder, Point position);
    void Release(Holder holder, Point position, bool clicks);
    bool ProcessReturnKey(const OxSystemEvent& event);

    OxContentDataRef switchedContent;
    OxBoolRef switchedState;
    int* groupValue = nullptr; // not owned
};

// Repeats its click as long as it is held, faster and faster.
class OxRepeaterButton : public OxButton {
public:
    using OxButton::OxButton;
    void OnTimer() override;

protected:
    void OnHeld(Point position) override;
    void OnReleased(Point position, bool clicks) override;

private:
    int period = 0; // milliseconds
};

// Icon, bold caption and a line of explanation.
class OxButtonWithInfo : public OxButton {
public:
    static constexpr int NoIcon = -1;

    OxButtonWithInfo(OxControl* parent, const OxString& id, const OxString& caption, const OxString& info,
                     int icon = NoIcon); // of OxStdIcon
};
