#pragma once

#include "core/ByteBuffer.h"

#include <functional>

class OxAudioPlugin;
class OxStoreContext;

// The document that hosts keep in their projects, compressed. `storeMore` may add to what the plug-in stores.
using OxStoreMore = std::function<void(const OxStoreContext&)>;
OxByteBufferRef OxSavePluginState(OxAudioPlugin& plugin, const OxStoreMore& storeMore = {}); // throws
// What can't be read changes nothing.
void OxLoadPluginState(OxAudioPlugin& plugin, const void* data, int size, const OxStoreMore& storeMore = {});
