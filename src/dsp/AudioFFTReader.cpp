/*
 * Gathers samples in a buffer with room for two frames, and transforms each frame the moment its
 * last sample arrives. Write fills the current frame, StartFrame moves on by the frame size less
 * the overlap, and CompleteFrame windows and transforms the frame for ProcessFrame. A full frame
 * stays current until more samples come, so it can still be transformed again or compared by
 * FindFrameIn after Write has returned.
 */
#include "dsp/AudioFFTReader.h"

#include "core/Lock.h"
#include "dsp/Vectors.h"

#include <algorithm>
#include <bit>
#include <cstring>

static std::shared_ptr<const OxSignalWindow> GetWindow(int size)
{
    static OxLock lock;
    static std::shared_ptr<const OxSignalWindow> windows[16]; // by the binary logarithm of the size
    OxLocker locker(lock);
    // 4096 has a bit width of 13 and so uses entry 12; the largest size, 32768, uses the last one,
    // 15.
    std::shared_ptr<const OxSignalWindow>& shared = windows[std::bit_width(unsigned(size)) - 1];
    if (!shared) {
        auto window = std::make_shared<OxSignalWindow>();
        window->Generate(size, OxSignalWindow::Hann);
        shared = window;
    }
    return shared;
}

OxAudioFFTReader::OxAudioFFTReader()
{
    fft.NormaliseInverse = true;
    // Not the virtual Prepare: while this constructor runs, a call to it wouldn't reach an
    // override.
    PrepareFrames();
}

void OxAudioFFTReader::Prepare()
{
    PrepareFrames();
}

void OxAudioFFTReader::PrepareFrames()
{
    Size = std::clamp(Size, 2, 32768);
    fft.SetSize(Size);
    Size = fft.GetSize();
    samples.EnsureCapacity(2 * Size);
    spectrum.EnsureCapacity(Size);
    if (!window || window->Size != Size)
        window = GetWindow(Size);
    // The leap also makes FindFrameIn forget: no distance found before can match, so the next
    // comparison covers whole frames.
    position += int64_t(1) << 32; // the samples don't follow each other any more
    filled = std::min(filled, Size);
    start = std::min(start, Size);
    lastStart = std::min(lastStart, Size);
    // A frame must move on by at least one sample, or the loop in Write would never end.
    overlapSamples = std::clamp(int(Size * Overlap), 0, Size - 1);
    overlapRatio = double(overlapSamples) / Size;
}

void OxAudioFFTReader::Restart()
{
    position += int64_t(1) << 32;
    filled = start = 0;
    lastStart = -1;
}

void OxAudioFFTReader::Write(const float* source, int n)
{
    while (n > 0) {
        if (filled == Size)
            StartFrame();
        int count = std::min(n, Size - filled);
        CopyVector(samples.GetData() + start + filled, source, count);
        filled += count;
        source += count;
        n -= count;
        if (filled == Size)
            CompleteFrame();
    }
}

void OxAudioFFTReader::StartFrame()
{
    filled = overlapSamples;
    lastStart = start;
    start += Size - overlapSamples;
    position += Size - overlapSamples;
    if (start <= Size)
        return;
    // With a size of 4 and an overlap of 2, frames start at 0, 2 and 4; the next would start at 6
    // and end beyond the room. So the frame at 4 moves to 0, and the new one starts at 2, its
    // overlap already in place.
    CopyVector(samples.GetData(), samples.GetData() + lastStart, Size);
    start -= lastStart;
    lastStart = 0;
}

void OxAudioFFTReader::CompleteFrame()
{
    ProcessFrame(Size, TransformFrame(0));
}

float* OxAudioFFTReader::TransformFrame(int framesAgo)
{
    const float* frame = samples.GetData() + (framesAgo ? lastStart : start);
    float* result = spectrum.GetData();
    OxMultiplyVectors(result, frame, window->Values.GetData(), Size);
    fft.Forward(result);
    AddConstantSSE(result, Size, 1e-15f);
    return result;
}

void OxAudioFFTReader::ProcessFrame(int, float*) {}

int OxAudioFFTReader::FindFrameIn(const OxAudioFFTReader& other, int mostFrames)
{
    if (Size != other.Size || overlapSamples != other.overlapSamples)
        return -1;
    // While the other one is still filling a frame, its newest complete one is the frame before.
    int from = other.filled == other.Size ? other.start : other.lastStart;
    for (int ago = 0; ago < mostFrames && from >= 0; ago++, from -= Size - overlapSamples) {
        // The place of the other's frame in its stream less that of ours, which stays the same
        // while both hear the same signal in step.
        int64_t distance = other.position + from - other.start - position;
        bool isLikeLast = equal.reader == &other && equal.distance == distance;
        // Samples before `end` were found equal at this distance. With 4096 samples and an overlap
        // of 3072, only the 1024 new ones are compared.
        int known = isLikeLast ? int(std::max<int64_t>(equal.end - position, 0)) : 0;
        if (std::memcmp(samples.GetData() + start + known, other.samples.GetData() + from + known,
                        (Size - known) * sizeof(float)) != 0)
            continue;
        equal = {&other, distance, position + Size};
        return ago;
    }
    return -1;
}
