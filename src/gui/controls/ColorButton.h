#pragma once

#include "gui/controls/Button.h"

// Button that shows a colour: its own or a variable of its owner's.
class OxColorButton : public OxButton {
public:
    using ColorBinding = OxValueBinding<OxColor>;

    OxColorButton(OxControl* parent, const OxString& id, const ColorBinding& color = ColorBinding());

    OxColor GetColor() const { return color.Get(); }
    void SetColor(const ColorBinding& newColor); // empty: its own again

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    void Paint(OxDrawer& drawer) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

private:
    ColorBinding color;
};
