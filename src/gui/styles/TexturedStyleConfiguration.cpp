/*
 * Builds the window's contents and applies what the user picks in it. The style switcher and the
 * two zoom trackers are bound to chosenStyle, zoomX and zoomY, and their handlers pass these
 * fields on to the style as settings. A new style is loaded at once, whereas a new zoom goes
 * through a timer that waits until the left mouse button is up. Accepting the window handles a
 * zoom whose timer is still running.
 */
#include "gui/styles/TexturedStyleConfiguration.h"

#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutClient.h"

namespace {
constexpr double ZoomStep = 0.1, SmallestZoom = 0.8, LargestZoom = 2;
} // namespace

// FindSorted gives a negative index for a name that isn't in the list; it is raised to 0, so the
// switcher starts on the first entry. The search needs names to be filled already, which holds
// because names is declared before chosenStyle.
OxTexturedStyleConfiguration::OxTexturedStyleConfiguration(OxControl* owner, OxTexturedStyle& style)
    : OxBaseStyleConfiguration(owner, style), style(style), names(style.GetStyleNames()),
      chosenStyle(std::max(names.FindSorted(style.GetPackageName()), 0)), zoomX(style.GetZoomX()),
      zoomY(style.GetZoomY())
{
}

void OxTexturedStyleConfiguration::AddContents()
{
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
    styles->OnNotify.AddHandler(this, &OxTexturedStyleConfiguration::OnStyleOrSizeChange);
    panel->AddLabeledControl(OxLabel("Style"), styles);

    AddSizes(*AddPanel(rows, "size", "Size"));
    AddColors(*AddPanel(rows, "colors", "Color settings"));
}

OxControl* OxTexturedStyleConfiguration::AddPanel(OxLayout& layout, const OxString& id, const char* caption)
{
    auto* panel = new OxPanel(this, id, caption, OxCaptionType::Normal);
    panel->layoutRatio.y = 0;
    layout.Add(panel);
    return panel;
}

void OxTexturedStyleConfiguration::AddSizes(OxControl& panel)
{
    const struct {
        const char *label, *id;
        double& zoom;
        const char* help;
    } sizes[] = {{"X", "resizex", zoomX, "<name>X</name> defines the width of all controls."},
                 {"Y", "resizey", zoomY, "<name>Y</name> defines the height of all controls."}};
    // zoom refers to the member itself, so &zoom is the address of zoomX or zoomY and stays valid
    // after the table is gone.
    for (const auto& [label, id, zoom, sizeHelp] : sizes) {
        auto* value = new OxValueStepPercents(&zoom, ZoomStep, SmallestZoom, LargestZoom);
        auto* tracker = new OxTracker(&panel, id, value, true);
        tracker->SetHelp(OxTranslate(sizeHelp));
        tracker->OnNotify.AddHandler(this, &OxTexturedStyleConfiguration::OnZoom);
        panel.AddLabeledControl(OxLabel(label), tracker);
    }
}

void OxTexturedStyleConfiguration::OnStyleOrSizeChange(OxOnNotifyParams*)
{
    OxXMLItem settings;
    style.SaveSettings(settings); // the colours stay
    settings.SetAttribute("Style", names[chosenStyle]);
    settings.SetAttribute("ResizeX", zoomX);
    settings.SetAttribute("ResizeY", zoomY);
    style.LoadSettings(settings);
    LoadStyle();
    // LoadSettings falls back to another package when the chosen one can't be loaded, so the index
    // is taken again from the package now in use.
    chosenStyle = std::max(names.FindSorted(style.GetPackageName()), 0);
    ShowStyle();
}

// The sliders would move away from the mouse, so the new size waits until it is chosen.
void OxTexturedStyleConfiguration::OnZoom(OxOnNotifyParams*)
{
    SetTimer(500);
}

void OxTexturedStyleConfiguration::OnTimer()
{
    // Returning before KillTimer leaves the timer running, so the button is looked at again on the
    // next tick.
    if (GetKeyState() & OxSystemEvent::LeftButton)
        return;
    KillTimer();
    OnStyleOrSizeChange(nullptr);
}

void OxTexturedStyleConfiguration::OnAccept()
{
    if (Is(OxControlFlag::TimerRunning))
        OnTimer(); // the size that was chosen last
}
