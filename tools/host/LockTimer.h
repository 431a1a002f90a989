#pragma once

// How long other threads hold the locks for which a processing thread may have to wait. Counted is the
// holder's processor time, so that other programs don't matter.
namespace LockTimer {

void Watch();             // from now on the calling thread is one that must not wait
double TakeLongestHold(); // milliseconds, since the last call
bool Works();

} // namespace LockTimer
