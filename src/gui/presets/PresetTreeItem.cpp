#include "gui/presets/PresetTreeItem.h"

#include "core/XMLItem.h"

OxString OxPresetTreeItem::GetText()
{
    return GetParent() ? element.GetAttribute("Name") : OxString();
}

OxContentDataRef OxPresetTreeItem::GetContent()
{
    OxTextFlags flags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    if (GetParent())
        return OxContentDataRef::FromText(GetText(), flags);
    OxContentDataRef content = OxContentDataRef::FromText(OxTranslate("Default"), flags);
    content.Change().font = OxStdFont::Italic;
    return content;
}

void OxPresetTreeItem::LoadChildren()
{
    for (OxXMLItemIterator i(element, "Directory"); OxXMLItem* folder = i.Next();)
        AddChild(new OxPresetTreeItem(*folder));
}
