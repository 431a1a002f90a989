#pragma once

#include "plugin/parameters/ParameterMainBase.h"

class OxPlugin;
class OxPluginParameters;

// A parameter of the inner plug-in, which learns of every change that isn't quiet.
class ParameterBase : public ParameterMainBase {
public:
    void Attach(OxAudioPlugin* owner, OxPlugin* newInnerPlugin, OxPluginParameters** newPanelSlot,
                OxParameterInfo& newInfo, int newIndex, const OxString& header);
    void UpdateEditor() override;
    void Randomize(double amount) override { info->Randomize(false, amount); }
    bool IsInUse() override;

    OxPlugin* innerPlugin = nullptr;
    OxPluginParameters** panelSlot = nullptr; // holds the panel while the editor is open
    int index = 0;                            // inner

protected:
    void ReportChange(bool quiet) override;
};
