/*
 * Answers questions about colours, sizes, borders and hits from the tables of the style.
 * PrepareControl stores in the control whether its ground is inverted, and GetColor reads that
 * flag, so it has to run before colours are asked for. The size functions convert between client
 * and outer sizes and rest on GetBorders, with the caption height in place of the top border where
 * there is a caption.
 */
#include "gui/styles/BaseStyle.h"

#include "gui/Control.h"
#include "gui/styles/BaseStyleConfiguration.h"

// The factors multiply: focused at 0.8 and hot at 0.5 give 0.4.
double OxBaseStyle::GetStateOpacity(int state) const
{
    double opacity = state & OxControl::StateEnabled ? 1 : disabledOpacity;
    if (state & OxControl::StateFocused)
        opacity *= focusedOpacity;
    if (state & OxControl::StateHot)
        opacity *= hotOpacity;
    if (state & OxControl::StatePressed)
        opacity *= pressedOpacity;
    return opacity;
}

OxColor OxBaseStyle::GetColor(OxStdColor id, const OxControl* control, int state) const
{
    OxColor color = colors[id];
    if (!control)
        return color;
    // Clamped first, as converting a value out of range to a byte is undefined.
    color.alpha = (uint8_t)std::clamp(color.alpha * GetStateOpacity(state), 0.0, 255.0);
    // An inverted look on an inverted ground cancels out.
    bool isInverted = control->Is(OxControlFlag::InvertedGround) != control->Is(OxControlFlag::InvertedLook);
    if (id < OxStdColor::Red)
        return isInverted ? color.GetInvertedBrightness() : color;

    // Signal colours keep their hue and come nearer to the brightness of the text.
    uint8_t hue, saturation, value;
    OxColor text = colors[OxStdColor::Text];
    int textValue = std::max({text.red, text.green, text.blue});
    color.GetHSV(hue, saturation, value);
    // Two thirds of its own value and one third of the text's: 240 with text at 30 gives 170, or
    // 235 when inverted. The sum cannot exceed 255.
    color.SetHSV(hue, saturation, 2 * value / 3 + (isInverted ? 255 - textValue : textValue) / 3);
    return color;
}

uint8_t OxBaseStyle::GetTextShadowAlpha(const OxControl* control) const
{
    return control ? (uint8_t)grounds[control->controlType].textShadowAlpha : 0;
}

void OxBaseStyle::PrepareControl(OxControl& control)
{
    OxControl* ground = &control;
    // Climbs to the nearest ancestor whose type decides with 0 or 1. If none does, the flag is
    // cleared.
    while (ground && grounds[ground->controlType].invert != 0 && grounds[ground->controlType].invert != 1)
        ground = ground->GetParent();
    control.Set(OxControlFlag::InvertedGround, ground && grounds[ground->controlType].invert);
}

// Geometry

OxBaseStyle::Point OxBaseStyle::GetBorders(const OxControl& control) const
{
    if (control.Is(OxControlFlag::StyleLook))
        return {metrics[OxStdMetric::WindowBorderSizeX], metrics[OxStdMetric::WindowBorderSizeY]};
    return GetTypeBorders(control.controlType);
}

OxBaseStyle::Point OxBaseStyle::GetDefaultSize(const OxControl& control) const
{
    Point size = defaultSizes[control.controlType], minimal = minimalSizes[control.controlType];
    // The default size follows the zoom and the minimal one does not, so zooming out could
    // otherwise fall below the minimum.
    return size.GetMax(minimal);
}

OxBaseStyle::Point OxBaseStyle::GetMinimalClientSize(OxControl& control) const
{
    Point border = GetBorders(control);
    return minimalSizes[control.controlType] - border - border;
}

OxBaseStyle::Point OxBaseStyle::GetOuterSize(const OxControl& control, Point clientSize) const
{
    Point border = GetBorders(control);
    // A client of 100 by 50 with borders of 3 and a caption of 20 becomes 106 by 73.
    int top = control.captionType == OxCaptionType::None ? border.y : GetCaptionHeight(control);
    return {clientSize.x + 2 * border.x, clientSize.y + top + border.y};
}

int OxBaseStyle::AddBorders(const OxControl& control, bool vertical, int length) const
{
    Point border = GetBorders(control);
    return length + 2 * (vertical ? border.y : border.x);
}

int OxBaseStyle::SubtractBorders(const OxControl& control, bool vertical, int length) const
{
    // Mirrors AddBorders, so both agree even where that is overridden: 100 with borders of 3 gives
    // 200 - 106 = 94.
    return 2 * length - AddBorders(control, vertical, length);
}

OxRectangle OxBaseStyle::GetContentRect(OxControl& control) const
{
    Point size = control.GetCurrentSize(), border = GetBorders(control);
    int top = control.captionType == OxCaptionType::None ? border.y : GetCaptionHeight(control);
    // Corners are inclusive: 106 by 73 with borders of 3 and a caption of 20 gives 3, 20 to 102,
    // 69, again 100 by 50.
    return {border.x, top, size.x - 1 - border.x, size.y - 1 - border.y};
}

bool OxBaseStyle::HitTest(const OxControl& control, int x, int y) const
{
    return control.visibleRect.Contains(x, y);
}

bool OxBaseStyle::IsInCaption(const OxControl& control, int /*x*/, int y) const
{
    // Without a caption the top border counts as one.
    return y <
           (control.captionType == OxCaptionType::None ? GetBorders(control).y : GetCaptionHeight(control));
}

bool OxBaseStyle::Configure(OxControl* parent)
{
    return OxBaseStyleConfiguration(parent, *this).Run();
}
