#pragma once

#include "shapes/Envelope.h"
#include "shapes/EnvelopeItems.h"

#include <variant>

// Evaluates an envelope quickly: one item for each segment, one before and one behind all points, and one for
// each smoothed corner. A cursor follows the caller, who goes upwards or calls Rewind first.
// Building allocates only to hold more items than ever before.
class OxEnvelopeComputer {
public:
    OxEnvelopeComputer() = default;
    explicit OxEnvelopeComputer(const OxEnvelope& envelope) { Build(envelope); }

    void Reserve(int pointCount);           // memory for Build
    void Build(const OxEnvelope& envelope); // again after each change of the envelope
    void Assign(const OxEnvelopeComputer& other) { *this = other; }

    void Rewind(double x);
    double GetValueSequential(double x);
    void RenderDouble(double* values, double x0, double dx, int count) { Render(values, x0, dx, count); }
    void RenderFloat(float* values, double x0, double dx, int count) { Render(values, x0, dx, count); }
    void Map(float* values, int count); // each x becomes its value, in any order

private:
    // Plain data, which the list moves and copies as memory.
    struct Item {
        double End; // not included
        std::variant<OxEnvelopeItems::ItemConstant, OxEnvelopeItems::ItemLinear,
                     OxEnvelopeItems::ItemQuadratic, OxEnvelopeItems::ItemCubic,
                     OxEnvelopeItems::ItemFourthOrder, OxEnvelopeItems::ItemBezier,
                     OxEnvelopeItems::ItemExponencial, OxEnvelopeItems::ItemDouble,
                     OxEnvelopeItems::ItemStairs, OxEnvelopeItems::ItemPulses, OxEnvelopeItems::ItemSaw,
                     OxEnvelopeItems::ItemTriangles, OxEnvelopeItems::ItemSines>
            Curve;

        double Evaluate(double x) const;
        double DerivativeLeft(double x) const;
        double DerivativeRight(double x) const;
    };

    static_assert(std::is_trivially_copyable_v<Item>);

    static Item MakeItem(const OxEnvelopePoint& from, const OxEnvelopePoint& to);
    void ConnectSmoothly(const OxEnvelope& envelope, int segment);
    void SmoothCorner(const OxEnvelope& envelope, int index);
    void Advance(double x);
    template <class T>
    void Render(T* values, double x0, double dx, int count);

    OxList<Item> Items;
    int Cursor = 0;
    double LastX = 0;
};
