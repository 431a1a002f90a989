#pragma once

#include "gui/richtext/STMLItem.h"

class OxSTMLTableCell : public OxSTMLContainer {
public:
    OxSTMLItem* Clone() const override { return new OxSTMLTableCell(*this); }

    int Layout(const OxSTMLLayoutContext& context, int newWidth, int heightLimit) override;
    void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) override;
    int Measure(const OxSTMLLayoutContext& context, int newWidth, int& naturalWidth) override;
    int GetMinimalWidth(const OxSTMLLayoutContext& context) override;
    int GetMinimalHeight(const OxSTMLLayoutContext& context) override;

    bool HasShare() const { return !autosize && width.IsPercent(); } // else its width is its own
    int GetOwnWidth(const OxSTMLLayoutContext& context);

    OxSTMLSizeSpec width{OxSTMLSizeSpec::Horizontal, OxSTMLSizeSpec::Percent}; // 0%: of what is left over
    bool autosize = false;                                                     // as wide as its content
    int padding = 2, border = 0;
    uint8_t borderAlpha = 255;
    int verticalAlignment = OxVerticalObjectLayout::Top;

private:
    friend class OxSTMLTableRow;

    int GetFrame() const { return padding + border; }

    int share = 0;       // percents of the row, when it has a share
    int columnWidth = 0; // in the row as it was laid out last
};

class OxSTMLTableRow : public OxSTMLItem {
public:
    OxSTMLItem* Clone() const override { return new OxSTMLTableRow(*this); }

    int Layout(const OxSTMLLayoutContext& context, int width, int heightLimit) override;
    void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) override;
    int Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth) override;
    int GetMinimalWidth(const OxSTMLLayoutContext& context) override;
    int GetMinimalHeight(const OxSTMLLayoutContext& context) override;
    bool CanWrap() const override;

    OxList<OxSTMLTableCell*> cells;
    OxSTMLSizeSpec height{OxSTMLSizeSpec::Vertical};
    int padding = 0, border = 0;
    uint8_t borderAlpha = 255;
    int cellSpacing = 0;

private:
    int GetFrame() const { return padding + border; }
    int GetSpace() const; // of the width, beside the cells
    int FitHeight(const OxSTMLLayoutContext& context, int cellHeight) const;
    void AssignWidths(const OxSTMLLayoutContext& context);
    void ComputeColumnWidths(const OxSTMLLayoutContext& context, int width);

    int ownWidths = 0; // of the cells without a share
};
