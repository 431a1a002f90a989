/*
 * Edits one band of an equalizer in place: the controls are bound to the variables of the band
 * itself, so there is no copy to confirm or discard. The constructor builds the type buttons, the
 * general values and the harmonics in turn. Changes made with them end in Changed, which limits
 * the values, updates the equalizer and tells the listeners. Actualise goes the other way, from
 * the band to the controls, and needs those of the first two parts to exist. The curves on the
 * type buttons come from a free function that the equalizer's editor uses for its lists too.
 */
#include "gui/editors/EqBandWindow.h"

#include "dsp/FilterResponse.h"
#include "graphics/Drawer.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/ValueRows.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "values/ValueList.h"

#include <algorithm>

namespace {
// The order of a band is an index into these names, so their sequence is fixed: entry n means 12 *
// (n + 1) dB/oct, e.g. 3 is 48 dB/oct. The length of the array is also the number of choices in
// the switcher.
constexpr const char* OrderNames[] = {"12 dB/oct", "24 dB/oct", "36 dB/oct", "48 dB/oct",  "60 dB/oct",
                                      "72 dB/oct", "84 dB/oct", "96 dB/oct", "108 dB/oct", "120 dB/oct"};

OxValue* MakeGain(OxRelaxed<double>& variable)
{
    // OnInvert relies on limits that are symmetric around 0: the negative of an allowed gain is
    // then allowed as well.
    auto* value = new OxValueNumber<double>(&variable, -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain);
    value->format = "{+0.2} dB";
    value->defaultValue = 0;
    return value;
}

// The content leaves room for the picture at the left.
class TypeButton : public OxButton {
public:
    using OxButton::OxButton;

    // The button paints itself first, as the curve has to lie on top of its background. The
    // picture is centred vertically: 16 pixels in a client area of 24 start 4 below its top.
    void Paint(OxDrawer& drawer) override
    {
        OxButton::Paint(drawer);
        OxRectangle area = GetClientRect();
        int left = area.x1 + drawer.GetMetric(OxStdMetric::XBorderInContent);
        int width = ScaleX(28), height = ScaleY(16), top = area.y1 + (area.GetHeight() - height) / 2;
        // The right and bottom edges belong to a rectangle, hence the - 1: a picture 28 wide that
        // starts at 10 ends at 37.
        OxRectangle picture = {left, top, left + width - 1, top + height - 1};
        // An antialiased line spreads beyond its points, which reach to the outermost pixels, so
        // it is cut off at the picture.
        OxClipRestorer clip(drawer, picture);
        drawer.PolyLineAntialiased(OxGetFilterTypeCurve(switchedValue, picture),
                                   drawer.GetColor(OxStdColor::Text), OxColorOp::Alphablend);
    }
};
} // namespace

// Gives one point for each pixel column, from a filter that is designed just for the picture. The
// settings and the sample rate of an equalizer play no part. An area without width gives an empty
// list.
OxList<OxDrawer::SmoothPoint> OxGetFilterTypeCurve(int type, const OxRectangle& area)
{
    // 632 Hz is the geometric middle of 20 Hz and 20 kHz, so the bend or peak sits in the centre
    // of the picture. The rate keeps 20 kHz far below its half, 96 kHz. The boost is less than the
    // range, which leaves space above a peak.
    constexpr double SampleRate = 192000, Frequency = 632, Boost = 12, Range = 20; // dB
    OxAudioFilters::Filter<double> filter;
    filter.Design(type, Boost, Frequency, SampleRate, 1);
    OxList<OxDrawer::SmoothPoint> curve;
    int width = area.GetWidth(), height = area.GetHeight();
    for (int x = 0; x < width; x++) {
        // Equal steps in x are equal ratios of frequency. The 0.5 takes the middle of the column:
        // with a width of 28, column 0 is at about 22.6 Hz and column 27 at about 17.7 kHz.
        OxFilterResponse response(20 * std::pow(1000, (x + 0.5) / width), SampleRate);
        response.Add(&filter, 1);
        // A notch can fall towards minus infinity, which would give a point that can't be drawn.
        double level = std::clamp(response.GetDecibels(), -Range, Range);
        // +20 dB is the top row and -20 dB the bottom one. With a height of 16, 12 dB gives 15 *
        // (0.5 - 0.3) = 3 rows below the top, and the last 0.5 moves the point to the middle of
        // the pixel.
        curve.Add({area.x1 + x + 0.5, area.y1 + (height - 1) * (0.5 - 0.5 * level / Range) + 0.5});
    }
    return curve;
}

