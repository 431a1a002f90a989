#pragma once

// The periods from which signal generators build their shapes. Built once, for all of them.
class OxShapeLibrary {
public:
    static constexpr int ShapeCount = 16; // named by OxSignalShape
    static constexpr int TableSize = 8192;
    static constexpr int StepCurveCount = 37;
    static constexpr int StepCurveSize = 1024;
    static const char* const StepCurveNames[StepCurveCount];

    static const OxShapeLibrary& Get();
    static void BuildSine(float* table); // without the others, which take a while

    float Shapes[ShapeCount][TableSize];
    float StepCurves[StepCurveCount][StepCurveSize];

private:
    OxShapeLibrary();
    void BuildShapes();
    void BuildStepCurves();
};
