#pragma once

#include "core/Event.h"
#include "core/Vector2D.h"
#include "graphics/Bitmap.h"

class OxDrawer;
class OxDrawerToOxBitmap;

// What painting asks of a control. Sizes and positions are those of the moment, collapsed or not.
class OxRenderedControl : public OxEventTarget {
public:
    using Point = OxVector2DT<int>;

    virtual OxRenderedControl* GetParent() = 0; // null for the top window
    virtual Point GetParentPosition() = 0;      // relative to the parent
    virtual Point GetWindowPosition() = 0;
    virtual Point GetCurrentSize() = 0;
    virtual bool IsCollapsed() = 0;
    virtual bool IsWindow() = 0;
    virtual bool HasPicture() = 0; // else its children stand on the picture below it

    // Has the control's style and no target; the caller owns it
    virtual OxDrawerToOxBitmap* CreateDrawer() = 0;
    virtual OxDrawer& GetWindowDrawer() = 0; // draws into what the window shows
    virtual void PaintFrame(OxDrawer& drawer) = 0;
    virtual void Paint(OxDrawer& drawer) = 0; // the inside

protected:
    // What has to be painted; taken over and reset by the next painting.
    OxRectangle pendingRect{0, 0, -1, -1};

private:
    friend class OxRenderer;

    bool AddPending(const OxRectangle& rectangle); // false when it was pending already

    OxBitmap picture;
};

// Paints controls. Each keeps its picture, on which its children are painted; that way one of them can be
// painted alone.
class OxRenderer {
public:
    // Notes what has to be painted, in coordinates of the control. False when that was known.
    static bool Invalidate(OxRenderedControl& control, const OxRectangle& rectangle);
    static void RenderControl(OxRenderedControl& control, const OxRectangle& rectangle); // parents first
    static void ReleaseBackBuffer(OxRenderedControl& control) { control.picture.Free(); }
};
