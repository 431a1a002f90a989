/*
 * The part of a host parameter that all descriptor-based ones share; a derived class calls Attach
 * and supplies ReportChange. There is one parameter per adapter, so the index plays no part.
 */
#pragma once

#include "plugin/AutomationAdapter.h"
#include "plugin/parameters/ParameterInfo.h"

// Shows a descriptor to the host: a number, an enumeration, a switch or the switch of a group.
class ParameterMainBase : public OxAutomationAdapter {
public:
    void SetParameter(int index, double position, bool quiet) override;
    double GetParameter(int index) override;
    OxString GetParameterName(int) override { return parameterName; }
    OxString GetParameterIDPart(int index) override;
    OxString GetParameterValueName(int index) override;
    OxString GetParameterValueNameFrom01(int index, double position) override;
    double ParseParameterValueName(int index, const OxString& text) override;
    bool IsParameterInterpolated(int index) override;
    void SetParameterInterpolating(int index, bool on) override;
    int GetParameterType(int index) override;
    double GetParameterDefaultValue(int index) override;
    bool IsRandomizable() override { return info->Has(OxParameterInfo::Randomizable); }

    // Null until Attach; not owned.
    OxParameterInfo* info = nullptr;
    // The suffix ends the ID part and is left empty by Attach.
    OxString parameterName, prefix, suffix;

protected:
    void Attach(OxAudioPlugin* owner, OxParameterInfo& newInfo);
    // SetParameter calls it for every position but NaN, even when a played note has kept the value
    // from moving.
    virtual void ReportChange(bool quiet) = 0;
};
