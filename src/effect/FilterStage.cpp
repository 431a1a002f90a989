/*
 * Sends a block in place through drive, filter, saturation, offset removal, gain and clipping.
 * StartGlides samples the switch, picks the filter and sets up ramps, which Process then uses and
 * advances. Two fades overlap here: share blends the whole stage with its dry input, while arrival
 * leads from one set of filters to the other when the type changes. Silence ends both histories,
 * so that nothing old is heard when the stage comes back.
 */
#include "effect/FilterStage.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double Nothing = 1e-20;                 // amounts up to here switch a step off
constexpr double Reaches[] = {1.5, 0.5, 48, 0.5}; // of the curve around frequency, resonance, gain, character
constexpr double FadeTime = 0.01;                 // s, when a stage is switched

bool IsOff(const OxSaturationCurve& curve)
{
    // A curve that glides is not off, even if it starts at 0.
    return curve.Wet.IsConstant() && curve.Wet.Value <= Nothing;
}

// Whether each character is another filter.
bool IsDrawn(int type)
{
    // Such a filter uses a character but no range for it, so the curve cannot sweep it.
    // ChooseFilter treats a new character as a new filter instead.
    return OxGeneralizedFilter::Uses(type, OxGeneralizedFilter::Character) &&
           !OxGeneralizedFilter::Uses(type, OxGeneralizedFilter::CharacterRange);
}
} // namespace

FilterStage::FilterStage()
{
    driveCurve.Setup(6, 0);
    driveCurve.AsymmetryEnd = INFINITY; // folds what is too loud, which is clipped afterwards
    outputCurve.Setup(6, 0);
}

void FilterStage::Reset(int channels, double sampleRate)
{
    // The count must not exceed MaxChannels, the size of these arrays.
    for (Filters& each : both)
        for (int i = 0; i < channels; i++)
            each.states[i].Reset(sampleRate);
    Silence();
    share = -1;
}

void FilterStage::Silence()
{
    // The other set needs no clearing here: with type -1 it is not run, and ChooseFilter clears it
    // once it becomes the current one.
    for (OxGeneralizedFilter::ChannelState& state : current->states)
        state.Forget();
    for (auto& channel : offsetStates)
        for (OxIIRState& state : channel)
            state.Release();
    // Type -1 marks a set as empty, so the next filter has no predecessor to fade from.
    current->type = last->type = -1;
    arrival = 2;
}

void FilterStage::StartGlides(int length)
{
    isOn = Enabled;
    // After Reset the stage starts fully on or fully off, without a fade.
    if (share < 0)
        share = isOn;
    if (!IsHeard())
        return;
    // A share of 0 gets past the check above only when the stage has just been enabled. Silence
    // has emptied both sets by then, so arrival merely fades in the filter's input.
    if (share == 0) { // it is switched on
        arrival = 0;
        for (int i = 0; i < ParameterCount; i++)
            Infos[i].EndGlide();
    }
    if (share == 0 || arrival.Value >= 2) // each filter is heard before the next one starts
        ChooseFilter();
    for (int i = 0; i < 4; i++)
        StartSweep(i, length);
    // Only the lower bound of the curve moves. The upper one stays at 1.
    if (!Infos[Trim].IsAtRest()) {
        double lowest, lastLowest;
        Infos[Trim].GetRamp(length, lowest, lastLowest);
        trim.Move({lowest, 1}, {lastLowest, 1}, length);
    }
    if (!Infos[Drive].IsAtRest() || !Infos[DriveMode].IsAtRest())
        StartDrive(length);
    StartSaturation(outputCurve, Infos[Saturation], length);
    OxAudioEffectPlugin::StartGain(outputLevel, Infos[OutputGain], length);
}

