#pragma once

#include "core/Object.h"
#include "core/OwnedPointer.h"
#include "gui/Control.h"

class OxWindowSystem;

// What all windows of the library share. It exists from the first editor on.
class OxWindows : public OxObject {
public:
    static OxWindows* Get() { return instance; } // null before
    static void Set(OxWindows* windows) { instance = windows; }
    static void ForceExecuteEvents(); // runs posted events soon; from any thread, nothing without windows

    // Takes what it is given; null stands for the textured style and for the system's own windows.
    explicit OxWindows(OxStyle* style = nullptr, OxWindowSystem* windowSystem = nullptr);
    ~OxWindows() override;

    OxWindowSystem& GetWindowSystem() { return *windowSystem; }
    OxStyle& GetStyle() { return *style; }       // of windows that have none of their own
    void ApplyStyle(OxStyle* changed = nullptr); // lays out all windows that have it; null: that of GetStyle

    void AddWindow(OxControl* window) { windows.Add(window); }
    void RemoveWindow(OxControl* window);
    bool HasWindow(OxControl* window) const { return windows.IndexOf(window) >= 0; }

    // Cursor of the style shown in place of the controls' own, for the time of long work; -1 ends it.
    void SetCursorOverride(int cursor);
    int GetCursorOverride() const { return dialogCount ? -1 : cursorOverride; }

    // With a pen the pointer can't be moved for the user.
    void SetTabletMode(bool on) { tabletMode = on; }
    bool IsTabletMode() const { return tabletMode; }

    // A click that closed a menu must not reach what lies below it: none counts shortly after a window was
    // hidden.
    void BlockClicks();
    bool AreClicksBlocked() const;

private:
    friend class OxNormalCursor;

    static inline std::atomic<OxWindows*> instance = nullptr;

    OxOwnedPointer<OxWindowSystem> windowSystem; // goes after the style, whose cursors it keeps
    OxOwnedPointer<OxStyle> style;
    OxControlList windows;
    int cursorOverride = -1;
    int dialogCount = 0; // that interrupt long work
    bool tabletMode = false;
    uint64_t clicksBlockedUntil = 0; // milliseconds
};

// Shows the controls' own cursors while a dialog interrupts long work, which may be done before it closes.
class OxNormalCursor {
public:
    OxNormalCursor() { Count(1); }
    OxNormalCursor(const OxNormalCursor&) = delete;
    ~OxNormalCursor() { Count(-1); }

private:
    static void Count(int dialogs)
    {
        OxWindows& windows = *OxWindows::Get();
        windows.dialogCount += dialogs;
        windows.SetCursorOverride(windows.cursorOverride);
    }
};
