/*
 * Keeps a value between two bounds and derives the share done from them.
 */
#pragma once

#include "gui/Control.h"

// How far something has got, with the percentage on it.
class OxProgressBar : public OxControl {
public:
    OxProgressBar(OxControl* parent, const OxString& id, double min = 0, double max = 1);

    // Equal bounds count as done, which also avoids a division by zero. Bounds of 0 and 50 with a
    // value of 20 give 0.4.
    double GetFraction() const { return min == max ? 1 : (value - min) / (max - min); } // 0..1
    void SetValue(double newValue);

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptX; }
    void PaintFrame(OxDrawer& drawer) override;
    void Paint(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;

private:
    double min, max, value;
};
