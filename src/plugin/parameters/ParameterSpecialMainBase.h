#pragma once

#include "plugin/AutomationAdapter.h"
#include "plugin/ReportedValues.h"
#include "plugin/parameters/ParameterNumber.h"

class OxControl;
class OxPlugin;

// Several host parameters that show the settings of one object, which belongs to the inner plug-in or, when
// that isn't set, to the host-facing one. The object is changed under the plug-in's state lock.
class ParameterSpecialMainBase : public OxAutomationAdapter {
public:
    void SetParameter(int index, double position, bool quiet) override;
    double GetParameter(int index) override;
    OxString GetParameterIDPart(int index) override;
    OxString GetParameterValueName(int index) override;
    OxString GetParameterValueNameFrom01(int index, double position) override;
    double ParseParameterValueName(int index, const OxString& text) override;
    void ConnectEditor() override { UpdateEditor(); }
    void UpdateEditor() override;
    void OnEdit(OxOnNotifyParams* params); // tells the host what an editor has changed

    OxString objectName;
    OxPlugin* innerPlugin = nullptr;
    OxControl** editorSlot = nullptr;      // holds the object's editor while that is open
    OxOnNotify* changed = nullptr;         // called on the GUI thread; may be shared
    OxCallback<OxOnNotifyParams> onChange; // called at once, on the thread that sets the value

protected:
    explicit ParameterSpecialMainBase(int count, OxOnEdit* edited = nullptr);

    virtual OxParameterNumber Locate(int index) = 0;
    virtual bool Set01(int index, double position); // false when the object stays as it is
    virtual void Changed(int /*index*/) {}          // under the lock
    void ReportChange();

private:
    OxReportedValues reported;
    OxOnEdit* edited;
};
