/*
 * Holds the properties and help texts of the segment types, and moves a point between memory and
 * an XML item. Types is indexed by a point's Type, so its rows have to keep the order of that
 * enumeration; GetTypeProperties, IsLinear and GetCurvatureText all decide by it. Store serves
 * saving and loading alike, and handles c and Flags early because later attributes depend on them.
 */
#include "shapes/EnvelopePoint.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"

#include <algorithm>

namespace {

using PointType = OxEnvelopePointType;

constexpr const char* SmoothHelp =
    "Fast, no curvature, provides smooth connection between neighboring segments.";

constexpr struct {
    int properties;
    const char* help;
    const char* one = nullptr; // of a pattern: its periods
    // Set for patterns alone: GetCurvatureText takes a type for a pattern if this is not null.
    const char* many = nullptr;
} Types[] = {
    {OxEnvelopePoint::UsesC | OxEnvelopePoint::HandleOnCurve, "Fastest, minimal curvature freedom."},
    {OxEnvelopePoint::UsesC | OxEnvelopePoint::HandleOnCurve, "Fast, average curvature freedom."},
    {OxEnvelopePoint::UsesC | OxEnvelopePoint::HandleOnCurve, "Very slow, very high curvature freedom."},
    {OxEnvelopePoint::UsesC | OxEnvelopePoint::UsesCX, "Normal speed, curvature adjustable in both axes."},
    {OxEnvelopePoint::UsesC | OxEnvelopePoint::HandleOnCurve, "Double curved shape."},
    {OxEnvelopePoint::HandleOnCurve, SmoothHelp},
    {OxEnvelopePoint::HandleOnCurve, SmoothHelp},
    {OxEnvelopePoint::UsesC, "Stairs-like image, curvature controls number of stairs.", "1 stair", " stairs"},
    {OxEnvelopePoint::UsesC, "Pulses, curvature controls number of pulses.", "1 pulse", " pulses"},
    {OxEnvelopePoint::UsesC, "Saw, curvature controls number of saw teeth.", "1 tooth", " teeth"},
    {OxEnvelopePoint::UsesC, "Triangles, curvature controls number of triangles.", "1 triangle",
     " triangles"},
    {OxEnvelopePoint::UsesC, "Sines, curvature controls number of waves.", "1 wave", " waves"},
};

} // namespace

int OxEnvelopePoint::GetTypeProperties(int type)
{
    return Types[type].properties;
}

const char* OxEnvelopePoint::GetTypeHelp(int type)
{
    return Types[type].help;
}

int OxEnvelopePoint::StepCount(double curvature)
{
    return (int)std::max<int64_t>(1, OxRoundHalfUp(64 * curvature * curvature));
}

// A curvature counts only if the type uses it, so a cx kept from another type does not make the
// segment curved.
bool OxEnvelopePoint::IsLinear() const
{
    int properties = GetTypeProperties(Type);
    return !(properties & UsesCX && std::abs(cx) >= 1e-20) && !(properties & UsesC && std::abs(c) >= 1e-20);
}

void OxEnvelopePoint::Store(const OxStoreContext& context)
{
    context.Store("x", x, 0);
    context.Store("y", y, 0);
    context.Store("c", c, 0);
    context.Store("cx", cx, 0);
    if (!context.IsSaving()) {
        c = std::clamp(c, -1.0, 1.0);
        cx = std::clamp(cx, -1.0, 1.0);
    }

    OxXMLItem& item = context.GetItem();
    // Both directions derive the same default from c, so a missing attribute restores the type: c
    // = 0 with Mode2 is saved without Type and loaded as Mode2.
    int defaultType = OxIsZero(c) ? PointType::Mode2 : PointType::Mode3;
    if (context.IsSaving()) {
        // An item that is saved into again may still hold a Type, which loading would prefer to
        // the default.
        item.RemoveAttribute("Type");
        if (Type != defaultType)
            item.SetAttribute("Type", PointType::Identifiers[Type]);
        item.SetAttribute("Flags", Flags);
        item.RemoveAttribute("SmoothingType");
        if (SmoothingType)
            item.SetAttribute("SmoothingType", OxEnvelopeSmoothingType::Identifiers[SmoothingType]);
    } else {
        const OxString* type = item.FindAttribute("Type");
        Type = type ? PointType::Parse(*type) : defaultType;
        if (const OxString* text = item.FindAttribute("Flags"))
            Flags = (uint8_t)text->ToInt64();
        else // older documents know only whether x is fixed
            Flags = (uint8_t)item.GetAttribute("fixed").ToInt64() | LockSides | Proportional;
        SmoothingType = OxEnvelopeSmoothingType::Parse(item.GetAttribute("SmoothingType"));
    }

    context.Store("SmoothX1", SmoothX1, 0);
    // Needs the Flags from above. With locked sides one value serves both, and the attribute
    // SmoothX2 is passed over.
    if (Has(LockSides))
        SmoothX2 = SmoothX1;
    else
        context.Store("SmoothX2", SmoothX2, 0);
    if (!context.IsSaving()) {
        SmoothX1 = std::clamp(SmoothX1, 0.0, 1.0);
        SmoothX2 = std::clamp(SmoothX2, 0.0, 1.0);
    }
}

OxString OxEnvelopePoint::GetCurvatureText() const
{
    if (Types[Type].many) {
        int count = StepCount(c);
        return count < 2 ? OxString(Types[Type].one) : OxString::FromInt64(count) + Types[Type].many;
    }
    if (Type == PointType::Free1)
        return OxFormat("{0}% x {1}%").Arg(OxRoundHalfUp(cx * 100)).Arg(OxRoundHalfUp(c * 100));
    if (Types[Type].properties & UsesC)
        return OxString::FromInt64(OxRoundHalfUp(c * 100)) + "%";
    return OxString();
}
