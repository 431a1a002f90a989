#pragma once

#include "core/String.h"

class OxControl;

// Writes an HTML page on a control and all that is in it, with pictures in the folder "images" beside it. For
// a window without an owner there is also a chapter on each kind of control. Throws when a file can't be
// written.
void OxGenerateDocumentation(OxControl& control, const OxString& file);

// Saves a picture of the whole window in the user's home folder.
void OxSaveScreenshot(OxControl& control);
