/*
 * Shows messages and questions and waits for the answer. The constructor fits the window to the
 * screen, chooses how to show the text and makes one button for each answer. The three functions
 * at the end differ in title, picture and answers. They keep the window on the stack, and Run
 * returns the modal value of the button that was pressed.
 */
#include "gui/dialogs/MessageDialogWindow.h"

#include "core/Format.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/WindowPlace.h"
#include "gui/controls/Scroller.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

OxMessageDialogWindow::OxMessageDialogWindow(OxControl* owner, const OxString& title, OxContentDataRef text,
                                             OxStdBitmap picture, std::initializer_list<Answer> answers,
                                             int defaultAnswer)
    : OxWindow(owner, OxString(), title)
{
    captionButtons = 0;
    OxRectangle screen = OxGetWorkArea(owner);
    // On a work area 1920 wide the text gets at least 384.
    minimalClientSize.x = screen.GetWidth() / 5;                        // beside the picture
    windowPlace->maximalSize = {screen.GetWidth(), screen.GetHeight()}; // titles may hold names
    Set(OxControlFlag::AutoSaveState, false);

    text.Change().alignment = OxAlignment::Center;
    // Lets the text wrap, but only if its flags are exactly these two. Other combinations are kept
    // as the caller chose them. It has to happen before the height is measured.
    if (text->textFlags == (OxTextFlags::Middle | OxTextFlags::SingleLine))
        text.Change().textFlags = OxTextFlags::Middle;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    OxControl* info;
    // A text that would take more than half the height goes into a viewer: with a work area 1080
    // high, from 541 on. A shorter one is shown in full.
    if (text->HeightForWidth(*drawer, minimalClientSize.x) > screen.GetHeight() / 2) {
        info = new OxViewer(this, "Info", text);
    } else {
        info = new OxStatic(this, "Info", text, true);
        info->Set(OxControlFlag::Plastic);
    }
    info->layoutBorder = {10, 10};
    SetClientControl(info);

    auto* buttons = new OxLayoutBottom(this);
    int index = 0;
    for (const Answer& answer : answers) {
        auto* button = new OxButton(this, "Button" + OxString::FromInt64(index), answer.content);
        button->modalValue = answer.result;
        buttons->Add(button);
        // Compares the index before it is raised, so 0 is the first answer. A number outside the
        // list gives no default button and sets no focus.
        if (index++ == defaultAnswer) {
            button->MakeDefaultButton();
            button->SetFocus();
        }
    }
    OxContentDataRef image;
    image.Change().SetStdBitmap(picture);
    (new OxLayoutLeft(this))->Add(new OxStatic(this, "Image", image));
}

namespace {
int Run(OxMessageDialogWindow& window)
{
    OxNormalCursor cursor;
    return window.RunModal();
}

OxString GetTitle(const OxString& title, const char* standard)
{
    return title.IsEmpty() ? OxTranslate(standard) : title;
}

OxContentDataRef MakeAnswer(const char* text, OxStdIcon icon)
{
    return OxContentDataRef::FromTextAndIcon(OxTranslate(text), icon);
}
} // namespace

void OxShowInformation(const OxContentDataRef& text, OxControl* owner, const OxString& title)
{
    OxMessageDialogWindow window(owner, GetTitle(title, "Information"), text, OxStdBitmap::Notice,
                                 {{MakeAnswer("OK", OxStdIcon::OK), OxModalValue::OK}});
    Run(window);
}

void OxShowError(const OxContentDataRef& text, OxControl* owner, const OxString& title)
{
    // The result is OK although the button says Close. It makes no difference, as the result is
    // not used.
    OxMessageDialogWindow window(owner, GetTitle(title, "Error"), text, OxStdBitmap::Exclamation,
                                 {{MakeAnswer("Close", OxStdIcon::Close), OxModalValue::OK}});
    Run(window);
}

bool OxShowQuestion(const OxContentDataRef& text, OxControl* owner, bool yesIsDefault, const OxString& title)
{
    OxMessageDialogWindow window(owner, GetTitle(title, "Question"), text, OxStdBitmap::Question,
                                 {{MakeAnswer("Yes", OxStdIcon::OK), OxModalValue::Yes},
                                  {MakeAnswer("No", OxStdIcon::Close), OxModalValue::No}},
                                 yesIsDefault ? 0 : 1);
    // The question has to be answered with a button, since Escape would be neither Yes nor No.
    window.Set(OxControlFlag::CloseOnEscape, false);
    // Anything but Yes counts as a refusal.
    return Run(window) == OxModalValue::Yes;
}
