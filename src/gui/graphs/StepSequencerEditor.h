#pragma once

#include "gui/Window.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/BarGraph.h"
#include "gui/graphs/GraphEditor.h"
#include "shapes/SignalGenerator.h"
#include "values/ValueNumber.h"

// Window with a sequence of steps as bars. OnNotify tells of each change; cancelling is one as well, which
// puts back what the user has drawn over.
class OxStepSequencerEditor : public OxWindow, public OxPresetBase {
public:
    static constexpr int MinSteps = 2, MaxSteps = OxSignalGeneratorSettings::MaxSteps;

    struct Steps {
        int count = 8;
        float values[MaxSteps] = {};
        // For generators alone
        uint8_t types[MaxSteps] = {}; // of the library's step curves
        bool baseIsLowest = true;     // they rise from -1, not from 0
    };

    // For steps from a lowest to a highest value, which the caller reads when the window has closed.
    OxStepSequencerEditor(OxControl* owner, const OxString& id, const Steps& steps, double lowest,
                          double highest, double baseValue);
    // For those of a generator, which follows each change but isn't rebuilt. The host may move them.
    OxStepSequencerEditor(OxControl* owner, const OxString& id, OxSignalGenerator& generator);
    ~OxStepSequencerEditor() override;

    const Steps& GetSteps() const { return steps; }

    // As an owner of presets
    OxPresetManagerT<OxStepSequencerEditor> presets{this, "OxStepSequence"};
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName);
    bool LoadPresetElement(OxXMLItem& preset, OxControl* parent);

private:
    class Graph;

    OxStepSequencerEditor(OxControl* owner, const OxString& id, const Steps& steps,
                          OxSignalGenerator* generator);
    void AddStepTypes();
    void StoreSteps(const OxStoreContext& context);
    void ShowAxes();
    void Exchange(); // with the generator
    void Changed();  // by the user
    void OnCountChange(OxOnNotifyParams*) { Changed(); }
    void OnStepChange(OxOnItemParams<int>*) { Changed(); }
    void OnBaseChange(OxOnItemParams<OxCaptionButton*>*) { Changed(); }
    void OnTypeClick(OxOnClickParams*) { Invalidate(); }
    void OnRandomValues(OxOnClickParams*);
    void OnRandomShapes(OxOnClickParams*);
    void OnClosed(OxOnNotifyParams*);

    static constexpr int NoType = -1;

    OxSignalGenerator* generator;
    Steps steps;
    Steps known;            // as the generator had them last
    Steps before;           // as cancelling leaves them: what the user hasn't changed follows the generator
    int drawnType = NoType; // that drawing gives to steps

    OxAxisRenderer stepNumbers;
    OxAxisRendererPercents percents{-100, 100};
    OxOwnedPointer<Graph> graph;
    OxGraphEditor* editor;
    OxControl* countControl;
};
