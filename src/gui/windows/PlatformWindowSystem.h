/*
 * Puts the abstract window system onto the one platform::Desktop it holds, for plug-ins in a host
 * as well as for programs with a loop of their own. Small queries go straight to the desktop,
 * while the rest works on the windows of the controls. A host calls ProcessHostIdle and a program
 * RunMessageLoop; both lead to ProcessPendingMessages, whose turns also start the repainting of
 * what other threads have changed.
 */
#pragma once

#include "gui/windows/ModalRuns.h"
#include "gui/windows/WindowSystem.h"
#include "platform/window/Desktop.h"

class OxNativeWindow;

// The windows of the system that the plug-in runs on.
class OxPlatformWindowSystem final : public OxWindowSystem, platform::TimerClient {
public:
    // The default argument is evaluated anew for each call that names no screen.
    explicit OxPlatformWindowSystem(platform::Screen* screen = platform::OpenScreen()); // throws without one
    ~OxPlatformWindowSystem() override;

    int GetDescriptor() override { return desktop.GetDescriptor(); }
    void ProcessHostIdle() override;

    void CreateNativeWindow(OxControl& control, const OxString& caption, bool showInTaskbar, Point position,
                            Point size) override;
    void DestroyNativeWindow(OxControl& control) override;
    void SetOwnerWindow(OxControl& control, OxControl* owner) override;
    void EmbedInHostWindow(OxControl& control, uintptr_t host) override;
    uintptr_t GetNativeHandle(OxControl& control) override;

    OxRectangle GetWorkArea(const Point* nearest) override;
    void SetWindowCaption(OxControl& control) override;
    void SetWindowShape(OxControl& control, const OxAlphaMask& mask) override;
    void SetWindowPosition(OxControl& control, Point position) override;
    void SetWindowSize(OxControl& control, Point size) override;
    void SetWindowRect(OxControl& control, const OxRectangle& rectangle) override;
    OxRectangle GetWindowRect(OxControl& control) override;
    void Maximize(OxControl& control) override;
    void Restore(OxControl& control) override;
    void Minimize(OxControl& control) override;
    OxRectangle GetRestoredRect(OxControl& control) override;
    bool IsMaximized(OxControl& control) override;
    bool IsMinimized(OxControl& control) override;
    bool IsWindowVisible(OxControl& control) override;
    void Show(OxControl& control) override;
    void Hide(OxControl& control) override;
    void Activate(OxControl& control) override;
    OxControl* GetForegroundControl() override;

    int ProcessPendingMessages() override;
    void RunModalLoop(OxControl& control) override;
    void EndModal(OxControl& control, int result) override;
    void CancelModalRuns(OxControl& owner) override;
    // Only wakes the desktop; the posted events run later, in ProcessPendingMessages on the GUI
    // thread.
    void PostWakeUp() override { desktop.Wake(); }
    void RunMessageLoop() override;
    void Quit() override;

    void InvalidateRect(OxControl& control, const OxRectangle& rectangle) override;
    void UpdateWindow(OxControl& control) override;
    OxDrawer& GetWindowDrawer(OxControl& control) override;
    void CaptureWindow(OxControl& control, OxBitmap& bitmap) override;

    void SetCapture(OxControl& control, bool on) override;
    bool IsCaptured() override { return desktop.IsCaptured(); }
    void SetCursor(OxControl& control, OxCursor& cursor) override;
    Point GetCursorScreenPos() override;
    Point GetCursorPos(OxControl& control) override;
    bool SetCursorPos(OxControl& control, Point position) override;
    // Passed on without conversion, which relies on the static_assert that compares the bits of
    // both enums.
    uint8_t GetKeyState() override { return desktop.GetHeld(); }
    void SetTimer(OxControl& control, int period) override;

private:
    // The argument is the key given to SetTimer, which is this object itself, so it tells nothing
    // new.
    void OnTimer(void*) override { RepaintChanged(); }
    void RepaintChanged();

    // Declared before modalRuns, so it is built first and goes last.
    platform::Desktop desktop;
    OxModalRuns modalRuns;
    // Set by Quit when there was no modal run to end, and taken back by the loop that sees it.
    bool quits = false;
    // While it is true the timer runs, and wake-ups leave the repainting to it.
    bool repaints = false; // what other threads change, again and again
};
