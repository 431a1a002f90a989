#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/editors/SignalGeneratorEditor.h"
#include "plugin/editors/MIDIResetProcessorEditor.h"
#include "plugin/inner/ModulationPluginBaseSyncSimple.h"

OxModulationPluginBaseSyncSimple::~OxModulationPluginBaseSyncSimple() = default;

void OxModulationPluginBaseSyncSimple::CreateEditor(const OxPluginEditorAreas& areas)
{
    editor = areas.user;
    if (OxControl* group = parameters.Descriptors[SyncIndex].GroupControls[0])
        AddSyncButtons(*group);
    SignalEditor = new OxSignalGeneratorEditor(editor, "signaleditor", &Generator, GetArrangement(), true);
    SignalEditor->SetHelp(OxTranslate("<name>Signal graph</name> defines low frequency oscillator shape."));
    editor->SetClientControl(SignalEditor);
}

void OxModulationPluginBaseSyncSimple::AddSyncButtons(OxControl& group)
{
    new OxCaptionButton(
        group, "MIDIReset", OxContentDataRef::FromText(OxTranslate("MIDI reset")),
        OxTranslate("<name>MIDI reset button</name> displays settings for MIDI reset feature, "
                    "which can reset the LFO based on incoming MIDI notes."),
        this, &OxModulationPluginBaseSyncSimple::OnMIDIResetClicked);

    const OxString& rate = GetRate().Name;
    new OxCaptionButton(
        group, "SetAsRate", OxContentDataRef::FromText("Set " + rate),
        OxFormat(
            OxTranslate("<name>Set {0} button</name> sets the <reference>{0}</reference> parameter used when "
                        "sync is disabled according to current sync speed. This is useful when you want to "
                        "leave the oscillator unsynchronized, but start with the present speed."))
            .Arg(rate),
        this, &OxModulationPluginBaseSyncSimple::OnSetRateClicked);
}

void OxModulationPluginBaseSyncSimple::DestroyEditor()
{
    window.Release();
    editor = SignalEditor = nullptr;
}

void OxModulationPluginBaseSyncSimple::ShowSettings()
{
    if (window)
        window->Actualise();
}

void OxModulationPluginBaseSyncSimple::ShowWindow(OxControl* newWindow)
{
    window.Set(newWindow);
    window->ShowModalAsync(editor);
}

int OxModulationPluginBaseSyncSimple::GetArrangement() const
{
    const int* mode = parameters.ProcessingStateRef->editorMode;
    return mode ? *mode : OxEditorMode::Sliders;
}

void OxModulationPluginBaseSyncSimple::OnMIDIResetClicked(OxOnItemParams<OxCaptionButton*>*)
{
    ShowWindow(new OxMIDIResetProcessorEditor(nullptr, MIDIReset, GetArrangement()));
}
