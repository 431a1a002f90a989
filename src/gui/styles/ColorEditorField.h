#pragma once

#include "gui/Control.h"

// Square of all colours with the same hue, and a strip with all hues; or with saturation or value in place of
// the hue. Grey and black keep the hue and saturation that were chosen before.
class OxColorEditorField : public OxControl {
public:
    enum Component { Hue, Saturation, Value, ComponentCount };

    OxColorEditorField(OxControl* parent, const OxString& id);

    OxColor GetColor() const { return OxColor::FromHSV(hsv[Hue], hsv[Saturation], hsv[Value]); }
    void SetColor(OxColor color);
    Component GetStripComponent() const { return strip; }
    void SetStripComponent(Component component);
    void Actualise() override; // after its components were changed

    void GetContentSize(int& width, int& height) override;
    void Paint(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;

    int hsv[ComponentCount] = {0, 128, 128}; // 0..255

private:
    static constexpr int Side = 256, StripWidth = 24, Gap = 16;

    Component GetXComponent() const { return strip == Hue ? Saturation : Hue; }
    Component GetYComponent() const { return strip == Value ? Saturation : Value; }
    void Render();
    OxRectangle GetSquareRect();
    OxRectangle GetStripRect();

    Component strip = Hue;
    bool isStripHeld = false; // a drag stays where it began
    OxBitmap square, stripPicture;
};
