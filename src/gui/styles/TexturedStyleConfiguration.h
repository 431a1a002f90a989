#pragma once

#include "gui/styles/BaseStyleConfiguration.h"
#include "gui/styles/TexturedStyle.h"
#include "values/ValueList.h"
#include "values/ValueStep.h"

// Window in which the user chooses a style, its colours and the size of everything.
class OxTexturedStyleConfiguration : public OxBaseStyleConfiguration {
public:
    OxTexturedStyleConfiguration(OxControl* owner, OxTexturedStyle& style);

    void OnTimer() override;

private:
    void AddContents() override;
    void OnAccept() override;
    OxControl* AddPanel(OxLayout& layout, const OxString& id, const char* caption);
    void AddSizes(OxControl& panel);

    void OnStyleOrSizeChange(OxOnNotifyParams*);
    void OnZoom(OxOnNotifyParams*);

    OxTexturedStyle& style;
    OxStringList names;
    int chosenStyle;
    double zoomX, zoomY;
};
