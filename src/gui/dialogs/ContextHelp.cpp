#include "gui/dialogs/ContextHelp.h"

#include "core/File.h"
#include "core/Library.h"
#include "gui/CaptionButton.h"
#include "gui/Control.h"
#include "gui/dialogs/Documentation.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/ViewerWindow.h"
#include "gui/files/FileDialog.h"

namespace {
// How the tags of help texts look
constexpr char TagSets[] =
    "<tagset name=\"name\"><b><cred></tagset><tagset name=\"shortcut\"><p><cgreen></tagset><tagset "
    "name=\"shortcutnop\"><cgreen></tagset><tagset name=\"control\"><cgreen></tagset><tagset "
    "name=\"value\"><cgreen></tagset><tagset name=\"reference\"><cred><i></tagset><tagset "
    "name=\"symbol\"><cgreen></tagset><tagset name=\"example\"><i></tagset><tagset "
    "name=\"range\"><cgreen></tagset>";
constexpr char EmptyLine[] = "<left><s/></left>";

OxString MakeHeading(const char* text)
{
    return "<center fillalpha=20 singleline=1><l2>" + OxTranslate(text) + "</l2></center>";
}

// The help of the buttons and controls inside a control, each text once
void AddOverview(OxControl& control, OxString& overview)
{
    if (!control.Is(OxControlFlag::HelpOverview))
        return;
    auto add = [&](const OxString& text) {
        if (!text.IsEmpty() && overview.Find(text) < 0)
            overview += EmptyLine + text;
    };
    for (const OxCaptionButton* button : control.captionButtonList)
        if (button->visible)
            add(button->helpText);
    for (OxControl* child : control.GetChildren()) {
        if (!child->Is(OxControlFlag::Visible) || !child->Is(OxControlFlag::InHelp))
            continue;
        if (child->Is(OxControlFlag::HelpGroup)) {
            AddOverview(*child, overview);
            continue;
        }
        OxXMLItem help;
        child->BuildHelp(help);
        add(help.GetAttribute("info"));
    }
}

OxControl* FindLabeledControl(OxControl& label)
{
    if (label.GetParent())
        for (OxControl* control : label.GetParent()->GetChildren())
            if (control->linkedControl == &label)
                return control;
    return nullptr;
}

OxString BuildMeaning(const OxXMLItem& help, const OxString& overview)
{
    OxString text, info = help.GetAttribute("info");
    if (!info.IsEmpty())
        text += EmptyLine + info;
    if (!overview.IsEmpty())
        text +=
            overview + "<p/><p><i><cgreen>" +
            OxTranslate(
                "Move mouse cursor on a control and press F1 to get detailed info about it. If the F1 key is "
                "captured by another application, try using Ctrl+F1, Shift+F1 or another combination.") +
            "</cgreen></i></p>";
    return text;
}

OxString BuildUsage(const OxXMLItem& help)
{
    OxString description = help.GetAttribute("control"), actions;
    for (OxXMLItemIterator i(help, "controlitem"); const OxXMLItem* action = i.Next();)
        actions += "<li>" + action->GetText() + "</li>";
    if (description.IsEmpty() && actions.IsEmpty())
        return OxString();
    return MakeHeading("General control usage") + "<tr><td><left></left>" + description + actions +
           "</td></tr>";
}

void Export(OxControl& control)
{
    OxString name = control.GetID();
    name.ReplaceNoCase("Korvanta ", "");
    name.ReplaceChar('/', "");
    OxString folder = OxFile::CombinePath(OxGetModule()->GetModuleDataPath(), "Documentations");
    folder = OxFile::CombinePath(folder, name);
    OxFile::CreatePath(folder);
    OxString file = OxFile::CombinePath(folder, name + "_documentation.htm");
    OxGenerateDocumentation(control, file);
    OxFile::Execute(file);
}

void ExportAs(OxControl& control)
{
    OxFileDialog dialog("generatedocumentation", OxFileDialog::Save, OxTranslate("Generate documentation"),
                        OxFileTypeList("HTM files", "htm"));
    if (dialog.RunModal(&control) == OxModalValue::OK)
        OxGenerateDocumentation(control, dialog.GetFilePath());
}
} // namespace

OxString OxBuildContextHelp(OxControl*& control)
{
    if (OxControl* labeled = FindLabeledControl(*control))
        control = labeled;
    OxXMLItem help;
    control->BuildHelp(help);
    while (control->GetParent() &&
           (control->Is(OxControlFlag::UseParentHelp) || !help.HasAttribute("info"))) {
        control = control->GetParent();
        control->BuildHelp(help);
    }

    OxString overview;
    AddOverview(*control, overview);
    OxString meaning = BuildMeaning(help, overview), usage = BuildUsage(help);
    if (meaning.IsEmpty() && usage.IsEmpty())
        return OxString();
    if (usage.IsEmpty())
        return TagSets + ("<left>" + meaning.Mid(sizeof EmptyLine - 1)); // nothing is above it
    if (meaning.IsEmpty())
        return TagSets + usage;
    return TagSets + MakeHeading("Control meaning") + meaning + "<p/>" + usage;
}

void OxShowContextHelp(OxControl* control, bool tellsWhenMissing)
{
    OxString text = OxBuildContextHelp(control);
    OxControl* window = control->GetTopWindow();
    if (text.IsEmpty()) {
        if (tellsWhenMissing)
            OxShowHelp(OxContentDataRef::FromText(OxTranslate("Sorry, no help is defined for this control.")),
                       window);
        return;
    }
    if (OxShowHelpWithExport(OxContentDataRef::FromMarkup(text), window))
        OxReportErrors(window, [&] { Export(*control); });
}

void OxPressHelpButton(OxControl& control, bool isRightButton)
{
    constexpr int Keys = OxSystemEvent::Ctrl | OxSystemEvent::Alt | OxSystemEvent::Shift;
    bool isForAuthors = (control.GetKeyState() & Keys) == Keys;
    if (isForAuthors)
        OxReportErrors(&control, [&] { (isRightButton ? OxSaveScreenshot : ExportAs)(control); });
    else if (!isRightButton)
        control.ShowContextHelp(&control, true);
}
