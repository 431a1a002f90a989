#pragma once

#include "modulation/editors/TargetEditor.h"

class OxMenu;
class OxProgressWindow;

// The banks of a multiparameter: a column for each, with what can be done with it and the positions that it
// stores.
class OxBankEditor : public OxPanel {
public:
    using Targets = OxTargetEditor<OxMultiParameterParameter>;

    OxBankEditor(OxControl* parent, OxMultiParameter& multiParameter, Targets& targets);
    ~OxBankEditor() override;

    void Actualise() override;
    void OnTimer() override;

private:
    class Column;
    enum SortOrder { Rising, Falling };

    void AddButton(const char* buttonId, const OxContentDataRef& content, const char* buttonHelp,
                   void (OxBankEditor::*onClick)(OxOnClickParams*));
    double GetValue(int bank) const { return bank / (multiParameter.BankCount - 1.0); }

    bool ContinueMeasurement(); // false when it is done
    void EndMeasurement();
    template <class Change>
    void ChangeBanks(Change change); // called for the list of all banks that are in use
    void CreateColumns();
    void Sort(SortOrder order);
    void ShowProcessMenu(int bank, OxControl& button);

    void OnBankCount(OxOnNotifyParams*);
    void OnSortUp(OxOnClickParams*) { Sort(Rising); }
    void OnSortDown(OxOnClickParams*) { Sort(Falling); }
    void OnReverse(OxOnClickParams*);
    void OnProcessMenu(OxOnNotifyParams*);
    void OnAutoGain(OxOnClickParams*);

    OxMultiParameter& multiParameter;
    Targets& targets;
    OxControl* container; // of the columns
    OxList<OxBorrowed<Column>> columns;
    OxOwnedPointer<OxMenu> menu;
    int menuBank = 0;
    OxOwnedPointer<OxProgressWindow> progress; // while gains are measured
    int measuringStep = 0;                     // of all banks
};
