#pragma once

#include "core/Event.h"

class OxAudioPlugin;

// A run of consecutive host parameters that belong to one object, answered by local index. Values are 0..1.
class OxAutomationAdapter : public OxEventTarget {
public:
    // `quiet` stores without a report, as randomising and interpolation want it.
    virtual void SetParameter(int /*index*/, double /*value*/, bool /*quiet*/) {}
    virtual void SetParameterIfChanged(int index, double value, bool quiet);
    virtual double GetParameter(int /*index*/) { return 0; }
    virtual OxString GetParameterName(int /*index*/) { return OxString(); }
    virtual OxString GetParameterIDPart(int /*index*/) { return groupName; }
    virtual OxString GetParameterValueName(int /*index*/) { return OxString(); }
    virtual OxString GetParameterValueNameFrom01(int /*index*/, double /*value*/) { return OxString(); }
    virtual double ParseParameterValueName(int index, const OxString& text); // NaN when it can't be read
    virtual OxString GetParameterUnitsName(int /*index*/) { return OxString(); }
    virtual bool IsParameterInterpolated(int /*index*/) { return false; }
    virtual void SetParameterInterpolating(int /*index*/, bool /*on*/) {}
    virtual int GetParameterType(int index); // a kind of OxParameterInfo
    virtual double GetParameterDefaultValue(int /*index*/) { return 0.5; }
    virtual void ConnectEditor() {} // an editor shows the present values from now on
    virtual void UpdateEditor() {}  // GUI thread only
    virtual bool IsRandomizable() { return true; }
    virtual bool IsInUse() { return true; } // whether a change can be heard now
    virtual void Randomize(double amount);  // 1 full, less a variation

    void SendAutomation(int index);
    void SendAutomationValue(int index, double value);
    void SendAllAutomation();

    int parameterCount = 1;
    int firstIndex = 0; // global, given by the plug-in
    bool owned = true;  // the plug-in deletes it
    bool temporary = false;
    OxAudioPlugin* plugin = nullptr;
    OxString idPrefix, groupName;
    int order = 0;               // sort key
    bool editorIsBehind = false; // set from any thread
};
