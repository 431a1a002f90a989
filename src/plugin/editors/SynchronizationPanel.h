#pragma once

#include "gui/Panel.h"

class OxAudioPluginHostSync;
class OxEnableButton;

// How an oscillator runs at the host's tempo. OnNotify tells when that is switched on or off.
class OxSynchronizationPanel : public OxPanel {
public:
    OxSynchronizationPanel(OxControl* parent, OxAudioPluginHostSync& sync);
    void Actualise() override;

private:
    OxEnableButton* enable;
    OxControlList rows;
};
