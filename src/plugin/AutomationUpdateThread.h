#pragma once

#include "core/Thread.h"

class OxAudioPlugin;

// Parameters change on any thread, their controls on the GUI thread only: ten times a second this one asks it
// to catch up.
class OxAutomationUpdateThread : public OxEventTarget, public OxThread {
public:
    explicit OxAutomationUpdateThread(OxAudioPlugin& plugin);
    ~OxAutomationUpdateThread() override;

protected:
    int Run() override;

private:
    void OnUpdateRequest(OxOnNotifyParams* params);

    OxAudioPlugin& plugin;
    OxOnNotify refresh;
};
