#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

// An X server without a monitor, for the time of a test program, and a user who works with it. Its connection
// is that of another program, so that its windows can stand for those of a host.
class VirtualDisplay {
public:
    enum class Key {
        Shift = 0xFFE1,
        Control = 0xFFE3,
        Return = 0xFF0D,
        Escape = 0xFF1B,
        Left = 0xFF51,
        Down = 0xFF54,
        End = 0xFF57
    };

    static VirtualDisplay& Get(); // starts it; DISPLAY names it from then on

    void MoveTo(int x, int y);
    void Press(int button, bool down = true); // 1 left, 2 middle, 3 right, 4 and 5 the wheel
    void Click(int button = 1);
    void GrabPointer(); // for another program, and gives it back
    void Hold(Key key, bool down = true);
    void Type(Key key);
    void Type(char letter);  // without Shift
    void PressKey(int code); // whatever it means

    uintptr_t OpenWindow(int x, int y, int width, int height);
    uintptr_t PrepareWindow(int width, int height); // the server hears of it with the next call
    void ShowWindow(uintptr_t window, bool on = true);
    void CloseWindow(uintptr_t window);
    int CountKeys(uintptr_t window); // pressed and released there since the last call; from the first one on
    void ResizeWindow(uintptr_t window, int width, int height);
    void MoveWindow(uintptr_t window, int x, int y);
    void AskToClose(uintptr_t window);      // as the window manager does
    void TakeFocus(uintptr_t window = 1);   // 1: for none
    void TakeClipboard();                   // for one that answers when it is told to
    bool AnswerClipboard(const char* text); // false when nobody has asked
    bool CatchError();                      // one of its own, as toolkits do; false when that went elsewhere
    uintptr_t GetOwner(uintptr_t window);
    bool IsListed(uintptr_t window);                 // among the user's windows, in the taskbar
    void Minimize(uintptr_t window);                 // from there
    void Maximize(uintptr_t window, bool on = true); // upright
    int CountWindows(uintptr_t parent = 0);          // 0: on the screen
    unsigned GetPixel(int x, int y);                 // red, green, blue

    void UseLayouts(const char* names, int used); // of the keyboard, separated by commas

    void SetProperty(uintptr_t window, const char* name, std::initializer_list<long>); // 0: of the screen
    void SetWorkArea(int width, int height); // that panels leave to windows

    void StartWindowManager(); // throws when it can't
    void HaltWindowManager(bool on);
    void WaitForWindowManager(); // until it has dealt with all that has happened, if there is one
    void StopWindowManager();

private:
    VirtualDisplay();
    ~VirtualDisplay();
    void SendKey(unsigned long symbol, bool down);

    int server = 0;
    int manager = 0;
};

// The screen as two monitors: the main one of 1000 x 1600 pixels, and one of 600 x 500 to its right.
class TwoMonitors {
public:
    TwoMonitors();
    TwoMonitors(const TwoMonitors&) = delete;
    ~TwoMonitors();
};

// One that tiles: new windows get a border and lie above the others, old ones when it wants to.
class TilingManager {
public:
    TilingManager();
    TilingManager(const TilingManager&) = delete;
    ~TilingManager();

    void Serve();
    void Raise(uintptr_t window);
};

// Another X server, which DISPLAY names until it ends.
class PassingDisplay {
public:
    PassingDisplay();
    PassingDisplay(const PassingDisplay&) = delete;
    ~PassingDisplay() { End(); }

    uintptr_t GetRoot() const { return root; }
    void End();

private:
    int server = 0;
    uintptr_t root = 0;
    std::string previous;
};
