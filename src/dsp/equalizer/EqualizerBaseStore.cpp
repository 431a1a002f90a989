/*
 * Saves and loads the equalizer's settings as XML, with the same routines serving both directions
 * as the context says. Loading first puts the bands back to their defaults, so the earlier bands
 * don't show through where a document is silent. Bands are clamped one by one as they are loaded,
 * and Update comes last, when bands, areas and edges are all in place.
 */
#include "dsp/Filter.h"
#include "dsp/equalizer/EqualizerBase.h"
#include "values/Enums.h"

#include <algorithm>

namespace {
void StoreNumber(const OxStoreContext& context, const char* name, OxRelaxed<double>& value)
{
    if (context.IsSaving())
        context.GetItem().SetAttribute(name, value);
    else if (const OxString* text = context.GetItem().FindAttribute(name))
        value = text->ToDouble();
}

template <class Enumeration, class Type>
void StoreType(const OxStoreContext& context, const char* name, Type& type)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute(name, OxEnumIdentifierFromIndex<Enumeration>(type));
    else if (const OxString* text = item.FindAttribute(name))
        type = Enumeration::Parse(*text);
}

template <class Enumeration>
void StoreEdge(const OxStoreContext& context, OxEqualizerBase::Edge& edge, const char* frequencyName,
               const char* typeName, double defaultPosition)
{
    // An equalizer whose owner bound no position has no such edge, and nothing is stored for it.
    if (!edge.position)
        return;
    context.Store(frequencyName, *edge.position, defaultPosition);
    StoreType<Enumeration>(context, typeName, edge.order);
}
} // namespace

// Other code indexes with these numbers: type picks a row of the type table, and order and
// harmonicsMaxCount reach harmonicOn up to their value less one, so 16 is the most its 16 flags
// allow. A q below 0 would make GetQ take the root of a negative number.
void OxEqualizerBase::BandPoint::Clamp()
{
    x = std::clamp<double>(x, MinX, MaxX);
    y = std::clamp<double>(y, -MaxGain, MaxGain);
    q = std::clamp<double>(q, 0.0, 1.0);
    type = std::clamp<int>(type, OxAudioFilters::Peak, OxAudioFilters::Notch);
    order = std::clamp<int>(order, 0, MaxOrder);
    harmonicsDepth = std::clamp<double>(harmonicsDepth, -1.0, 1.0);
    harmonicsMaxCount = std::clamp<int>(harmonicsMaxCount, 1, HarmonicCount);
    harmonicsSemitones = std::clamp<double>(harmonicsSemitones, 1.0, 48.0);
}

void OxEqualizerBase::BandPoint::Store(const OxStoreContext& context)
{
    OxXMLItem& item = context.GetItem();
    StoreNumber(context, "x", x);
    StoreNumber(context, "y", y);
    // The default is true although a new BandPoint is off: a point found in the document counts as
    // on unless it says otherwise.
    context.Store("enabled", enabled, true);
    // The document holds Q itself, not the position, so 0.8746 is saved as about 0.7071.
    if (context.IsSaving())
        item.SetAttribute("q", OxString::FromDouble(GetQ(q), 6));
    else
        q = GetQPosition(item.GetAttribute("q").ToDouble());
    StoreType<OxFilterType>(context, "type", type);
    context.Store("Order", order, 0);
    context.Store("Harmonics.Depth", harmonicsDepth, 0.0);
    context.Store("Harmonics.MaxCount", harmonicsMaxCount, HarmonicCount);
    context.Store("Harmonics.Semitones", harmonicsSemitones, 12.0);
    context.Store("Harmonics.Linear", harmonicsLinear, false);
    context.Store("L", channelL, true);
    context.Store("R", channelR, true);
    // A document without this item leaves the flags as they were, which after ResetBands means all
    // on.
    if (context.IsSaving() || item.HasSubItem("Harmonics")) {
        uint8_t flags[HarmonicCount];
        std::copy_n(harmonicOn, HarmonicCount, flags);
        context.GetSubContext("Harmonics").StoreFlagBlock(flags, HarmonicCount, "Item", 0, true);
        if (!context.IsSaving())
            std::transform(flags, flags + HarmonicCount, harmonicOn, [](uint8_t flag) { return flag != 0; });
    }
    if (!context.IsSaving())
        Clamp();
}

void OxEqualizerBase::Store(const OxStoreContext& context)
{
    OxStoreContext graph = context.GetSubContext("Graph");
    if (context.IsSaving()) {
        // Otherwise a second save into the same item would add six more points.
        graph.GetItem().RemoveSubItems("point");
        for (BandPoint& band : bands)
            band.Store({true, graph.GetItem().AppendSubItem("point")});
    } else {
        ResetBands();
        // Must follow the reset, which switches bands[3] on.
        for (BandPoint& band : bands)
            band.enabled = false; // those that the document doesn't have
        // Points beyond the sixth are ignored.
        OxXMLItemIterator points(graph.GetItem(), "point");
        for (BandPoint& band : bands)
            if (OxXMLItem* point = points.Next())
                band.Store({false, *point});
    }
    areas.Store(context.GetSubContext("Areas"));
    context.Store("AutoListenEnabled", autoListenEnabled, false);
    StoreEdge<OxHighPassType>(context, highPassEdge, "HighPassF", "HighPassType", MinX);
    StoreEdge<OxLowPassType>(context, lowPassEdge, "LowPassF", "LowPassType", MaxX);
    if (!context.IsSaving())
        Update();
}
