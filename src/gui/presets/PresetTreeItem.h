#pragma once

#include "gui/lists/TreeControl.h"

// A folder of a presets tree with the folders in it. The root is shown as "Default".
class OxPresetTreeItem : public OxTreeItem {
public:
    // Shows what the element holds now. Folders that have kept their name stay, and with them what is
    // selected and open in the tree.
    void BuildFromXml(OxXMLItem& newElement, OxTreeControlBase& tree);
    OxPresetTreeItem* FindByElement(const OxXMLItem& searched);

    OxXMLItem& GetElement() const { return *element; }
    OxContentDataRef GetContent() override;
    OxString GetText() override { return name; }

    OxString name;

private:
    OxPresetTreeItem& GetChild(int index) { return static_cast<OxPresetTreeItem&>(*GetChildren()[index]); }

    OxXMLItem* element = nullptr; // not owned
};

using OxPresetTreeControl = OxTreeControlT<OxPresetTreeItem>;
