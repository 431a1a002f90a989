#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/graphs/PositionGraph.h"

namespace {

void FillPlain(OxPanel& panel)
{
    panel.SetClientControl(new OxGraphEditor(&panel, "plain"));
}
} // namespace

void FillGraphs(OxPanel& sheet)
{
    AddColumns(sheet, {{"Plain", FillPlain}});
}
