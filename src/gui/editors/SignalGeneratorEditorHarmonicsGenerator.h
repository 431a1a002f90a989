#pragma once

#include "gui/Window.h"
#include "gui/controls/Edit.h"
#include "gui/graphs/AudioImageGraph.h"
#include "gui/graphs/AxisRenderer.h"
#include "gui/graphs/PositionGraph.h"

class OxGraphEditor;
class OxSignalGenerator;
class OxValue;

// Window that generates the harmonics of a generator from a few settings, or from a period of a sound file.
// The wave isn't rebuilt: OnNotify tells of each change.
class OxSignalGeneratorEditorHarmonicsGenerator : public OxWindow {
public:
    OxSignalGeneratorEditorHarmonicsGenerator(OxControl* owner, OxSignalGenerator& generator, int kind);

private:
    struct Setting;

    void AddSettings(OxControl& panel, std::initializer_list<Setting> settings);
    void AddGenerator();
    void AddPostProcessor();
    void AddSampleAnalyzer();
    void LoadStoredSample();
    void ShowSample();

    void Regenerate();
    void OnEdit(OxOnNotifyParams*) { Regenerate(); }
    void OnNewSeed(OxOnClickParams*);
    void OnLoadFile(OxOnClickParams*);

    OxSignalGenerator& generator;
    const int kind; // of value controls
    OxAxisRendererPercents percents{-100, 100};
    OxAudioImageGraph sampleImage, periodImage;
    OxPositionGraph position;
    OxGraphEditor *sampleGraph, *periodGraph;
    OxEdit* status; // of the analysis
};
