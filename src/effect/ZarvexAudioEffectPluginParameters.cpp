/*
 * Describes the parameters of the plug-in: ranges, starting values, units, flags and help texts.
 * Plain numeric ones stand in tables that InitFloats copies into the infos, while switches,
 * enumerations and groups are set up singly. A row names its target by index, counted from the
 * start of infos for output and follower, and from a filter's first parameter for the filter rows.
 * Extra flags, columns and random limits are applied after InitFloats, so that they have the last
 * word. The processing code reads its glides from the same infos.
 */
#include "core/Format.h"
#include "effect/ZarvexAudioEffectPlugin.h"
#include "plugin/inner/PresetManagerPluginGroup.h"

#include <cmath>

namespace {
// This constant and the next name flags to take away, not to set: they are passed to Set together
// with false.
constexpr uint32_t Live = OxParameterInfo::NeedsUpdate; // read in every block, so there is nothing to update
constexpr uint32_t Steady = OxParameterInfo::Randomizable; // random settings leave it
// A constexpr table below stores the address of this unit, which requires an object with static
// storage.
constexpr OxPlainUnit Semitones([](double value) { return OxFormat("{+0.2}").Arg(value).GetString(); },
                                ParseNumber);

// The position is the value of the Quality enumeration, whose default of 2 selects Normal. A name
// inserted in the middle would shift the meaning of the numbers after it.
const char* const QualityNames[] = {"Lowest", "Low", "Normal", "High", "Ultra"};

// One numeric parameter as a table row. The index applies to the array given to InitFloats, and
// clearedFlags lists the flags to remove afterwards, with 0 leaving them as InitFloat set them.
struct FloatRow {
    int index;
    const char* name;
    // Filter rows get the filter number appended, so Gain becomes Gain1 or Gain2 beside the plain
    // Gain of the output.
    const char* caption;
    // Frequencies are written here in plain hertz, although the parameter itself holds a
    // logarithm.
    double min, max, initial;
    const OxUnit* unit;
    uint32_t clearedFlags;
    const char* help;
};

constexpr FloatRow OutputRows[] = {
    {ZarvexAudioEffectPlugin::DryWet, "Dry/wet", "Depth", 0, 1, 1, &OxUnits::Percent, Live,
     "<name>Dry/wet</name> defines ratio between dry and wet signals. 100% means fully processed, 0% means "
     "no processing at all. Note that values in between may cause phase effects."},
    {ZarvexAudioEffectPlugin::Saturation, "Saturation", "Saturation", 0, 1, 0, &OxUnits::Percent,
     Live | Steady,
     "<name>Saturation</name> controls the amount of saturation applied before the output gain. Its "
     "algorithm differs from that of the output saturation of the filters, so you may want to combine both."},
    {ZarvexAudioEffectPlugin::Gain, "Gain", "Gain", -24, 24, 0, &OxUnits::Decibels, Steady,
     "<name>Gain</name> defines the output gain. It is applied after the saturation and before the output "
     "clipper, so you can use it to control how hard the clipper works."},
};

// One table serves each filter, because its indices count from the filter's first parameter.
// Saturation and Gain also occur among the output rows with the same captions, and the suffix
// given to InitFloats keeps them apart.
constexpr FloatRow FilterRows[] = {
    {FilterStage::Drive, "Drive", "Drive", 0, 1, 0, &OxUnits::Percent, Live | Steady,
     "<name>Drive</name> distorts the input of the filter and so creates harmonics for it to work with. Rich "
     "inputs may become too dirty. If the input is harmonic already, such as a sawtooth, only the levels of "
     "its harmonics change. Use the upsampling of the plug-in to avoid aliasing."},
    {FilterStage::DriveMode, "Drive mode", "DriveMode", 0, 1, 0, &OxUnits::Percent, Live,
     "<name>Drive mode</name> controls input distortion character. Essentially this controls the levels of "
     "different harmonics."},
    {FilterStage::Saturation, "Saturation", "Saturation", 0, 1, 0, &OxUnits::Percent, Live | Steady,
     "<name>Saturation</name> distorts the output of the filter and so brings back harmonics. You can for "
     "example take a sine, drive it to create harmonics, remove these by a low-pass filter, and create new "
     "ones by the saturation."},
    {FilterStage::OutputGain, "Output gain", "GainOut", -48, 48, 0, &OxUnits::Decibels, Steady,
     "<name>Output gain</name> is applied after the filter and controls the input of what follows. When "
     "drive or the gain of the filter are high, you will usually want to lower it. A Sub-X filter with a "
     "high gain may for example exceed +20 dB."},
    {FilterStage::Frequency, "Frequency", "F", 20, 20000, 800, &OxUnits::FrequencyLog, Live,
     "<name>Frequency</name> controls filter central frequency."},
    {FilterStage::FrequencyRange, "Frequency range", "FRange", -1, 1, 0, &OxUnits::Percent, Live,
     "<name>Frequency range</name> defines how far the control signal of LFO and follower moves the "
     "frequency around its center. 0% means no modulation. With positive values the frequency rises with the "
     "control signal: its middle gives the center, the bottom of the LFO or silence in the follower the "
     "lowest frequency. Negative values turn this round."},
    {FilterStage::Resonance, "Resonance", "Q", 0, 1, 0.4, &OxUnits::Percent, Live,
     "<name>Resonance</name> controls the filter central resonance. Note that it is used only for some "
     "filters."},
    {FilterStage::ResonanceRange, "Resonance range", "QRange", -1, 1, 0, &OxUnits::Percent, Live,
     "<name>Resonance range</name> defines how far the control signal of LFO and follower moves the "
     "resonance around its center. 0% means no modulation. With positive values the resonance rises with the "
     "control signal: its middle gives the center, the bottom of the LFO or silence in the follower the "
     "lowest resonance. Negative values turn this round."},
    {FilterStage::Gain, "Gain", "Gain", -48, 48, 0, &OxUnits::Decibels, Live,
     "<name>Gain</name> controls the central gain of the filter. Note that it is used only for some "
     "filters."},
    {FilterStage::GainRange, "Gain range", "GainRange", -1, 1, 0, &OxUnits::Percent, Live,
     "<name>Gain range</name> defines how far the control signal of LFO and follower moves the gain around "
     "its center. 0% means no modulation. With positive values the gain rises with the control signal: its "
     "middle gives the center, the bottom of the LFO or silence in the follower the lowest gain. Negative "
     "values turn this round."},
    {FilterStage::Character, "Character", "Character", 0, 1, 0.5, &OxUnits::Percent, Live,
     "<name>Character</name> controls features specific to the filter, such as the dispersion of harmonics. "
     "For polymorph filters it defines the internal structure, therefore their character cannot be "
     "modulated."},
    {FilterStage::CharacterRange, "Character range", "CharacterRange", -1, 1, 0, &OxUnits::Percent, Live,
     "<name>Character range</name> defines how far the control signal of LFO and follower moves the "
     "character around its center. 0% means no modulation. With positive values the character rises with the "
     "control signal: its middle gives the center, the bottom of the LFO or silence in the follower the "
     "lowest character. Negative values turn this round."},
    {FilterStage::Trim, "Trim", "Trim", 0, 1, 0, &OxUnits::Percent, Live | Steady,
     "<name>Trim</name> defines the minimum of the control signal. With a sawtooth LFO for example it cuts "
     "off the bottom, so that the filter stays at its minimum frequency for longer."},
    {FilterStage::MIDIOffset, "Follow MIDI offset", "FMOffset", -84, 84, 0, &Semitones, Live, ""},
};

// Indexed from the start of infos like the output rows. The max level is an amplitude here;
// StartGlides squares it, since the follower works on powers.
constexpr FloatRow FollowerRows[] = {
    {ZarvexAudioEffectPlugin::FollowerDepth, "Depth", "FollowerDepth", 0, 1, 0, &OxUnits::Percent, Live,
     "<name>Depth</name> defines how much the level follower controls the filters. For 0% the filters are "
     "fully LFO based. For 100% the LFO is disabled and only follower is relevant."},
    {ZarvexAudioEffectPlugin::FollowerAttack, "Attack", "FollowerAttack", 0, 10, 0.01, &OxUnits::TimeMS, 0,
     "<name>Attack</name> defines level follower attack time, thus how quickly the level can rise."},
    {ZarvexAudioEffectPlugin::FollowerRelease, "Release", "FollowerRelease", 0, 10, 0.01, &OxUnits::TimeMS, 0,
     "<name>Release</name> defines level follower release time, thus how quickly the level can fall."},
    {ZarvexAudioEffectPlugin::FollowerRMSLength, "RMS length", "FollowerRMS", 0, 0.1, 0.001, &OxUnits::TimeMS,
     0,
     "<name>RMS length</name> defines window length used for smoothing the input. In most cases the input "
     "waveform contains lots of separate peaks and short transients. RMS can be used to smooth them."},
    {ZarvexAudioEffectPlugin::FollowerMaxLevel, "Max level", "FollowerMax", 0, 1, 1, &OxUnits::VolumeSqrt,
     Live,
     "<name>Max level</name> defines the maximum level assumed on the input, which causes the filters to "
     "have maximum frequency, Q and gain."},
    {ZarvexAudioEffectPlugin::PhaseDifference, "Phase difference", "LFOPhaseDiff", -1, 1, 0,
     &OxUnits::Degrees, 0,
     "<name>Phase difference</name> defines phase difference between particular channels. This is a simple "
     "way to widen the stereo image."},
};

// Fills one info per row. Count is deduced from the table, so a row can be added without changing
// a number elsewhere. The suffix stays empty for parameters that exist once.
template <int Count>
void InitFloats(OxParameterInfo* infos, const FloatRow (&rows)[Count], const OxString& suffix = OxString())
{
    for (const FloatRow& row : rows) {
        // Frequencies are kept as base 10 logarithms, so that equal steps are equal musical
        // intervals: the limits 20 and 20000 become about 1.3 and 4.3, the default 800 about 2.9.
        // The filter code raises 10 to the value again. Other units pass unchanged.
        auto convert = [&](double value) {
            return row.unit == &OxUnits::FrequencyLog ? std::log10(value) : value;
        };
        OxParameterInfo& info = infos[row.index];
        info.InitFloat(OxTranslate(row.name), row.caption + suffix, OxTranslate(row.help), convert(row.min),
                       convert(row.max), convert(row.initial), OxString(), row.unit);
        // Has to follow InitFloat, or the flags could be set again after they were cleared.
        info.Set(row.clearedFlags, false);
    }
}

void SetColumns(OxParameterInfo& info, int first, int second, int third)
{
    info.Columns[0] = first;
    info.Columns[1] = second;
    info.Columns[2] = third;
}
} // namespace

