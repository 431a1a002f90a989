/*
 * Builds the common frame of the editor and keeps it in step with the plug-in. Clicks go through
 * small handlers to the plug-in, while Update, called regularly, compares the state there with
 * what was last shown and refreshes just the parts that differ. So changes from elsewhere appear
 * the same way as those from the mouse. Update also drives a running gain measurement, which has
 * no timer of its own.
 */
#include "korvanta/Header.h"

#include "core/Format.h"
#include "core/Library.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Switcher.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"
#include "hosts/Product.h"
#include "korvanta/SettingsWindow.h"
#include "values/ValueList.h"

using Header = OxKorvantaAudioEffectPlugin::Header;

namespace {
constexpr int ButtonHeight = 24;

constexpr char SetHelp[] =
    "<name>Set button</name> uses AGC (automatic gain compensation) processor to calculate ideal output gain "
    "to make the output audio loudness equal to the input level. If AGC is turned on, you can turn it off "
    "afterwards. If AGC is turned off, clicking this button will temporarily enable it. To ensure correct "
    "results, you should feed the plug-in some \"universal\" signal, white noise in most cases. Note however "
    "that the resulting output gain will probably not fix all cases, and in many cases (e.g. tremolo) this "
    "is even not desired.";
constexpr char SwitchBackHelp[] = "<name>A/B button</name> switches between this slot and the one used "
                                  "before. You can close your eyes and compare without prejudice.";
constexpr char CopyHelp[] = "<name><img icon=clipboardcopy> button</name> copies the settings of this slot "
                            "to the clipboard, without the other slots and the upsampling.";
constexpr char PasteHelp[] =
    "<name><img icon=clipboardpaste> button</name> pastes settings from the clipboard into this slot.";

OxString GetDocumentation(const char* name)
{
    return OxGetModule()->LoadDocumentation(name);
}
} // namespace

Header::Header(OxKorvantaAudioEffectPlugin& plugin) : plugin(plugin), editor(*plugin.editor)
{
    CreateCaption();
    CreateColumn();
    // Needs the controls that both calls above create, and fills in the channel mode's label,
    // which is still empty.
    Update();
}

Header::~Header() = default;

// Caption

void Header::CreateCaption()
{
    editor.SetCaptionContent(OxContentDataRef::FromMarkup(
        OxFormat("<p singleline=1>{0} <normal>({1})").Arg(Product.name).Arg(Product.version).GetString()));
    editor.SetHelp(GetDocumentation(Product.name));

    channelMode = new OxCaptionButton(editor, "ChannelMode", OxLabel(""), GetDocumentation("FChannelMode"),
                                      this, &Header::OnChannelMode);
    channelMode->width = 36;
    auto* settings = new OxCaptionButton(editor, "settings", OxLabel("Settings"),
                                         GetDocumentation("FPluginSettings"), this, &Header::OnSettings);
    settings->separated = true;
    auto* random = new OxCaptionButton("random", OxLabel("Random"));
    random->helpText = GetDocumentation("FPluginRandom");
    random->separated = true;
    random->OnItem.AddHandler(this, &Header::OnRandom);
    editor.InsertCaptionButton(0, random);
}

// Ctrl varies the settings a little, Alt draws all anew without the help of presets, Shift goes back.
void Header::OnRandom(OxOnItemParams<OxCaptionButton*>*)
{
    uint8_t keys = editor.GetKeyState();
    // Comes first, so Shift goes back whatever other keys are held.
    if (keys & OxSystemEvent::Shift)
        return plugin.UndoRandomSettings();
    bool varies = keys & OxSystemEvent::Ctrl;
    // No key gives 1 and true, Ctrl 0.1 and false, Alt 1 and false. With Ctrl and Alt together,
    // Ctrl decides.
    plugin.RandomizeSettings(varies ? 0.1 : 1, !varies && !(keys & OxSystemEvent::Alt));
}

// Column at the right edge

