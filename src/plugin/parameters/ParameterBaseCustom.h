#pragma once

#include "plugin/parameters/ParameterMainBase.h"

// A parameter of the host-facing plug-in's own objects, which listen to its events.
class ParameterBaseCustom : public ParameterMainBase {
public:
    using ParameterMainBase::Attach;
    void UpdateEditor() override;

    OxOnNotify* changed = nullptr; // called on the GUI thread, unless the change was quiet; may be shared
    OxCallback<OxOnNotifyParams> onChange; // called at once, on the thread that sets the value

protected:
    void ReportChange(bool quiet) override;
};

// Tells the host, and modulators that learn, of a value that an editor has changed.
void OxReportEdit(const OxParameterInfo& info);
