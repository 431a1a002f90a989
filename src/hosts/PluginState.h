#pragma once

#include "core/ByteBuffer.h"

class OxAudioPlugin;

// The document that hosts keep in their projects, compressed.
OxByteBufferRef OxSavePluginState(OxAudioPlugin& plugin); // throws
// What can't be read changes nothing.
void OxLoadPluginState(OxAudioPlugin& plugin, const void* data, int size);
