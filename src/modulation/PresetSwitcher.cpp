#include "modulation/PresetSwitcher.h"

OxPresetSwitcher::~OxPresetSwitcher()
{
    RequestStop();
    requested.Unlock();
    Stop();
}

void OxPresetSwitcher::Request(int offset)
{
    pendingOffset += offset;
    requested.Unlock();
}

int OxPresetSwitcher::Run()
{
    for (;;) {
        requested.Lock(OxSynchronizer::Forever);
        if (IsStopRequested())
            return 0;
        if (int offset = pendingOffset.exchange(0))
            OnRequest.Call({{}, offset});
    }
}
