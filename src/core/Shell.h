#pragma once

#include "core/String.h"

// For the rare case in which no window of our own can be shown. Never waits for the user.
void OxShowSystemWarning(const OxString& text);
