#pragma once

#include "host/Host.h"
#include "host/WaveFile.h"

// Runs a sound through a plug-in. What that delays is made up for, and what it still plays behind the end is
// kept.
Sound Render(Host& host, const Sound& sound, int block);
