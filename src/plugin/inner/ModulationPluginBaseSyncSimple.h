#pragma once

#include "plugin/inner/ModulationPluginBase_NoSignalGenerator.h"
#include "shapes/SignalGenerator.h"

// An inner plug-in whose oscillator plays a shape that the user draws.
class OxModulationPluginBaseSyncSimple : public OxModulationPluginBase_NoSignalGenerator {
public:
    bool StoreSettings(OxXMLItem& item) override;
    bool LoadSettings(OxXMLItem& item) override;
    int SetupProcessing(int channels, double sampleRate) override;
    void AdvanceSamples(int count) override;
    void CreateEditor(const OxPluginEditorAreas& areas) override;
    void DestroyEditor() override;

    OxSignalGenerator Generator;

protected:
    // Fills the record of the shape as well.
    void InitShapeParameters(int rateIndex, const RateRange& range, int syncIndex,
                             OxSpecialParameterInfo& shape);

    bool SignalEditorOption = false; // the editor of the shape is a wide one
    OxControl* SignalEditor = nullptr;
};
