#pragma once

#include "gui/lists/TreeControl.h"

// A folder of a presets tree with the folders in it. The root is shown as "Default". After changes of the
// document, OxTreeControlBase::ReloadItem.
class OxPresetTreeItem : public OxTreeItem {
public:
    explicit OxPresetTreeItem(OxXMLItem& element) : element(element) {}

    OxXMLItem& GetElement() const { return element; }
    OxContentDataRef GetContent() override;
    OxString GetText() override;

protected:
    void LoadChildren() override;

private:
    OxXMLItem& element; // not owned
};

using OxPresetTreeControl = OxTreeControlT<OxPresetTreeItem>;
