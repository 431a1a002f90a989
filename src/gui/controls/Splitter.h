#pragma once

#include "gui/Control.h"

// Table of controls between whose columns and rows the user drags bars.
class OxSplitter : public OxControl {
public:
    OxSplitter(OxControl* parent, const OxString& id, bool hasBackground = false);

    void SetGrid(int columnCount, int rowCount);           // before the cells are filled
    void SetCell(int column, int row, OxControl* control); // its layout ratios are the shares of its cell

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override;
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

private:
    static constexpr int None = -1;

    struct Line { // a column or row, in pixels
        double size = 100;
        int minimalSize = 1;
    };

    // The columns, or the rows, with the bars behind all but the last.
    struct Lines : OxList<Line> {
        void Fit(int length);
        double GetStart(int index) const;
        int GetBarAt(int at) const; // None beside them
        void MoveBar(int index, int to);

        int barSize = 0;
        int dragged = None; // bar
        int grabOffset = 0; // of the pointer within it
    };

    OxBorrowed<OxControl>& GetCell(int column, int row) { return cells[row * columns.GetCount() + column]; }
    void UpdateMinimalSizes();
    Point ToGrid(const OxSystemEvent& event) const;
    void StoreSizes(bool saving, OxXMLItem& element);

    OxControlList cells; // row by row; null for empty ones
    Lines columns, rows;
};
