#pragma once

#include "core/String.h"

#include <functional>

class OxControl;

// Does a job in a thread of its own while the user waits before a window that can cancel it. False when he
// has, or when the owner went; what the job throws is thrown again. The job touches no controls, and ends
// soon after its thread is asked to stop.
bool OxWaitFor(OxControl* owner, const OxString& text, const std::function<void()>& job);
