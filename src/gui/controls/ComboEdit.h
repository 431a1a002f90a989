#pragma once

#include "core/StringList.h"
#include "gui/controls/Edit.h"

// Text field with proposals, which a button and the Up and Down keys show.
class OxComboEdit : public OxEdit {
public:
    explicit OxComboEdit(OxControl* parent, const OxString& id = OxString(),
                         const OxString& text = OxString());

    void SetItems(const OxStringList& newItems) { items = newItems; }
    void ShowItems();

    void LoadFromXml(OxXMLItem& element) override;
    void BuildHelp(OxXMLItem& item) override;
    bool ProcessEvent(const OxSystemEvent& event) override;

private:
    void OnButtonClick(OxOnClickParams*) { ShowItems(); }
    void OnItemChoice(OxOnNotifyParams* params);

    OxStringList items;
};
