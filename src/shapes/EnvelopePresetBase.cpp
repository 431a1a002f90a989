/*
 * Moves an envelope into a preset item and back, under the owner's lock. Saving also writes the
 * envelope's ranges.
 */
#include "shapes/EnvelopePresetBase.h"

bool OxEnvelopePresetBase::StorePresetElement(OxXMLItem& preset, int, OxControl*, bool)
{
    OxLocker locker(GetLock());
    OxEnvelope& envelope = GetEnvelope();
    preset.SetAttribute("minx", envelope.MinX);
    preset.SetAttribute("maxx", envelope.MaxX);
    preset.SetAttribute("miny", envelope.MinY);
    preset.SetAttribute("maxy", envelope.MaxY);
    envelope.Store({true, preset});
    return true;
}

// The envelope keeps its ranges, into which the points are fitted.
bool OxEnvelopePresetBase::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    {
        OxLocker locker(GetLock());
        GetEnvelope().Store({false, preset});
    }
    // The block above has released its lock, so the handler does not run under it.
    OnPresetLoaded();
    return true;
}
