#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutSide.h"

namespace {

void FillTextAndIcon(OxPanel& panel)
{
    for (const auto& content :
         {OxContentDataRef::FromText("A text"), OxContentDataRef::FromStdIcon(OxStdIcon::Load)})
        (new OxLayoutTop(&panel))->Add(new OxStatic(&panel, "", content));
}
} // namespace

void FillContents(OxPanel& sheet)
{
    AddColumns(sheet, {{"Text and icon", FillTextAndIcon}});
}
