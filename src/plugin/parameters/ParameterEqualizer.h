#pragma once

#include "dsp/equalizer/EqualizerBase.h"
#include "plugin/AutomationAdapter.h"
#include "plugin/ReportedValues.h"

struct OxSpecialParameterInfo;

// The bands of an equalizer as host parameters: seven of each, band after band. Lives beside its equalizer.
class OxEqualizerBase::AutomationAdapterType : public OxAutomationAdapter {
public:
    explicit AutomationAdapterType(OxEqualizerBase& equalizer);
    AutomationAdapterType(const AutomationAdapterType&) = delete;

    // Describes the group to the inner plug-in that shows it.
    void GetSpecialParameterInfo(OxSpecialParameterInfo& info);

    void SetParameter(int index, double value, bool quiet) override;
    double GetParameter(int index) override;
    OxString GetParameterName(int index) override;
    OxString GetParameterValueName(int index) override;
    OxString GetParameterValueNameFrom01(int index, double value) override;
    double ParseParameterValueName(int index, const OxString& text) override;
    bool IsParameterInterpolated(int index) override;
    void ConnectEditor() override { UpdateEditor(); }
    void UpdateEditor() override;

private:
    void OnEdit(OxOnNotifyParams*) { reported.SendChanges(*this, equalizer.Edited.IsHeld()); }

    OxEqualizerBase& equalizer;
    OxReportedValues reported{BandCount * BandParameterCount};
};
