/*
 * Writes a generator's settings to an XML element and reads them back, for documents and presets
 * alike. Save stores only the settings of the present mode; Load picks its reader by the stored
 * mode and then rebuilds the waveform. Tables of names, member pointers and ranges drive both
 * directions for many of the numbers. A setting that is missing from the element keeps its value
 * or goes to a default, depending on which it is. Data blocks are decoded into local memory first,
 * and the lock is taken only to move the results in.
 */
#include "shapes/SignalGenerator.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"
#include "dsp/Vectors.h"
#include "presets/PresetUI.h"

namespace {

using HarmonicsData = OxSignalGeneratorSettings::HarmonicsData;
using OperationsRecord = OxSignalGeneratorSettings::OperationsRecord;

struct Range {
    double low = 0, high = 1;
};
constexpr Range Bipolar = {-1, 1};

// The name is part of the document format. The range limits what is loaded, not what is saved.
template <class Record>
struct NumberKey {
    const char* name;
    OxRelaxed<double> Record::* value;
    Range range = {};
};

// Written when they aren't 0, and 0 when they are missing.
constexpr NumberKey<OperationsRecord> OperationKeys[] = {{"Phase", &OperationsRecord::Phase, Bipolar},
                                                         {"Skew", &OperationsRecord::Skew, Bipolar},
                                                         {"FullSkew", &OperationsRecord::FullSkew, Bipolar},
                                                         {"Halve", &OperationsRecord::Halve, Bipolar}};
constexpr NumberKey<HarmonicsData> PostProcessKeys[] = {
    {"PostProcess.Sharpen", &HarmonicsData::Sharpen, Bipolar},
    {"PostProcess.Noise", &HarmonicsData::Noise},
    {"PostProcess.Clean", &HarmonicsData::Clean},
    {"PostProcess.Compress", &HarmonicsData::Compress},
    {"PostProcess.Harmonize", &HarmonicsData::Harmonize}};

// Always written; a missing one keeps its value.
constexpr NumberKey<HarmonicsData> HarmonicsKeys[] = {
    {"Harmonicity", &HarmonicsData::Harmonicity, Bipolar},
    {"Slope", &HarmonicsData::Slope, Bipolar},
    {"Fullness", &HarmonicsData::Fullness},
    {"FundamentalMinimum", &HarmonicsData::FundamentalMinimum},
    {"SampleRatio", &HarmonicsData::SampleRatio},
    {"SamplePosition", &HarmonicsData::SamplePosition}};

OxString GetIndexedName(const char* name, int index)
{
    return name + OxString::FromInt64(index);
}

// Save may write into an element that was saved to before; removing the old part avoids duplicates
// and attributes that no longer apply.
OxXMLItem& RenewSubItem(OxXMLItem& item, const char* name)
{
    item.RemoveSubItems(name);
    return item.AppendSubItem(name);
}

// An attribute that is there already isn't removed for a 0, so this suits only freshly made
// elements.
void SaveUnlessZero(OxXMLItem& item, const OxString& name, double value)
{
    if (!OxIsZero(value))
        item.SetAttribute(name, value);
}

void LoadNumber(OxXMLItem& item, const OxString& name, OxRelaxed<double>& value, Range range = {})
{
    if (const OxString* text = item.FindAttribute(name))
        value = std::clamp(text->ToDouble(), range.low, range.high);
}

// Unlike LoadNumber, this resets a setting whose attribute is missing, so nothing of an earlier
// document lingers where a 0 was left out.
double LoadOrZero(OxXMLItem& item, const OxString& name, Range range = {})
{
    OxRelaxed<double> value;
    LoadNumber(item, name, value, range);
    return value;
}

// Older documents have a child element in place of each attribute.
OxString LoadIndexed(const OxXMLItem& item, const char* name, int index)
{
    // A child element wins over an attribute of the same name, for instance Item3.
    OxString key = GetIndexedName(name, index);
    const OxXMLItem* child = item.FindSubItem(key);
    return child ? child->GetAttribute("value") : item.GetAttribute(key);
}

void LoadFloats(const OxXMLItem& item, float* values, int count)
{
    item.GetPayload(values, count * (int)sizeof(float), true);
    // A value that isn't finite would spread through every sum it enters.
    for (int i = 0; i < count; i++)
        if (!std::isfinite(values[i]))
            values[i] = 0;
}

void SaveFloats(OxXMLItem& item, const float* values, int count)
{
    item.SetPayload(values, count * (int)sizeof(float), true);
}

} // namespace