// Another filter starts with the parameters' new values, while the last one stays where it is.
void FilterStage::ChooseFilter()
{
    int type = Infos[Type].Enumeration.Value;
    double seed = GetSeed(type);
    // Comparing the seed as well makes a changed character of a drawn filter take the same
    // crossfade as a changed type.
    if (type == current->type && seed == current->seed)
        return;
    // The swap keeps the sounding filter with its states and sweeps in the other set. There is
    // nothing to keep after Silence or while the stage is still at share 0.
    if (current->type >= 0 && share > 0) {
        std::swap(current, last);
        arrival = 0;
        for (OxGeneralizedFilter::Sweep& sweep : last->sweeps)
            sweep.LowStep = sweep.HighStep = 0;
    }
    // After a swap these states still hold the sound of the filter before the last one.
    for (OxGeneralizedFilter::ChannelState& state : current->states)
        state.Forget();
    current->type = type;
    current->seed = seed;
    for (int parameter = Frequency; parameter <= CharacterRange; parameter++)
        Infos[parameter].EndGlide();
}

void FilterStage::Process(const Block& block)
{
    if (!IsHeard())
        return;
    // The buffers limit a block to MaxBlock frames and MaxChannels channels.
    float dry[MaxChannels][MaxBlock];
    // The comparison is exact because FadeOver clamps share to precisely 0 or 1 at the end of a
    // fade.
    bool fades = share != isOn;
    for (int i = 0; fades && i < block.ChannelCount; i++)
        CopyVector(dry[i], block.Channels[i], block.Length);

    ProcessDrive(block);
    ProcessFilter(block);
    Saturate(block, outputCurve);
    // Runs whether or not the saturation did, so the states of the sections go on without a gap.
    RemoveOffset(block, offsetStates);
    OxAudioEffectPlugin::ApplyGain(outputLevel, block.Channels, block.ChannelCount, block.Length);
    outputLevel.Advance(block.Length);
    if (Infos[Clip].Switch.Value)
        ClipChannels(block);
    if (fades)
        FadeOver(block, dry);
}

void FilterStage::FadeOver(const Block& block, const float (*dry)[MaxBlock])
{
    // At 48000 Hz this is 1/480 for each frame. A stage switched back halfway turns around at the
    // share it has reached.
    double step = (isOn ? 1 : -1) / (FadeTime * block.SampleRate);
    for (int k = 0; k < block.Length; k++) {
        share = std::clamp(share + step, 0.0, 1.0);
        for (int i = 0; i < block.ChannelCount; i++)
            block.Channels[i][k] = float(dry[i][k] * (1 - share) + block.Channels[i][k] * share);
    }
    // Once faded out, the stage drops its states, or old sound would return when it is enabled
    // again.
    if (!IsHeard())
        Silence();
}

void FilterStage::StartDrive(int length)
{
    // The values called last are those at the end of the ramp, not earlier ones. The formulas
    // below are applied to both ends, and the glide runs between the results.
    double drive, lastDrive, mode, lastMode;
    Infos[Drive].GetRamp(length, drive, lastDrive);
    Infos[DriveMode].GetRamp(length, mode, lastMode);
    auto glide = [&](auto getValue) {
        return OxGlide(getValue(drive, mode), getValue(lastDrive, lastMode), length);
    };
    driveLevel = glide([](double d, double) { return std::pow(10, d); }); // up to 20 dB
    // A drive of 0.1 mixes 0.3 wet with 0.7 dry. From a third upwards only the folded sound is
    // left.
    driveCurve.Wet = glide([](double d, double) { return std::min(3 * d, 1.0); });
    driveCurve.Dry = glide([](double d, double) { return 1 - std::min(3 * d, 1.0); });
    // Mode 0 gives 1 + 2d and mode 1 gives 1 - d, so a drive of 0.5 lies between 2 and 0.5.
    driveCurve.Asymmetry = glide([](double d, double m) { return (2 - 3 * m) * d + 1; });
}

void FilterStage::ProcessDrive(const Block& block)
{
    if (IsOff(driveCurve))
        return;
    if (driveLevel.IsConstant())
        for (int i = 0; i < block.ChannelCount; i++)
            ScaleVector(block.Channels[i], block.Length, (float)driveLevel.Value);
    else
        OxAudioEffectPlugin::ApplyGain(driveLevel, block.Channels, block.ChannelCount, block.Length);
    driveLevel.Advance(block.Length);
    Saturate(block, driveCurve);
    ClipChannels(block);
}