// The index must be that of an existing band; it isn't checked here, and only the caption counts
// from 1. The equalizer has to outlive the window, which keeps references to it and to the band,
// and ends an edit in its destructor.
OxEqBandWindow::OxEqBandWindow(OxEqualizerBase& equalizer, int index, int arrangement)
    : OxWindow(nullptr, "EqBandSettings", OxFormat(OxTranslate("Band {0} settings")).Arg(index + 1)),
      equalizer(equalizer), arrangement(arrangement), band(equalizer.bands[index]),
      clipboard(*this, band,
                {.clipboardType = "EqBand",
                 .itemName = "the band",
                 .fileType = "Equalizer band",
                 .extensions = "oxeqb"})
{
    SetHelp(OxTranslate("<name>Band settings</name> window contains settings for the particular band and can "
                        "be displayed by right-clicking on a band or from a band list (if provided)."));
    // What the clipboard buttons put into the band takes the same way as an edit by hand, so it is
    // clamped before the equalizer uses it.
    clipboard.OnChange.AddHandler(this, &OxEqBandWindow::OnEdit);
    CreateTypes();
    CreateSettings();
    CreateHarmonics();
    OxDialogButtons::CreateClose(*this).button->SetFocus(); // the types would take Return
    // Comes last, because it uses the type buttons and the pointers q, gain and order, which have
    // no value before CreateSettings.
    Actualise();
}

OxPanel* OxEqBandWindow::CreatePanel(const char* id, const char* caption, const char* help)
{
    auto* panel = new OxPanel(this, id, caption, OxCaptionType::Small, help);
    (new OxLayoutTop(this))->Add(panel);
    return panel;
}

// Types

void OxEqBandWindow::CreateTypes()
{
    auto* panel = new OxPanel(this, "bandtype");
    panel->SetHelp(OxTranslate(
        "<name>Filter type</name> is chosen by these buttons. A double-click also closes the window."));
    (new OxLayoutTop(this))->Add(panel);
    // Buttons are added in the order of the types, so that types[type] is the button of that type.
    // Actualise depends on this.
    for (int type = 0; type < TypeCount; type++) {
        // Type 0 has to start a row, since the button below goes into the last layout of the
        // panel.
        if (OxEqualizerBase::StartsTypeRow(type))
            new OxLayoutTop(panel);
        auto* button = new TypeButton(panel, OxString::FromInt64(type), OxContentDataRef());
        button->switchedValue = type;
        button->Set(OxControlFlag::UseParentHelp);
        button->switchable = true;
        // All the buttons share the variable of the band's type, and each stands for its
        // switchedValue. OnType therefore has nothing to store and just calls Changed.
        button->SetGroupValue(&band.type.GetVariable());
        button->OnNotify.AddHandler(this, &OxEqBandWindow::OnType);
        button->OnDoubleClick.AddHandler(this, &OxEqBandWindow::OnTypeDoubleClick);
        panel->layouts.GetLast()->Add(button);
        types.Add(button);
    }
}

// Shows the state of the band without changing it, so it can be called after changes from anywhere
// and doesn't set off another one.
void OxEqBandWindow::Actualise()
{
    for (int type = 0; type < TypeCount; type++) {
        // The empty first cell, 32 wide, keeps the text clear of the curve, which is 28 wide. The
        // names are made anew each time because they depend on the order: order 1, shown as 24
        // dB/oct, is passed as 2.
        OxContentDataRef content = OxContentDataRef::FromMarkup(
            "<tr height=16><td width=32><td valign=center autosize=1 padding=0><b>" +
            OxEqualizerBase::FormatFilterTypeName(type, band.order + 1, "</b><p><i>"));
        content.Change().alignment = OxAlignment::Left;
        types[type]->SetContent(content);
    }
    // Controls without a meaning for the chosen type are disabled, but the band keeps their values
    // for when the type changes again.
    q->SetEnabled(OxEqualizerBase::HasQ(band.type));
    gain->SetEnabled(OxEqualizerBase::HasGain(band.type));
    order->SetEnabled(OxEqualizerBase::HasOrder(band.type));
    ActualiseControls(values);
    Invalidate();
}

// Settings

OxControlValue* OxEqBandWindow::AddValue(OxPanel& panel, const char* id, const char* label, OxValue* value,
                                         const char* help)
{
    // The begin and end events enclose the notifications between them, so that a drag with many
    // steps counts as one edit. Being in values is what gets the control refreshed by Actualise.
    OxControlValue* control = OxAddValueControl(panel, arrangement, OxLabel(label), id, value, true);
    control->SetHelp(OxTranslate(help));
    control->OnEditBegin.AddHandler(this, &OxEqBandWindow::OnEditBegin);
    control->OnNotify.AddHandler(this, &OxEqBandWindow::OnEdit);
    control->OnEditEnd.AddHandler(this, &OxEqBandWindow::OnEditEnd);
    values.Add(control);
    return control;
}

