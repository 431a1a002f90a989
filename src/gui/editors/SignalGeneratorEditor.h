#pragma once

#include "gui/Control.h"
#include "gui/graphs/AxisRenderer.h"
#include "shapes/SignalGenerator.h"

#include <optional>

class OxButton;
class OxGraphEditor;
class OxLayoutSwitch;
class OxMenu;
class OxValue;

// Shapes the wave of an oscillator: a mix of ready shapes, a drawn one and steps, or a sum of harmonics. The
// generator follows at once; OnNotify tells of each change by the user.
class OxSignalGeneratorEditor : public OxControl {
public:
    // Without a generator it edits one of its own. `kind` is an OxEditorMode; knobs become sliders. A wide
    // editor has two values in a row, as value buttons do unless told otherwise.
    OxSignalGeneratorEditor(OxControl* parent, const OxString& id, OxSignalGenerator* generator = nullptr,
                            int kind = OxEditorMode::Sliders, std::optional<bool> isWide = {});
    ~OxSignalGeneratorEditor() override;

    void Changed(); // after each change by the user, in this editor or in a window of it

    void LoadFromXml(OxXMLItem& element) override;
    void Actualise() override;
    void BuildHelp(OxXMLItem& item) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

private:
    class HarmonicsGraph;

    void CreateModeButtons();
    void CreateShapePanel(bool isWide, bool isTight);
    void CreateHarmonicsPanel();
    OxControl* AddValue(OxControl& panel, const char* valueId, const char* label, const char* valueHelp,
                        OxValue* value);
    void AddEditButton(OxControl& panel, const char* buttonHelp,
                       void (OxSignalGeneratorEditor::*onClick)(OxOnClickParams*));

    void ShowWindow(OxControl* newWindow); // over the editor, in place of the one before
    template <class Control>
    void Connect(Control& control) // what the user does with it in one go is one edit
    {
        control.OnEditBegin.AddHandler(this, &OxSignalGeneratorEditor::OnEditBegin);
        control.OnNotify.AddHandler(this, &OxSignalGeneratorEditor::OnEdit);
        control.OnEditEnd.AddHandler(this, &OxSignalGeneratorEditor::OnEditEnd);
    }
    template <class Function>
    void Change(Function change); // of the generator, which is locked meanwhile

    void OnEditBegin(OxOnNotifyParams*) { generator->Edited.Begin(); }
    void OnEdit(OxOnNotifyParams*) { Changed(); }
    void OnEditEnd(OxOnNotifyParams*) { generator->Edited.End(); }
    void OnHarmonic(OxOnItemParams<int>*) { Changed(); }
    void OnMode(OxOnClickParams*);
    void OnConvert(OxOnClickParams*);
    void OnRandomHarmonics(OxOnClickParams*);
    void OnEditShape(OxOnClickParams*);
    void OnEditSteps(OxOnClickParams*);
    void OnAdvanced(OxOnClickParams*);
    void OnHarmonicsGenerator(OxOnClickParams*);
    void OnShapeMenu(OxOnClickParams*);
    void OnShapeMenuClosed(OxOnNotifyParams*);

    OxOwnedPointer<OxSignalGenerator> generator;
    const int kind;
    int mode = OxSignalGeneratorMode::Normal; // that is shown
    OxControl* panels[2];                     // by mode
    OxLayoutSwitch* pages;
    OxButton* convert;
    OxControlList values;
    OxAxisRendererIntegers harmonicNumbers{0, 1, 1};
    OxOwnedPointer<HarmonicsGraph> magnitudes, phases;
    int harmonicCount = 0;       // that the numbers stand for
    OxOwnedPointer<OxMenu> menu; // of the ready shapes
    OxOwnedPointer<OxControl> window;
    int windowReplaceCount = 0; // of the generator, when it was opened
};
