#pragma once

#include "plugin/AudioPlugin.h"
#include "values/ValueNumber.h"

class OxControl;

// Lets the user choose one of all parameters, and waits for that; -1 when he cancels.
int OxSelectParameter(OxAudioPlugin& plugin, int current, OxControl& owner);

// A position that is meant for a parameter, in that one's own unit. T is float or double.
template <class T>
class OxParameterPosition : public OxValueNumber<T> {
public:
    // The index is the owner's, who may change it.
    OxParameterPosition(OxAudioPlugin& plugin, const OxRelaxed<int>& parameter,
                        const OxValueBinding<T>& position, T defaultPosition)
        : OxValueNumber<T>(position, 0, 1), plugin(plugin), parameter(parameter)
    {
        this->defaultValue = defaultPosition;
    }

protected:
    OxString FormatNumber(T position) const override
    {
        return plugin.GetParameterValueNameFrom01(parameter, position);
    }
    bool ReadNumber(const OxString& text, T& position) const override
    {
        return this->Take(plugin.ParseParameterValueName(parameter, text), position);
    }

private:
    OxAudioPlugin& plugin;
    const OxRelaxed<int>& parameter;
};
