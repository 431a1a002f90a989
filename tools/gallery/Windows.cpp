#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutSide.h"

namespace {

void FillPlain(OxPanel& panel)
{
    (new OxLayoutTop(&panel))->Add(new OxStatic(&panel, "plain", OxContentDataRef::FromText("A control")));
}
} // namespace

void FillWindows(OxPanel& sheet)
{
    AddColumns(sheet, {{"Plain", FillPlain}});
}
