/*
 * Fills two gallery columns: fields and menus, and a list of buttons that open dialogs. The
 * Dialogs table pairs each caption with a function; FillDialogs makes a DialogButton for each
 * entry, and a click calls the function with the top window as owner. Most entries run a dialog to
 * its end and drop the answer. NamedButton stands apart from the table because its prompt is
 * asynchronous, so the button has to keep the dialog and receive the text later.
 */
#include "Sheets.h"

#include "core/Thread.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/ComboEdit.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/NoteWindow.h"
#include "gui/dialogs/ProgressWindow.h"
#include "gui/files/FileDialog.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/MenuBar.h"
#include "gui/lists/StringListBoxWithTree.h"
#include "gui/styles/BaseStyle.h"
#include "platform/Clock.h"

namespace {

// Calls itself for the submenus: a depth of 2 gives three nested menus, and the "More" of the
// innermost one has no submenu.
OxMenu* NewMenu(int depth)
{
    auto* menu = new OxMenu;
    for (int icon : {OxStdIcon::Load, OxStdIcon::Save, OxStdIcon::Delete})
        menu->AddItem(new OxMenuItem("A command", icon, icon));
    menu->AddSeparator();
    auto* item = new OxMenuItem("More", OxMenuItem::NoIcon, 0);
    if (depth > 0)
        item->submenu.Set(NewMenu(depth - 1));
    menu->AddItem(item);
    return menu;
}

void AskParameter(OxControl& owner)
{
    OxStringListBoxWithTreeWindow window("ParameterSelector", "Select parameter", "Global");
    int value = 0;
    for (const char* name :
         {"Dry/Wet", "Filter 1 - Frequency", "Filter 1 - Gain", "Follower - Times - Attack"}) {
        OxStringList path;
        // Each part of the name becomes a level of the tree: "Dry/Wet" gives a path of one,
        // "Follower - Times - Attack" a path of three, and the two "Filter 1" entries share their
        // first part.
        OxString(name).Split(OxString(" - "), path);
        window.AddEntry(path, value++);
    }
    window.RunModal(&owner);
}

void Work(OxControl& owner)
{
    // The loops inside do not test for cancelling; an exception thrown by the progress window
    // leaves all of them at once and ends up here.
    OxReportErrors(&owner, [&] {
        constexpr int PartTime = 1000; // milliseconds
        OxProgressWindow progress(&owner, "Ten parts", 0, PartTime, {.levelCount = 2});
        // A full run of the inner level counts for 100 of the outer level's 1000. The Advance
        // after each part moves the outer level by the same 100, so the two must be changed
        // together.
        progress.scales[0] = 0.1 * PartTime;
        for (int part = 0; part < 10; part++) {
            OxString text = OxString("Part ") + OxString::FromInt64(part + 1);
            progress.SetText(text, 1);
            // The first five parts show no statistics of their own; from the sixth on there is a
            // text such as "Part 6 of 10".
            progress.SetCustomStatistics(part < 5 ? OxString() : text + " of 10");
            uint64_t start = platform::GetMilliseconds();
            // The position follows the clock and not a count of steps, so a part takes about a
            // second however long each SetPosition lasts.
            for (int time = 0; time < PartTime; time = int(platform::GetMilliseconds() - start))
                progress.SetPosition(time, 1);
            progress.Advance(0.1 * PartTime);
        }
    });
}

void WorkWithoutTimes(OxControl& owner)
{
    // Starts at 40 of 100, so the 60 steps of 50 ms below take about three seconds. As this window
    // does not throw when cancelled, the loop has to ask it.
    OxProgressWindow progress(&owner, OxContentDataRef::FromMarkup("What was done <b>before</b> counts"), 0,
                              100, {.position = 40, .throwsWhenCancelled = false, .hasStatistics = false});
    for (int i = 40; i < 100 && !progress.IsCancelled(); i++) {
        progress.Advance();
        OxSleep(50);
    }
}

// A button that asks for its text while the window goes on.
class NamedButton : public OxButton {
public:
    explicit NamedButton(OxControl* parent)
        : OxButton(parent, "named", OxContentDataRef::FromText("Name of this"), this, &NamedButton::Ask)
    {
    }

private:
    void Ask(OxOnClickParams*)
    {
        // Returns while the dialog is still open, so the dialog is kept in prompt and the answer
        // comes through OnText. The field starts with the present caption, which is the last
        // answer given.
        prompt.Set(OxAskMultiLineTextAsync(OxContentDataRef::FromTextAndIcon("Name", OxStdIcon::Pencil),
                                           GetContent().GetText(),
                                           OxOnText::Handler::Make(this, &NamedButton::OnText), this));
    }
    void OnText(OxOnStringParams* params) { SetContent(OxContentDataRef::FromLabel(params->text)); }

