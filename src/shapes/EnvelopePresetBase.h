#pragma once

#include "core/Lock.h"
#include "presets/PresetManager.h"
#include "shapes/Envelope.h"

// An owner of presets that hold an envelope. They have no names.
class OxEnvelopePresetBase : public OxPresetBase {
public:
    virtual ~OxEnvelopePresetBase() = default;
    virtual OxEnvelope& GetEnvelope() = 0;
    virtual OxSynchronizer* GetLock() { return nullptr; } // guards the envelope
    virtual void OnPresetLoaded() {}

    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);
};
