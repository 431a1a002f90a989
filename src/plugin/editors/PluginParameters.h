#pragma once

#include "gui/Panel.h"
#include "plugin/inner/PluginHost.h"

class OxCaptionButton;
class OxInnerParameters;

// All parameters of an inner plug-in, laid out by their table alone: groups stand in rows, and the controls
// are of the kind that the user has chosen. What he does with them goes to the plug-in and to the host.
class OxPluginParameters : public OxPanel {
public:
    // Parameters of the second mode are in a window of their own, which a button opens.
    enum Mode { Main, Advanced };
    enum Option {
        Scrolls = 1,     // unless the table says PanelNoScroll
        Collapsible = 2, // every group, not only those that the table says
        OneArea = 4,     // at the left edge; the plug-in adds no controls of its own
    };

    OxPluginParameters(OxControl* parent, const OxString& id, OxPluginHost& host,
                       const OxInnerParameters& hostParameters, int arrangement, int options = 0,
                       Mode mode = Main);
    ~OxPluginParameters() override;

    void ShowParameter(int index); // as it is now
    void ShowAll();

    // Posted after each edit in the panel; values: the control and the inner index
    OxEvent<OxOnPluginParameterChangeParams> ParameterEdited;

private:
    class Builder;
    struct HeaderButton { // a switch in the caption of its group
        int index;
        OxCaptionButton* button;
    };

    OxParameterInfo& GetInfo(int index) const { return host.parameterTable->Descriptors[index]; }
    int FindIndex(const OxObject* control) const;
    void Edited(OxControl* control, int index);
    void OnEdit(OxOnNotifyParams* params);
    void OnHeaderButton(OxOnItemParams<OxCaptionButton*>* params);
    void OnActionButton(OxOnClickParams* params);
    void OnAdvancedButton(OxOnClickParams*) { advanced->Show(); }

    OxPluginHost& host;
    const OxInnerParameters& hostParameters;
    const int arrangement; // an OxEditorMode
    const int options;     // of Option
    const Mode mode;
    OxList<HeaderButton> headerButtons;
    OxOwnedPointer<OxPluginParameters> advanced;
};
