#pragma once

#include "plugin/parameters/ParameterSpecialMainBase.h"
#include "shapes/SignalGenerator.h"

// One kind of settings of a signal generator.
struct OxSignalGeneratorNumbers {
    int Count;
    const char* Category; // part of the names, behind that of the object; null for none
    OxString (*GetName)(int index);
    OxParameterNumber (*Locate)(OxSignalGenerator& generator, int index);
    void (*Randomize)(OxSignalGenerator& generator, double amount); // null when it stays

    static const OxSignalGeneratorNumbers Main, StepSequencer, StepSequencerTypes, Transformations;
    static const OxSignalGeneratorNumbers ShapeHarmonics, Harmonics;
};

// Shows such settings to the host.
class ParameterSignalGenerator : public ParameterSpecialMainBase {
public:
    ParameterSignalGenerator(OxSignalGenerator& object, const OxSignalGeneratorNumbers& numbers)
        : ParameterSpecialMainBase(numbers.Count, &object.Edited), object(object), numbers(numbers)
    {
    }

    OxString GetParameterName(int index) override { return numbers.GetName(index); }
    OxString GetParameterIDPart(int index) override;
    bool IsParameterInterpolated(int) override { return true; }
    void Randomize(double amount) override;

protected:
    OxParameterNumber Locate(int index) override { return numbers.Locate(object, index); }
    void Changed(int index) override;

private:
    OxSignalGenerator& object;
    const OxSignalGeneratorNumbers& numbers;
};
