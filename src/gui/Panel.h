#pragma once

#include "gui/Control.h"

// Groups other controls.
class OxPanel : public OxControl {
public:
    OxPanel(OxControl* parent, const OxString& id, bool hasBackground = true);
    OxPanel(OxControl* parent, const OxString& id, const char* caption, OxCaptionType type,
            const char* help = ""); // texts are translated
};

// Group that isn't seen; one chapter of the help.
class OxContainer : public OxPanel {
public:
    OxContainer(OxControl* parent, const OxString& id);
};

// Keeps room free.
class OxSpacer : public OxControl {
public:
    OxSpacer(OxControl* parent, const OxString& id, Point room);
};
