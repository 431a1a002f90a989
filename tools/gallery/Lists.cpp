#include "Sheets.h"

#include "gui/Panel.h"
#include "gui/lists/TreeControl.h"

namespace {

void FillTree(OxPanel& panel)
{
    auto* root = new OxTreeControlItem("Root");
    for (const char* name : {"One", "Two", "Three"})
        root->AddChild(new OxTreeControlItem(name));
    auto* tree = new OxTreeControl(&panel, "tree");
    tree->SetRootItem(root);
    panel.SetClientControl(tree);
}
} // namespace

void FillLists(OxPanel& sheet)
{
    AddColumns(sheet, {{"Tree", FillTree}});
}
