#pragma once

#include "core/String.h"

// Shows and reads the value of a plug-in parameter. With an empty text the result is the value's display
// text; any other text is read into the value, if it can be, and the result is empty. Parameters are compared
// by the address of their converter, so there is one definition of each.
using OxParameterTextConverter = OxString (*)(double& value, const OxString& text, void* context);

OxString PercentParameterText(double& value, const OxString& text, void* context);
OxString TimeMSParameterText(double& value, const OxString& text, void* context);
OxString DegreesParameterText(double& value, const OxString& text, void* context);
OxString FrequencyLogParameterText(double& value, const OxString& text, void* context);
OxString FrequencyParameterText(double& value, const OxString& text, void* context);
OxString VolumeSqrtParameterText(double& value, const OxString& text, void* context);
OxString VolumeParameterText(double& value, const OxString& text, void* context);