void OxSignalGenerator::Save(OxXMLItem& item)
{
    item.SetAttribute("Mode", OxSignalGeneratorMode::Identifiers[Mode]);
    // Elements that belong to the other mode are neither written nor removed.
    if (Mode == OxSignalGeneratorMode::Harmonics)
        SaveHarmonics(item);
    else
        SaveNormal(item);
    Presets.StoreCurrentPresetIndex({true, item});
}

void OxSignalGenerator::SaveNormal(OxXMLItem& item)
{
    item.SetAttribute("value", Shape);
    item.SetAttribute("Smoothness", Smoothness);
    item.SetAttribute("EnvelopeDepth", EnvelopeDepth);
    Envelope.Store({true, RenewSubItem(item, "Envelope")});

    OxXMLItem& steps = RenewSubItem(item, "Step");
    steps.SetAttribute("StepItemCount", StepItemCount);
    steps.SetAttribute("StepDepth", StepDepth);
    // Written only when off, since LoadSteps takes a missing one as on.
    if (!StepBaseLowest)
        steps.SetAttribute("StepBaseLowest", 0);
    // With 8 steps in use, Item0 to Item7 are always written, but Item9 only if it isn't -1, the
    // initial value that LoadSteps gives back to it.
    for (int i = 0; i < MaxSteps; i++) {
        if (i < StepItemCount || StepValues[i] != GetInitialStep(i)) // steps that are kept for later
            steps.SetAttribute(GetIndexedName("Item", i), StepValues[i]);
        if (StepTypes[i])
            steps.SetAttribute(GetIndexedName("Types", i), StepTypes[i]);
    }

    // The presence of this element is what marks the sample as enabled, so switching it off drops
    // the depth from the document too.
    item.RemoveSubItems("CustomSample");
    if (CustomSampleEnabled) {
        OxXMLItem& sample = item.AppendSubItem("CustomSample");
        sample.SetAttribute("Depth", CustomSampleDepth);
        sample.SetText(CustomText);
    }

    OxXMLItem& operations = RenewSubItem(item, "Operations");
    for (const auto& key : OperationKeys)
        SaveUnlessZero(operations, key.name, Operations.*key.value);
    for (int i = 2; i <= 8; i++) {
        SaveUnlessZero(operations, GetIndexedName("Harmonic", i), Operations.HarmonicLevel[i]);
        SaveUnlessZero(operations, GetIndexedName("HarmonicPhase", i), Operations.HarmonicPhase[i]);
    }
    if (Operations.TransformEnable)
        operations.SetAttribute("TransformEnable", 1);
    if (Operations.AmplitudeTransformEnable)
        operations.SetAttribute("AmplitudeTransformEnable", 1);
    // The curves are stored even while their switches are off.
    Operations.Transform.Store({true, operations.AppendSubItem("Transform")});
    Operations.AmplitudeTransform.Store({true, operations.AppendSubItem("AmplitudeTransform")});
}