// A filter that started amid the sound would repeat the jump, a delay later each time. So its input is faded
// in while the last filter is still heard.
void FilterStage::ProcessFilter(const Block& block)
{
    if (arrival.Value >= 2) {
        RunFilters(*current, block);
    } else {
        // At 48000 Hz one unit of arrival takes about 480 frames, so a complete change from 0 to 2
        // lasts about 20 ms.
        arrival.Step = OxGlide::Round(1 / (FadeTime * block.SampleRate));
        float old[MaxChannels][MaxBlock], *channels[MaxChannels];
        for (int i = 0; i < block.ChannelCount; i++) {
            channels[i] = old[i];
            // The last filter needs the input at full level, so it is copied before the fade below
            // scales it in place.
            CopyVector(old[i], block.Channels[i], block.Length);
            for (int k = 0; k < block.Length; k++) {
                double heard = std::min(arrival[k], 1.0);
                // This S-shaped curve has no slope at either end: 0.25 gives 0.156, 0.5 gives 0.5.
                block.Channels[i][k] *= float(heard * heard * (3 - 2 * heard));
            }
        }
        Block lastBlock = block;
        lastBlock.Channels = channels;
        if (last->type >= 0)
            RunFilters(*last, lastBlock);
        RunFilters(*current, block);
        for (int i = 0; i < block.ChannelCount && last->type >= 0; i++)
            for (int k = 0; k < block.Length; k++) {
                // The output is mixed only once the new filter hears its full input: arrival 1.25
                // takes a quarter from the new one.
                double taken = std::clamp(arrival[k] - 1, 0.0, 1.0);
                block.Channels[i][k] = float(old[i][k] * (1 - taken) + block.Channels[i][k] * taken);
            }
        arrival.Advance(block.Length);
    }
    // The trim and sweeps were used from the start of this block and now move to the start of the
    // next. The last filter's sweeps have no steps, so they can stay.
    trim.Advance(block.Length);
    for (OxGeneralizedFilter::Sweep& sweep : current->sweeps) {
        sweep.Low += block.Length * sweep.LowStep;
        sweep.High += block.Length * sweep.HighStep;
    }
}

void FilterStage::RunFilters(Filters& used, const Block& block)
{
    OxGeneralizedFilter::BlockContext context;
    context.SampleCount = block.Length;
    context.SampleRate = block.SampleRate;
    context.FilterType = used.type;
    // Each quality step halves the interval: 0 gives 16, 2 gives 4.
    context.UpdateInterval = 16 >> Infos[Quality].Enumeration.Value;
    context.FrequencySweep = used.sweeps[0];
    context.ResonanceSweep = used.sweeps[1];
    context.GainSweep = used.sweeps[2];
    context.CharacterSweep = used.sweeps[3];
    // Both bounds are the seed, so the curve has no effect on a drawn character.
    if (IsDrawn(used.type))
        context.CharacterSweep = {used.seed, 0, used.seed, 0};
    context.ControlCurve = block.Scratch;
    // The last filter keeps the count for which its ends were recorded, even if the block now
    // brings another.
    if (&used == current)
        used.curveCount = block.CurveCount;
    // With one curve a single pass handles all channels. With several, pass i handles only channel
    // i, with the states and filter of that index.
    context.ChannelCount = used.curveCount > 1 ? 1 : block.ChannelCount;

    for (int i = 0; i < used.curveCount; i++) {
        if (&used == last) {
            std::fill_n(block.Scratch, block.Length, used.ends[i]);
        } else if (used.IsModulated()) {
            CopyVector(block.Scratch, block.Curves[i], block.Length);
            trim.Process(block.Scratch, block.Length);
            // Recorded after trimming, so the value can be held as it is when this filter becomes
            // the last one.
            used.ends[i] = block.Scratch[block.Length - 1];
        }
        context.Inputs = context.Outputs = block.Channels + i;
        context.ChannelStates = used.states + i;
        context.Filter = used.filters + i;
        OxGeneralizedFilter::BlockProcessor::Process(context);
    }
}

