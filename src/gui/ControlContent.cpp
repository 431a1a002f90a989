/*
 * Measures and draws one content inside a control. What is shown comes from the virtual
 * GetContent, so a derived class can show something other than the stored reference; sizes and
 * painting both ask it. SetContent is ReplaceContent followed by a repaint. Sizes are measured
 * with a temporary drawer, so they can be asked for outside of painting.
 */
#include "gui/ControlContent.h"

#include "graphics/DrawerToOxBitmap.h"

OxControlContent::OxControlContent(OxControl* parent, const OxString& id, const OxContentDataRef& content)
    : OxControl(parent, id), content(content)
{
}

OxContentDataRef OxControlContent::GetContent()
{
    return content;
}

void OxControlContent::SetContent(const OxContentDataRef& newContent)
{
    ReplaceContent(newContent);
    Invalidate();
}

void OxControlContent::ReplaceContent(const OxContentDataRef& newContent)
{
    content = newContent;
    // The hook gets the member itself, not newContent, so whatever it changes stays stored.
    OnContentChanged(content);
}

void OxControlContent::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    content.LoadFromXml(element);
}

void OxControlContent::GetContentSize(int& width, int& height)
{
    width = height = 0;
    OxContentDataRef shown = GetContent();
    if (!shown)
        return;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    // A plastic control reports only its least width and height here; the side that depends on the
    // other comes from ComputePlasticSize.
    if (!Is(OxControlFlag::Plastic)) {
        shown->Measure(*drawer, width, height);
        return;
    }
    width = shown->MinimalWidth(*drawer);
    height = shown->MinimalHeight(*drawer);
}

int OxControlContent::ComputePlasticSize(Axis given, int length)
{
    OxContentDataRef shown = GetContent();
    if (!shown)
        return 0;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    return given == GivenWidth ? shown->HeightForWidth(*drawer, length)
                               : shown->WidthForHeight(*drawer, length);
}

void OxControlContent::PaintFrame(OxDrawer& drawer)
{
    if (!Is(OxControlFlag::InvertedLook)) {
        OxControl::PaintFrame(drawer);
        return;
    }
    OxColor color = drawer.GetColor(OxStdColor::Shape).GetInverted();
    drawer.FillRectangle(GetArea(), color.GetFaded(drawer.GetStateMetric()), OxColorOp::Alphablend);
}

void OxControlContent::Paint(OxDrawer& drawer)
{
    if (OxContentDataRef shown = GetContent())
        shown->Draw(drawer, GetClientRect());
}
