/*
 * Adds a drawn shape to the oscillator of the base class. The generator is set up, advanced,
 * stored and loaded beside the base's phase and parameters, and the state lock guards it while it
 * advances or loads. The record of the shape points at the generator, its presets and the editor's
 * pointer, so it stays valid just as long as this object.
 */
#include "plugin/inner/ModulationPluginBaseSyncSimple.h"

#include "core/Format.h"
#include "gui/editors/SignalGeneratorEditor.h"

#include <algorithm>

void OxModulationPluginBaseSyncSimple::InitShapeParameters(int rateIndex, const RateRange& range,
                                                           int syncIndex, OxSpecialParameterInfo& shape)
{
    InitRateParameter(rateIndex, range, syncIndex);
    shape.Kind = OxSpecialParameterInfo::SignalGenerator;
    shape.Name = "Shape";
    shape.Object = &Generator;
    // The record holds the address of the pointer, so it sees the editor come in CreateEditor and
    // go in DestroyEditor.
    shape.EditorSlot = &SignalEditor;
    shape.PresetManager = &Generator.Presets;
}

int OxModulationPluginBaseSyncSimple::SetupProcessing(int channels, double sampleRate)
{
    // Taken at setup rather than in a constructor, since the host side may point lockRef at
    // another lock after this object is built.
    Generator.Lock = lockRef;
    Generator.StartPlaying(sampleRate);
    return OxModulationPluginBase_NoSignalGenerator::SetupProcessing(channels, sampleRate);
}

void OxModulationPluginBaseSyncSimple::AdvanceSamples(int count)
{
    // The base method takes the same lock again, so one thread must be able to hold it twice.
    OxLocker locker(lockRef);
    Generator.Advance(count);
    OxModulationPluginBase_NoSignalGenerator::AdvanceSamples(count);
}

bool OxModulationPluginBaseSyncSimple::StoreSettings(OxXMLItem& item)
{
    bool result = OxAudioEffectPlugin::StoreSettings(item);
    Generator.Save(item.AddSubItem("shape"));
    return result;
}

bool OxModulationPluginBaseSyncSimple::LoadSettings(OxXMLItem& item)
{
    OxGuard([&] { // a damaged shape leaves the rest
        OxLocker locker(lockRef);
        // A sub-item holds a full shape. Without one, a plain number in the attribute is clamped
        // to the library's range, and the waveform is rebuilt from it; if the attribute is missing
        // too, the present Shape stays.
        if (OxXMLItem* shape = item.FindSubItem("shape"))
            return Generator.Load(*shape);
        Generator.EnvelopeDepth = 0; // as older versions stored it
        if (const OxString* text = item.FindAttribute("shape"))
            Generator.Shape = std::clamp(text->ToDouble(), 0.0, OxShapeLibrary::ShapeCount - 1.0);
        Generator.RebuildWaveform();
    });
    return OxAudioEffectPlugin::LoadSettings(item);
}

void OxModulationPluginBaseSyncSimple::CreateEditor(const OxPluginEditorAreas& areas)
{
    OxModulationPluginBase_NoSignalGenerator::CreateEditor(areas);
    SignalEditor = new OxSignalGeneratorEditor(areas.user, "signaleditor", &Generator, GetArrangement(),
                                               SignalEditorOption ? true : std::optional<bool>());
    SignalEditor->SetHelp(OxTranslate("<name>Signal graph</name> defines low frequency oscillator shape."));
    areas.user->SetClientControl(SignalEditor);
}

void OxModulationPluginBaseSyncSimple::DestroyEditor()
{
    OxModulationPluginBase_NoSignalGenerator::DestroyEditor();
    SignalEditor = nullptr;
}
