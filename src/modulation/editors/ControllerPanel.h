#pragma once

#include "core/StringList.h"
#include "gui/Panel.h"
#include "gui/lists/ListBox.h"
#include "modulation/Controllers.h"

class OxButton;
class OxEnableButton;
class OxValue;

// The controllers or the note controllers: a list of all, and the settings of the selected one.
template <class Record>
class OxControllerPanel : public OxPanel {
public:
    // The names are those of the sources, for controllers; they are kept by the caller.
    OxControllerPanel(OxControl* parent, const char* id, const char* caption, OxAudioPlugin& plugin,
                      Record (&records)[OxControllers::Count], bool& isEnabled,
                      const OxStringList& sourceNames);

    void Select(int row, bool learn);
    void Learn(int channel, int source); // for all records that listen
    void Actualise() override;

private:
    class Row;

    Record& GetRecord() const { return records[list->GetSelected()]; }
    void CreateSettings();
    void AddSource(OxControl& panel, OxController& record);
    void AddSource(OxControl& panel, OxNoteController& record);
    void AddValues(OxControl& panel, OxController& record);
    void AddValues(OxControl& panel, OxNoteController& record);
    OxControl* AddSwitcher(OxControl& panel, const char* controlId, const char* label,
                           const char* controlHelp, OxValue* value);
    void AddPosition(OxControl& panel, const char* controlId, const char* label, const char* controlHelp,
                     OxParameterInfo& info, double defaultPosition);
    void AddSlider(OxControl& panel, const char* controlId, const char* label, const char* controlHelp,
                   OxParameterInfo& info, OxValue* value);

    void OnSelect(OxOnNotifyParams*) { CreateSettings(); }
    void OnChooseParameter(OxOnClickParams*);

    OxAudioPlugin& plugin;
    Record (&records)[OxControllers::Count];
    const OxStringList& sourceNames;
    bool learns[OxControllers::Count] = {};
    OxEnableButton* enable;
    OxListBoxT<Row>* list;
    OxControl* settings; // made anew for each record
    OxButton* parameter;
    OxControlList values;
};

extern template class OxControllerPanel<OxController>;
extern template class OxControllerPanel<OxNoteController>;
