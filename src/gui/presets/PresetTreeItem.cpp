/*
 * Keeps a tree of folder items in step with the "Directory" elements of a preset document.
 * BuildFromXml reuses items by name and points them to the new elements, and FindByElement leads
 * from an element back to its item.
 */
#include "gui/presets/PresetTreeItem.h"

#include "core/XMLItem.h"

void OxPresetTreeItem::BuildFromXml(OxXMLItem& newElement, OxTreeControlBase& tree)
{
    element = &newElement;
    name = element->GetAttribute("Name");
    List& children = GetChildren();
    int count = 0;
    for (OxXMLItemIterator i(*element, "Directory"); OxXMLItem* folder = i.Next(); count++) {
        OxString folderName = folder->GetAttribute("Name");
        int index = count;
        // Positions before count are settled, so the search starts there, and two folders of the
        // same name get two items. With items A, B and new folders B, C, B moves to 0, C is added
        // and moves to 1, and A ends up last.
        while (index < children.GetCount() && GetChild(index).name != folderName)
            index++;
        if (index == children.GetCount())
            AddChild(new OxPresetTreeItem);
        children.MoveItem(index, count);
        GetChild(count).BuildFromXml(*folder, tree);
    }
    // What is left behind the settled items has no folder any more. It is removed through the tree
    // rather than from the list directly.
    while (children.GetCount() > count)
        tree.RemoveItem(children.GetLast());
}

OxPresetTreeItem* OxPresetTreeItem::FindByElement(const OxXMLItem& searched)
{
    // Elements are compared by address, so a copy with equal contents is not found.
    if (element == &searched)
        return this;
    for (int i = 0; i < GetChildren().GetCount(); i++)
        if (OxPresetTreeItem* found = GetChild(i).FindByElement(searched))
            return found;
    return nullptr;
}

OxContentDataRef OxPresetTreeItem::GetContent()
{
    // An item without a parent is the root, which gets a fixed label in italics instead of its
    // name.
    OxContentDataRef content = OxContentDataRef::FromLabel(GetParent() ? name : OxTranslate("Default"));
    content.Change().alignment = OxAlignment::Left;
    if (!GetParent())
        content.Change().font = OxStdFont::Italic;
    return content;
}
