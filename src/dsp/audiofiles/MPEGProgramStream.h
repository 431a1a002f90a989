#pragma once

#include "core/MemoryStream.h"

// Collects the first audio stream (0xC0) of an MPEG-1 or MPEG-2 program stream; empty when there is none.
void ReadProgramStreamAudio(OxStream& stream, OxMemoryStream& audio);
