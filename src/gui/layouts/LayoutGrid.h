#pragma once

#include "gui/layouts/Layout.h"

// Table of controls. Columns are as wide as their widest control or share what is free; rows are as high as
// their highest control and are taken from the top. Cells are filled one after another; a control may span
// several columns and rows.
class OxLayoutGrid : public OxLayout {
public:
    static constexpr int MaxColumns = 32;

    explicit OxLayoutGrid(OxControl* control, int columns = 1, int rows = 0);

    // Filling. AddFromXml fills the next cell.
    void AdvanceCells(int count);                          // leaves cells free
    void AppendRow();                                      // goes on there
    void SetCell(int column, int row, OxControl* control); // takes the place of the one that is there
    void SetSpan(OxControl* control, int columnSpan, bool advance = true); // advance: leaves its cells free
    void SetRowCount(int count); // controls of rows that go stay where they are
    void SetColumnCount(int count);
    int GetRowCount() const { return rows.GetCount(); }

    void LoadFromXml(OxXMLItem& element) override;
    void LoadControlAttributes(OxControl& control, OxXMLItem& element) override;
    void Remove(OxControl* control) override;
    void AddFromXml(OxControl* control) override;
    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;
    int GetAdaptFlags() override;

    int columnSpanCount = 0; // every such number of columns is equally wide, as with pairs of label and value
    bool verticalFill = false; // rows share the height

private:
    struct Row {
        OxControl* cells[MaxColumns] = {}; // where each control begins
        int height = 0;                    // as this and the rest in the last pass
        int ratio = 0;
        bool plasticOnly = false; // its height follows from the widths of the columns
    };
    struct Column {
        int width = 0;
        int ratio = 0;
    };
    struct Span {
        int16_t columns, rows;
    };

    static Span GetSpan(const OxControl& control);
    static void SetSpan(OxControl& control, Span span);
    int GetColumnSpan(const OxControl& control, int column) const; // as far as there are columns
    void EmptyCell(Row& row, int column);

    // Steps of a pass, in this order. `placing` also counts controls that are hidden, so that columns keep
    // their widths while controls come and go.
    void MeasureRows(SizeComputer computer);
    void MeasureColumns(Column* columns, SizeComputer computer, bool placing) const;
    void WidenSpannedColumns(Column* columns, SizeComputer computer, bool placing) const;
    void EqualizeColumns(Column* columns) const;
    void ShareHeight(int height);
    void ShareWidth(Column* columns, int width) const;
    void ScaleRatioColumns(Column* columns) const;
    void MeasurePlasticRows(const Column* columns);
    void PlaceRow(int index, int left, int top, const Column* columns) const;

    int columnCount;
    OxList<Row> rows;
    int insertRow = 0, insertColumn = 0; // the next cell; the row may be the one behind the last
};
