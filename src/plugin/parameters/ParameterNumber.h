#pragma once

#include "core/Relaxed.h"
#include "values/Unit.h"

// How a number stands on the host's way from 0 to 1, and how it reads.
struct OxParameterScale {
    double Low, High;
    const OxUnit& Unit;
    bool FourthPower = false;

    double ValueFrom01(double position) const;
    double ValueTo01(double value) const;

    static const OxParameterScale Share, Bipolar;           // percentages of 0..1 and -1..1
    static const OxParameterScale PlainShare, PlainBipolar; // typed numbers without "%" are read as they are
};

// A number of some object.
class OxParameterNumber {
public:
    OxParameterNumber() = default; // none
    OxParameterNumber(const OxParameterScale& scale, double& value) : scale(&scale), wide(&value) {}
    OxParameterNumber(const OxParameterScale& scale, float& value) : scale(&scale), narrow(&value) {}
    OxParameterNumber(const OxParameterScale& scale, int8_t& value) : scale(&scale), whole(&value) {}
    template <class T>
    OxParameterNumber(const OxParameterScale& scale, OxRelaxed<T>& value)
        : OxParameterNumber(scale, value.GetVariable())
    {
    }

    explicit operator bool() const { return scale != nullptr; }
    const OxParameterScale& GetScale() const { return *scale; }
    double Get01() const;
    void Set01(double position);

private:
    const OxParameterScale* scale = nullptr;
    double* wide = nullptr;
    float* narrow = nullptr;
    int8_t* whole = nullptr;
};
