#include "gui/editors/SignalGeneratorEditor.h"
#include "gui/CaptionButton.h"
#include "gui/TestWindow.h"
#include "gui/controls/Button.h"
#include "gui/editors/ADSREditor.h"
#include "gui/editors/SignalGeneratorViewer.h"
#include "gui/graphs/StepSequencerEditor.h"
#include "shapes/ADSR.h"
#include "support/Find.h"

namespace {
struct Editors : testing::Test {
    template <class T, class... Arguments>
    T& Show(Arguments&&... arguments)
    {
        auto* editor = new T(&window, "editor", arguments...);
        editor->OnNotify.AddHandler(&log, &TestLog::OnNotify);
        window.SetClientControl(editor);
        window.RealizeWindow();
        return *editor;
    }
    void Click(OxControl& editor, const char* id) { window.Click(Find<OxButton>(editor, id), {4, 4}); }

    OxSignalGenerator generator; // these outlive their editors
    OxADSR adsr;
    TestWindow window;
    TestLog log;
};
} // namespace

TEST_F(Editors, AShapeBecomesHarmonicsAndBack)
{
    generator.Operations.Phase = 0.5;
    generator.RebuildWaveform();
    generator.StartPlaying(1e6);
    generator.Advance(1);
    generator.Operations.Phase = 0; // the other one is still heard, for longer than a cycle of the table
    generator.RebuildWaveform();
    auto& editor = Show<OxSignalGeneratorEditor>(&generator);
    OxControl &shape = Find<OxControl>(editor, "ModeNormal"),
              &harmonics = Find<OxControl>(editor, "ModeHarmonics");
    EXPECT_TRUE(shape.Is(OxControlFlag::Visible) && !harmonics.Is(OxControlFlag::Visible));

    Click(editor, "Convert");
    EXPECT_EQ(generator.Mode, OxSignalGeneratorMode::Harmonics);
    EXPECT_TRUE(harmonics.Is(OxControlFlag::Visible) && !shape.Is(OxControlFlag::Visible));
    EXPECT_FALSE(Find<OxControl>(editor, "Convert").IsEnabled());
    EXPECT_GT(generator.Harmonics.Magnitudes[0], 10 * generator.Harmonics.Magnitudes[1]); // it was a sine
    EXPECT_EQ(log.Take(), "changed");

    Click(editor, "Normal");
    EXPECT_EQ(generator.Mode, OxSignalGeneratorMode::Normal);
    EXPECT_TRUE(shape.Is(OxControlFlag::Visible));
}

TEST_F(Editors, ValueButtonsStandInPairs)
{
    using Wide = std::optional<bool>;
    for (auto [kind, isWide, hasPairs] : {std::tuple{OxEditorMode::Sliders, Wide(), false},
                                          {OxEditorMode::Sliders, Wide(true), true},
                                          {OxEditorMode::Buttons, Wide(), true},
                                          {OxEditorMode::Buttons, Wide(false), false}}) {
        auto& editor = Show<OxSignalGeneratorEditor>(&generator, kind, isWide);
        auto &shape = Find<OxControl>(editor, "Shape"), &custom = Find<OxControl>(editor, "EnvelopeDepth");
        EXPECT_EQ(shape.GetWindowPosition().y == custom.GetWindowPosition().y, hasPairs);
        window.DeleteChildren();
    }
    auto getWidth = [&](double shape) {
        generator.Shape = shape;
        OxSignalGeneratorEditor editor(&window, "editor", &generator, OxEditorMode::Buttons);
        editor.DetectMinimalSize();
        return editor.minimalSize.x;
    };
    EXPECT_EQ(getWidth(5), getWidth(8.5)); // "50% Disharmonics, 50% Sine square root" fits as well
}

