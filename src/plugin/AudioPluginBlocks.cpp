/*
 * Takes a block from the host through the effect and back. ProcessBlock gets the locks, and
 * ProcessLocked brings the audio into buffers of the Processing object, which all later steps
 * share. From there it passes optional up-sampling and the channel mode, and ProcessSubBlocks cuts
 * it into the pieces that Process gets. On the way back come decoding, down-sampling, gain
 * compensation and the mix with the dry signal. A block that can't get its lock in time, or fails,
 * becomes silence when it replaces the outputs.
 */
#include "dsp/ChannelBuffers.h"
#include "plugin/ParameterInterpolation.h"
#include "plugin/Processing.h"

namespace {
constexpr int Stride = OxAudioPlugin::channelStride;

void Silence(float** outputs, int channels, int count)
{
    for (int i = 0; i < channels; i++)
        if (outputs[i])
            ZeroVector(outputs[i], count);
}

bool IsSwapped(int mode) // the second channel of the pair is the one that the effect gets
{
    return mode == OxChannelMode::Right || mode == OxChannelMode::Side;
}

bool IsMidSide(int mode)
{
    return mode == OxChannelMode::Mid || mode == OxChannelMode::Side || mode == OxChannelMode::MidSide;
}

// Only pointers change places, so a second call undoes the first.
void SwapPairs(float** pointers, int buses)
{
    for (int i = 0; i < buses; i++)
        std::swap(pointers[i * Stride], pointers[i * Stride + 1]);
}
} // namespace

void OxAudioPlugin::ProcessBlock(float** inputs, float** outputs, int count, bool replacing)
{
    if (count <= 0 || !outputs || !outputs[0])
        return;
    if (offline)
        FinishPresetStep();
    bool isLost = true;
    try {
        // Presets load in a fraction of a millisecond, for which a hole would be heard.
        int patience = int(std::min(count * 5e5 / hostSampleRate, 1e5)); // half of its time, in microseconds
        // A live block of 441 frames at 44100 Hz lasts 10 ms and waits 5000 microseconds at most.
        // The limit of 100000 is reached at 8820 frames. Patience plays no part offline.
        OxTryLocker processingHeld =
            offline ? OxTryLocker(processingLock, true) : OxTryLocker::Wait(processingLock, patience);
        if (processingHeld) {
            OxLocker stateHeld(stateLock);
            ProcessLocked(inputs, outputs, count, replacing);
            // Set only here, so that a block whose processing threw counts as lost, too.
            isLost = false;
        }
    } catch (const OxException&) { // the next one may succeed
    }
    // When adding, the outputs already hold other sound, which must not be overwritten with
    // silence.
    if (!replacing)
        return;
    if (isLost) {
        Silence(outputs, channelsPerBus, count);
        // A block that failed halfway may have begun the seam as a good one in ProcessLocked; this
        // call comes later and marks it as lost.
        outputSeam.Begin(true);
    }
    outputSeam.FadeOver(outputs, channelsPerBus, count);
}

void OxAudioPlugin::ProcessLocked(float** inputs, float** outputs, int count, bool replacing)
{
    bool isBypassed = bypass; // others change it at any time
    if (!isBypassed)
        PrepareForProcessingOnce(); // first, since a preset that it loads may change the set-up
    Processing& p = *processing;
    // When adding, zero channels are silenced, which leaves the outputs as they are.
    if (!p.busChannels) // not set up
        return Silence(outputs, replacing ? channelsPerBus : 0, count);
    // A block may be longer than the buffers were made for. They have to grow before Connect sets
    // the pointers for this block.
    if (count > p.GetCapacity())
        p.Allocate(count);
    float *in[MaxPointers], *out[MaxPointers];
    p.Connect(in, out);
    p.TakeInputs(in, inputs, count);
    if (p.bypassFade.Begin(isBypassed, p.latency))
        ForgetSound();
    // Taken before the fades and the effect, which change these same input buffers, so that MixDry
    // gets the input as it came.
    p.KeepDry(in, count);
    outputSeam.Begin(false);
    // Only the main input is faded, being the first entries; side-chains aren't. Without input
    // buses there is nothing to fade.
    int heard = p.inputBuses ? p.inputChannels : 0;
    outputSeam.FadeIn(in, heard, count);
    for (int i = 0; i < heard; i++)
        p.bypassFade.FadeIn(in[i], count);
    if (!isBypassed)
        ChooseProcessingBlockSize(in, out, count);
    if (p.bypassFade.IsRunning())
        ProcessActive(in, out, count);
    p.MixDry(out, count);
    p.Deliver(out, outputs, count, replacing);
}

