#pragma once

#include "graphics/DrawerToOxBitmap.h"
#include "gui/Control.h"
#include "platform/window/Window.h"

// The window of a top-level control, which it belongs to. It tells the control what the user does, and keeps
// the picture that it shows; drawing through it changes the picture.
class OxNativeWindow final : public OxDrawerToOxBitmap, platform::WindowClient {
public:
    OxNativeWindow(platform::Desktop& desktop, OxControl& control, const platform::Area& area,
                   platform::Window::Kind kind);
    static OxNativeWindow* Find(const OxControl& control); // null when it has none
    static OxNativeWindow& From(platform::Window& window)  // all are made here
    {
        return static_cast<OxNativeWindow&>(window.GetClient());
    }
    static void Destroy(OxControl& control);

    platform::Window& GetWindow() { return window; }
    OxControl& GetControl() { return control; }
    platform::TimerClient& GetTimerClient() { return *this; }
    const OxBitmap& GetPicture() const { return picture; }
    OxDrawer& GetDrawer();

    bool maximized = false;
    platform::Area restoredArea; // while it is maximized

private:
    void OnResized(int width, int height) override;
    void OnPaint(const platform::DirtyAreas& areas) override;
    void OnMouse(const platform::MouseEvent& mouse) override;
    void OnMouseLeft() override;
    void OnCaptureLost() override;
    bool OnKey(const platform::KeyEvent& key) override;
    void OnFocusGained() override;
    void OnFocusLost(platform::Window* next) override;
    void OnCloseRequested() override;
    void OnHostClosed() override;
    void OnFilesDropped(const char* const* paths, int count) override;
    void OnTimer(void* timedControl) override;

    bool AcceptsMouse(const OxSystemEvent& event, bool isPress);

    OxControl& control;
    OxBitmap picture;
    platform::Window window;
};
