/*
 * Collects what has to be painted and paints controls into pictures of their own, from which the
 * window is updated. Invalidate widens the pending rectangle of a control and, if it has no
 * picture, that of the control below it. RenderControl begins with a piece of the picture below,
 * which is why parents have to be painted first, then draws the control over it and copies the
 * result to the window.
 */
#include "graphics/Renderer.h"

#include "graphics/DrawerToOxBitmap.h"

namespace {
constexpr OxColor Black;

// The nearest one above that has a picture, or null; adds the way there to the offset.
OxRenderedControl* FindGround(OxRenderedControl& control, OxRenderedControl::Point& offset)
{
    OxRenderedControl* ground = &control;
    do {
        // Adds the position of each control passed, but not that of the ground itself. A control
        // at (5, 5) in a panel without a picture, which stands at (10, 20) on the ground, gets
        // (15, 25).
        offset = offset + ground->GetParentPosition();
        ground = ground->GetParent();
    } while (ground && !ground->HasPicture());
    return ground;
}
} // namespace

bool OxRenderedControl::AddPending(const OxRectangle& r)
{
    OxRectangle& p = pendingRect;
    if (r.x1 >= p.x1 && r.y1 >= p.y1 && r.x2 <= p.x2 && r.y2 <= p.y2)
        return false;
    p = p.GetUnion(r);
    return true;
}

bool OxRenderer::Invalidate(OxRenderedControl& control, const OxRectangle& rectangle)
{
    if (!control.AddPending(rectangle))
        return false;
    // A control with a picture can be painted alone. Without one, its place on the ground has to
    // be painted as well.
    if (control.HasPicture())
        return true;
    OxRenderedControl::Point offset;
    if (OxRenderedControl* ground = FindGround(control, offset)) {
        OxRenderedControl::Point size = ground->GetCurrentSize();
        OxRectangle moved = rectangle.GetMoved(offset.x, offset.y);
        // Corners are inclusive, hence the - 1. What sticks out of the ground is cut off, as its
        // picture has no pixels there.
        ground->AddPending(moved.GetIntersection({0, 0, size.x - 1, size.y - 1}));
    }
    return true;
}

void OxRenderer::RenderControl(OxRenderedControl& control, const OxRectangle& rectangle)
{
    if (!control.HasPicture())
        return;
    OxBitmap& picture = control.picture;
    OxRenderedControl::Point size = control.GetCurrentSize();
    // Compared at each painting, so a control that changed its size gets a new picture here.
    if (size.x != picture.GetWidth() || size.y != picture.GetHeight()) {
        picture.CreateSystemBitmap(size.x, size.y, true);
        picture.Fill(Black);
    }
    picture.SetClipRectangle(rectangle);

    // Starting at the rectangle's corner makes the result the matching place in the ground's
    // picture: corner (4, 6) in a control at (10, 20) gives (14, 26).
    OxRenderedControl::Point offset{rectangle.x1, rectangle.y1};
    OxRenderedControl* ground = FindGround(control, offset);
    if (ground && !ground->picture.IsEmpty())
        picture.CopyRows(rectangle, ground->picture, offset.x, offset.y);
    else if (!control.IsWindow())
        picture.FillRectangleSolid(rectangle, Black);

    OxOwnedPointer<OxDrawerToOxBitmap> drawer(control.CreateDrawer());
    drawer->SetTarget(&picture);
    control.PaintFrame(*drawer);
    if (!control.IsCollapsed())
        control.Paint(*drawer);
    picture.ResetClipRectangle();
    OxRenderedControl::Point place = control.GetWindowPosition();
    control.GetWindowDrawer().BitBlt(rectangle.GetMoved(place.x, place.y), picture, rectangle.x1,
                                     rectangle.y1, 255, OxColorOp::Copy);
}