TEST_F(Editors, TheWaveIsMovedByDraggingIt)
{
    auto& editor = Show<OxSignalGeneratorEditor>(&generator);
    auto& viewer = Find<OxSignalGeneratorViewer>(editor, "Viewer");
    int width = viewer.GetCurrentSize().x;
    generator.StartPlaying(48000);
    generator.Advance(1); // the host has stopped since
    window.Mouse(OxSystemEvent::LeftButtonDown, viewer, {10, 10});
    window.Mouse(OxSystemEvent::MouseMove, viewer, {10 + width / 8, 10});
    window.Mouse(OxSystemEvent::MouseMove, viewer, {10 + width / 4, 10});
    window.Mouse(OxSystemEvent::LeftButtonUp, viewer, {10 + width / 4, 10});
    EXPECT_NEAR(generator.Operations.Phase, 0.25, 0.01);
    EXPECT_NEAR(std::fabs(generator.GetValue(0)), 1, 0.01); // heard as well as seen
    window.Mouse(OxSystemEvent::LeftDoubleClick, viewer, {10, 10});
    EXPECT_EQ(generator.Operations.Phase, 0);

    window.Mouse(OxSystemEvent::LeftButtonDown, viewer, {10, 10});
    EXPECT_TRUE(generator.Edited.IsHeld());
    window.OnCaptureLost(); // the button comes up in another window
    OxGetEventProcessor().Run();
    EXPECT_FALSE(generator.Edited.IsHeld());

    for (int i = 0; i < 150; i++)
        window.Mouse(OxSystemEvent::MouseWheel, viewer, {10, 10}, 0, 120);
    EXPECT_EQ(generator.Operations.Phase, 1);
}

TEST_F(Editors, PresetsOfStepsHoldTheirCurves)
{
    OxStepSequencerEditor editor(&window, "steps", generator);
    OxXMLItem preset, older; // that has a child for each step
    preset.SetAttribute("Types2", 7);
    older.AddSubItem("Types2").SetAttribute("value", 200); // there are fewer
    editor.LoadPresetElement(preset, nullptr);
    EXPECT_EQ(generator.StepTypes[2], 7);
    editor.LoadPresetElement(older, nullptr);
    EXPECT_EQ(generator.StepTypes[2], OxShapeLibrary::StepCurveCount - 1);
}

TEST_F(Editors, AnEnvelopeHasDrawnStages)
{
    adsr.CustomShape = true;
    auto& editor = Show<OxADSREditor>(adsr, OxEditorMode::Sliders);
    EXPECT_FALSE(Find<OxControl>(editor, "EditorNormal").Is(OxControlFlag::Visible));
    adsr.CustomShape = false; // by a preset
    editor.Actualise();
    EXPECT_TRUE(Find<OxControl>(editor, "EditorNormal").Is(OxControlFlag::Visible));
    EXPECT_FALSE(Find<OxControl>(editor, "EditorCustom").Is(OxControlFlag::Visible));

    double end = adsr.GetReleaseEnd();
    window.Mouse(OxSystemEvent::MouseWheel, Find<OxControl>(editor, "Hold"), {20, 5}, 0, 120);
    EXPECT_GT(adsr.Hold, 0);
    EXPECT_GT(adsr.GetReleaseEnd(), end);
    EXPECT_EQ(log.Take(), "changed");
}

TEST_F(Editors, AnEnvelopeStandsBesideItsValues)
{
    OxADSREditorOptions options = {.graphBeside = true, .onePerRow = true, .captionOwner = &window};
    auto& editor = Show<OxADSREditor>(adsr, OxEditorMode::Buttons, options);
    auto &attack = Find<OxControl>(editor, "Attack"), &shape = Find<OxControl>(editor, "AttackShape");
    auto& graph = Find<OxControl>(editor, "envelope");
    EXPECT_EQ(attack.GetWindowPosition().x, shape.GetWindowPosition().x);
    EXPECT_GT(graph.GetWindowPosition().x, attack.GetWindowPosition().x + attack.size.x);

    OxCaptionButton* button = window.captionButtonList[0];
    button->switchedState.Set(true);
    button->OnItem.Call({{nullptr, &window}, button});
    EXPECT_TRUE(adsr.CustomShape);
    EXPECT_TRUE(Find<OxControl>(editor, "EditorCustom").Is(OxControlFlag::Visible));
    EXPECT_GE(graph.GetWindowPosition().x, 150);
}
