#pragma once

#include "values/Value.h"

// Edits a number. Values of a unit derive from it and replace how a number is written and read.
template <class T, bool NormalizedStep = false>
class OxValueNumber : public OxValue {
public:
    OxValueNumber(const OxValueBinding<T>& binding, T minimum, T maximum);
    OxValueNumber() : OxValueNumber(0, 0, 100) {}

    OxString GetValueText() const override;
    bool SetValueText(const OxString& text) override; // not limited
    bool SetDefault() override { return Assign(defaultValue); }
    void Store(OxXMLItem& item) const override { item.SetAttribute(key, binding.Get()); }
    void Load(OxXMLItem& item) override; // not limited

    void LoadDefinition(OxXMLItem& item) override;
    const OxCharFilter::Interface& GetCharFilter() const override;
    OxString FormatValue() const override { return FormatNumber(binding.Get()); }
    bool ParseText(const OxString& text) override;
    OxString GetTextFrom01(double position) const override { return FormatNumber(GetNumberAt(position)); }
    void Clamp() override;
    bool Step(int count, int speed) override;
    bool StepSmall(int count) override;
    double GetNormalized() const override;
    bool SetNormalized(double position) override { return Assign(GetNumberAt(position)); }
    int GetStepCount() const override;

    OxValueBinding<T> binding;
    T minimum, maximum;
    T inc, maxInc; // the step and the largest step
    T defaultValue;
    OxString format = "{0}";

protected:
    virtual OxString FormatNumber(T number) const;
    virtual bool ReadNumber(const OxString& text, T& number) const; // false when there is none
    virtual T GetNumberAt(double position) const;
    static bool Take(double typed, T& number); // false for NaN

    // Steps of a hundredth of the range when that is less than the usual step.
    void SetSteps(T usualInc, T usualMaxInc);

private:
    bool Assign(T number); // true when it was another number, even if limiting brings the old one back
    bool MoveTo(T number); // true when the variable ends at another number
    bool MoveBy(int count, T step);
};

extern template class OxValueNumber<double>;
extern template class OxValueNumber<double, true>;
extern template class OxValueNumber<float>;
extern template class OxValueNumber<int16_t>;
extern template class OxValueNumber<int32_t>;
extern template class OxValueNumber<int64_t>;