// Sets up the end of the signal chain. InitFloats runs first, as the flags and columns added here
// refine the infos that it fills.
void ZarvexAudioEffectPlugin::InitOutputParameters()
{
    InitFloats(infos, OutputRows);
    infos[DryWet].Set(OxParameterInfo::EmphasizedCaption);
    SetColumns(infos[DryWet], 0, 4, 4);
    SetColumns(infos[Saturation], 2, 0, 0);
    infos[Gain].Set(OxParameterInfo::OutputGain);
    infos[Clipping].InitSwitch(
        OxTranslate("Clipping"), "Clipping",
        OxTranslate("<name>Clipping</name> enables a hard clipper at the end of the processed signal, before "
                    "it is mixed with the dry one by <reference>Dry/wet</reference>. Use it against the "
                    "peaks of wild settings or as a further distortion."),
        false);
    infos[Clipping].Set(Steady, false);
}

// Sets up one filter and wires its stage. The number counts from 1, picks the stretch of infos
// that belongs to the stage and is appended to the captions, so it must not exceed the number of
// stages.
void ZarvexAudioEffectPlugin::InitFilterParameters(int number)
{
    // Number 1 starts at FirstFilter and number 2 lies ParameterCount further on, so the stretches
    // don't overlap.
    int first = FirstFilter + (number - 1) * FilterStage::ParameterCount;
    OxString suffix = OxString::FromInt64(number);
    FilterStage& stage = GetStage(first);
    // The first filter alone starts enabled. InitGroup below receives the address of this flag.
    stage.Enabled = number == 1;
    // Points into the shared array and has to be set before the lines below index through it with
    // the stage's own numbers.
    stage.Infos = infos + first;

    OxParameterInfo& group = stage.Infos[FilterStage::Enable];
    group.InitGroup(OxTranslate("Filter ") + suffix,
                    OxTranslate("<name>Filter panel</name> contains settings for the particular filter."),
                    number > 1, "FilterEnabled" + suffix, &stage.Enabled);
    // Gets the index within the whole plug-in, since it is handed the plug-in and not the stage.
    group.PresetManager = new OxPresetManagerPluginGroup(this, first, "ZarvexFilter");
    group.PresetManager->factoryPresets = "oxfilters";

    InitFloats(stage.Infos, FilterRows, suffix);
    // The MIDI follow window edits this one instead.
    stage.Infos[FilterStage::MIDIOffset].Set(OxParameterInfo::HiddenFromPanel);
    stage.Infos[FilterStage::Gain].HighestRandom = 12;         // some types take it as plain gain
    // The full range of 1 stands for 48 dB here, and 0.125 * 48 = 6.
    stage.Infos[FilterStage::GainRange].HighestRandom = 0.125; // 6 dB
    stage.Infos[FilterStage::Clip].InitSwitch(
        OxTranslate("Clip"), "Clip" + suffix,
        OxTranslate("<name>Clip</name> enables a hard clipper after the output gain of the filter."), false,
        true);
    stage.Infos[FilterStage::Quality].InitEnum(
        OxTranslate("Quality"), "Quality" + suffix,
        OxTranslate("<name>Quality</name> controls the ratio between audio quality and CPU requirements."),
        QualityNames, (int)std::size(QualityNames), 2);
    stage.Infos[FilterStage::Quality].Set(Steady, false);
    // Names and count come from the filter class, so the list here follows it when types are
    // added; the help text doesn't.
    stage.Infos[FilterStage::Type].InitEnum(
        OxTranslate("Type"), "Type" + suffix,
        OxTranslate("<name>Type</name> selects the filter. The types differ in what they need of the CPU. "
                    "Low-pass and high-pass filters have slopes from 6 to 120 dB per octave, band-pass and "
                    "notch filters from 12. Peak and shelf filters work as in equalizers. Harmonics filters "
                    "are combinations of peak filters on octaves, linear ones on integer multiples of the "
                    "frequency; the swap versions invert the gain for odd and even harmonics. Sub-X, Over-X "
                    "and Band-X filters combine other filters and are made for wobbling basses. Formant "
                    "filters simulate vowels. Comb and diffuser filters consist of delays. The structure of "
                    "polymorph filters follows the character; they need the most CPU."),
        OxGeneralizedFilter::GetTypeNames(), OxGeneralizedFilter::TypeCount, 1);
    SetColumns(stage.Infos[FilterStage::Type], 1, 1, 1);

    // Takes indices into the whole infos array, hence the added first. Both parameters have been
    // filled in by now.
    stage.FollowMIDI.Attach(*this, first + FilterStage::Frequency, first + FilterStage::MIDIOffset);
    // Hands over the address of a member of the stage, so the stage must stay where it is while
    // MIDIReset refers to it.
    MIDIReset.Children.Add(&stage.FollowMIDI);
}

