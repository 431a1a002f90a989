/*
 * Lets the user choose style, zoom and main colors, and shows the result on the windows while the
 * dialog is still open. The controls write straight into chosenStyle, zoomX, zoomY and colors.
 * OnChange gathers these into settings, and Apply loads the style from them and has the windows
 * follow; a new zoom first waits for a timer. The settings found at the start are kept in before,
 * and Finish applies them again when the dialog is cancelled after a change.
 */
#include "gui/styles/StyleConfiguration.h"

#include "graphics/ColorPresets.h"
#include "gui/Panel.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Static.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/presets/PresetBar.h"
#include "gui/styles/ColorSelectButton.h"
#include "gui/windows/Windows.h"

namespace {
// These give the 13 sizes of OxPictureScales, 0.8 to 2. A zoom between them would have no pictures
// drawn for it.
constexpr double ZoomStep = 0.1, SmallestZoom = 0.8, LargestZoom = 2;
// AddColors takes the label of main color i from position i, so there must be a name for each of
// the MainColorCount colors, in their order.
constexpr const char* ColorNames[] = {"General control background", "Control title background",
                                      "Background of editors", "Highlight of selectors"};
} // namespace

// A package that isn't among the names selects the first one. Members are initialized in the order
// of their declaration, so names has to be declared before chosenStyle, which searches it.
OxStyleConfiguration::OxStyleConfiguration(OxControl* owner, OxTexturedStyle& style)
    : OxWindow(owner, "OxBaseStyleConfiguration", OxTranslate("Style configuration")), style(style),
      names(style.GetStyleNames()), chosenStyle(std::max(names.FindSorted(style.GetPackageName()), 0)),
      zoomX(style.GetZoomX()), zoomY(style.GetZoomY()), presets(this, "oxbasestyleconfiguration")
{
    Set(OxControlFlag::SaveOnlyOnOK);
    SetHelp(OxTranslate("<name>Style configuration</name> defines the look, the size and the colors of all "
                        "windows. They follow at once; Cancel takes the changes back."));
    style.SaveSettings(before);
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++)
        colors[i] = style.GetMainColor(i);

    OxDialogButtons::CreateOkCancel(*this);
    OxLayoutVertical& rows = *new OxLayoutVertical(this);
    auto* warning = new OxStaticMultiLine(
        this, "warning",
        OxTranslate("When you select a different style, the size of most controls will change. However some "
                    "of the properties cannot be adjusted correctly, so the style will be fully updated "
                    "after you restart the application."));
    warning->layoutRatio = {100, 0};
    rows.Add(warning);

    OxControl* panel = AddPanel(rows, "stylepanel", "Available styles");
    auto* styles = new OxSwitcher(panel, "styles", new OxValueList(&chosenStyle, names), true);
    styles->SetHelp(OxTranslate("<name>Style</name> selects the look of the editor."));
    styles->OnNotify.AddHandler(this, &OxStyleConfiguration::OnChange);
    panel->AddLabeledControl(OxLabel("Style"), styles);

    AddSizes(*AddPanel(rows, "size", "Size"));
    panel = AddPanel(rows, "colors", "Color settings");
    OxCreatePresetBar(*panel, presets);
    AddColors(*panel);
}

OxControl* OxStyleConfiguration::AddPanel(OxLayout& layout, const OxString& id, const char* caption)
{
    auto* panel = new OxPanel(this, id, caption, OxCaptionType::Normal);
    panel->layoutRatio.y = 0;
    layout.Add(panel);
    return panel;
}

void OxStyleConfiguration::AddSizes(OxControl& panel)
{
    const struct {
        const char *label, *id;
        double& zoom;
        const char* help;
    } sizes[] = {{"X", "resizex", zoomX, "<name>X</name> defines the width of all controls."},
                 {"Y", "resizey", zoomY, "<name>Y</name> defines the height of all controls."}};
    // The table is local, but zoom is a reference in it, so the address below is that of zoomX or
    // zoomY and stays valid after this method returns.
    for (const auto& [label, id, zoom, sizeHelp] : sizes) {
        auto* value = new OxValueStepPercents(&zoom, ZoomStep, SmallestZoom, LargestZoom);
        auto* tracker = new OxTracker(&panel, id, value, true);
        tracker->SetHelp(OxTranslate(sizeHelp));
        tracker->OnNotify.AddHandler(this, &OxStyleConfiguration::OnZoom);
        panel.AddLabeledControl(OxLabel(label), tracker);
    }
}

