/*
 * Wraps another value and changes how positions map to it, while the number itself stays with the
 * inner value. A position passes through Bend on its way in, and GetNormalized takes the matching
 * root on the way out, so a position reads back as it was set, apart from the inner value's own
 * rounding.
 */
#pragma once

#include "core/List.h"
#include "values/Value.h"

#include <cmath>

// Bends the positions of another value, so that a knob spends more of its way on the low end. All else, a
// text converter included, is the inner value's.
template <int Power>
class OxValueScalePower : public OxValue {
public:
    explicit OxValueScalePower(OxValue* inner, bool owned = true) : inner(inner, owned) {}

    OxString GetValueText() const override { return inner->GetValueText(); }
    bool SetValueText(const OxString& text) override { return inner->SetValueText(text); }
    bool SetDefault() override { return inner->SetDefault(); }
    void Store(OxXMLItem& item) const override { inner->Store(item); }
    void Load(OxXMLItem& item) override { inner->Load(item); }

    void LoadDefinition(OxXMLItem& item) override { inner->LoadDefinition(item); }
    const OxCharFilter::Interface& GetCharFilter() const override { return inner->GetCharFilter(); }
    OxString GetDisplayText() const override { return inner->GetDisplayText(); }
    bool SetFromDisplayText(const OxString& text) override { return inner->SetFromDisplayText(text); }
    // Asking for the display text instead of the inner FormatValue keeps the converter in the
    // path; ParseText does the same in the other direction.
    OxString FormatValue() const override { return inner->GetDisplayText(); }
    bool ParseText(const OxString& text) override { return inner->SetFromDisplayText(text); }
    OxString GetTextFrom01(double position) const override { return inner->GetTextFrom01(Bend(position)); }
    OxString GetTextForIndex(int index) const override { return inner->GetTextForIndex(index); }

    void Clamp() override { inner->Clamp(); }
    bool Step(int count, int speed) override { return inner->Step(count, speed); }
    // Not forwarded, because the inner value's small steps would know nothing of the bend.
    bool StepSmall(int count) override { return StepPosition(count); }
    double GetNormalized() const override { return std::pow(inner->GetNormalized(), 1.0 / Power); }
    bool SetNormalized(double position) override { return inner->SetNormalized(Bend(position)); }
    int GetStepCount() const override { return inner->GetStepCount(); }
    bool SetIndex(int index) override { return inner->SetIndex(index); }

private:
    // With a power of 2 the middle position 0.5 becomes 0.25, a quarter of the inner range, and
    // GetNormalized turns 0.25 back into 0.5.
    static double Bend(double position) { return std::pow(position, Power); }

    OxOwnedPointer<OxValue> inner;
};

using OxValueScaleSqr = OxValueScalePower<2>;