void Header::CreateColumn()
{
    column = new OxContainer(&editor, "container");
    (new OxLayoutRight(&editor))->Add(column);
    // The column's layout was just added as the last one; this puts it ahead of those the editor
    // already has.
    editor.layouts.MoveItem(editor.layouts.GetCount() - 1, 0);

    upsampling = new OxSwitcher(column, "upsampling", &plugin.upsamplingValue);
    upsampling->SetControlType(OxControlType::Button);
    upsampling->SetButtonsVisible(false);
    upsampling->minimalClientSize.y = ButtonHeight;
    upsampling->SetHelp(GetDocumentation("FUpsampling"));
    upsampling->OnNotify.AddHandler(this, &Header::OnUpsampling);
    (new OxLayoutBottom(column))->Add(upsampling);

    // Has to come after the bottom layout: CreateButton and the slots go into the column's last
    // layout, which must be this one.
    new OxLayoutVertical(column);
    agc = CreateButton("AGC", OxContentDataRef::FromLabel("AGC"), GetDocumentation("FAGC"), &Header::OnAGC);
    agc->switchable = true;
    // The button works on the plug-in's own flag, so OnAGC finds the new state in it, and Update
    // can tell when it has changed elsewhere.
    agc->SetSwitchedState(&plugin.agcRequested);
    // The result of this call decides whether there is a Set button; where the output gain can't
    // be adjusted, it would have no use.
    if (plugin.AdjustOutputGain(1))
        CreateButton("SetAGC", OxLabel("Set"), OxTranslate(SetHelp), &Header::OnMeasureGain);

    slots =
        new OxSelector(column, "presets", new OxValueList(&plugin.selectedSlot, SlotNames, SlotCount), true);
    slots->SetSelected(&plugin.selectedSlot);
    slots->SetFont(OxStdFont::Bold);
    slots->vertical = true;
    slots->SetHelp(GetDocumentation("FAHPresets"));
    slots->OnNotify.AddHandler(this, &Header::OnSlot);
    column->layouts.GetLast()->Add(slots);

    CreateButton("AH", OxContentDataRef::FromLabel("A/B"), OxTranslate(SwitchBackHelp),
                 &Header::OnSwitchBack);
    CreateButton("Morph", OxContentDataRef::FromStdIcon(OxStdIcon::Arrow), GetDocumentation("FAHMorphing"),
                 &Header::OnMorph);
    CreateButton("copy", OxContentDataRef::FromStdIcon(OxStdIcon::ClipboardCopy), OxTranslate(CopyHelp),
                 &Header::OnCopy);
    CreateButton("paste", OxContentDataRef::FromStdIcon(OxStdIcon::ClipboardPaste), OxTranslate(PasteHelp),
                 &Header::OnPaste);
}

// Adds to whichever layout of the column is last, so the order of the calls is the order of the
// buttons.
OxButton* Header::CreateButton(const char* name, const OxContentDataRef& content, const OxString& help,
                               void (Header::*onClick)(OxOnClickParams*))
{
    auto* button = new OxButton(column, name, content, this, onClick);
    button->layoutRatio.y = 0;
    button->minimalClientSize.y = ButtonHeight;
    button->SetHelp(help);
    column->layouts.GetLast()->Add(button);
    return button;
}

// With Ctrl, Alt and Shift held: of all presets.
void Header::OnMeasureGain(OxOnClickParams*)
{
    constexpr int All = OxSystemEvent::Ctrl | OxSystemEvent::Alt | OxSystemEvent::Shift;
    // Comparing with All demands the three keys together; a plain test of the bits would accept a
    // single one of them.
    bool forAllPresets = (editor.GetKeyState() & All) == All;
    // With AGC on, its gain is there already and can be taken at once. Otherwise a measurement
    // begins, which lasts over many calls of Update.
    if (plugin.agcRequested && !forAllPresets)
        plugin.AdjustOutputGain(plugin.GetCompensationGain());
    else
        measurement.Set(new OxGainMeasurement(plugin, editor, forAllPresets));
}

void Header::ContinueMeasurement()
{
    if (!measurement)
        return;
    OxString error;
    try {
        if (measurement->Continue())
            return;
    } catch (const OxException& exception) {
        // Kept until the measurement is gone, so that its window and waiting cursor don't remain
        // while the message shows. An exception without a text ends the measurement quietly.
        error = exception.message;
    }
    measurement.Release();
    if (!error.IsEmpty())
        OxShowError(error, &editor);
}

void Header::Update()
{
    ContinueMeasurement();
    // The shown mode begins as -1, which is no mode, so the first call sets the label.
    if (shownChannelMode != plugin.requestedChannelMode) {
        shownChannelMode = plugin.requestedChannelMode;
        channelMode->content = OxContentDataRef::FromLabel(OxChannelModes[shownChannelMode].shortName);
        editor.UpdateLayout();
    }
    // The exchange stores the new slot and returns the old one: with 0 shown and 2 selected it
    // compares 0 with 2 and redraws, and the next call finds 2 and 2.
    if (std::exchange(shownSlot, plugin.selectedSlot) != plugin.selectedSlot)
        slots->Invalidate();
    bool compensates = plugin.agcRequested;
    if (std::exchange(showsCompensation, compensates) != compensates)
        agc->Invalidate();
    int factor = plugin.GetUpsamplingFactor();
    if (std::exchange(shownUpsampling, factor) != factor)
        upsampling->Actualise();
}
