#include "modulation/PresetSwitcher.h"

#include "core/Thread.h"
#include "hosts/HostedEditor.h"
#include "shapes/ShapeLibrary.h"

class OxPresetSwitcher::Thread : public OxThread {
public:
    ~Thread() override { Stop(); }

protected:
    int Run() override;
};

namespace {
constexpr int PollInterval = 30; // ms

OxLock lock; // of the list, and held while a preset is loaded
OxList<OxBorrowed<OxPresetSwitcher>> clients;
OxOwnedPointer<OxThread> thread; // while there are any
} // namespace

int OxPresetSwitcher::Thread::Run()
{
    // Made here, so that neither opening the plug-in nor a block that changes a shape waits for it.
    OxShapeLibrary::Get();
    while (!IsStopRequested()) {
        {
            OxLocker locker(lock);
            for (OxPresetSwitcher* client : clients) {
                if (!client->isPending)
                    continue;
                OxEditorAccess windowsHeld(0); // who has it may wait for the lock
                if (windowsHeld)
                    client->OnRequest.Call({});
            }
        }
        WaitForWakeUp(PollInterval);
    }
    return 0;
}

void OxPresetSwitcher::Start()
{
    OxLocker locker(lock);
    clients.Add(this);
    if (thread)
        return;
    thread.Set(new Thread);
    thread->Start();
}

int OxPresetSwitcher::TakeRequest()
{
    OxLocker locker(lock);
    isPending = false;
    return pendingOffset.exchange(0);
}

void OxPresetSwitcher::Stop()
{
    OxOwnedPointer<OxThread> last; // ends when the lock is free
    OxLocker locker(lock);
    int index = clients.IndexOf(this);
    if (index < 0)
        return;
    clients.RemoveAt(index);
    if (clients.IsEmpty())
        last = std::move(thread);
}
