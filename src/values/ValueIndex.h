/*
 * Presents a choice among count entries as a value that can be stepped, set by position or shown
 * as text. Derived classes supply the texts through GetEntry, while changes by position, index,
 * step or default meet in MoveTo, which limits them.
 */
#pragma once

#include "values/Value.h"

// Edits the index of one of several named entries. Saved by name.
class OxValueIndex : public OxValue {
public:
    bool SetDefault() override { return MoveTo(defaultIndex); }
    void Load(OxXMLItem& item) override;

    const OxCharFilter::Interface& GetCharFilter() const override { return OxCharFilter::AllFilter; }
    OxString FormatValue() const override { return GetEntry(binding.Get()); }
    OxString GetTextFrom01(double position) const override { return GetEntry(GetIndexAt(position)); }
    OxString GetTextForIndex(int index) const override { return GetEntry(index); }

    void Clamp() override;
    bool Step(int steps, int speed) override;
    bool StepSmall(int steps) override { return Step(steps, 0); }
    // The entries are spread evenly from 0 to 1: of five, index 1 lies at 1 / 4 = 0.25. A single
    // entry leaves nothing to divide by and lies at 0.
    double GetNormalized() const override { return count > 1 ? binding.Get() / (count - 1.0) : 0; }
    bool SetNormalized(double position) override { return MoveTo(GetIndexAt(position)); }
    int GetStepCount() const override { return count; }
    bool SetIndex(int index) override { return MoveTo(index); }

    OxValueBinding<int> binding;
    int defaultIndex;

protected:
    OxValueIndex(const OxValueBinding<int>& binding, int count);
    virtual OxString GetEntry(int index) const = 0; // gives the nearest one when there is no such entry
    bool MoveTo(int index);

    const int count;

private:
    int GetIndexAt(double position) const;
};
