/*
 * Adds a button to each filter stage, a button for the follower equalizer and a set of level
 * meters to the editor that the base class builds. The base editor has to exist first, because the
 * buttons sit on its group controls. A click returns to the plug-in, which opens a window working
 * on its own objects, so changes there reach the running effect. The meter graph is also known to
 * the metering code and has to be detached before the controls go.
 */
#include "core/Format.h"
#include "effect/ZarvexAudioEffectPlugin.h"
#include "effect/editors/FilterFollowMIDIProcessorEditor.h"
#include "gui/CaptionButton.h"
#include "gui/Window.h"
#include "gui/controls/EnableButton.h"
#include "gui/editors/EqualizerEditor.h"
#include "gui/graphs/PeakMeter.h"

namespace {
// Works on the plug-in's own equalizer and enable flag instead of copies, so it must not outlive
// the plug-in.
class FollowerEqWindow : public OxWindow {
public:
    FollowerEqWindow(OxEqualizerProcessor& equalizer, const OxValueBinding<bool>& enabled, int arrangement)
        : OxWindow(nullptr, "FollowerEqSettings", OxTranslate("Follower equalizer"))
    {
        enable = new OxEnableButton(
            *this, enabled,
            OxTranslate("<name><img icon=enable> button</name> enables or disables the follower equalizer. "
                        "It is disabled by default to lower CPU consumption."),
            "Enabled");
        auto* editor = new OxEqualizerEditor(this, equalizer, arrangement);
        editor->minimalClientSize = {500, 300};
        SetClientControl(editor);
    }

    // Passes the refresh on to the button, which shows a flag that lives outside this window.
    void Actualise() override { enable->Actualise(); }

private:
    OxEnableButton* enable;
};
} // namespace

void ZarvexAudioEffectPlugin::CreateEditor(const OxPluginEditorAreas& areas)
{
    OxModulationPluginBaseSyncSimple::CreateEditor(areas);
    for (FilterStage& stage : stages) {
        auto* button = new OxCaptionButton(
            *stage.Infos[FilterStage::Enable].GroupControls[0], "MIDIFollow",
            OxContentDataRef::FromText(OxTranslate("MIDI follow")),
            OxTranslate(
                "<name>MIDI follow button</name> shows MIDI follow settings, which you can use to make the "
                "filter listen to input MIDI notes and adjust frequency accordingly."),
            this, &ZarvexAudioEffectPlugin::OnMIDIFollowClicked);
        // The click handler gets just the button, so the button carries the index of its stage: 0
        // for stages[0], 1 for stages[1].
        button->tags.SetNumber(0, &stage - stages);
    }
    new OxCaptionButton(
        *infos[Follower].GroupControls[0], "FollowerEq", OxContentDataRef::FromText(OxTranslate("Equalizer")),
        OxTranslate(
            "<name>Equalizer button</name> shows level follower input equalizer, which you can use to "
            "preprocess the follower signal and for example to make it react to bass spectrum only."),
        this, &ZarvexAudioEffectPlugin::OnFollowerEqClicked);
    CreateMeters(*areas.right);
}

void ZarvexAudioEffectPlugin::CreateMeters(OxControl& area)
{
    shownMeters = new OxPeakMeter(&area, "Meters");
    area.SetClientControl(shownMeters);
    shownMeters->CreateAxisdB();
    shownMeters->CreatePeakMeter(OxLevelMeters::Input, "In");
    shownMeters->CreateSpacer();
    shownMeters->CreatePeakMeter(OxLevelMeters::SideChain, "Side");
    shownMeters->CreateSpacer();
    shownMeters->CreatePeakMeter(OxLevelMeters::Output, "Out");
    InitProcessingGUI();
    SetMeters(shownMeters);
}

void ZarvexAudioEffectPlugin::InitProcessingGUI()
{
    // Without an open editor there is no graph to inform; CreateMeters calls this once it has made
    // one.
    if (shownMeters)
        shownMeters->SetProcessing(ChannelCount, SampleRate);
}

void ZarvexAudioEffectPlugin::DestroyEditor()
{
    // Detached before the base class takes the controls down, so that the metering isn't left with
    // a graph that is gone.
    SetMeters(nullptr);
    shownMeters = nullptr;
    OxModulationPluginBaseSyncSimple::DestroyEditor();
}

void ZarvexAudioEffectPlugin::OnMIDIFollowClicked(OxOnItemParams<OxCaptionButton*>* params)
{
    FilterStage& stage = stages[params->item->tags.GetNumber(0)];
    ShowWindow(new OxFilterFollowMIDIProcessorEditor(stage.FollowMIDI, GetArrangement()));
}

void ZarvexAudioEffectPlugin::OnFollowerEqClicked(OxOnItemParams<OxCaptionButton*>*)
{
    ShowWindow(new FollowerEqWindow(followerEq, &followerEqEnabled, GetArrangement()));
}
