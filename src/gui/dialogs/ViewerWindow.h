#pragma once

#include "gui/Window.h"
#include "gui/controls/DialogButtons.h"

// Window around a text that is too long for a message.
class OxViewerWindow : public OxWindow {
public:
    // Without a title it is called "Information".
    OxViewerWindow(OxControl* owner, const OxString& id, const OxContentDataRef& content,
                   const OxString& title, Kind kind = Tool);

protected:
    OxDialogButtons buttons;
};

// Shows a help text until the user has closed it. The second one also offers to show it in the web browser:
// true when the user chose that.
void OxShowHelp(const OxContentDataRef& content, OxControl* owner, const OxString& title = OxString());
bool OxShowHelpWithExport(const OxContentDataRef& content, OxControl* owner,
                          const OxString& title = OxString());