    // Owning the dialog here ties it to the button, so it cannot outlive the object whose OnText
    // it calls.
    OxOwnedPointer<OxEditTextDialog> prompt;
};

// The order of the entries is the order of the buttons. The lambdas capture nothing, which lets
// them turn into plain function pointers.
constexpr struct {
    const char* name;
    void (*show)(OxControl& owner);
} Dialogs[] = {
    {"Information", [](OxControl& owner) { OxShowInformation("It is done.", &owner); }},
    {"Error", [](OxControl& owner) { OxShowError("Something could not be done.", &owner); }},
    {"Question", [](OxControl& owner) { OxShowQuestion("Are you sure?", &owner); }},
    {"Prompt",
     [](OxControl& owner) {
         OxString text = "A name";
         OxAskText("Enter a name", text, &owner);
     }},
    {"Prompt with a picture",
     [](OxControl& owner) {
         OxString text;
         OxAskText(OxContentDataRef::FromTextAndBitmap("No button cancels this", OxStdBitmap::Question), text,
                   &owner, "Prompt", {}, false);
     }},
    {"Open a file",
     [](OxControl& owner) {
         OxFileDialog("GalleryFiles", OxFileDialog::Open, "Open a file").RunModal(&owner);
     }},
    {"Save a file",
     [](OxControl& owner) {
         // A list of types starts with one entry and grows through AddType, so this dialog offers
         // two.
         OxFileTypeList types("Sounds", "wav;flac");
         types.AddType("Presets", "oxpresets");
         OxFileDialog("GalleryFiles", OxFileDialog::Save, "Save a file", types).RunModal(&owner);
     }},
    {"Parameter", AskParameter},
    {"Long work", Work},
    {"Work without times", WorkWithoutTimes},
    {"Style", [](OxControl& owner) { owner.GetStyle().Configure(&owner); }},
    {"Definition",
     [](OxControl& owner) { static_cast<OxBaseStyle&>(owner.GetStyle()).OxBaseStyle::Configure(&owner); }},
    {"Note",
     [](OxControl& owner) {
         // The window is a temporary that lasts until the end of the statement, and thus for the
         // whole modal run.
         OxNoteWindow(&owner, "note", OxContentDataRef::FromMarkup("Write what <b>you</b> think."))
             .RunModal();
     }},
};

struct DialogButton : OxButton {
    // The name serves both as the identifier of the control and as its caption.
    DialogButton(OxControl* parent, const char* name, void (*show)(OxControl&))
        : OxButton(parent, name, OxContentDataRef::FromText(name), this, &DialogButton::OnShow), show(show)
    {
    }
    // The top window is looked up at the click and not in the constructor, when the button's panel
    // may not yet be in its window.
    void OnShow(OxOnClickParams*) { show(*GetTopWindow()); }

    void (*show)(OxControl& owner);
};

} // namespace

void FillTexts(OxPanel& panel)
{
    auto* bar = new OxMenuBar(&panel, "menus");
    // Each title gets a menu tree of its own, while "Help" below has none.
    for (const char* title : {"File", "Edit"})
        bar->AddItem(OxContentDataRef::FromText(title), NewMenu(2));
    bar->AddItem(OxContentDataRef::FromText("Help"));
    auto* combo = new OxComboEdit(&panel, "combo", "Combo edit");
    OxStringList proposals;
    for (const char* text : {"One", "Two", "Three"})
        proposals.Add(text);
    combo->SetItems(proposals);
    // The order in this list decides which control is on top, not the order of creation.
    for (OxControl* control :
         {(OxControl*)bar, (OxControl*)new OxEdit(&panel, "edit", "Edit"), (OxControl*)combo})
        (new OxLayoutTop(&panel))->Add(control);
    auto* lines = new OxMultiLineEdit(&panel, "lines",
                                      "Several lines,\nof which long ones wrap at the width of "
                                      "the field");
    lines->minimalClientSize.y = 80;
    // The lines take the room that is left below the three rows, with a minimal height of 80.
    panel.SetClientControl(lines);
}

void FillDialogs(OxPanel& panel)
{
    for (const auto& [name, show] : Dialogs)
        (new OxLayoutTop(&panel))->Add(new DialogButton(&panel, name, show));
    (new OxLayoutTop(&panel))->Add(new NamedButton(&panel));
}
