#pragma once

#include "host/WaveFile.h"

// Four bars of saw chords over a beat: bright, so that a filter has something to do.
Sound MakeDemoSound();
