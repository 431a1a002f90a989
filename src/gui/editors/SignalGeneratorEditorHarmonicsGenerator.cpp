/*
 * Builds a window of three panels whose controls write straight into generator.Harmonics, so there
 * is no separate copy of the settings to apply. An edit of a value, a drag of the position mark, a
 * new seed and a newly loaded file all end in Regenerate, which has the generator compute the
 * harmonics, shows the analysis again and then notifies. The panels must be built before
 * ShowSample runs, because it fills the status text and the two graphs that AddSampleAnalyzer
 * creates. Opening the window doesn't go through Regenerate: a stored sample is loaded and shown,
 * without a notification from here.
 */
#include "gui/editors/SignalGeneratorEditorHarmonicsGenerator.h"

#include "core/Format.h"
#include "dsp/audiofiles/AudioFile.h"
#include "gui/Panel.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/ValueRows.h"
#include "gui/editors/SampleDialog.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSide.h"
#include "shapes/SignalGenerator.h"
#include "values/UnitValues.h"

// One row of a panel. The variable is held by reference, so the control made from the row edits
// the generator's own number. There is no maximum here because AddSettings uses 1 for every row.
struct OxSignalGeneratorEditorHarmonicsGenerator::Setting {
    const char *id, *label, *help;
    OxRelaxed<double>& variable;
    double minimum, defaultValue;
};

// The position mark gets the address of SamplePosition, as the value controls get those of their
// variables, so the generator has to live at least as long as the window uses them.
OxSignalGeneratorEditorHarmonicsGenerator::OxSignalGeneratorEditorHarmonicsGenerator(
    OxControl* owner, OxSignalGenerator& generator, int kind)
    : OxWindow(owner, "OxSignalGeneratorHarmonicsGenerator", OxTranslate("Harmonics generator")),
      generator(generator), kind(kind), position(&generator.Harmonics.SamplePosition)
{
    SetHelp(
        OxTranslate("<name>Harmonics generator</name> is a powerful tool, that can generate various "
                    "harmonics-based timbres and even analyze a sample file and extract harmonics from it."));
    OxDialogButtons::CreateClose(*this);
    // The first two panels are laid out from the top, and the analyzer becomes the client control
    // of the window.
    AddGenerator();
    AddPostProcessor();
    AddSampleAnalyzer();
    // Loading comes before showing, so that the graphs and the status already tell of a sample
    // that could be read.
    LoadStoredSample();
    ShowSample();
}

// Turns each row into a value bound to its variable, and a control for it whose notification leads
// to OnEdit. A setting added to one of the lists therefore regenerates the harmonics with no
// further code.
void OxSignalGeneratorEditorHarmonicsGenerator::AddSettings(OxControl& panel,
                                                            std::initializer_list<Setting> settings)
{
    for (const Setting& setting : settings) {
        // Values are fractions shown as percents: a minimum of -1 gives a range from -100% to
        // 100%, a minimum of 0 one from 0% to 100%.
        auto* value = new OxValuePercents(&setting.variable, setting.minimum, 1);
        // The default goes to the value object, not to the variable, so this line leaves the
        // stored setting as it is.
        value->defaultValue = setting.defaultValue;
        OxControlValue* control =
            OxAddValueControl(panel, kind, OxLabel(setting.label), setting.id, value, true);
        control->SetHelp(OxTranslate(setting.help));
        control->OnNotify.AddHandler(this, &OxSignalGeneratorEditorHarmonicsGenerator::OnEdit);
    }
}

