/*
 * Shows a switch and three labelled controls for the length, type and phase of a tempo
 * synchronization. The switch gets a pointer to sync.Enabled, so sync must outlive the panel.
 */
#include "plugin/editors/SynchronizationPanel.h"

#include "gui/controls/EnableButton.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"
#include "plugin/midi/AudioPluginHostSync.h"

OxSynchronizationPanel::OxSynchronizationPanel(OxControl* parent, OxAudioPluginHostSync& sync)
    : OxPanel(parent, "Sync", "Synchronization", OxCaptionType::Normal,
              "<name>Synchronization panel</name> contains parameters for to-host synchronization.")
{
    enable = new OxEnableButton(*this, &sync.Enabled);
    for (OxParameterInfo* info : {sync.Length, sync.Type, sync.Phase}) {
        bool hasLabel;
        OxControl* control = OxCreateParameterControl(*this, *info, OxEditorMode::Sliders, hasLabel);
        AddLabeledControl(OxContentDataRef::FromLabel(info->Name), control);
        // These descriptors carry their host parameter themselves, so no lookup by index is
        // needed.
        OxBindControlToParameter(*control, info->CustomParameter);
        // Kept so that Actualise can refresh them together.
        rows.Add(control);
    }
}

void OxSynchronizationPanel::Actualise()
{
    enable->Actualise();
    ActualiseControls(rows);
}
