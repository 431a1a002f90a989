#pragma once

#include "core/Object.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"

class OxAlphaMask;
class OxBitmap;
class OxControl;
class OxCursor;
class OxDrawer;

// Native windows of top-level controls. Operations that take a control act on its window, and do nothing when
// there is none. Windows move and resize live. For the GUI thread, except for PostWakeUp.
class OxWindowSystem : public OxObject {
public:
    using Point = OxVector2DT<int>;

    // Hosts tell when the descriptor is readable, or call ProcessHostIdle again and again.
    virtual int GetDescriptor() = 0;
    virtual void ProcessHostIdle() = 0; // never waits, whatever dialogs are open

    // Life of a window. It is hidden at first.
    virtual void CreateNativeWindow(OxControl& control, const OxString& caption, bool showInTaskbar,
                                    Point position, Point size) = 0;
    virtual void DestroyNativeWindow(OxControl& control) = 0;
    virtual void SetOwnerWindow(OxControl& control, OxControl* owner) = 0;  // null: none
    virtual void EmbedInHostWindow(OxControl& control, uintptr_t host) = 0; // 0: back on the screen
    virtual uintptr_t GetNativeHandle(OxControl& control) = 0;              // 0 when there is none

    // What all windows hear of the user; everything at first. Without the mouse only the cursor follows it,
    // and keys do nothing, in the host neither.
    void SetOptions(bool mouse, bool keyboard)
    {
        hearsMouse = mouse;
        hearsKeyboard = keyboard;
    }
    bool HearsMouse() const { return hearsMouse; }
    bool HearsKeyboard() const { return hearsKeyboard; }

    // Place and appearance
    virtual OxRectangle GetWorkArea(const Point* nearest = nullptr) = 0; // null: of the main screen
    virtual void SetWindowCaption(OxControl& control) = 0;
    virtual void SetWindowShape(OxControl& control, const OxAlphaMask& mask) = 0; // empty: a rectangle
    virtual void SetWindowPosition(OxControl& control, Point position) = 0;
    virtual void SetWindowSize(OxControl& control, Point size) = 0;
    virtual void SetWindowRect(OxControl& control, const OxRectangle& rectangle) = 0;
    virtual OxRectangle GetWindowRect(OxControl& control) = 0; // on the screen
    virtual void Maximize(OxControl& control) = 0;
    virtual void Restore(OxControl& control) = 0;
    virtual void Minimize(OxControl& control) = 0;
    virtual OxRectangle GetRestoredRect(OxControl& control) = 0; // of a maximized one
    virtual bool IsMaximized(OxControl& control) = 0;
    virtual bool IsMinimized(OxControl& control) = 0;
    virtual bool IsWindowVisible(OxControl& control) = 0;
    virtual void Show(OxControl& control) = 0;
    virtual void Hide(OxControl& control) = 0;
    virtual void Activate(OxControl& control) = 0;
    virtual OxControl* GetForegroundControl() = 0; // null when the user works elsewhere

    // Loops. A handler that runs one waits on a stack of its own while the host's loop goes on.
    virtual int ProcessPendingMessages() = 0;          // the number of those served
    virtual void RunModalLoop(OxControl& control) = 0; // until it has a modal result
    virtual void EndModal(OxControl& control, int result) = 0;
    // Before a window goes, or what handlers work on in it: those that wait for a window above it are told
    // that the user has cancelled, and have returned when this does.
    virtual void CancelModalRuns(OxControl& owner) = 0;
    virtual void PostWakeUp() = 0; // runs posted events soon; from any thread
    // For programs that have no host. Quit ends the modal run that goes on, without a result, else the loop.
    virtual void RunMessageLoop() = 0;
    virtual void Quit() = 0;

    // Painting
    virtual void InvalidateRect(OxControl& control, const OxRectangle& rectangle) = 0; // in the window
    virtual void UpdateWindow(OxControl& control) = 0;                                 // paints it now
    virtual OxDrawer& GetWindowDrawer(OxControl& control) = 0; // draws into what the window shows
    virtual void CaptureWindow(OxControl& control, OxBitmap& bitmap) = 0;

    // Mouse, keys and timers
    virtual void SetCapture(OxControl& control, bool on) = 0;
    virtual bool IsCaptured() = 0; // while the user drags
    virtual void SetCursor(OxControl& control, OxCursor& cursor) = 0;
    virtual Point GetCursorScreenPos() = 0;
    virtual Point GetCursorPos(OxControl& control) = 0;                // in the window
    virtual bool SetCursorPos(OxControl& control, Point position) = 0; // false when it has not moved
    virtual uint8_t GetKeyState() = 0;                                 // see OxSystemEvent::Modifier
    virtual void SetTimer(OxControl& control, int period) = 0;         // milliseconds; 0 stops it

private:
    bool hearsMouse = true, hearsKeyboard = true;
};

OxRectangle OxGetWorkArea(OxControl* window); // of the screen that the window lies on; null: the main one