void OxAudioPlugin::ProcessActive(float** inputs, float** outputs, int count)
{
    Processing& p = *processing;
    // Side-chains get the constant, too. At 1e-15 it lies 300 dB below full scale.
    for (int bus = 0; bus < p.inputBuses; bus++)
        for (int i = 0; i < p.inputChannels; i++)
            if (float* channel = inputs[bus * Stride + i]; !p.IsSilence(channel))
                AddConstantSSE(channel, count, 1e-15f); // keeps denormal numbers out of the filters
    // Asked once, so that a block has either both its input and its output measured or neither.
    bool compensates = p.compensator.IsHeard();
    if (compensates)
        p.compensator.MeasureInput(inputs, count, p.inputBuses ? p.inputChannels : 0);
    if (p.factor > 1) {
        ProcessUpsampled(inputs, outputs, count);
    } else {
        // Cleared beforehand, so that whatever the effect doesn't write is silence and not an
        // older block.
        for (int bus = 0; bus < p.outputBuses; bus++)
            Silence(outputs + bus * Stride, p.outputChannels, count);
        ProcessChannelModes(inputs, outputs, count);
    }
    if (compensates)
        p.compensator.MeasureOutputAndApplyGain(outputs, count, p.outputChannels);
    // Last, so that what it does to the outputs is neither measured nor changed by the gain.
    FinishBlock(inputs, outputs, count);
}

void OxAudioPlugin::ProcessUpsampled(float** inputs, float** outputs, int count)
{
    Processing& p = *processing;
    float *in[MaxPointers], *out[MaxPointers];
    p.Disconnect(in, out);
    // One up-sampler serves both directions of a bus: with 1 channel in and 2 out, it has to
    // handle 2.
    int channels = std::max(p.inputChannels, p.outputChannels);
    for (int bus = 0; bus < std::max(p.inputBuses, p.outputBuses); bus++) {
        int first = bus * Stride;
        // With 2 input buses and 1 output bus, bus 1 is a side-chain. Bus 0 counts as the main one
        // even without outputs. A side-chain that is skipped keeps the entries that Disconnect
        // gave it.
        if (bus >= std::max(p.outputBuses, 1)) { // a side-chain
            if (p.IsSilence(inputs[first]))
                continue;
            if (!HearsSideChain()) {
                p.upsamplers[bus].Silence();
                continue;
            }
        }
        p.upsamplers[bus].Upsample(inputs + first, count);
        for (int i = 0; i < channels; i++) {
            in[first + i] = p.upsamplers[bus].GetInput(i);
            out[first + i] = p.upsamplers[bus].GetOutput(i);
        }
    }
    // From here on lengths are in processing samples: 256 frames at factor 4 make 1024.
    ProcessChannelModes(in, out, count * p.factor);
    for (int bus = 0; bus < p.outputBuses; bus++)
        p.upsamplers[bus].Downsample(outputs + bus * Stride, count);
    // Done after the down-sampling, since its filter can overshoot a limit that held before it.
    // Only the first bus is clipped.
    if (auto limit = (float)GetOutputClipLevel(); limit >= 0)
        for (int i = 0; i < p.outputChannels; i++)
            OxClipVector(outputs[i], count, -limit, limit);
}

void OxAudioPlugin::ProcessChannelModes(float** inputs, float** outputs, int count)
{
    // Of 6 surround channels with 4 selected, the effect gets just those; with all 6 selected
    // nothing needs sorting and they go straight on. The pair modes need exactly two input
    // channels, and anything else is processed as it comes.
    const Processing& p = *processing;
    if (p.channelMode == OxChannelMode::Surround && p.selectedChannels < p.inputChannels)
        ProcessSurround(inputs, outputs, count);
    else if (p.channelMode == OxChannelMode::LeftRight || p.inputChannels != 2)
        ProcessSubBlocks(inputs, outputs, count);
    else
        ProcessPair(inputs, outputs, count);
}

