#pragma once

#include "graphics/DrawerToOxBitmap.h"
#include "gui/Control.h"
#include "gui/styles/TexturedStyle.h"

#include <gtest/gtest.h>

// A window that no system knows of: layout, events and pictures work as in a real one.
class TestWindow : public OxControl {
public:
    TestWindow() : OxControl(nullptr, "window")
    {
        Set(OxControlFlag::AutoSaveState, false);
        Set(OxControlFlag::MoveToCenter, false);
        SetStyle(&GetTestStyle());
        size = {400, 300};
    }

    static OxStyle& GetTestStyle()
    {
        static OxTexturedStyle* style = [] {
            auto* created = new OxTexturedStyle;
            created->Load(nullptr);
            return created;
        }();
        return *style;
    }

    // Events at a point of the control, delivered through the window; posted ones are run.
    void Mouse(OxSystemEvent::Type type, OxControl& control, Point at, uint8_t modifiers = 0, int wheel = 0)
    {
        OxSystemEvent event;
        event.type = type;
        event.x = control.GetWindowPosition().x + at.x;
        event.y = control.GetWindowPosition().y + at.y;
        event.modifiers = modifiers;
        event.wheelDelta = wheel;
        Send(event);
    }
    void Click(OxControl& control, Point at, uint8_t modifiers = 0)
    {
        Mouse(OxSystemEvent::LeftButtonDown, control, at, modifiers);
        Mouse(OxSystemEvent::LeftButtonUp, control, at, modifiers);
    }
    void Key(int key, uint8_t modifiers = 0) // to what has the focus, or the menu that is open
    {
        OxSystemEvent event;
        event.key = key;
        event.modifiers = modifiers;
        for (auto type : {OxSystemEvent::KeyDown, OxSystemEvent::KeyUp}) {
            event.type = type;
            OxControl* menu = GetActiveModal();
            (menu ? menu : this)->DispatchEvent(event);
            OxGetEventProcessor().Run();
        }
    }

    // What a control shows within its frame, or the frame alone, without its children.
    static OxBitmap Draw(OxControl& control, void (OxControl::*paint)(OxDrawer&) = &OxControl::Paint)
    {
        OxOwnedPointer<OxDrawerToOxBitmap> drawer(control.CreateDrawer());
        OxBitmap picture(control.size.x, control.size.y, true);
        drawer->SetTarget(&picture);
        (control.*paint)(*drawer);
        return picture;
    }

private:
    void Send(const OxSystemEvent& event)
    {
        DispatchEvent(event);
        OxGetEventProcessor().Run();
    }
};

// Writes down what happened.
struct TestLog : OxEventTarget {
    void Add(const char* what) { text = text.IsEmpty() ? OxString(what) : text + " " + what; }
    OxString Take() { return std::exchange(text, OxString()); }

    void OnNotify(OxOnNotifyParams*) { Add("changed"); }
    void OnBegin(OxOnNotifyParams*) { Add("begin"); }
    void OnEnd(OxOnNotifyParams*) { Add("end"); }
    void OnClick(OxOnClickParams*) { Add("click"); }

    OxString text;
};
