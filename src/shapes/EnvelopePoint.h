#pragma once

#include "values/Enums.h"

class OxStoreContext;

// A control point of an envelope. Type, c and cx shape the segment that starts here.
struct OxEnvelopePoint {
    enum Flag : uint8_t {
        EndPoint = 0x01, // x is fixed
        FixedY = 0x02,
        LockSides = 0x04,    // both sides are smoothed alike
        Proportional = 0x08, // the smoothed span is symmetric
        Selected = 0x10,
        Locked = 0x40,
    };
    enum TypeProperty { UsesCX = 0x01, UsesC = 0x02, HandleOnCurve = 0x04 };

    OxEnvelopePoint() = default;
    OxEnvelopePoint(double x, double y, double c = 0) : x(x), y(y), c(c) {}

    bool Has(int flags) const { return (Flags & flags) == flags; }
    void SetFlag(Flag flag, bool on) { Flags = on ? Flags | flag : Flags & ~flag; }
    double GetRightSmoothing() const { return Has(LockSides) ? SmoothX1 : SmoothX2; }
    bool IsLinear() const;

    void Store(const OxStoreContext& context);
    OxString GetCurvatureText() const;

    static int GetTypeProperties(int type);
    static const char* GetTypeHelp(int type);
    static int StepCount(double curvature); // periods of the patterns: stairs, pulses, saw, triangles, sines

    double x = 0, y = 0;
    double cx = 0, c = 0;              // curvatures, -1..1
    double SmoothX1 = 0, SmoothX2 = 0; // 0..1 of the way to the limits of smoothing
    int Type = OxEnvelopePointType::Mode2;
    int SmoothingType = OxEnvelopeSmoothingType::Mode1;
    uint8_t Flags = LockSides | Proportional;
};
