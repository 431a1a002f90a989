/*
 * Ties one descriptor of the inner plug-in to the host: a change that isn't quiet goes to the
 * inner plug-in at once, while the panel is refreshed on request through UpdateEditor.
 */
#include "plugin/parameters/ParameterBase.h"

#include "plugin/AudioPlugin.h"
#include "plugin/editors/PluginParameters.h"

void ParameterBase::Attach(OxAudioPlugin* owner, OxPlugin* newInnerPlugin, OxPluginParameters** newPanelSlot,
                           OxParameterInfo& newInfo, int newIndex, const OxString& header)
{
    ParameterMainBase::Attach(owner, newInfo);
    innerPlugin = newInnerPlugin;
    panelSlot = newPanelSlot;
    index = newIndex;
    suffix = header;
}

void ParameterBase::UpdateEditor()
{
    if (*panelSlot)
        (*panelSlot)->ShowParameter(index);
    if (info->Has(OxParameterInfo::HiddenFromPanel))
        innerPlugin->ShowSettings();
}

bool ParameterBase::IsInUse()
{
    return innerPlugin->IsInUse(index);
}

void ParameterBase::ReportChange(bool quiet)
{
    // Marked even for quiet changes, because GetRamp picks its glide by this flag.
    if (innerPlugin->parameters.ProcessingStateRef->isModulating)
        info->IsModulated = true;
    if (quiet)
        return;
    innerPlugin->OnParameterChange(index);
    if (info->Has(OxParameterInfo::NeedsUpdate))
        innerPlugin->SetUpdatePending();
    // Only the slot is checked here; whether it holds a panel matters first in UpdateEditor.
    if (panelSlot)
        plugin->NeedUpdateEditor(this);
}