void OxSignalGenerator::SaveHarmonics(OxXMLItem& item) const
{
    OxXMLItem& harmonics = RenewSubItem(item, "Harmonics");
    harmonics.SetAttribute("Count", Harmonics.Count);
    // Only the first Count entries are stored; LoadHarmonics leaves those above them as they are.
    SaveFloats(harmonics.AppendSubItem("Magnitudes"), Harmonics.Magnitudes, Harmonics.Count);
    SaveFloats(harmonics.AppendSubItem("Phases"), Harmonics.Phases, Harmonics.Count);
    for (const auto& key : HarmonicsKeys)
        harmonics.SetAttribute(key.name, Harmonics.*key.value);
    // Seeds from 2^63 on are written as negative numbers, and the cast in LoadHarmonics turns them
    // back: -1 stands for 2^64 - 1.
    harmonics.SetAttribute("Seed", (int64_t)Harmonics.Seed);
    harmonics.SetAttribute("SampleFilePath", SampleFilePath);
    for (const auto& key : PostProcessKeys)
        SaveUnlessZero(harmonics, key.name, Harmonics.*key.value);
}

void OxSignalGenerator::Load(OxXMLItem& item)
{
    ReplaceCount++;
    int mode = OxSignalGeneratorMode::Parse(item.GetAttribute("Mode"));
    if (mode == OxSignalGeneratorMode::Harmonics)
        LoadHarmonics(item.AddSubItem("Harmonics"));
    else
        LoadNormal(item);
    // Set once the reader has returned, so an exception leaves the old mode in place. The rebuild
    // comes last because it depends on both the mode and the settings.
    Mode = mode;
    Presets.StoreCurrentPresetIndex({false, item});
    RebuildWaveform();
}

// Data blocks come first: a damaged one throws before anything has changed.
void OxSignalGenerator::LoadNormal(OxXMLItem& item)
{
    OxXMLItem* sample = item.FindSubItem("CustomSample");
    OxList<float> table;
    if (sample) {
        table.Resize(TableSize);
        LoadFloats(*sample, table.GetData(), TableSize);
        OxClipVector(table.GetData(), TableSize, -1, 1);
    }

    OxLocker locker(*Lock);
    CustomSampleEnabled = sample != nullptr;
    if (sample) {
        LoadNumber(*sample, "Depth", CustomSampleDepth);
        std::swap(CustomTable, table);
        CustomText = sample->GetText();
    } else {
        CustomSampleDepth = 0;
    }
    LoadNumber(item, "value", Shape, {0, OxShapeLibrary::ShapeCount - 1});
    LoadNumber(item, "Smoothness", Smoothness);
    // A missing envelope depth becomes 0, while a missing shape or smoothness keeps its value.
    EnvelopeDepth = LoadOrZero(item, "EnvelopeDepth");
    if (OxXMLItem* envelope = item.FindSubItem("Envelope"))
        Envelope.Store({false, *envelope});
    if (OxXMLItem* steps = item.FindSubItem("Step"))
        LoadSteps(*steps);
    LoadOperations(item.AddSubItem("Operations"));
}

void OxSignalGenerator::LoadSteps(OxXMLItem& item)
{
    // Read first, because the loop below compares with it. A missing count keeps the present one,
    // and a stored one is forced into 2..32, so 1 becomes 2.
    if (const OxString* text = item.FindAttribute("StepItemCount"))
        StepItemCount = (int)std::clamp<int64_t>(text->ToInt64(), 2, MaxSteps);
    LoadNumber(item, "StepDepth", StepDepth);
    StepBaseLowest = item.GetAttribute("StepBaseLowest", "1").ToInt64() != 0;
    for (int i = 0; i < MaxSteps; i++) {
        OxString value = LoadIndexed(item, "Item", i);
        // Only steps past the count get back their initial 1 or -1 when they are missing; these
        // are the ones that SaveNormal may leave out.
        StepValues[i] = i >= StepItemCount && value.IsEmpty()
                            ? GetInitialStep(i)
                            : (float)std::clamp(value.ToDouble(), -1.0, 1.0);
        StepTypes[i] = (int8_t)std::clamp<int64_t>(LoadIndexed(item, "Types", i).ToInt64(), 0,
                                                   OxShapeLibrary::StepCurveCount); // hosts count one more
    }
}

