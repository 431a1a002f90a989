/*
 * Builds two sibling containers in the editor, a simple view and a full editor that is left empty
 * for its owner to fill, and shows one of them at a time. The flag adapter.ActivePresets.Edit
 * decides which: both edit buttons are tied to it and lead to Show(), which reads it, rebuilds
 * picture and knobs and lends the meters to the adapter. The constructor makes no knobs, so Show()
 * has to follow it. From then on ShowMultiParameters() refreshes the values through the controls
 * array, which CreateKnobs() fills by the Index of each multiparameter.
 */
#include "modulation/editors/ActivePresetsView.h"

#include "core/Format.h"
#include "core/Library.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/ColorBox.h"
#include "gui/controls/Rotator.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Static.h"
#include "gui/graphs/PeakMeter.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"

#include <algorithm>
#include <cmath>

static OxContentDataRef MakeEditLabel()
{
    return OxContentDataRef::FromTextAndIcon(OxTranslate("Edit"), OxStdIcon::Process);
}

// The parts take their sides in the order of these calls: the list and then the picture on the
// left, the meters on the right. The knobs come last, as the client control, and get the space
// that remains.
OxActivePresetsView::OxActivePresetsView(Adapter& adapter, OxControl& editor)
    : adapter(adapter), editor(editor), simpleView(new OxContainer(&editor, "ActivePresets")),
      fullEditor(new OxContainer(&editor, "ActivePresetsEditor"))
{
    auto* layout = new OxLayoutSwitch(&editor);
    layout->Add(simpleView);
    layout->Add(fullEditor);
    new OxCaptionButton(editor, "EditButton", MakeEditLabel(),
                        OxGetModule()->LoadDocumentation("FActivePresets"), this,
                        &OxActivePresetsView::OnEdit, &adapter.ActivePresets.Edit);
    CreateList();
    CreateImage();
    CreateMeters();
    knobs = new OxContainer(simpleView, "Editors");
    simpleView->SetClientControl(knobs);
}

// Show() may have lent the meters to the adapter, which mustn't keep a pointer to a control that
// goes away with the editor.
OxActivePresetsView::~OxActivePresetsView()
{
    adapter.SetMeters(nullptr);
}

void OxActivePresetsView::CreateList()
{
    new OxLayoutOccupyBorder(simpleView, 10, 10, 10, 10);
    auto* column = new OxLayoutLeft(simpleView);
    auto* edit = new OxButton(simpleView, "Edit", MakeEditLabel(), this, &OxActivePresetsView::OnEditClick);
    edit->switchable = true;
    edit->SetSwitchedState(&adapter.ActivePresets.Edit);
    edit->layoutRatio.y = 0;
    column->Add(edit);
    auto* selector = new OxSelector(simpleView, "Selector");
    // The selection is tied to Current, an index into Entries, so the items have to be added in
    // the order of the entries and without gaps.
    for (const auto& preset : adapter.ActivePresets.Entries)
        selector->AddItem(OxContentDataRef::FromMarkup("<center>" + preset.name));
    selector->SetSelected(&adapter.ActivePresets.Current);
    selector->SetFont(OxStdFont::Bold);
    selector->vertical = true;
    selector->minimalClientSize.x = 100;
    selector->layoutRatio.x = 0;
    selector->OnNotify.AddHandler(this, &OxActivePresetsView::OnSelected);
    column->Add(selector);
    list = selector;
}

void OxActivePresetsView::CreateImage()
{
    imageBox = new OxColorBox(simpleView, "ImageBg");
    imageBox->color = OxColor::FromRGB(0, 0, 0);
    image = new OxStatic(imageBox, "Image", OxContentDataRef());
    imageBox->SetClientControl(image);
    (new OxLayoutLeft(simpleView))->Add(imageBox);
}