void OxAudioPlugin::ProcessPair(float** inputs, float** outputs, int count)
{
    Processing& p = *processing;
    int mode = p.channelMode;
    int coded = std::min(p.inputBuses, p.outputBuses); // side-chains are heard as they come
    for (int bus = 0; bus < coded; bus++) {
        float *left = inputs[bus * Stride], *right = inputs[bus * Stride + 1];
        if (mode == OxChannelMode::LeftRightNegative)
            ScaleVector(right, count, -1);
        if (IsMidSide(mode))
            EncodeMidSide(left, right, left, right, count);
    }
    // An effect that gets one channel reads the first slot, so for Right and Side the second
    // channel is moved there, and its output with it.
    if (IsSwapped(mode)) {
        SwapPairs(inputs, coded);
        SwapPairs(outputs, p.outputBuses);
    }
    ProcessSubBlocks(inputs, outputs, count);
    // This has to come before the swap back, while slot 1 is still the channel that the effect
    // didn't get.
    for (int bus = 0; bus < p.outputBuses && OxChannelModes[mode].inputs == 1; bus++) {
        int other = bus * Stride + 1;
        p.PassThrough(other, inputs[other], outputs[other], count);
        ProcessPassThroughChannel(outputs[other], count);
    }
    if (IsSwapped(mode)) {
        SwapPairs(inputs, coded);
        SwapPairs(outputs, p.outputBuses);
    }
    // Decoding needs mid in the first slot and side in the second, so it follows the swap back. It
    // also needs both: in Mid mode the side is the one that was passed through.
    for (int bus = 0; bus < p.outputBuses && IsMidSide(mode); bus++) {
        float *left = outputs[bus * Stride], *right = outputs[bus * Stride + 1];
        DecodeMidSide(left, right, left, right, count);
    }
}

// The effect gets the selected channels side by side; the others go past it.
void OxAudioPlugin::ProcessSurround(float** inputs, float** outputs, int count)
{
    Processing& p = *processing;
    float *in[MaxPointers], *out[MaxPointers];
    p.Disconnect(in, out);
    for (int bus = 0; bus < std::max(p.inputBuses, p.outputBuses); bus++) {
        // Each bus is packed from its own first slot: with channels 0, 2 and 5 selected, they land
        // in slots 0, 1 and 2 of the bus.
        for (int i = 0, next = bus * Stride; i < p.inputChannels; i++) {
            int slot = bus * Stride + i;
            if (p.selected[i]) {
                in[next] = inputs[slot];
                out[next++] = outputs[slot];
            } else if (bus < p.outputBuses) {
                p.PassThrough(slot, inputs[slot], outputs[slot], count);
            }
        }
    }
    // With none selected the effect isn't called at all, and the grid of sub-blocks doesn't move
    // on.
    if (p.selectedChannels)
        ProcessSubBlocks(in, out, count);
}

void OxAudioPlugin::ProcessSubBlocks(float** inputs, float** outputs, int count)
{
    Processing& p = *processing;
    float *in[MaxPointers], *out[MaxPointers];
    // Copies, because the loop moves the pointers along while the callers still need theirs at the
    // start of the block to swap and decode.
    std::copy_n(inputs, p.GetPointerCount(), in);
    std::copy_n(outputs, p.GetPointerCount(), out);

    // Begin is reached only by blocks longer than MaxLFOBlockSize; shorter ones take the new
    // values at once.
    bool gliding = count > MaxLFOBlockSize && interpolation->Begin(count);
    if (gliding)
        UpdateProcessing();
    else
        interpolation->Accept();
    cellLength = gliding ? std::min(maxBlockSize, MaxLFOBlockSize) : maxBlockSize;
    // The length is a divisor below, so it must not be 0.
    if (cellLength <= 0)
        cellLength = 256;
    // -1 is no position. Those of a count-in are negative, too.
    bool moves = playing || Position != -1;
    // At 120 beats per minute and 48000 Hz this is 1 / 24000, so that 256 samples move Position by
    // about 0.0107 beats.
    double beats = useHostTime && moves ? Tempo / (SampleRate * 60) : 0; // per sample

    for (framesLeft = count;;) {
        cellPosition = int(p.position % cellLength);
        // With cells of 256, a position of 1000 and 512 frames, the block starts 232 into a cell
        // and is cut into 24, 256 and 232. The next one then continues at 232 again. A piece has
        // at least one frame, since the remainder is below cellLength.
        int n = std::min(framesLeft, cellLength - cellPosition);
        Process(in, out, n);
        p.position += n;
        framesLeft -= n;
        if (!framesLeft)
            break;
        Position += n * beats;
        for (int i = 0; i < p.GetPointerCount(); i++) {
            in[i] += n;
            out[i] += n;
        }
        if (gliding) {
            interpolation->Advance(n);
            UpdateProcessing();
        }
    }
    // The loop ends before the glide's last step, which is made here, so that the processing has
    // the final values before the next block.
    if (gliding) {
        interpolation->Finish();
        UpdateProcessing();
    }
    interpolation->Accept(); // what modulation has set meanwhile
}
