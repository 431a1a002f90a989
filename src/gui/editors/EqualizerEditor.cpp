/*
 * Joins the graphs of an equalizer in one editor and keeps the windows and controls around it in
 * step. Edits come from the dragged points, from the window of a band or from controls that the
 * owner has connected. They all end in OnBandsChanged, which only refreshes what is shown. OnEdit
 * updates the equalizer and tells its listeners before that, for the sources that don't do so
 * themselves. Listening to a narrow band under the mouse is a graph of its own, with its state in
 * the equalizer.
 */
#include "gui/editors/EqualizerEditor.h"

#include "core/Format.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/editors/EqBandWindow.h"
#include "gui/lists/ListBox.h"
#include "gui/styles/Style.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

using Equalizer = OxEqualizerBase;

// The caller takes over the bitmap. Its transparent ground has the colour of the line, so that the
// soft edges of the line don't mix with another colour.
static OxBitmap* DrawType(int type, OxColor color, int width, int height)
{
    auto* picture = new OxBitmap(width, height, true);
    picture->Fill(color.WithAlpha(0));
    OxDrawerToOxBitmap(picture).PolyLineAntialiased(OxGetFilterTypeCurve(type, {0, 0, width - 1, height - 1}),
                                                    color, OxColorOp::Overlay);
    return picture;
}

// Listening

void OxAutoListenGraph::Paint(OxGraphEditor& editor, OxDrawer&)
{
    if (equalizer.listenAtFrequency)
        editor.SetMouseLabel(FormatFrequency(equalizer.listenFrequency) + "\n" +
                             FormatFrequencyAsNote(equalizer.listenFrequency));
}

// Listening starts with a press inside the plot and lasts until the button is released or the
// mouse is lost. Between these, only moves are taken; other events are left to others by returning
// false.
bool OxAutoListenGraph::ProcessEvent(OxGraphEditor& editor, const OxSystemEvent& event, Point mouse)
{
    if (event.type == OxSystemEvent::LeftButtonDown) {
        bool wants = equalizer.autoListenEnabled || event.Has(OxSystemEvent::Shift);
        if (!wants || !editor.GetPlot().Contains(mouse.x, mouse.y))
            return false;
        equalizer.listenAtFrequency = true;
    } else if (!equalizer.listenAtFrequency) {
        return false;
    } else if (event.type == OxSystemEvent::LeftButtonUp || event.type == OxSystemEvent::MouseLeave ||
               event.type == OxSystemEvent::Hidden) { // or another window took the mouse
        equalizer.listenAtFrequency = false;
    } else if (event.type != OxSystemEvent::MouseMove) {
        return false;
    }
    // Also needed when listening ends, because the update in it is what passes the cleared flag on
    // to the equalizer.
    ListenAt(editor, mouse);
    return true;
}

// The higher the mouse, the wider the band.
void OxAutoListenGraph::ListenAt(OxGraphEditor& editor, Point mouse)
{
    // During a drag the mouse can leave the plot, and the values then stay at its edge.
    auto clamp = [](double position) { return std::clamp(position, 0.0, 1.0); };
    double x = clamp(editor.GetScaleX(0, 1).ToValue(mouse.x));
    // Interpolates the exponents, so half the width is the geometric middle: between 10 Hz and
    // 1000 Hz it would be 100 Hz.
    equalizer.listenFrequency = std::pow(10, Equalizer::MinX + (Equalizer::MaxX - Equalizer::MinX) * x);
    equalizer.listenQ = clamp(editor.GetScaleY(0, 1).ToValue(mouse.y));
    equalizer.Update();
    editor.Invalidate();
}

// Editor

OxEqualizerEditor::OxEqualizerEditor(OxControl* parent, OxEqualizerProcessor& equalizer, int arrangement)
    : OxGraphEditor(parent, "EqEditor"), bandGraph(equalizer), shapeGraph(equalizer), equalizer(equalizer),
      arrangement(arrangement), listenGraph(equalizer), areasGraph(equalizer.areas),
      frequencies(Equalizer::MinX, Equalizer::MaxX), gains(-Equalizer::MaxGain, Equalizer::MaxGain, 6, true)
{
    AddGraph(&bandGraph);
    AddGraph(&listenGraph);
    AddGraph(&shapeGraph);
    AddGraph(&areasGraph);
    axisX.format = GraphAxisFrequencyLogText;
    axisX.renderer = &frequencies;
    axisY.format = GraphAxisDBText;
    axisY.renderer = &gains;
    SetHelp(OxTranslate(
        "<name>Equalizer shape graph</name> defines the frequency response. Drag the points of the bands to "
        "edit it. Double-click a point to enable or disable its band, or an empty place to switch on a band "
        "there. Click a point with the right mouse button for all settings of the band."));
    bandGraph.OnEdit.AddHandler(this, &OxEqualizerEditor::OnBandEdit);
    bandGraph.OnSettings.AddHandler(this, &OxEqualizerEditor::OnBandSettings);
    // Whatever raises this event gets the same refresh as an edit made here.
    equalizer.bandsChanged.AddHandler(this, &OxEqualizerEditor::OnBandsChanged);
}

