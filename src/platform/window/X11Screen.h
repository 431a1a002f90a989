#pragma once

#include "platform/window/Screen.h"
#include "platform/window/X11Drop.h"
#include "platform/window/X11Keyboard.h"

#include <initializer_list>

namespace platform {

// A connection of our own to the X server: that of the host is never touched.
class X11Screen final : public Screen {
public:
    // The visual has 32 bits a pixel: blue, green, red and one that is ignored.
    X11Screen(Display* display, const XVisualInfo& visual);

    void Enter() override { X11LossTrap::Enter(); }
    void Leave() override { X11LossTrap::Leave(); }
    int GetDescriptor() override { return XConnectionNumber(display); }
    bool ReadEvent(Desktop& desktop, ScreenEvent& event) override;
    bool IsLost() override { return connection.lost; }
    bool IsWaiting() override { return clipboard.IsWaiting(); }
    void Continue(bool cancel) override { clipboard.Continue(cancel); }

    void Open(Window& window) override;
    void Close(Window& window) override;
    void SetTitle(Window& window, const char* title) override;
    bool Embed(Window& window) override;
    void AcceptFiles(Window& window, bool on) override { drop.Announce(window.native.id, on); }
    void SetShape(Window& window, const Area* parts, int count) override;
    void SetLimits(Window& window) override;
    void Place(Window& window) override;
    void Show(Window& window) override;
    void Hide(Window& window) override;
    void Minimize(Window& window) override;
    void Raise(Window& window) override;
    void Focus(Window& window) override;
    void ReturnKey(Window& window) override;
    void GrabForMenu(Window* menu) override;
    Point GetScreenPosition(Window& window) override;
    bool PutPixels(Window& window, const Area& area, const void* pixels, int rowLength) override;

    Point GetPointer() override;
    void SetPointer(const Point& point) override;
    uint8_t GetHeld() override;
    Area GetWorkArea(const Point* nearest) override;
    PointerShape* CreatePointerShape(int width, int height, const Point& hotSpot, const uint8_t* visible,
                                     const uint8_t* light) override;
    void DeletePointerShape(PointerShape* shape) override;
    void SetPointerShape(Window& window, PointerShape* shape) override;

private:
    enum AtomName {
        MotifHints,
        GtkWorkAreas,
        NetClients,
        NetName,
        NetState,
        NetStateAbove,
        NetStateFullScreen,
        NetStateMaximizedX,
        NetStateMaximizedY,
        NetStateSkipTaskbar,
        NetStrut,
        NetType,
        NetTypeDialog,
        NetTypeNormal,
        NetWorkArea,
        Protocols,
        DeleteWindow,
        State,
        Utf8,
        XEmbed,
        XEmbedInfo,
        AtomCount
    };

    void SetProperty(XID window, AtomName property, ::Atom type, const long* values, int count);
    long GetState(XID window); // as the window manager says; -1 when it doesn't know the window
    bool AwaitWindow(XID window);
    void Send(XID receiver, XID window, AtomName message, std::initializer_list<long> numbers);
    void LeaveFullSize(XID window);
    void SetDialogHints(Window& window);
    XID GetParent(XID window);     // 0 for those on the screen
    XID FindTopWindow(XID window); // that the window manager knows
    bool IsShown(const Window& window);
    bool IsBelowOwner(const Window& window);
    unsigned QueryPointer(Point& point);
    Area RemovePanels(const Area& monitor, bool isOnly);

    // Each makes an event of what the server has sent; false when it is of no concern to the window.
    bool Translate(Desktop& desktop, XEvent& native, ScreenEvent& event);
    bool TranslateButton(const XButtonEvent& native, ScreenEvent& event);
    void LearnPlace(const XButtonEvent& native, const ScreenEvent& event); // or of the same part of a motion
    bool TranslateMove(Desktop& desktop, const XConfigureEvent& native, ScreenEvent& event);
    bool TranslateMessage(const XClientMessageEvent& native, ScreenEvent& event);
    bool IsWithHost(const Window& menu, XID holder);
    bool FindFocus(Desktop& desktop, ScreenEvent& event);

    struct Connection { // closed last
        Display* display;
        GC context = nullptr; // for pictures; made with the first window
        bool lost = false;
        ~Connection()
        {
            X11LossTrap trap;
            if (context)
                XFreeGC(display, context);
            XCloseDisplay(display);
        }
    };

    Connection connection;
    Display* display;
    XID root;
    XVisualInfo visual;
    Colormap colors;
    ::Atom atoms[AtomCount];
    X11Clipboard clipboard;
    X11Drop drop;
    X11Keyboard keyboard;

    XKeyEvent lastKey = {};
    bool returned[256] = {}; // pressed keys that the host knows of
    bool focusChanged = false;
    Window* forwarded = nullptr; // its host has the keyboard and passes the keys on
};

} // namespace platform
