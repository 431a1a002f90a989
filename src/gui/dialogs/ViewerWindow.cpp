/*
 * Shows long content in a window with a closing button, and builds the help windows on top of
 * that. Both help functions make a window on the stack and run it modally, so it is gone when they
 * return. The variant with export adds a button before the run, and the modal result tells which
 * way the user left.
 */
#include "gui/dialogs/ViewerWindow.h"

#include "core/Format.h"
#include "gui/controls/Scroller.h"
#include "gui/layouts/Layout.h"
#include "gui/windows/Windows.h"

OxViewerWindow::OxViewerWindow(OxControl* owner, const OxString& id, const OxContentDataRef& content,
                               const OxString& title, Kind kind)
    : OxWindow(owner, id, title.IsEmpty() ? OxTranslate("Information") : title, {}, kind)
{
    auto* viewer = new OxViewer(this, "viewer", content);
    viewer->controlType = OxControlType::NoBackground;
    SetClientControl(viewer);
    buttons = OxDialogButtons::CreateOkCancel(*this, false);
}

namespace {
class HelpWindow : public OxViewerWindow {
public:
    HelpWindow(OxControl* owner, const OxContentDataRef& content, const OxString& title)
        : OxViewerWindow(owner, "help", content, title, Ordinary)
    {
        Set(OxControlFlag::AutoSaveState, false);
        minimalClientSize.x = 400;
    }

    void AddExportButton()
    {
        auto* button =
            new OxButton(this, "Generate", OxContentDataRef::FromText(OxTranslate("View in web browser")));
        // Pressing the button ends the modal run with this value, which Run compares against.
        button->modalValue = Export;
        button->SetHelp(OxTranslate(
            "<name>View in web browser button</name> generates the documentation as HTML and opens it in "
            "your web browser. This has a few advantages. First you can control the layout, font sizes etc., "
            "the same way you are used to in your browser. Second, you can browse it offline, thus without "
            "having the software open, on your mobile for instance."));
        // The closing button is taken out and added again, so that the new button comes before it
        // in the layout.
        buttons.layout->Remove(buttons.button);
        buttons.layout->Add(button);
        buttons.layout->Add(buttons.button);
    }

    bool Run() // true when it is to be exported
    {
        OxNormalCursor cursor;
        // Closing the window in another way gives a different value, and so false.
        return RunModal() == Export;
    }

private:
    static constexpr OxModalValue Export = OxModalValue::Yes;
};
} // namespace

void OxShowHelp(const OxContentDataRef& content, OxControl* owner, const OxString& title)
{
    HelpWindow(owner, content, title).Run();
}

bool OxShowHelpWithExport(const OxContentDataRef& content, OxControl* owner, const OxString& title)
{
    HelpWindow window(owner, content, title);
    window.AddExportButton();
    return window.Run();
}
