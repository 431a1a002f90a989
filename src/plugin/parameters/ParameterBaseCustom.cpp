/*
 * Passes a change on in two ways: onChange is called at once, even for quiet changes, while
 * changed waits for the editor's update.
 */
#include "plugin/parameters/ParameterBaseCustom.h"

#include "plugin/AudioPlugin.h"

void ParameterBaseCustom::ReportChange(bool quiet)
{
    if (!quiet && changed)
        plugin->NeedUpdateEditor(this);
    onChange.Call({nullptr, this});
}

void ParameterBaseCustom::UpdateEditor()
{
    if (changed)
        changed->Post({nullptr, this});
}

void OxReportEdit(const OxParameterInfo& info)
{
    if (info.CustomParameter)
        info.CustomParameter->SendAllAutomation();
}
