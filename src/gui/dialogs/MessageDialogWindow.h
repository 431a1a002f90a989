#pragma once

#include "gui/Window.h"
#include "gui/controls/Button.h"

// A message or a question with a picture and up to a few buttons, of which one is the default. Usually shown
// by the functions below.
class OxMessageDialogWindow : public OxWindow {
public:
    struct Answer {
        OxContentDataRef content;
        OxModalValue result;
    };

    OxMessageDialogWindow(OxControl* owner, const OxString& title, OxContentDataRef text, OxStdBitmap picture,
                          std::initializer_list<Answer> answers, int defaultAnswer = 0);

    uint8_t GetAdaptFlags() override { return 0; } // as high as the text needs
};

// These wait for the user's answer. Without a title they say what they are.
void OxShowInformation(const OxContentDataRef& text, OxControl* owner, const OxString& title = OxString());
void OxShowError(const OxContentDataRef& text, OxControl* owner, const OxString& title = OxString());
bool OxShowQuestion(const OxContentDataRef& text, OxControl* owner, bool yesIsDefault = false,
                    const OxString& title = OxString()); // true for "Yes"

inline void OxShowInformation(const OxString& text, OxControl* owner, const OxString& title = OxString())
{
    OxShowInformation(OxContentDataRef::FromText(text), owner, title);
}
inline void OxShowError(const OxString& text, OxControl* owner, const OxString& title = OxString())
{
    OxShowError(OxContentDataRef::FromText(text), owner, title);
}
inline bool OxShowQuestion(const OxString& text, OxControl* owner, bool yesIsDefault = false,
                           const OxString& title = OxString())
{
    return OxShowQuestion(OxContentDataRef::FromText(text), owner, yesIsDefault, title);
}

// Does what may fail and tells the user when it has. True when it hasn't.
template <class Action>
bool OxReportErrors(OxControl* owner, Action action)
{
    OxString error;
    try {
        action();
        return true;
    } catch (const OxException& exception) {
        error = exception.message;
    }
    OxShowError(error, owner);
    return false;
}