void OxSignalGeneratorEditorHarmonicsGenerator::AddGenerator()
{
    auto* panel = new OxPanel(
        this, "Generator", "Generator", OxCaptionType::Normal,
        "<name>Generator panel</name> contains parameters of the harmonics generator. By touching any of the "
        "parameters, the harmonics are changed, however only <reference>Random seed</reference> button "
        "changes the structure completely. Other parameters can be used to tweak the results.");
    (new OxLayoutTop(this))->Add(panel);
    // This has to be a reference: the rows bind to the members of data, and the controls keep
    // pointing at them after this method has returned.
    auto& data = generator.Harmonics;
    // Harmonicity and Slope may go below zero, the other two may not. The defaults are fractions
    // as well, so -0.5 for Slope means -50%.
    AddSettings(
        *panel,
        {{"Harmonicity", "Harmonicity",
          "<name>Harmonicity</name> controls the ratio between natural harmonics and those, which sound "
          "dissonant (despite the title \"harmonics\"). Assuming 1st harmonic is the fundamental, 2nd "
          "harmonic is 1 octave above, 4th is 2 octaves above, both can be considered very natural. 3rd "
          "harmonic is an octave and a fifth above the fundamental, and is still pretty harmonic, but less "
          "than octaves. 5th harmonic is 2 octaves and major 3rd above the fundamental. Such a tone may "
          "sound very dissonant in minor scales for example. Higher harmonics are often very dissonant and "
          "create typical ringing timbres. <p>At 100% octaves prevail, with some fifths. The lower the "
          "value, the more dissonant harmonics there are, and at 0% all frequencies are allowed. Below 0% "
          "dissonant ones are preferred, hence you can expect more ringing timbres.",
          data.Harmonicity, -1, 0.5},
         {"Slope", "Slope",
          "<name>Slope</name> defines the amount of higher harmonics compared to lower ones. When 0%, the "
          "higher harmonics have the same levels as lower ones. Typically you use values below 0%, which "
          "attenuates the higher harmonics making the resulting sound darker. Similarly values above 0% make "
          "the sound brighter.",
          data.Slope, -1, -0.5},
         {"Fullness", "Fullness",
          "<name>Fullness</name> controls the number of generated harmonics. With values around 0% the "
          "resulting timbres will contain only a few harmonics making the sound clear. Higher values "
          "increase number of harmonics making the timbre rich.",
          data.Fullness, 0, 0.5},
         {"FundamentalMinimum", "Fundamental minimum",
          "<name>Fundamental minimum</name> controls the minimum level of the fundamental (1st harmonic). "
          "Most sounds have the fundamental very strong as it carries the pitch.",
          data.FundamentalMinimum, 0, 0.75}});
    // The seed has no range to choose from, so it is a button with its own handler and not a row
    // of the list.
    auto* seed = new OxButton(panel, "NewSeed", OxLabel("Random seed"), this,
                              &OxSignalGeneratorEditorHarmonicsGenerator::OnNewSeed);
    seed->SetHelp(OxTranslate("<name>Random seed button</name> generates a new series of harmonics. Pressing "
                              "this button will create a whole new timbre."));
    (new OxLayoutTop(panel))->Add(seed);
}

void OxSignalGeneratorEditorHarmonicsGenerator::AddPostProcessor()
{
    auto* panel = new OxPanel(
        this, "PostProcessor", "Post-processor", OxCaptionType::Normal,
        "<name>Post-processor panel</name> contains parameters of the harmonics post-processor. The "
        "generator and sample analyzer first create a series of harmonics, the timbre. These harmonics are "
        "mixed depending on the <reference>Sample ratio</reference> parameter. After that the post-processor "
        "is engaged, which can further transform the harmonics in several ways.");
    (new OxLayoutTop(this))->Add(panel);
    auto& data = generator.Harmonics;
    // Only Sharpen works in both directions, from -1 to 1. The other four run from 0 to 1, and the
    // default of all five is 0.
    AddSettings(
        *panel,
        {{"Sharpen", "Sharpen",
          "<name>Sharpen</name> is a sort of soft compression/expanding unit. Values below 0% increase the "
          "level of silent harmonics, while values above 0% decrease it.",
          data.Sharpen, -1, 0},
         {"Noise", "Noise",
          "<name>Noise</name> defines amount of noise added to the timbre. Noise can make the results dirty "
          "providing much richer timbres.",
          data.Noise, 0, 0},
         {"Clean", "Clean",
          "<name>Clean</name> controls the threshold of a gate. It basically attenuates or removes harmonics "
          "below this level making the output cleaner.",
          data.Clean, 0, 0},
         {"Compress", "Compress",
          "<name>Compress</name> reduces the dynamic range of the harmonics by increasing levels of the "
          "silent ones, but keeping levels of the loud ones.",
          data.Compress, 0, 0},
         {"Harmonize", "Harmonize",
          "<name>Harmonize</name> creates additional higher harmonics from existing ones. This is especially "
          "useful to transform rich dirty dissonant timbres into similarly rich but more harmonic timbres.",
          data.Harmonize, 0, 0}});
}

