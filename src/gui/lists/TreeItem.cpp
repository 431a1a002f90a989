/*
 * Holds the links between items, with child lists that are filled on first demand. GetChildren is
 * the gate to loading, so FindChild, AddChild and the default IsLeaf can all trigger LoadChildren,
 * while Remove, IsIn and GetDepth use only the links already there.
 */
#include "gui/lists/TreeItem.h"

#include "core/XMLItem.h"

OxTreeItem::List& OxTreeItem::GetChildren()
{
    // The flag has to be set before the call: AddChild, used inside LoadChildren, comes back here
    // and would otherwise recurse without end.
    if (!isLoaded) {
        isLoaded = true; // also when loading fails: who asks again and again must not wait each time
        LoadChildren();
    }
    return children;
}

void OxTreeItem::UnloadChildren()
{
    children.Clear();
    isLoaded = false;
}

void OxTreeItem::Remove()
{
    parent->children.RemoveAt(parent->children.IndexOf(this));
}

bool OxTreeItem::IsIn(const OxTreeItem* ancestor) const
{
    const OxTreeItem* item = this;
    while (item && item != ancestor)
        item = item->parent;
    return item;
}

int OxTreeItem::GetDepth() const
{
    int depth = 0;
    for (const OxTreeItem* item = parent; item; item = item->parent)
        depth++;
    return depth;
}

OxTreeItem* OxTreeItem::FindChild(const OxString& text)
{
    OxTreeItem* similar = nullptr;
    if (text.IsEmpty())
        return nullptr;
    for (OxTreeItem* child : GetChildren()) {
        OxString own = child->GetText();
        if (own == text)
            return child;
        // The search goes on after a match that differs in case, because an exact one may follow.
        // With "maps" before "Maps", looking for "Maps" finds the second, and "MAPS" the first.
        if (!similar && own.EqualsNoCase(text))
            similar = child;
    }
    return similar;
}

void OxTreeItem::SetOpen(bool on)
{
    if (isOpen == on)
        return;
    isOpen = on;
    if (!on)
        OnClosed();
}

OxTreeControlItem::OxTreeControlItem(const OxContentDataRef& newContent) : content(newContent)
{
    OxContentData& data = content.Change();
    if (!newContent)
        data.alignment = OxAlignment::Left;
    data.textFlags = OxTextFlags::Value(data.textFlags | OxTextFlags::SingleLine);
}

void OxTreeControlItem::LoadFromXml(OxXMLItem& element, OxTreeItem*& selected)
{
    content.LoadFromXml(element);
    check = OxCheckBoxState(std::clamp(element.GetInt32("check", check), 0, 2));
    hasCheckBox = element.GetInt32("hascheckbox", hasCheckBox);
    isEnabled = element.GetInt32("enabled", isEnabled);
    isOpen = element.GetInt32("open", isOpen);
    if (element.GetInt32("selected"))
        selected = this;
    for (OxXMLItemIterator i(element, "item"); OxXMLItem* child = i.Next();)
        AddChild(new OxTreeControlItem)->LoadFromXml(*child, selected);
}
