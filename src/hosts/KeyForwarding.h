#pragma once

class OxControl;

// A key that the host got instead of the editor's window. Both interfaces number those without a character
// alike. True when a control has used it.
bool OxForwardKey(OxControl& editor, bool down, int virtualKey, char16_t character);
