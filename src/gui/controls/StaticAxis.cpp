/*
 * Draws a scale with labels and optional ticks. The renderer supplies the labels and their
 * positions, while Paint sets aside room for the ticks and draws both. The renderer must outlive
 * the control; with null nothing is drawn.
 */
#include "gui/controls/StaticAxis.h"

#include "gui/graphs/AxisRenderer.h"

OxStaticAxis::OxStaticAxis(OxControl* parent, const OxString& id, const OxAxisRenderer* renderer)
    : OxControl(parent, id), renderer(renderer)
{
    Set(OxControlFlag::TabStop, false);
    controlType = OxControlType::Static;
    font = OxStdFont::Small;
    minimalClientSize = {12, 12};
    SetDefaultSize();
}

void OxStaticAxis::Paint(OxDrawer& drawer)
{
    if (!renderer)
        return;
    OxRectangle area = GetClientRect();
    bool vertical = area.GetWidth() <= area.GetHeight();
    OxColor color = drawer.GetColor(OxStdColor::Shape).GetFaded(128);
    OxRectangle texts = area;
    // One pixel stays free between texts and ticks: with a right edge of 19 and ticks of 2, the
    // texts end at 16 and the ticks cover 18 and 19.
    if (vertical && hasTicks)
        (ticksAtStart ? texts.x1 : texts.x2) += (ticksAtStart ? 1 : -1) * (tickLength + 1);
    OxAxisMarks marks = renderer->Render(
        drawer, texts, vertical ? OxOrientation::Vertical : OxOrientation::Horizontal, labelGap);
    for (OxAxisMarks::Label& label : marks.labels) {
        if (hasTicks) {
            OxRectangle tick = area;
            // References to the edges across the axis let the same code serve both directions.
            int& from = vertical ? tick.x1 : tick.y1;
            int& to = vertical ? tick.x2 : tick.y2;
            (ticksAtStart ? to : from) = ticksAtStart ? from + tickLength - 1 : to - tickLength + 1;
            (vertical ? tick.y1 : tick.x1) = (vertical ? tick.y2 : tick.x2) = (int)label.position;
            drawer.FillRectangle(tick, color, OxColorOp::Alphablend);
        }
        if (vertical && !ticksAtStart)
            label.content.Change().alignment = OxAlignment::Right;
        label.content->Draw(drawer, label.rectangle);
    }
}
