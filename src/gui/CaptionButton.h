#pragma once

#include "gui/Control.h"
#include "values/ValueBinding.h"

// A button that a control wants in its caption. The style makes a real one of it.
class OxCaptionButton : public OxEventTarget {
public:
    // With a state it is a switch.
    OxCaptionButton(const OxString& name, const OxContentDataRef& content,
                    const OxValueBinding<bool>& state = {})
        : content(content), switchedState(state), name(name), switchable(state.IsSet())
    {
    }
    // The control takes the button.
    OxCaptionButton(OxControl& control, const OxString& name, const OxContentDataRef& content,
                    const OxString& help, const OxValueBinding<bool>& state = {})
        : OxCaptionButton(name, content, state)
    {
        helpText = help;
        control.AddCaptionButton(this);
    }
    template <class T>
    OxCaptionButton(OxControl& control, const OxString& name, const OxContentDataRef& content,
                    const OxString& help, T* target, void (T::*onClick)(OxOnItemParams<OxCaptionButton*>*),
                    const OxValueBinding<bool>& state = {})
        : OxCaptionButton(control, name, content, help, state)
    {
        OnItem.AddHandler(target, onClick);
    }

    OxContentDataRef content;
    OxContentDataRef switchedContent; // shown while switched; none: the content
    OxValueBinding<bool> switchedState;
    OxString name;
    OxString helpText;         // rich text; empty: none
    int width = 0, height = 0; // at least, unscaled
    bool visible = true;
    bool enabled = true;
    bool switchable;
    bool unswitchable = true; // a second click switches it off again
    bool separated = false;   // stands apart from the one before
    OxTagTable tags;          // of the style

    OxEvent<OxOnItemParams<OxCaptionButton*>> OnItem; // clicked; called at once
};