// The value to which the curve leads a parameter at one of its ends.
static double GetBound(const OxParameterInfo& centre, double value, double distance)
{
    return std::clamp(value + distance, centre.Float.Min, centre.Float.Max);
}

double FilterStage::GetSeed(int type) const
{
    if (!IsDrawn(type))
        return 0;
    const OxParameterInfo& centre = Infos[Character];
    // Each bound is clamped before averaging. With limits 0 and 1, character 0.9 and range 1 give
    // bounds 0.4 and 1, thus a seed of 0.7. A range of 0 gives the character itself.
    double value = centre.GetFloat(), distance = Reaches[3] * Infos[CharacterRange].GetFloat();
    return (GetBound(centre, value, -distance) + GetBound(centre, value, distance)) * 0.5;
}

// A range below 0 swaps the bounds.
void FilterStage::StartSweep(int index, int length)
{
    // Relies on the enumeration keeping these four pairs together and in the order of Reaches:
    // index 1 gives Resonance and ResonanceRange.
    OxParameterInfo *centre = Infos + Frequency + 2 * index, *range = centre + 1;
    if (centre->IsAtRest() && range->IsAtRest())
        return;
    double start, end, firstRange, lastRange;
    centre->GetRamp(length, start, end);
    range->GetRamp(length, firstRange, lastRange);
    auto glide = [&](double reach) {
        return OxGlide(GetBound(*centre, start, reach * firstRange),
                       GetBound(*centre, end, reach * lastRange), length);
    };
    // A frequency of 3 (1000 Hz) with range 0.5 reaches 0.75 to each side: 2.25 to 3.75, or about
    // 178 to 5623 Hz, if the limits allow it.
    OxGlide low = glide(-Reaches[index]), high = glide(Reaches[index]);
    current->sweeps[index] = {low.Value, low.Step, high.Value, high.Step};
}

bool FilterStage::HasRange() const
{
    bool hasRange = false;
    // Ranges that the filter type does not use are left out, whatever value they still have.
    for (int range : {FrequencyRange, ResonanceRange, GainRange, CharacterRange})
        hasRange |= Infos[range].Has(OxParameterInfo::InUse) && Infos[range].Float.Value != 0;
    return Enabled && hasRange;
}

bool FilterStage::Filters::IsModulated() const
{
    return type >= 0 && !std::ranges::all_of(sweeps, &OxGeneralizedFilter::Sweep::IsConstant);
}

bool FilterStage::IsModulated() const
{
    // Goes by the sweeps now being heard, whereas HasRange asks the parameters.
    return IsHeard() && current->IsModulated();
}

void FilterStage::StartSaturation(OxSaturationCurve& curve, OxParameterInfo& amount, int length)
{
    if (amount.IsAtRest())
        return;
    double start, end;
    amount.GetRamp(length, start, end);
    // An amount of 0.3 gives 0.3 wet, 0.7 dry and an asymmetry of 0.5.
    curve.Wet = {start, end, length};
    curve.Dry = {1 - start, 1 - end, length};
    curve.Asymmetry = {start + 0.2, end + 0.2, length};
}

void FilterStage::Saturate(const Block& block, OxSaturationCurve& curve)
{
    if (IsOff(curve))
        return;
    for (int i = 0; i < block.ChannelCount; i++)
        curve.Process(block.Channels[i], block.Channels[i], block.Length);
    // Advanced once after the loop, so that each channel gets the same stretch of the ramps.
    curve.Advance(block.Length);
}

void FilterStage::RemoveOffset(const Block& block, HighPassStates& states)
{
    OxAudioFilters::Channel channels[MaxChannels];
    for (int i = 0; i < block.ChannelCount; i++)
        channels[i] = {states[i], block.Channels[i], block.Channels[i]};
    OxAudioFilters::ProcessSections(block.HighPass, 2, channels, block.ChannelCount, block.Length);
}

void FilterStage::ClipChannels(const Block& block)
{
    for (int i = 0; i < block.ChannelCount; i++)
        OxClipVector(block.Channels[i], block.Length, -1, 1);
}
