// Shows all controls in a window:  gallery [ZOOM [FOLDER]]
// With a folder it saves a picture of each sheet there and ends.

#include "Sheets.h"
#include "core/Library.h"
#include "graphics/Bitmap.h"
#include "gui/Panel.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/TabSet.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"
#include "gui/styles/TexturedStyle.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

#include <cstdio>
#include <cstdlib>
#include <iterator>

namespace {
// The order here is the order of the tabs, so an index into this table is also the index of a tab.
// The title serves as tab label, as the sheet's ID and as the name of its picture file.
constexpr struct {
    const char* title;
    void (*fill)(OxPanel& sheet);
} Sheets[] = {{"Controls", FillControls}, {"Windows", FillWindows}, {"Contents", FillContents},
              {"Lists", FillLists},       {"Graphs", FillGraphs},   {"Editors", FillEditors}};

void SaveSheets(OxControl& window, OxTabSet& tabs, const OxString& folder)
{
    window.ShowModalAsync(nullptr);
    for (int i = 0; i < (int)std::size(Sheets); i++) {
        // Run adds one tab per entry of Sheets in the same order, so i picks the tab and the title
        // that belong together.
        tabs.BindSelected(i);
        // Selecting a tab leaves work in the message queue; it is done before the capture so that
        // the picture shows this sheet and not the one before.
        window.ProcessPendingMessages();
        OxBitmap picture;
        OxWindows::Get()->GetWindowSystem().CaptureWindow(window, picture);
        picture.SaveToFile(folder + "/" + Sheets[i].title + ".png");
    }
}

void RunProgram(OxControl& window) // which ends with it
{
    struct Program : OxEventTarget {
        void OnClose(OxOnNotifyParams*) { OxWindows::Get()->GetWindowSystem().Quit(); }
    } program;
    window.OnClose.AddHandler(&program, &Program::OnClose);
    window.Show();
    window.ActivateWindow();
    OxWindows::Get()->GetWindowSystem().RunMessageLoop();
}

int Run(int argumentCount, char** arguments)
{
    OxLibraryInitializeOnce();
    auto* style = new OxTexturedStyle;
    OxXMLItem settings;
    // One factor serves both directions: "gallery 1.5" sets ResizeX and ResizeY to 1.5, and
    // without an argument both are 1.
    for (const char* axis : {"ResizeX", "ResizeY"})
        settings.SetAttribute(axis, argumentCount > 1 ? std::atof(arguments[1]) : 1.0);
    style->LoadSettings(settings);
    style->Load(nullptr);
    OxWindows windows(style);
    // Controls and handlers reach the window system through OxWindows::Get(), so this comes before
    // the first control. The window is declared later and is therefore destroyed before windows.
    OxWindows::Set(&windows);

    OxControl window(nullptr, "gallery");
    window.Set(OxControlFlag::AutoSaveState, false);
    window.Set(OxControlFlag::AskBeforeClosing);
    window.CreateWindow(nullptr, "Gallery", true);
    OxDialogButtons::CreateClose(window);
    auto* tabs = new OxTabSet(&window, "sheets", true);
    (new OxLayoutTop(&window))->Add(tabs);
    auto* pages = new OxLayoutSwitch(&window);
    for (const auto& [title, fill] : Sheets) {
        auto* sheet = new OxPanel(&window, title, false);
        fill(*sheet);
        pages->Add(sheet);
        tabs->AddTab(OxContentDataRef::FromLabel(title), sheet);
    }

    // The count includes the program's name, so 3 means that both zoom and folder were given.
    if (argumentCount < 3)
        RunProgram(window);
    else
        SaveSheets(window, *tabs, OxString::FromUTF8(arguments[2]));
    return 0;
}
} // namespace

void AddColumns(OxPanel& sheet, std::initializer_list<Column> columns)
{
    auto* row = new OxLayoutHorizontal(&sheet);
    for (const auto& [title, fill] : columns) {
        auto* panel = new OxPanel(&sheet, title);
        panel->SetCaption(title, OxCaptionType::Normal);
        fill(*panel);
        // The minimal size can be measured only once the column is filled. It then becomes the
        // ratio, so columns that need 200 and 100 pixels share the row's width as 2 to 1.
        panel->DetectMinimalSize();
        panel->layoutRatio = panel->minimalSize;
        row->Add(panel);
    }
}

int main(int argumentCount, char** arguments)
{
    try {
        return Run(argumentCount, arguments);
    } catch (const OxException& error) {
        std::fprintf(stderr, "%s\n", error.message.ToUTF8().GetChars());
        return 1;
    }
}