void OxActivePresetsView::CreateMeters()
{
    meters = new OxPeakMeter(simpleView, "Meters");
    meters->layoutRatio.x = 0;
    (new OxLayoutRight(simpleView))->Add(meters);
    bool showsReduction =
        adapter.GetEffect()->parameters.Flags & OxPluginParameterTable::ReportsGainReduction;
    // Gain reduction has an axis of its own, with a mark at -20 dB, so it stands apart from the
    // level meters. Without it, a second level axis ends the row instead.
    if (showsReduction) {
        meters->CreateAxisdBLogarithmic({-20});
        meters->CreateGainReductionMeter("R", -20);
        meters->CreateSpacer();
    }
    meters->CreateAxisdB();
    meters->CreatePeakMeter(OxLevelMeters::Input, "In");
    meters->CreateSpacer();
    // More input names than one bus has channels means that there is a side-chain. With 2 channels
    // per bus, 4 names add the meter and 2 names don't.
    if (adapter.GetInputChannelNames().GetCount() > adapter.GetChannelsPerBus()) {
        meters->CreatePeakMeter(OxLevelMeters::SideChain, "Side");
        meters->CreateSpacer();
    }
    meters->CreatePeakMeter(OxLevelMeters::Output, "Out");
    if (!showsReduction)
        meters->CreateAxisdB(true);
    InitProcessing();
}

void OxActivePresetsView::InitProcessing()
{
    meters->SetProcessing(adapter.GetInputChannelCount(), adapter.SampleRate);
}

void OxActivePresetsView::OnSelected(OxOnNotifyParams*)
{
    adapter.LoadActivePreset();
}

// The knobs are made anew whenever the simple view is shown, so names and groups that were edited
// in the full editor appear on the way back. The pause spans the whole exchange, so that the
// layout isn't computed for each step of it.
void OxActivePresetsView::Show()
{
    bool isSimple = !adapter.ActivePresets.Edit;
    {
        OxControl::LayoutPause pause(editor);
        simpleView->SetVisible(isSimple);
        fullEditor->SetVisible(!isSimple);
        if (isSimple) {
            ShowImage();
            CreateKnobs();
        }
    }
    // While the full editor is shown, the adapter gets null and has no hidden meters to feed.
    adapter.SetMeters(isSimple ? meters : nullptr);
    list->Invalidate();
    // The two views differ in size. This has to wait until the pause above has ended and the new
    // contents count.
    editor.ResetMinimalSize();
}

void OxActivePresetsView::ShowImage()
{
    const OxBitmap& picture = adapter.ActivePresets.Image;
    // An empty picture hides the box too, otherwise its black background would remain. The content
    // refers to the bitmap in the adapter by its address.
    imageBox->SetVisible(picture.GetWidth() > 0 && picture.GetHeight() > 0);
    image->SetContent(OxContentDataRef::FromImage(&picture));
}

// Knobs

void OxActivePresetsView::CreateKnobs()
{
    // The pointers go before the controls they refer to, so that ShowMultiParameters() never finds
    // a deleted one. They also stay null when the method returns early because nothing is named.
    std::fill(std::begin(controls), std::end(controls), nullptr);
    knobs->DeleteChildren();
    OxList<OxBorrowed<OxMultiParameter>> shown;
    // A name that begins with an asterisk counts as hidden, like an empty one.
    for (OxMultiParameter& multiParameter : adapter.MultiParameters)
        if (!multiParameter.Name.IsEmpty() && !multiParameter.Name.StartsWith("*"))
            shown.Add(&multiParameter);
    if (shown.IsEmpty()) {
        auto* text =
            new OxStatic(knobs, "NoEditor",
                         OxContentDataRef::FromMarkup(OxTranslate(
                             "<l1>No editor available</l1><p>There are no named multiparameters, therefore "
                             "there are no controls here.<p>Switch to the edit mode to define some.")));
        text->layoutRatio = {0, 0};
        text->layoutPlacement = OxAlignment::Center;
        knobs->SetClientControl(text);
        return;
    }
    // Brings the members of a group together, whatever the case of its name, and keeps their order
    // within it. Groups "Tone", "" and "tone" become "", "Tone", "tone": the first has no panel,
    // the others share the one called "Tone".
    std::stable_sort(shown.begin(), shown.end(), [](OxMultiParameter* a, OxMultiParameter* b) {
        return a->Group.CompareNoCase(b->Group) < 0;
    });

    // Makes the grid about square, counted over all groups together: 3 controls give ceil(1.73) =
    // 2 columns, so without groups there are rows of 2 and 1.
    int columns = (int)std::ceil(std::sqrt(shown.GetCount()));
    OxControl* group = knobs;
    OxControl* row = nullptr;
    OxString groupName;
    new OxLayoutVertical(knobs);
    for (OxMultiParameter* multiParameter : shown) {
        if (!multiParameter->Group.EqualsNoCase(groupName)) {
            groupName = multiParameter->Group;
            // Null only before the first control of all, so the spacer separates groups and never
            // comes first.
            if (row)
                knobs->layouts[0]->Add(new OxSpacer(knobs, "spacer", {8, 8}));
            group = new OxPanel(knobs, groupName);
            group->SetCaption(groupName, OxCaptionType::Small);
            group->SetCaptionButtons(0);
            knobs->layouts[0]->Add(group);
            new OxLayoutVertical(group);
            row = nullptr;
        }
        if (!multiParameter->Info.IsEmpty())
            group->SetCaptionButtons(OxControl::CaptionHelp);
        // CreateSwitch() and CreateKnob() must each add exactly one child to the row, because the
        // number of children tells when it is full. A new group has no row yet and starts one
        // here.
        if (!row || row->GetChildren().GetCount() == columns) {
            row = new OxContainer(group, OxString());
            group->layouts[0]->Add(row);
            new OxLayoutHorizontal(row);
        }
        if (multiParameter->IsSwitch())
            CreateSwitch(*row, *multiParameter);
        else
            CreateKnob(*row, *multiParameter);
    }
}