// Sets up the two sources of the control signal, level follower and oscillator, which RenderCurves
// blends by the follower depth.
void ZarvexAudioEffectPlugin::InitFollowerParameters()
{
    infos[Follower].InitGroup(
        OxTranslate("Follower"),
        OxTranslate("<name>Follower panel</name> contains parameters of the input level follower."), false,
        "FollowerEnabled", &followerEnabled);
    SetColumns(infos[Follower], 1, 5, 5);
    infos[LFO].InitGroup(
        OxTranslate("LFO"),
        OxTranslate("<name>LFO panel</name> contains parameters of the low-frequency oscillator."), false,
        OxString());
    // The presets are part of the generator, so the next line keeps the group from claiming them
    // as its own. The managers of the filter groups are made with new instead.
    infos[LFO].PresetManager = &Generator.Presets; // of its shape
    infos[LFO].OwnsPresetManager = false;

    InitFloats(infos, FollowerRows);
    infos[FollowerDepth].Set(OxParameterInfo::EmphasizedCaption);
    SetColumns(infos[FollowerAttack], 2, 0, 0);
    for (int index : {FollowerAttack, FollowerRelease, FollowerRMSLength})
        infos[index].Scale = 2;
    infos[FollowerSideChain].InitSwitch(
        OxTranslate("Side-chain"), "FollowerSideChain",
        OxTranslate("<name>Side-chain</name> lets the follower listen to the side-chain input of the plug-in "
                    "instead of the signal that is filtered."),
        false, true);
    infos[Invert].InitSwitch(
        OxTranslate("Invert"), "LFOInvert",
        OxTranslate("<name>Invert button</name> inverts the oscillator shape vertically."), false, true);
    // StartGlides reads the switch as a glide each time, so a change needs no separate update.
    infos[Invert].Set(Live, false);

    // Works on the rate and synchronization infos, so the adjustments to both have to come after
    // it.
    InitShapeParameters(Rate, {0.01, 100, 4}, Synchronization, specialInfos[0]);
    SignalEditorOption = true;
    infos[Rate].Caption = "LFORate";
    SetColumns(infos[Synchronization], 1, 3, 3); // two sliders in a row would be too short
    infos[Synchronization].Set(OxParameterInfo::Break0 | OxParameterInfo::Break1 | OxParameterInfo::Break2);
}
