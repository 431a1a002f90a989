/*
 * Builds a window system on a blank screen, then the plugin and its editor, and times repaints of
 * the whole editor and of one edit control. The registered functions capture the editor by
 * reference, so the benchmarks have to run inside the block that owns these objects.
 */
#include "core/Library.h"
#include "gui/windows/PlatformWindowSystem.h"
#include "gui/windows/Windows.h"
#include "hosts/Product.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"

#include <benchmark/benchmark.h>

// Painting of the editor into its picture, on a desktop without a display.

namespace {

// Searches depth first and returns the first match. A hidden control is not returned itself, but
// its children are still searched.
OxControl* FindFilled(OxControl& control, OxControlType type)
{
    if (control.controlType == type && control.IsShown())
        return &control;
    for (OxControl* child : control.GetChildren())
        if (OxControl* found = FindFilled(*child, type))
            return found;
    return nullptr;
}

void Repaint(benchmark::State& state, OxControl& control)
{
    for (auto _ : state) {
        control.Invalidate();
        control.RepaintNow();
    }
}

} // namespace

int main(int argc, char** argv)
{
    OxLibraryInitializeOnce();
    {
        OxWindows windows(nullptr, new OxPlatformWindowSystem(new platform::BlankScreen));
        OxWindows::Set(&windows);
        OxOwnedPointer<OxAudioPlugin> plugin(CreatePluginObject());
        plugin->PrepareEditor();
        OxControl& editor = *plugin->GetEditor();
        editor.Show();
        benchmark::RegisterBenchmark("whole editor", [&](auto& state) { Repaint(state, editor); });
        // The search happens before Repaint enters its timed loop.
        benchmark::RegisterBenchmark(
            "one value", [&](auto& state) { Repaint(state, *FindFilled(editor, OxControlType::Edit)); });
        benchmark::Initialize(&argc, argv);
        benchmark::RunSpecifiedBenchmarks();
        plugin.Release();
        OxWindows::Set(nullptr);
    }
    OxLibraryDLLDeinitialize();
}
