#pragma once

class OxControl;
class OxValue;
struct OxParameterInfo;

// Edits the number or choice of a parameter, with the texts and positions that hosts see; null for other
// kinds. Keys move numbers by the step, a share of the range.
OxValue* OxCreateParameterValue(OxParameterInfo& info, double step = 0.001);

// A control for a parameter that its user may change, of the kind that suits it and the arrangement. Null for
// groups and actions. `hasLabel` tells whether it shows the name itself.
OxControl* OxCreateParameterControl(OxControl& parent, OxParameterInfo& info, int arrangement, bool& hasLabel,
                                    double step = 0.001);