void OxStyleConfiguration::AddColors(OxControl& panel)
{
    new OxLayoutGrid(&panel, 4);
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++) {
        // The button is bound to the element of colors, which thus has the new color by the time
        // OnChange reads it.
        auto* button =
            new OxColorSelectButton(&panel, "maincoloreditor" + OxString::FromInt64(i), &colors[i]);
        button->SetHelp(
            OxTranslate("<name>Color button</name> shows a color editor to configure particular color."));
        button->minimalClientSize.y = 32;
        button->Set(OxControlFlag::EnableSaveState, false);
        button->OnNotify.AddHandler(this, &OxStyleConfiguration::OnChange);
        panel.AddLabeledControl(OxLabel(ColorNames[i]), button);
    }
}

// A package that can't be loaded leaves the look as it is.
void OxStyleConfiguration::Apply(const OxXMLItem& settings)
{
    OxWindows* windows = OxWindows::Get();
    style.LoadSettings(settings);
    OxGuard([&] { style.Load(windows); });
    // The style may still have its former package after a failed load, so the selection is read
    // back from it. The next OnChange then names the package that is really in use.
    chosenStyle = std::max(names.FindSorted(style.GetPackageName()), 0);
    // Set even when loading failed, because the settings were handed over already and Cancel has
    // to take them back.
    hasChanged = true;
    windows->ApplyStyle(&style);
    // Asked for last, so that the message appears when the windows have already been brought up to
    // date.
    if (OxString error = style.TakeLoadError(); !error.IsEmpty())
        OxShowError(error, this);
}

void OxStyleConfiguration::OnChange(OxOnNotifyParams*)
{
    // All settings are written whichever control has changed, so one handler serves the style, the
    // colors, the zoom and the presets.
    OxXMLItem settings;
    settings.SetAttribute("Style", names[chosenStyle]);
    settings.SetAttribute("ResizeX", zoomX);
    settings.SetAttribute("ResizeY", zoomY);
    for (int i = 0; i < OxBaseStyle::MainColorCount; i++)
        settings.SetAttribute("maincolor" + OxString::FromInt64(i), colors[i].ToText());
    Apply(settings);
}

// The sliders would move away from the mouse, so the new size waits until it is chosen.
void OxStyleConfiguration::OnZoom(OxOnNotifyParams*)
{
    SetTimer(500);
}

void OxStyleConfiguration::OnTimer()
{
    // While the button is down the timer is left running and the question is asked again at its
    // next tick. Once it is up, the timer is stopped first, so the zoom is applied once.
    if (GetKeyState() & OxSystemEvent::LeftButton)
        return;
    KillTimer();
    OnChange(nullptr);
}

void OxStyleConfiguration::Finish(bool accepts)
{
    // OK doesn't wait for the timer but applies a pending zoom now. On Cancel a pending zoom has
    // not reached the style yet, so hasChanged alone tells whether there is anything to take back.
    if (accepts && Is(OxControlFlag::TimerRunning))
        OnTimer(); // the size that was chosen last
    else if (!accepts && hasChanged)
        Apply(before);
}

bool OxStyleConfiguration::StorePresetElement(OxXMLItem& preset, int, OxControl*, bool)
{
    OxStylePreset::Store(preset, colors);
    return true;
}

bool OxStyleConfiguration::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    // A preset holds just the colors. The style and zoom that OnChange sends with them are those
    // already chosen.
    OxStylePreset::Load(preset, colors);
    OnChange(nullptr);
    return true;
}

bool OxStyleConfiguration::GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl*)
{
    content.Change().TakeImage(OxStylePreset::CreateImage(preset, ScaleX(24), ScaleY(24)));
    return true;
}