// Besides its controls this sets status, sampleGraph and periodGraph. They have no value before
// that, so nothing that uses them may run earlier.
void OxSignalGeneratorEditorHarmonicsGenerator::AddSampleAnalyzer()
{
    auto* panel = new OxPanel(
        this, "SampleAnalyzer", "Sample analyzer", OxCaptionType::Normal,
        "<name>Sample analyzer panel</name> contains parameters of the sample analyzer. If there is no "
        "sample loaded, the sample analyzer is turned off. Note that the samples are not stored with the "
        "plug-in settings, only path to the target sample file is stored, so it can be used only on the same "
        "computer. However generated harmonics are not destroyed until you modify the settings somehow.");
    SetClientControl(panel);
    // With the default of 1 the harmonics come from the sample alone, and with 0 from the
    // generator alone; values between mix both.
    AddSettings(*panel, {{"SampleRatio", "Sample ratio",
                          "<name>Sample ratio</name> controls the ratio between the harmonics generator and "
                          "the sample analyzer. When this is 0% the sample analyzer is disabled. When this "
                          "is 100% the harmonics generator is disabled.",
                          generator.Harmonics.SampleRatio, 0, 1}});
    auto* file = new OxButton(panel, "File", OxLabel("Load file"), this,
                              &OxSignalGeneratorEditorHarmonicsGenerator::OnLoadFile);
    file->SetHelp(OxTranslate("<name>Load file button</name> lets you select a sample file to analyze."));
    (new OxLayoutTop(panel))->Add(file);

    status = new OxMultiLineEdit(panel, "Log", generator.GetAnalysisText(), false);
    // The options are read, changed and set back, so that those not named here keep their values.
    OxEditOptions options = status->GetOptions();
    options.readOnly = true;
    options.rows = 2;
    status->SetOptions(options);
    status->SetControlType(OxControlType::Panel);
    status->SetHelp(OxTranslate("<name>Status</name> tells what has been found in the sample."));
    status->layoutRatio.y = 0;
    (new OxLayoutBottom(panel))->Add(status);

    auto* graphs = new OxLayoutHorizontal(panel);
    // Makes a graph with the looks both share and puts it into the horizontal layout, so the order
    // of the two calls is the order in the row.
    auto addGraph = [&](const char* graphId, const char* caption, const char* graphHelp) {
        auto* graph = new OxGraphEditor(panel, graphId);
        graph->SetCaption(OxTranslate(caption), OxCaptionType::Small);
        graph->SetHelp(OxTranslate(graphHelp));
        graph->minimalClientSize = {250, 150};
        graph->axisX.hasLabels = false;
        // Both graphs point to the one renderer that is a member of the window.
        graph->axisY.renderer = &percents;
        graphs->Add(graph);
        return graph;
    };
    sampleGraph = addGraph("Sample", "Sample",
                           "<name>Sample graph</name> shows the analyzed sample and contains a position mark "
                           "which shows the position in the sample which is analyzed and the harmonics are "
                           "extracted from. You can drag this vertical line to specify this position.");
    position.colorIndex = OxStdColor::Red;
    // The mark changes SamplePosition through the pointer it got in the constructor, and OnEdit
    // then extracts the harmonics anew, just as for a value control.
    position.OnChange.AddHandler(this, &OxSignalGeneratorEditorHarmonicsGenerator::OnEdit);
    sampleGraph->AddGraph(&position);
    sampleGraph->axisY.min = -1; // the mark has no levels
    // The image has no sample yet. ShowSample sets the source of this one and of the period image.
    sampleGraph->AddGraph(&sampleImage);
    periodGraph = addGraph("SamplePeriod", "Period",
                           "<name>Period graph</name> shows the image of one period of the analyzed signal.");
    periodGraph->AddGraph(&periodImage);
}

// Documents keep only the place of the file.
void OxSignalGeneratorEditorHarmonicsGenerator::LoadStoredSample()
{
    // A sample the generator already holds is kept and not read again, and without a path there is
    // nothing to read.
    if (generator.GetSourceSample().Length || generator.SampleFilePath.IsEmpty())
        return;
    // The sample is read into a local first. If opening the file throws, SetSourceSample isn't
    // reached and the generator stays without a sample, while the path remains stored.
    OxGuard([&] {
        OxAudioSample sample;
        OpenAudioFile(sample, generator.SampleFilePath);
        generator.SetSourceSample(sample);
    });
}

// Brings the status and both graphs in line with the generator. The images get the addresses of
// samples that belong to the generator, not copies, so this is called again after each change.
void OxSignalGeneratorEditorHarmonicsGenerator::ShowSample()
{
    status->SetText(generator.GetAnalysisText());
    sampleImage.SetSource(&generator.GetSourceSample());
    periodImage.SetSource(&generator.GetPeriodSample());
    // The addresses may be the same as before while the sound behind them differs, so both graphs
    // are told to redraw in any case.
    sampleGraph->Invalidate();
    periodGraph->Invalidate();
}

// The order matters: the display reads what the generation has left in the generator, and the
// notification comes last so that whoever handles it finds the new harmonics.
void OxSignalGeneratorEditorHarmonicsGenerator::Regenerate()
{
    generator.GenerateHarmonics();
    ShowSample();
    PostNotify();
}

void OxSignalGeneratorEditorHarmonicsGenerator::OnNewSeed(OxOnClickParams*)
{
    // Only the seed changes. Harmonicity, Slope and the other settings stay, and shape the new
    // series as they did the old one.
    generator.Harmonics.Seed = OxGetRandom64().Next();
    Regenerate();
}

void OxSignalGeneratorEditorHarmonicsGenerator::OnLoadFile(OxOnClickParams*)
{
    OxAudioSample sample;
    // Without a loaded sample the method ends here, before the generator is touched, so the old
    // sample, path and harmonics remain.
    if (!OxLoadSample(sample, "Analyze audio file", *this))
        return;
    generator.SetSourceSample(sample);
    // The path is stored along with the sample, because LoadStoredSample needs it to read the file
    // again when the generator comes back without its sound.
    generator.SampleFilePath = sample.FileName;
    Regenerate();
}
