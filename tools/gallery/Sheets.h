#pragma once

#include <initializer_list>

class OxPanel;

// The gallery has a tab for each sheet, and a sheet has columns. Each function fills one sheet.
void FillControls(OxPanel& sheet);
void FillWindows(OxPanel& sheet);
void FillContents(OxPanel& sheet);
void FillLists(OxPanel& sheet);
void FillGraphs(OxPanel& sheet);
void FillEditors(OxPanel& sheet);

struct Column {
    const char* title;
    void (*fill)(OxPanel& panel);
};
void AddColumns(OxPanel& sheet, std::initializer_list<Column> columns);

// Columns of the first sheet: fields and menus, and a button for each dialog.
void FillTexts(OxPanel& panel);
void FillDialogs(OxPanel& panel);
