#pragma once

#include "core/String.h"

// On standard error, for the rare case in which no window can be shown. A box would keep the host waiting.
void OxShowSystemWarning(const OxString& text);