void OxEqBandWindow::CreateSettings()
{
    OxPanel* panel =
        CreatePanel("settings", "General",
                    "<name>General panel</name> contains standard filter settings such as frequency or Q.");
    new OxCaptionButton(
        *panel, "InvertGain", OxLabel("Invert gain"),
        OxTranslate("<name>Invert gain</name> inverts the gain of the band, e.g. makes -6dB from +6dB."),
        this, &OxEqBandWindow::OnInvert);
    new OxLayoutGrid(panel, arrangement == OxEditorMode::Sliders ? 2 : 4);
    // The variable holds the power of ten, not the frequency: 3 is 1000 Hz. The limits are such
    // powers too.
    AddValue(*panel, "freq", "Frequency",
             new OxValueFrequencyLog(&band.x, OxEqualizerBase::MinX, OxEqualizerBase::MaxX),
             "<name>Frequency</name> defines band central frequency, which has different meaning depending "
             "on the filter type.");
    q = AddValue(*panel, "Q", "Q", new OxEqualizerBase::OxValueQ(band),
                 "<name>Q</name> defines bandwidth. The higher it is, the narrower is the band.");
    gain = AddValue(*panel, "Gain", "Gain", MakeGain(band.y),
                    "<name>Gain</name> defines how the particular frequencies are amplified or attenuated. "
                    "This parameter is used only by peak and shelf filters.");
    // Isn't made by AddValue, so its handler and its place in values are set by hand below. A
    // choice is complete at once and needs no begin and end.
    auto* switcher = new OxSwitcher(
        panel, "Order", new OxValueList(&band.order, OrderNames, (int)std::size(OrderNames)), true);
    switcher->SetHelp(OxTranslate("<name>Order</name> can potentially duplicate some of the filters creating "
                                  "steeper ones. By default, the order is 12 dB/oct using 2-pole filters. By "
                                  "specifying 24 dB/oct the plug-in uses 4-pole filters instead etc."));
    switcher->OnNotify.AddHandler(this, &OxEqBandWindow::OnEdit);
    panel->AddLabeledControl(OxLabel("Order"), switcher);
    values.Add(switcher);
    order = switcher;
}

void OxEqBandWindow::CreateHarmonics()
{
    OxPanel* panel = CreatePanel("Harmonics", "Harmonics",
                                 "<name>Harmonics panel</name> contains parameters of harmonics - cloned "
                                 "bands created at defined higher frequencies. This is often useful to "
                                 "remove natural noises, which usually bring some harmonics with them etc.");
    // The button gets the variable itself, which leaves OnLinear only the call of Changed.
    new OxCaptionButton(
        *panel, "Linear", OxLabel("Linear"),
        OxTranslate(
            "<name>Linear</name> places the harmonics at equal distances instead of equal intervals."),
        this, &OxEqBandWindow::OnLinear, &band.harmonicsLinear.GetVariable());
    new OxLayoutGrid(panel, arrangement == OxEditorMode::Sliders ? 2 : 4);
    // The range goes from -100% to 100%, with the neutral 0 in the middle as default.
    auto* depth = new OxValuePercents(&band.harmonicsDepth, -1, 1);
    depth->defaultValue = 0;
    AddValue(*panel, "Depth", "Depth", depth,
             "<name>Depth</name> defines the gain of each harmonic compared with the one before.");
    // 12 semitones are an octave, which doubles the frequency; the maximum of 48 is four octaves,
    // a factor of 16.
    auto* semitones = new OxValueNumber<double>(&band.harmonicsSemitones, 1, 48);
    semitones->format = "{0.2}";
    semitones->defaultValue = 12;
    AddValue(*panel, "Semitones", "Semitones", semitones,
             "<name>Semitones</name> defines the interval between the harmonics.");
    // The default equals the maximum, so the count limits nothing until the user lowers it.
    auto* count = new OxValueNumber<int>(&band.harmonicsMaxCount, 1, OxEqualizerBase::HarmonicCount);
    count->defaultValue = OxEqualizerBase::HarmonicCount;
    AddValue(*panel, "maxcount", "Maximal count", count,
             "<name>Maximal count</name> defines how many harmonics there are at most.");
    auto* row = new OxLayoutTop(panel);
    for (int i = 0; i < OxEqualizerBase::HarmonicCount; i++) {
        auto* box = new OxCheckBox(panel, OxString::FromInt64(i), OxLabel(""), &band.harmonicOn[i]);
        box->SetHelp(OxTranslate("<name>Harmonics boxes</name> switch the single harmonics on or off."));
        // The boxes share one help text, and the flag on the first alone keeps it from being
        // repeated for each of them.
        box->Set(OxControlFlag::InHelp, i == 0);
        box->OnNotify.AddHandler(this, &OxEqBandWindow::OnEdit);
        row->Add(box);
    }
}

// Changes

void OxEqBandWindow::Changed()
{
    // The order counts: the equalizer must be updated from values within their limits, and
    // listeners must find it up to date when they are told.
    band.Clamp();
    equalizer.Update();
    equalizer.Edited.Call({});
    PostNotify(); // whose handler shows it here as well
}

// Turns 6 dB into -6 dB, whatever the type, so the sign also changes in a band whose type makes no
// use of the gain.
void OxEqBandWindow::OnInvert(OxOnItemParams<OxCaptionButton*>*)
{
    band.y = 0 - band.y; // never -0
    Changed();
}
