#pragma once

#include "gui/ControlContent.h"
#include "values/Value.h"

// Base of the controls that edit an OxValue: shows it as text and changes it by steps, by its position, from
// a menu or by typing. With a maximum value the two are the ends of a range.
//
// What the user does in one go, as a drag or a turn of the wheel, lies between OnEditBegin and OnEditEnd.
// They are posted like OnNotify, so handlers see all three in order.
class OxControlValue : public OxControlContent {
public:
    enum Target { Value, Maximum };

    OxControlValue(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false,
                   OxValue* maximum = nullptr, bool ownsMaximum = false);

    OxValue* GetValue() const { return value.Get(); }
    OxValue* GetMaximumValue() const { return maximum.Get(); }
    bool HasDiscreteValues() const; // that a menu can list

    // As the user does
    void StepValue(int count, Target target = Value);
    void StepIndex(int count); // of discrete values, round at both ends
    void SetNormalizedValue(double position, Target target = Value);
    void ResetToDefault();
    void ShowValueMenu();
    void AskValue(Target target = Value);

    void LoadFromXml(OxXMLItem& element) override;
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    OxOnNotify OnEditBegin, OnEditEnd;

    uint8_t barAlpha = 0; // of a bar behind the text that shows the position
    bool menuEnabled = true;
    bool entryEnabled = true; // the user may type a value

protected:
    OxValue* GetTarget(Target target) const { return (target == Maximum ? maximum : value).Get(); }
    void BeginEdit(); // may be nested
    void EndEdit();
    void OnChanged(); // shows it and tells the owner

    Target dragTarget = Value; // follows when the ends of a range change places

private:
    void ShowListMenu();
    void ShowGridMenu(const OxList<int>& columnStarts);
    void OnListMenuClosed(OxOnNotifyParams* params);
    void OnGridMenuClosed(OxOnNotifyParams* params);
    void SelectIndex(int index);

    OxOwnedPointer<OxValue> value, maximum;
    OxOwnedPointer<OxControl> menu; // the last that was shown
    int edits = 0;
};