// Runs under the lock that LoadNormal holds. Missing numbers and switches are reset, but a missing
// curve keeps its shape.
void OxSignalGenerator::LoadOperations(OxXMLItem& item)
{
    for (const auto& key : OperationKeys)
        Operations.*key.value = LoadOrZero(item, key.name, key.range);
    for (int i = 2; i <= 8; i++) {
        Operations.HarmonicLevel[i] = LoadOrZero(item, GetIndexedName("Harmonic", i), Bipolar);
        Operations.HarmonicPhase[i] = LoadOrZero(item, GetIndexedName("HarmonicPhase", i), Bipolar);
    }
    Operations.TransformEnable = item.GetAttribute("TransformEnable").ToInt64() != 0;
    Operations.AmplitudeTransformEnable = item.GetAttribute("AmplitudeTransformEnable").ToInt64() != 0;
    if (OxXMLItem* envelope = item.FindSubItem("Transform"))
        Operations.Transform.Store({false, *envelope});
    if (OxXMLItem* envelope = item.FindSubItem("AmplitudeTransform"))
        Operations.AmplitudeTransform.Store({false, *envelope});
}

void OxSignalGenerator::LoadHarmonics(OxXMLItem& item)
{
    const OxString* storedCount = item.FindAttribute("Count");
    int64_t count = storedCount ? storedCount->ToInt64() : Harmonics.Count.Get();
    // Checked in 64 bits, before the cast to int could hide a bad value. A count outside 0..256
    // leaves the count, magnitudes and phases as they are, while the remaining settings still
    // load.
    bool valid = count >= 0 && count <= MaxHarmonics;
    // Filled before the lock and before any change, so a damaged block can throw without leaving
    // half-loaded harmonics. Phases stay 0 when only their block is missing.
    float magnitudes[MaxHarmonics] = {}, phases[MaxHarmonics] = {};
    if (OxXMLItem* data = valid ? item.FindSubItem("Magnitudes") : nullptr) {
        LoadFloats(*data, magnitudes, (int)count);
        if (OxXMLItem* phaseData = item.FindSubItem("Phases"))
            LoadFloats(*phaseData, phases, (int)count);
    } else if (valid) {
        // Without a block of magnitudes each harmonic has its own numbers, X0 and Y0 for the
        // first.
        for (int i = 0; i < count; i++) {
            magnitudes[i] = (float)LoadIndexed(item, "X", i).ToDouble();
            phases[i] = (float)LoadIndexed(item, "Y", i).ToDouble();
        }
    }

    OxLocker locker(*Lock);
    if (valid) {
        // A stored 0 becomes 1; the one harmonic is then copied from the zeroed array and is
        // silent.
        Harmonics.Count = std::max(1, (int)count);
        std::copy_n(magnitudes, Harmonics.Count, Harmonics.Magnitudes);
        OxClipVector(Harmonics.Magnitudes, Harmonics.Count, 0, 1);
        std::copy_n(phases, Harmonics.Count, Harmonics.Phases);
    }
    for (const auto& key : HarmonicsKeys)
        LoadNumber(item, key.name, Harmonics.*key.value, key.range);
    for (const auto& key : PostProcessKeys)
        Harmonics.*key.value = LoadOrZero(item, key.name, key.range);
    if (const OxString* text = item.FindAttribute("Seed"))
        Harmonics.Seed = (uint64_t)text->ToInt64();
    if (const OxString* text = item.FindAttribute("SampleFilePath"))
        SampleFilePath = *text;
}

// Presets

bool OxSignalGenerator::StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent,
                                           bool keepName)
{
    // The name is settled first: if that fails, Save isn't reached and false is returned.
    if (!OxAskNewPresetName(preset, presetCount, parent, keepName))
        return false;
    Save(preset);
    return true;
}

bool OxSignalGenerator::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    // Presets are laid out like documents, so Load does all the work; a damaged data block leaves
    // through here as an exception, not as false.
    Load(preset);
    return true;
}
