#include "plugin/AudioPlugin.h"
#include "plugin/AutomationUpdateThread.h"

// Refresh of the controls

void OxAudioPlugin::NeedUpdateEditor(AutomationAdapter* group)
{
    std::atomic_ref(group->editorIsBehind).store(true);
    if (!editorIsBehind) // modulation comes here thousands of times a second, and writing is slow
        editorIsBehind = true;
}

void OxAudioPlugin::UpdateEditorParameters()
{
    if (!editorIsBehind.exchange(false))
        return;
    for (int i = 0; i < automationAdapters.GetCount(); i++)
        if (std::atomic_ref(automationAdapters[i]->editorIsBehind).exchange(false))
            OxGuard([&] { automationAdapters[i]->UpdateEditor(); });
}

void OxAudioPlugin::StartEditorUpdates()
{
    updateThread->SetPriority(OxThread::Lowest);
    updateThread->Start();
}

OxAutomationUpdateThread::OxAutomationUpdateThread(OxAudioPlugin& plugin) : plugin(plugin)
{
    refresh.AddHandler(this, &OxAutomationUpdateThread::OnUpdateRequest);
}

OxAutomationUpdateThread::~OxAutomationUpdateThread()
{
    Stop();
}

int OxAutomationUpdateThread::Run()
{
    while (!IsStopRequested()) {
        if (plugin.IsEditorBehind() && !refresh.IsPending())
            refresh.Post({});
        WaitForWakeUp(100);
    }
    return 0;
}

void OxAutomationUpdateThread::OnUpdateRequest(OxOnNotifyParams*)
{
    plugin.UpdateEditorParameters();
}

// The editor. Without a window system there is none, and everything else works.

bool OxAudioPlugin::CreateEditor()
{
    return false;
}

void OxAudioPlugin::DestroyEditor() {}
