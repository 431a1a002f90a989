#pragma once

#include "gui/controls/ControlValue.h"

// Adds a label and a control for a value to the last layout of a panel, or to a grid of two columns when it
// has none. The kind of control is the user's choice, an OxEditorMode. Knobs carry their labels themselves
// and take two cells.
OxControlValue* OxAddValueControl(OxControl& panel, int kind, const OxContentDataRef& label,
                                  const OxString& id, OxValue* value, bool ownsValue = false);
// The same with sliders in place of knobs, for narrow places
OxControlValue* OxAddLabeledValueControl(OxControl& panel, int kind, const OxContentDataRef& label,
                                         const OxString& id, OxValue* value, bool ownsValue = false);