// Must neither update the equalizer nor report an edit: the window of a band has done both before
// its notification arrives here. The parameter isn't used, so callers may pass null.
void OxEqualizerEditor::OnBandsChanged(OxOnNotifyParams*)
{
    Invalidate();
    if (bandWindow)
        bandWindow->Actualise();
    ActualiseControls(values);
    for (int i = 0; i < Equalizer::BandCount; i++)
        RefreshBandControl(i);
}

void OxEqualizerEditor::OpenBandWindow(int band)
{
    auto* window = new OxEqBandWindow(equalizer, band, arrangement);
    window->OnNotify.AddHandler(this, &OxEqualizerEditor::OnBandsChanged);
    // Stored before it is shown, so that OnBandsChanged finds the window from its first change on.
    bandWindow.Set(window);
    window->ShowModalAsync(this);
}

// Controls of the owner

void OxEqualizerEditor::AddEdges()
{
    // An edge has to be bound before this call to get a line. A second call would add the lines
    // again.
    for (Equalizer::Edge* edge : {&equalizer.highPassEdge, &equalizer.lowPassEdge}) {
        if (!edge->position)
            continue;
        edges.Add(new OxLineGraphVerticalLogFrequency(edge->position));
        edges.GetLast()->OnChange.AddHandler(this, &OxEqualizerEditor::OnEdit);
        AddGraph(edges.GetLast());
    }
}

// Meant for one call per band, as another would add the handlers to the same controls again. The
// gain button only shows a state here; its clicks aren't handled.
void OxEqualizerEditor::SetBandControls(int band, const BandControls& controls)
{
    bandControls[band] = controls;
    if (controls.enabled) {
        controls.enabled->SetSwitchedState(&equalizer.bands[band].enabled);
        controls.enabled->OnNotify.AddHandler(this, &OxEqualizerEditor::OnEdit);
    }
    if (controls.q)
        ConnectValue(*controls.q);
    RefreshBandControl(band);
}

void OxEqualizerEditor::ConnectValue(OxControlValue& control)
{
    control.OnEditBegin.AddHandler(this, &OxEqualizerEditor::OnEditBegin);
    control.OnNotify.AddHandler(this, &OxEqualizerEditor::OnEdit);
    control.OnEditEnd.AddHandler(this, &OxEqualizerEditor::OnEditEnd);
    values.Add(&control);
}

// The picture in the list follows the type even while the band is off. The gain and Q controls
// then keep their last state, and catch up when the band is switched on, as that leads here again.
void OxEqualizerEditor::RefreshBandControl(int index)
{
    const Equalizer::BandPoint& band = equalizer.bands[index];
    const BandControls& controls = bandControls[index];
    if (controls.list) {
        OxColor color = GetStyle().GetColor(OxStdColor::Text, controls.list, StateEnabled);
        // The list needs an item for the index of each band that names it. The new picture is
        // handed over to that item.
        controls.list->GetItem(index)->content.Change().TakeImage(
            DrawType(band.type, color, ScaleX(28), ScaleY(16)));
        controls.list->Actualise();
    }
    if (controls.enabled)
        controls.enabled->Invalidate(); // shows the variable itself
    if (!band.enabled)
        return;
    if (controls.gain)
        controls.gain->SetSwitched(Equalizer::HasGain(band.type));
    if (controls.q)
        controls.q->SetEnabled(Equalizer::HasQ(band.type));
}

void OxEqualizerEditor::OnEdit(OxOnNotifyParams*)
{
    // The update comes first, so that the listeners of Edited and the refresh below meet the new
    // state.
    equalizer.Update();
    equalizer.Edited.Call({});
    OnBandsChanged(nullptr);
}
