#pragma once

#include "gui/Window.h"
#include "gui/styles/BaseStyle.h"
#include "presets/PresetManager.h"

// Window in which the user changes the colours of a style, or replaces its whole definition. All windows
// follow at once.
class OxBaseStyleConfiguration : public OxWindow {
public:
    OxBaseStyleConfiguration(OxControl* owner, OxBaseStyle& style);

    bool Run(); // true when the style was changed

    // Presets of the colours
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
    bool GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl* window);

protected:
    virtual void AddContents();
    virtual void OnAccept() {}
    void AddColors(OxControl& panel);
    void LoadStyle();
    void ShowStyle(); // by all windows

private:
    void OnColorChange(OxOnNotifyParams*);
    void OnLoadDefinition(OxOnClickParams*);
    void OnSaveDefinition(OxOnClickParams*);

    OxBaseStyle& style;
    OxXMLItem before; // the settings when the window opened
    OxColor colors[OxBaseStyle::MainColorCount];
    bool hasChanged = false;
    OxPresetManagerT<OxBaseStyleConfiguration> presets;
};
