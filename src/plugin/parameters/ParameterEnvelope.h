/*
 * Gives the host a fixed set of 20 numbers, four for each of the first five points, however many
 * the envelope has.
 */
#pragma once

#include "plugin/parameters/ParameterSpecialMainBase.h"
#include "shapes/Envelope.h"

// Shows the first points of an envelope to the host.
class ParameterEnvelope : public ParameterSpecialMainBase {
public:
    explicit ParameterEnvelope(OxEnvelope& object) : ParameterSpecialMainBase(4 * ShownPoints), object(object)
    {
    }

    OxString GetParameterName(int index) override;
    OxString GetParameterValueNameFrom01(int index, double position) override;
    double ParseParameterValueName(int index, const OxString& text) override;
    void ConnectEditor() override;
    bool IsParameterInterpolated(int) override { return true; }
    // Left empty, so that randomizing keeps the shape.
    void Randomize(double) override {}

protected:
    OxParameterNumber Locate(int index) override;
    bool Set01(int index, double position) override;

private:
    // The order sets the host index within a point: index 5 is Y of the second point.
    // AttributeCount has to stay last.
    enum Attribute { X, Y, Curvature, Smoothness, AttributeCount };
    static constexpr int ShownPoints = 5;

    void KeepOrder(int index);

    OxEnvelope& object;
    OxParameterScale xScale = OxParameterScale::Share, yScale = OxParameterScale::Share;
};
