#pragma once

#include "gui/Panel.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ColorButton.h"
#include "gui/styles/ColorEditorField.h"
#include "presets/PresetManager.h"
#include "values/ValueNumber.h"

class OxEdit;

// Edits a colour in a field, with sliders for all its components, as text, and by copying. Posts OnNotify for
// everything that the user changes.
class OxColorEditor : public OxPanel {
public:
    using ColorBinding = OxColorButton::ColorBinding;

    OxColorEditor(OxControl* parent, const OxString& id, const ColorBinding& color = ColorBinding());

    OxColor GetColor() const { return OxColor::FromRGB(rgba[0], rgba[1], rgba[2], rgba[3]); }
    void SetColor(const ColorBinding& newColor); // empty: its own again

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    void Paint(OxDrawer& drawer) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    // Presets
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
    bool GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window);

private:
    void AddPalette();
    void AddComponents();
    void AddSlider(const char* name, int& component, void (OxColorEditor::*onChange)(OxOnNotifyParams*));
    void Show(OxColor newColor); // everywhere but in the field

    void OnCopy(OxOnItemParams<OxCaptionButton*>*);
    void OnPaste(OxOnItemParams<OxCaptionButton*>*);
    void OnPaletteClick(OxOnClickParams* params);
    void OnRGBAChange(OxOnNotifyParams*);
    void OnHSVChange(OxOnNotifyParams*);
    void OnFieldChange(OxOnNotifyParams*);
    void OnHexChange(OxOnNotifyParams*);
    void OnModeChange(OxOnNotifyParams*);

    ColorBinding color;
    int rgba[4] = {255, 255, 255, 255};
    OxColorEditorField* field;
    OxCheckBox* modes[OxColorEditorField::ComponentCount]; // which component the strip shows
    OxCheckBoxGroup modeGroup;
    OxControlList sliders;
    OxEdit* hex;
    OxPresetManagerT<OxColorEditor> presets;
};
