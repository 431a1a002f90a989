#pragma once

#include "gui/Window.h"
#include "gui/styles/TexturedStyle.h"
#include "presets/PresetManager.h"
#include "values/ValueList.h"
#include "values/ValueStep.h"

// Window in which the user chooses a style, its colours and the size of everything. All windows follow at
// once.
class OxStyleConfiguration : public OxWindow {
public:
    OxStyleConfiguration(OxControl* owner, OxTexturedStyle& style);

    bool HasChanged() const { return hasChanged; }
    void Finish(bool accepts); // when it was closed, however that was done
    void OnTimer() override;

    // Presets of the colours
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
    bool GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window);

private:
    OxControl* AddPanel(OxLayout& layout, const OxString& id, const char* caption);
    void AddSizes(OxControl& panel);
    void AddColors(OxControl& panel);
    void Apply(const OxXMLItem& settings);

    void OnChange(OxOnNotifyParams*);
    void OnZoom(OxOnNotifyParams*);

    OxTexturedStyle& style;
    OxXMLItem before; // the settings when the window opened
    OxStringList names;
    int chosenStyle;
    double zoomX, zoomY;
    OxColor colors[OxBaseStyle::MainColorCount];
    bool hasChanged = false;
    OxPresetManagerT<OxStyleConfiguration> presets;
};
