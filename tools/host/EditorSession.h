#pragma once

#include "host/Host.h"
#include "host/WaveFile.h"

// Shows the plug-in's editor until the user closes it, while the sound plays through the plug-in again and
// again.
void RunEditor(Host& host, const Sound& sound, int block); // throws std::runtime_error