void OxActivePresetsView::CreateSwitch(OxControl& row, OxMultiParameter& multiParameter)
{
    auto* cell = new OxContainer(&row, multiParameter.Name);
    row.layouts[0]->Add(cell);
    auto* button = new OxButton(cell, multiParameter.Name, OxContentDataRef::FromText(multiParameter.Name));
    button->OnClick.AddHandler(&multiParameter, &OxMultiParameter::OnButton);
    button->switchable = true;
    // Sets the state just once. The button isn't tied to the multiparameter, so
    // ShowMultiParameters() has to set it again after a change.
    button->SetSwitched(multiParameter.IsOn());
    button->minimalClientSize = {120, 80};
    button->layoutRatio = {0, 0};
    button->layoutPlacement = OxAlignment::Center;
    button->SetHelp(multiParameter.Info);
    cell->SetClientControl(button);
    controls[multiParameter.Index] = button;
}

void OxActivePresetsView::CreateKnob(OxControl& row, OxMultiParameter& multiParameter)
{
    auto* cell = new OxContainer(&row, multiParameter.Name);
    row.layouts[0]->Add(cell);
    // The cell takes its share of the row, while this inner container keeps label and knob close
    // together in the middle of it.
    auto* middle = new OxContainer(cell, multiParameter.Name);
    middle->layoutRatio = {0, 0};
    middle->layoutPlacement = OxAlignment::Center;
    cell->SetClientControl(middle);
    new OxLayoutVertical(middle);
    auto* label =
        new OxStatic(middle, "Label", OxContentDataRef::FromText(multiParameter.Name, OxTextFlags::Center));
    label->layoutRatio = {0, 0};
    label->layoutPlacement = OxAlignment::Center;
    middle->layouts[0]->Add(label);
    auto* knob =
        new OxRotator(middle, multiParameter.Name, OxCreateParameterValue(multiParameter.Value), true);
    knob->OnNotify.AddHandler(&multiParameter, &OxMultiParameter::OnKnob);
    OxBindControlToParameter(*knob, multiParameter.Value.CustomParameter);
    knob->SetHelp(multiParameter.Info);
    middle->layouts[0]->Add(knob);
    controls[multiParameter.Index] = knob;
}

void OxActivePresetsView::ShowMultiParameters()
{
    for (OxMultiParameter& multiParameter : adapter.MultiParameters) {
        OxControl* control = controls[multiParameter.Index];
        // A switch has to be told its state, whereas a knob reads its value itself. For a null
        // entry the cast gives null as well, and the second test skips it.
        if (auto* button = dynamic_cast<OxButton*>(control))
            button->SetSwitched(multiParameter.IsOn());
        else if (control)
            control->Actualise();
    }
}
