#pragma once

#include "plugin/parameters/ParameterBase.h"
#include "plugin/parameters/ParameterBaseCustom.h"

class OxPluginHost;

// The host parameters of the inner plug-in's descriptors, by inner index; null for those that have none.
class OxInnerParameters {
public:
    ParameterBase* Find(int innerIndex) const
    {
        return innerIndex >= 0 && innerIndex < groups.GetCount() ? groups[innerIndex] : nullptr;
    }

    OxList<OxBorrowed<ParameterBase>> groups; // of the host-facing plug-in
};

// Makes the parameters of an inner plug-in and adds them to the host-facing one, whose state lock the inner
// plug-in uses from now on. When called again, after the temporary groups were destroyed, it makes only
// these again. An automatable record of another kind than the host knows throws.
void CreateParameters(OxAudioPlugin& plugin, OxPluginHost& host, OxPlugin& innerPlugin,
                      OxInnerParameters& innerParameters, OxPluginParameters** panelSlot,
                      const OxString& idPrefix = OxString());

// Makes the parameter of one descriptor of the host-facing plug-in's own objects.
ParameterBaseCustom* CreateCustomParameter(OxAudioPlugin& plugin, OxParameterInfo& info,
                                           const OxString& idPrefix, int order);
