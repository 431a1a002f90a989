#pragma once

namespace platform {

// Starts a program, searched for in the system's folders when its name has no '/'. The arguments begin with
// the program and end with null; the folder may be null. `result` is its exit code when it is waited for,
// else its process number. False when it can't be started.
bool StartProcess(const char* const* arguments, const char* folder, bool wait, int& result);

} // namespace platform
