#pragma once

#include "gui/ControlContent.h"

// A label. Keeps its natural width unless it stretches.
class OxStatic : public OxControlContent {
public:
    OxStatic(OxControl* parent, const OxString& id, const OxContentDataRef& content, bool stretch = false);
};

// Text that wraps and takes all the room there is.
class OxStaticMultiLine : public OxStatic {
public:
    OxStaticMultiLine(OxControl* parent, const OxString& id, const OxString& text = OxString(),
                      OxTextFlags flags = OxTextFlags::Middle);
};
