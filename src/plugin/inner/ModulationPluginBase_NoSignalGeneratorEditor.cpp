/*
 * Holds the part of the oscillator plug-in that deals with controls. CreateEditor remembers the
 * area and adds two buttons to the synchronisation group; one opens the MIDI reset settings in a
 * window, the other copies the synchronised speed to the rate. One window is kept at a time, and
 * DestroyEditor lets go of it together with the area.
 */
#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "plugin/editors/MIDIResetProcessorEditor.h"
#include "plugin/inner/ModulationPluginBase_NoSignalGenerator.h"

OxModulationPluginBase_NoSignalGenerator::~OxModulationPluginBase_NoSignalGenerator() = default;

void OxModulationPluginBase_NoSignalGenerator::CreateEditor(const OxPluginEditorAreas& areas)
{
    editor = areas.user;
    // SyncIndex is the first of the three synchronisation parameters. If it has no group control,
    // the editor goes without the buttons.
    if (OxControl* group = parameters.Descriptors[SyncIndex].GroupControls[0])
        AddSyncButtons(*group);
}

void OxModulationPluginBase_NoSignalGenerator::AddSyncButtons(OxControl& group)
{
    new OxCaptionButton(
        group, "MIDIReset", OxContentDataRef::FromText(OxTranslate("MIDI reset")),
        OxTranslate("<name>MIDI reset button</name> displays settings for MIDI reset feature, "
                    "which can reset the LFO based on incoming MIDI notes."),
        this, &OxModulationPluginBase_NoSignalGenerator::OnMIDIResetClicked);

    // Both the caption and the help text take the parameter's own name, so they follow it if it is
    // renamed.
    const OxString& rate = GetRate().Name;
    new OxCaptionButton(
        group, "SetAsRate", OxContentDataRef::FromText("Set " + rate),
        OxFormat(
            OxTranslate("<name>Set {0} button</name> sets the <reference>{0}</reference> parameter used when "
                        "sync is disabled according to current sync speed. This is useful when you want to "
                        "leave the oscillator unsynchronized, but start with the present speed."))
            .Arg(rate),
        this, &OxModulationPluginBase_NoSignalGenerator::OnSetRateClicked);
}

void OxModulationPluginBase_NoSignalGenerator::DestroyEditor()
{
    window.Release();
    editor = nullptr;
}

void OxModulationPluginBase_NoSignalGenerator::ShowSettings()
{
    if (window)
        window->Actualise();
}

void OxModulationPluginBase_NoSignalGenerator::ShowWindow(OxControl* newWindow)
{
    // The pointer is set first, so the window before is replaced by the time the new one shows. An
    // editor must be open, as the window is shown over it.
    window.Set(newWindow);
    window->ShowModalAsync(editor);
}

int OxModulationPluginBase_NoSignalGenerator::GetArrangement() const
{
    // Read through the reference, since the host side may share its own state. The mode is null
    // after a reset of that state, and sliders are used then.
    const int* mode = parameters.ProcessingStateRef->editorMode;
    return mode ? *mode : OxEditorMode::Sliders;
}

void OxModulationPluginBase_NoSignalGenerator::OnMIDIResetClicked(OxOnItemParams<OxCaptionButton*>*)
{
    ShowWindow(new OxMIDIResetProcessorEditor(nullptr, MIDIReset, GetArrangement()));
}
