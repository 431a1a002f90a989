#include "gui/editors/EqualizerEditor.h"

#include "core/Format.h"
#include "gui/editors/EqBandWindow.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

using Equalizer = OxEqualizerBase;

// Listening

void OxAutoListenGraph::Paint(OxGraphEditor& editor, OxDrawer&)
{
    if (equalizer.listenAtFrequency)
        editor.SetMouseLabel(FormatFrequency(equalizer.listenFrequency) + "\n" +
                             FormatFrequencyAsNote(equalizer.listenFrequency));
}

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
    ListenAt(editor, mouse);
    return true;
}

// The higher the mouse, the wider the band.
void OxAutoListenGraph::ListenAt(OxGraphEditor& editor, Point mouse)
{
    auto clamp = [](double position) { return std::clamp(position, 0.0, 1.0); };
    double x = clamp(editor.GetScaleX(0, 1).ToValue(mouse.x));
    equalizer.listenFrequency = std::pow(10, Equalizer::MinX + (Equalizer::MaxX - Equalizer::MinX) * x);
    equalizer.listenQ = clamp(editor.GetScaleY(0, 1).ToValue(mouse.y));
    equalizer.Update();
    editor.Invalidate();
}

// Editor

OxEqualizerEditor::OxEqualizerEditor(OxControl* parent, OxEqualizerProcessor& equalizer, int arrangement)
    : OxGraphEditor(parent, "EqEditor"), equalizer(equalizer), arrangement(arrangement), bandGraph(equalizer),
      listenGraph(equalizer), shapeGraph(equalizer), areasGraph(equalizer.areas),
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
    equalizer.bandsChanged.AddHandler(this, &OxEqualizerEditor::OnBandsChanged);
}

void OxEqualizerEditor::OnBandsChanged(OxOnNotifyParams*)
{
    Invalidate();
    if (bandWindow)
        bandWindow->Actualise();
}

void OxEqualizerEditor::OnBandSettings(OxOnItemParams<int>* params)
{
    auto* window = new OxEqBandWindow(equalizer, params->item, arrangement);
    window->OnNotify.AddHandler(this, &OxEqualizerEditor::OnBandsChanged);
    bandWindow.Set(window);
    window->ShowModalAsync(this);
}
