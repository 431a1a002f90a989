/*
 * Lets the user change a style live: edits go into the style's package, the style is loaded again
 * from it and then applied to the windows. The array colors is shared: colour buttons and presets
 * write into it, and OnColorChange hands it to the style as a whole. Run adds the contents, shows
 * the window and, on Cancel, loads the settings that the constructor saved. The style has to be
 * loaded before the window is made, because the constructor reads its current colours and zooms.
 */
#include "gui/styles/BaseStyleConfiguration.h"

#include "core/StdFileStream.h"
#include "graphics/ColorPresets.h"
#include "gui/controls/DialogButtons.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/files/FileDialog.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/styles/ColorSelectButton.h"
#include "gui/windows/Windows.h"

namespace {
// Indexed like the style's main colours, so ColorNames[2] labels the button of maincolor2. An
// entry is needed for each index below MainColorCount.
constexpr const char* ColorNames[] = {"General control background", "Control title background",
                                      "Background of editors", "Highlight of selectors"};

struct DefinitionDialog : OxFileDialog {
    DefinitionDialog(Mode mode, const char* title)
        : OxFileDialog("BaseStyleLoadDialog", mode, OxTranslate(title),
                       OxFileTypeList("Style definition files", "krf"))
    {
    }
};
} // namespace

OxBaseStyleConfiguration::OxBaseStyleConfiguration(OxControl* owner, OxBaseStyle& style)
    : OxWindow(owner, "OxBaseStyleConfiguration", OxTranslate("Style configuration")), style(style),
      presets(this, "oxbasestyleconfiguration")
{
    Set(OxControlFlag::SaveOnlyOnOK);
    SetHelp(OxTranslate("<name>Style configuration</name> defines the look, the size and the colors of all "
                        "windows. They follow at once; Cancel takes the changes back."));
    style.SaveSettings(before);
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++)
        colors[i] = style.GetMainColor(i);
    OxDialogButtons::CreateOkCancel(*this);
}

bool OxBaseStyleConfiguration::Run()
{
    // Not done in the constructor, where the virtual call would miss an override in a derived
    // class. A second Run would add the controls again.
    AddContents();
    if (RunModal() == OxModalValue::OK) {
        OnAccept();
    } else if (hasChanged) {
        // LoadSettings just writes into the package, so LoadStyle has to follow before ShowStyle,
        // or the windows would keep the edited colours. hasChanged stays true, so Run returns true
        // here too.
        style.LoadSettings(before);
        LoadStyle();
        ShowStyle();
    }
    return hasChanged;
}

// Contents

void OxBaseStyleConfiguration::AddContents()
{
    const struct {
        const char *id, *text, *help;
        void (OxBaseStyleConfiguration::*onClick)(OxOnClickParams*);
    } buttons[] = {
        {"loaddef", "Load definition",
         "<name>Load definition button</name> loads style resource from a file.",
         &OxBaseStyleConfiguration::OnLoadDefinition},
        {"savedef", "Save definition",
         "<name>Save definition button</name> saves current style resource into a file.",
         &OxBaseStyleConfiguration::OnSaveDefinition},
    };
    auto* row = new OxLayoutBottom(this);
    for (const auto& [id, text, buttonHelp, onClick] : buttons) {
        auto* button = new OxButton(this, id, OxLabel(text), this, onClick);
        button->SetHelp(OxTranslate(buttonHelp));
        row->Add(button);
    }
    new OxLayoutOccupyBorder(this, 0, 0, 0, 6);
    AddColors(*this);
}

void OxBaseStyleConfiguration::AddColors(OxControl& panel)
{
    OxCreatePresetBar(panel, presets);
    new OxLayoutGrid(&panel, 4);
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++) {
        auto* button =
            new OxColorSelectButton(&panel, "maincoloreditor" + OxString::FromInt64(i), &colors[i]);
        button->SetHelp(
            OxTranslate("<name>Color button</name> shows a color editor to configure particular color."));
        button->minimalClientSize.y = 32;
        button->Set(OxControlFlag::EnableSaveState, false);
        button->OnNotify.AddHandler(this, &OxBaseStyleConfiguration::OnColorChange);
        panel.AddLabeledControl(OxLabel(ColorNames[i]), button);
    }
}

// Changes

// A package that can't be loaded leaves the look as it is.
void OxBaseStyleConfiguration::LoadStyle()
{
    // Without an earlier package to return to, Load doesn't throw but falls back on the embedded
    // one and leaves an error text, which ShowStyle then shows.
    OxGuard([&] { style.Load(OxWindows::Get()); });
}

void OxBaseStyleConfiguration::ShowStyle()
{
    hasChanged = true;
    OxWindows::Get()->ApplyStyle(&style);
    if (OxString error = style.TakeLoadError(); !error.IsEmpty())
        OxShowError(error, this);
}

void OxBaseStyleConfiguration::OnColorChange(OxOnNotifyParams*)
{
    style.SetMainColors(colors);
    LoadStyle();
    ShowStyle();
}

void OxBaseStyleConfiguration::OnLoadDefinition(OxOnClickParams*)
{
    DefinitionDialog dialog(OxFileDialog::Open, "Load style definition");
    if (dialog.RunModal(this) != OxModalValue::OK)
        return;
    bool isLoaded = OxGuard(false, [&] {
        // A failure while reading throws before the style's package is replaced. A bad definition
        // throws from Load, after that has put the earlier package back. Either way isLoaded is
        // false.
        OxStdFileStream file(dialog.GetFilePath(), OxStdFileStream::ForReading);
        style.LoadResourcePackage(file);
        style.Load(OxWindows::Get());
        return true;
    });
    if (!isLoaded) {
        style.TakeLoadError(); // it speaks of a style that was chosen by its name
        OxShowError(OxTranslate("Error loading specified style definition."), this);
        return;
    }
    // SetMainColors takes the whole array, so without this copy the next change of one colour
    // would bring back the old values of the others.
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++)
        colors[i] = style.GetMainColor(i);
    ShowStyle();
}

void OxBaseStyleConfiguration::OnSaveDefinition(OxOnClickParams*)
{
    DefinitionDialog dialog(OxFileDialog::Save, "Save style definition");
    if (dialog.RunModal(this) != OxModalValue::OK)
        return;
    OxReportErrors(this, [&] {
        // Built in memory first: if SaveResourcePackage throws, the chosen file hasn't been
        // touched.
        OxMemoryStream package;
        style.SaveResourcePackage(package);
        OxStdFileStream::Save(dialog.GetFilePath(), package);
    });
}

bool OxBaseStyleConfiguration::StorePresetElement(OxXMLItem& preset, int, OxControl*, bool)
{
    OxStylePreset::Store(preset, colors);
    return true;
}

bool OxBaseStyleConfiguration::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    OxStylePreset::Load(preset, colors);
    // The handler ignores its argument, so null will do. Going through it also sets hasChanged, so
    // Cancel takes back the colours of a preset as well.
    OnColorChange(nullptr);
    return true;
}

bool OxBaseStyleConfiguration::GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl*)
{
    content.Change().TakeImage(OxStylePreset::CreateImage(preset, ScaleX(24), ScaleY(24)));
    return true;
}
