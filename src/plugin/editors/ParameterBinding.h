#pragma once

class OxAutomationAdapter;
class OxControl;

// Tells the host what the user does with a control of one of its parameters, and when he holds it. Nothing
// for null, which is a parameter that the host doesn't know. Needs to be called last, behind whoever applies
// the change.
void OxBindControlToParameter(OxControl& control, OxAutomationAdapter* parameter);
