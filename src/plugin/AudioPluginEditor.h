#pragma once

#include "gui/Control.h"
#include "plugin/AudioPlugin.h"

// The window of a plug-in's own. Hosts show it in theirs.
class OxAudioPlugin::OxEditor : public OxControl {
public:
    OxEditor(const OxString& name, OxAudioPlugin& plugin);

    void ArrangeChildren() override;
    void OnSizeChanged(Point newSize) override; // so does the host's window
    void OnTimer() override;

private:
    OxAudioPlugin& plugin;
};
