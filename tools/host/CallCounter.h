#pragma once

#include <string>

// Counts what a processing thread must not do: take or give back memory, and call the system.
namespace CallCounter {

void Start(); // for the calling thread
void Stop();

void Reset();
int GetMemoryCalls();
int GetSystemCalls();        // at most one is counted between Start and Stop
std::string GetSystemCall(); // the last one's number; empty when there was none
bool HasOnlyWaited();        // for a lock that another thread held, which may be by chance
bool CountsMemory();
bool CountsSystemCalls();

} // namespace CallCounter
