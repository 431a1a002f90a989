#pragma once

#include "core/Event.h"
#include "core/TagTable.h"
#include "gui/Content.h"
#include "values/ValueBinding.h"

// A button that a control wants in its caption. The style makes a real one of it.
class OxCaptionButton : public OxEventTarget {
public:
    OxCaptionButton(const OxString& name, const OxContentDataRef& content, bool switchable = false,
                    const OxValueBinding<bool>& state = false)
        : content(content), switchedState(state), name(name), switchable(switchable)
    {
    }

    OxContentDataRef content;
    OxContentDataRef switchedContent; // shown while switched; none: the content
    OxValueBinding<bool> switchedState;
    OxString name;
    OxString helpText;         // rich text; empty: none
    int width = 0, height = 0; // at least, unscaled
    bool visible = true;
    bool enabled = true;
    bool switchable = false;
    bool unswitchable = true; // a second click switches it off again
    bool separated = false;   // stands apart from the one before
    OxTagTable<> tags;        // of the style

    OxEvent<OxOnItemParams<OxCaptionButton*>> OnItem; // clicked; called at once
};
