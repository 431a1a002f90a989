#pragma once

#include "plugin/parameters/ParameterSpecialMainBase.h"
#include "shapes/ADSR.h"

// Shows an ADSR envelope to the host.
class ParameterADSR : public ParameterSpecialMainBase {
public:
    static constexpr int Reserved = 10; // local index of one without effect, which keeps its place for hosts

    explicit ParameterADSR(OxADSR& object) : ParameterSpecialMainBase(11, &object.Edited), object(object) {}

    OxString GetParameterName(int index) override;
    void Randomize(double amount) override;

protected:
    OxParameterNumber Locate(int index) override;
    bool Set01(int index, double position) override;
    void Changed(int) override { object.Update(); }

private:
    OxADSR& object;
    OxRelaxed<double> reservedValue = 0.5;
};
