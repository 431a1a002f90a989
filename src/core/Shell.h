#pragma once

#include "core/String.h"

// For the rare case in which no window of our own can be shown. Returns when the user has closed it.
void OxShowSystemWarning(const OxString& text);
