#pragma once

#include "graphics/DrawerToOxBitmap.h"

class OxControl;
class OxStyle;

// Drawer for one control: icons, fonts, colours and sizes are those of the control's style, in the
// control's present state. Names its last two parameters only so that they may be declared later.
template <class Drawer, class Control = OxControl, class Style = OxStyle>
class OxDrawerUsingStyle : public Drawer {
public:
    OxDrawerUsingStyle(Control* control, Style* style)
        : control(control), style(style), state(control ? control->GetDrawState() : 1)
    {
        if (control && control->HasTextShadow())
            this->textShadowAlpha = style->GetTextShadowAlpha(control);
    }

    OxBitmap* GetIcon(OxStdIcon id) override { return style->GetIcon(id, control, state); }
    OxBitmap* GetBitmap(OxStdBitmap id) override { return style->GetBitmap(id, control, state); }
    OxFont* GetFont(OxStdFont id) override
    {
        if (id == OxStdFont::Own)
            id = control ? OxStdFont(control->GetFontId()) : OxStdFont::Normal;
        return style->GetFont(id, control, state);
    }
    OxColor GetColor(OxStdColor id) override { return style->GetColor(id, control, state); }
    int GetMetric(OxStdMetric index) override { return style->GetMetric(index); }
    int GetStateMetric() override
    {
        return style->GetMetric(state & 1 ? OxStdMetric::AlphaEnabled : OxStdMetric::AlphaDisabled);
    }
    int ScaleX(int size) override { return style->ScaleX(size); }
    int ScaleY(int size) override { return style->ScaleY(size); }
    int GetState() override { return state; }
    void SetState(int newState) override { state = (uint8_t)newState; }

private:
    Control* control;
    Style* style;
    uint8_t state;
};
