/*
 * Builds the gallery sheet with the large editors: equalizer, ADSR and signal generator. The
 * editors work directly on data that somebody else holds, so most of the care here goes into
 * lifetimes. EqualizerPage owns its equalizer and connects it to a graph editor, a list of bands
 * and a row of controls for each band, while the ADSR shapes are static. FillEditors hands the
 * three page functions to AddColumns.
 */
#include "Sheets.h"

#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/ValueButton.h"
#include "gui/editors/ADSREditor.h"
#include "gui/editors/EqualizerEditor.h"
#include "gui/editors/SignalGeneratorEditor.h"
#include "gui/files/ItemClipboardButtons.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/ListBox.h"
#include "shapes/ADSR.h"
#include "values/UnitValues.h"

namespace {
// An equalizer with a list of its bands, and with controls of its own for each of them.
class EqualizerPage : public OxPanel {
public:
    explicit EqualizerPage(OxControl* parent)
        : OxPanel(parent, "page"), clipboard(*parent, equalizer,
                                             {.clipboardType = "Equalizer",
                                              .itemName = "the equalizer",
                                              .fileType = "Equalizer",
                                              .extensions = "oxeq",
                                              .loadTitle = "Load equalizer",
                                              .saveTitle = "Save equalizer"})
    {
        // The edges hold pointers to members of this page, so the numbers stay shared with the
        // equalizer for as long as the page lives.
        equalizer.highPassEdge.position = &lowest;
        equalizer.lowPassEdge.position = &highest;
        equalizer.bands[1].enabled = true;
        equalizer.bands[1].y = 20;
        equalizer.bands[4].type = 8; // a notch
        equalizer.bands[4].enabled = true;
        // Comes after the edges and bands have been set, so that it sees their final state.
        equalizer.Prepare(48000);
        clipboard.OnChange.AddHandler(this, &EqualizerPage::OnLoad);

        editor = new OxEqualizerEditor(this, equalizer, OxEditorMode::Sliders);
        editor->AddEdges();
        editor->shapeGraph.displayRange = 15;
        editor->shapeGraph.baseline = -15;
        editor->shapeGraph.bold = true;
        editor->bandGraph.immediateReporting = false;
        // Bands count from 0 in the code and from 1 on the screen: band 0 reads "Band 1", as in
        // the list.
        editor->bandGraph.pointText = [](int band) { return OxFormat("Band {0}").Arg(band + 1).GetString(); };
        editor->minimalClientSize = {400, 250};
        SetClientControl(editor);
        AddBands();
    }
    // Members are destroyed before the destructor of the base class runs, so children that lived
    // until then would refer to an equalizer that is already gone.
    ~EqualizerPage() override { DeleteChildren(); } // they edit the equalizer

private:
    void AddBands()
    {
        auto* row = new OxLayoutBottom(this);
        list = new OxListBox(this, "bands");
        list->OnDoubleClick.AddHandler(this, &EqualizerPage::OnBand);
        auto* controls = new OxContainer(this, "controls");
        new OxLayoutGrid(controls, 4);
        row->Add(list);
        row->Add(controls);
        // The items go in by band number, which lets OnBand use the selected index as the number
        // of the band.
        for (int i = 0; i < OxEqualizerBase::BandCount; i++)
            list->AddItem(
                new OxListBoxItem(OxContentDataRef::FromLabel("Band " + OxString::FromInt64(i + 1))));
        // Every band adds four controls, in the order On, Gain, frequency and Q. The grid was made
        // with 4, so each band fills one row, and one control more or less would shift all the
        // rows after it.
        for (int i = 0; i < OxEqualizerBase::BandCount; i++) {
            OxEqualizerBase::BandPoint& band = equalizer.bands[i];
            auto addSwitch = [&](const char* text) {
                auto* button = new OxButton(controls, OxString(), OxLabel(text));
                // layouts[0] is the grid created above, the first layout of this container.
                controls->layouts[0]->AddFromXml(button);
                return button;
            };
            auto addValue = [&](OxValue* value) {
                auto* control = new OxValueButton(controls, OxString(), value, true);
                controls->layouts[0]->AddFromXml(control);
                return control;
            };
            OxButton *enabled = addSwitch("On"), *gain = addSwitch("Gain");
            enabled->switchable = true;
            // The value writes straight to band.x through its pointer, so the editor has to be
            // connected to it to learn of changes.
            editor->ConnectValue(
                *addValue(new OxValueFrequencyLog(&band.x, OxEqualizerBase::MinX, OxEqualizerBase::MaxX)));
            editor->SetBandControls(i, {enabled, gain, addValue(new OxEqualizerBase::OxValueQ(band)), list});
        }
    }
    void OnBand(OxOnClickParams*) { editor->OpenBandWindow(list->GetSelected()); }
    // Loading replaces the equalizer's data from outside the editor, so those who listen for
    // changed bands are told here.
    void OnLoad(OxOnNotifyParams*) { equalizer.bandsChanged.Call({}); }

    // As 10^1.7 is 50.1 and 10^4.1 is 12589, the edges start at about 50 Hz and 12.6 kHz.
    double lowest = 1.7, highest = 4.1; // log10 of Hz
    // Must stay above clipboard, whose constructor takes this object: members are built in the
    // order of their declaration.
    OxEqualizerProcessor equalizer;
    OxItemClipboardButtons clipboard;
    OxEqualizerEditor* editor;
    OxListBox* list;
};

void FillEqualizer(OxPanel& panel)
{
    panel.SetClientControl(new EqualizerPage(&panel));
}

void FillADSR(OxPanel& panel)
{
    // Static, because the editors refer to them after this function has returned. Two editors
    // share stages.
    static OxADSR stages, drawn;
    drawn.CustomShape = true;
    stages.Update();
    // Called after CustomShape has been set, so that the update takes it into account.
    drawn.Update();
    auto* rows = new OxLayoutVertical(&panel);
    OxADSREditorOptions options;
    options.captionOwner = &panel;
    rows->Add(new OxADSREditor(&panel, "below", stages, OxEditorMode::Sliders, options));
    // Assigns a whole new set of options, which also puts captionOwner back to its default for the
    // two editors below.
    options = {.graphBeside = true, .onePerRow = true};
    for (OxADSR* adsr : {&stages, &drawn})
        rows->Add(new OxADSREditor(&panel, "beside", *adsr, OxEditorMode::Buttons, options));
}

void FillGenerator(OxPanel& panel)
{
    auto* rows = new OxLayoutVertical(&panel);
    rows->Add(new OxSignalGeneratorEditor(&panel, "generator"));
    rows->Add(new OxSignalGeneratorEditor(&panel, "pairs", nullptr, OxEditorMode::Buttons));
}
} // namespace

void FillEditors(OxPanel& sheet)
{
    AddColumns(sheet,
               {{"Equalizer", FillEqualizer}, {"ADSR", FillADSR}, {"Signal generator", FillGenerator}});
}
