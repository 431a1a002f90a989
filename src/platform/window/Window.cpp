/*
 * Keeps the state of one window and passes changes on to the screen through the desktop, whose
 * list it joins when created and leaves when destroyed. Invalidate only collects areas; the
 * desktop calls PaintNow later, and the client answers with PutPixels. The native window may
 * vanish with its display or host, while the object lives on and Open makes another.
 */
#include "platform/window/Desktop.h"

#include <algorithm>

namespace platform {

Window::Window(Desktop& desktop, WindowClient& client, const Area& area, Kind kind)
    : desktop(desktop), client(client), next(desktop.windows), area(area), kind(kind)
{
    desktop.windows = this;
    Open();
}

Window::~Window()
{
    bool focused = desktop.focus == this;
    desktop.Forget(*this); // first: the client may be half gone
    Hide();
    // Otherwise they would call a client that is gone.
    desktop.RemoveTimers(&client, nullptr);
    Window** link = &desktop.windows;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
    for (Window* window = desktop.windows; window; window = window->next)
        if (window->owner == this)
            window->owner = nullptr;
    if (native.id)
        desktop.Ask()->Close(*this);
    // Forget has cleared the focus, so Hide couldn't pass it on; this does, now that the window is
    // out of the list.
    if (focused && owner && owner->visible)
        desktop.SetFocus(owner);
}

void Window::Open()
{
    if (!native.id)
        desktop.Ask()->Open(*this);
}

void Window::SetTitle(const char* title)
{
    desktop.Ask()->SetTitle(*this, title);
}

bool Window::Embed(NativeWindow newHost)
{
    if (newHost == host && native.id)
        return true;
    Hide();
    if (newHost)
        desktop.FindScreen();
    // Set after FindScreen, since ChangeScreen takes windows with a host for lost ones.
    host = newHost;
    Open();
    if (desktop.Ask()->Embed(*this))
        return true;
    host = 0;
    return false;
}

void Window::AcceptFiles(bool on)
{
    if (on == acceptsFiles)
        return;
    acceptsFiles = on;
    desktop.Ask()->AcceptFiles(*this, on);
}

void Window::SetShape(const Area* parts, int count)
{
    constexpr Area Whole{0, 0, INT16_MAX, INT16_MAX};
    // A count of 0 restores the whole window, and asks for nothing if it never had a shape.
    if (count || shaped)
        desktop.Ask()->SetShape(*this, count ? parts : &Whole, std::max(count, 1));
    shaped = count;
}

void Window::SetArea(const Area& newArea)
{
    Area old = area;
    if (newArea == old)
        return;
    // Stored first: when the system reports the same size, Dispatch finds no difference and
    // OnResized isn't called twice.
    area = newArea;
    desktop.Ask()->Place(*this);
    if (area.width == old.width && area.height == old.height)
        return;
    Invalidate({0, 0, area.width, area.height});
    client.OnResized(area.width, area.height);
}

void Window::SetLimits(const Point& newLeast, const Point& newGreatest)
{
    if (newLeast == least && newGreatest == greatest)
        return;
    least = newLeast;
    greatest = newGreatest;
    desktop.Ask()->SetLimits(*this);
}

Point Window::GetScreenPosition()
{
    return host ? desktop.Ask()->GetScreenPosition(*this) : Point{area.x, area.y};
}

void Window::Show()
{
    if (visible && !minimized)
        return;
    visible = true;
    minimized = false;
    Open();
    Desktop::Request ask = desktop.Ask();
    ask->Show(*this);
    if (kind == Kind::Menu)
        ask->GrabForMenu(this);
    Invalidate({0, 0, area.width, area.height});
}

void Window::Hide()
{
    if (!visible)
        return;
    // Before anything is cleared, so the keyboard goes to a visible owner, or else to none.
    if (desktop.focus == this)
        desktop.SetFocus(owner && owner->visible ? owner : nullptr);
    visible = minimized = hovered = false;
    dirty.Clear();
    Desktop::Request ask = desktop.Ask();
    ask->Hide(*this);
    if (kind == Kind::Menu)
        ask->GrabForMenu(desktop.GetMenu());
}

void Window::Minimize()
{
    if (visible)
        desktop.Ask()->Minimize(*this);
}

void Window::Activate()
{
    if (minimized)
        return;
    desktop.Ask()->Raise(*this);
    desktop.SetFocus(this);
}

void Window::Invalidate(const Area& part)
{
    // Clipped to the window; what lies outside, or comes while it is hidden, is dropped, as Show
    // repaints it all.
    Area seen = part.GetCommon({0, 0, area.width, area.height});
    if (!visible || seen.IsEmpty())
        return;
    dirty.Add(seen);
    desktop.Wake();
}

void Window::PaintNow()
{
    if (dirty.IsEmpty())
        return;
    // Copied and cleared first, so that what OnPaint invalidates is kept for the next round.
    DirtyAreas parts = dirty;
    dirty.Clear();
    client.OnPaint(parts);
}

bool Window::PutPixels(int x, int y, int width, int height, const void* pixels, int rowLength)
{
    return native.id && desktop.Ask()->PutPixels(*this, {x, y, width, height}, pixels, rowLength);
}

} // namespace platform
