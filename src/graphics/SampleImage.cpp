/*
 * Draws the waveform of a sample, choosing its method by how many frames fall on a column. Up to
 * one frame a column, a line connects the single frames; beyond that, each column gets a bar from
 * its lowest to its highest level. GetLevels brings frames onto the scale, and place turns a
 * column and a level into a point for either direction of time.
 */
#include "graphics/SampleImage.h"

#include "dsp/Vectors.h"
#include "dsp/audiofiles/AudioSample.h"
#include "graphics/Bitmap.h"
#include "graphics/DrawerToOxBitmap.h"

#include <algorithm>
#include <cmath>

// The lowest and the highest level of some frames.
static OxSampleImage::Range GetLevels(const float* frames, int count, OxSampleScale scale)
{
    float low, high;
    MinMaxOfVector(frames, count, &low, &high);
    low = std::clamp(low, -1.0f, 1.0f);
    high = std::clamp(high, -1.0f, 1.0f);
    // For magnitudes the clamp finds the value nearest to 0: levels from -0.5 to 0.2 give 0 and
    // 0.5, those from -0.8 to -0.3 give 0.3 and 0.8 on the absolute scale.
    if (scale == OxSampleScale::Linear)
        return {low, high};
    // The others show magnitudes.
    return {OxScaleSample(scale, std::clamp(0.0f, low, high)), OxScaleSample(scale, std::max(-low, high))};
}

void OxSampleImage::Render(OxBitmap& bitmap) const
{
    using Point = OxDrawer::SmoothPoint;
    constexpr float Softness = 0.2f;
    constexpr double Far = 1e6; // outside of any bitmap
    int right = bitmap.GetWidth() - 1, bottom = bitmap.GetHeight() - 1;
    if (right < 0 || bottom < 0)
        OxThrow(OxException::General, "Bitmap is not initialized.");
    bitmap.Fill(colors[0].WithAlpha(0));
    if (sample->Length == 0)
        return;

    int columns = isVertical ? bottom : right, rows = isVertical ? right : bottom;
    int last = sample->Length - 1, end = std::max(last, 1); // a single frame is a line
    // With 1001 frames, the whole time and 101 pixels, end is 1000 and columns 100, which makes 10
    // frames a column.
    double first = time.from * end, framesPerColumn = (time.to - time.from) * end / std::max(columns, 1);
    auto getFrame = [&](int column) { return std::clamp((int)(first + column * framesPerColumn), 0, end); };
    auto place = [&](double column, double level) {
        double row = (level - levels.from) / (levels.to - levels.from) * rows;
        // Equal ends of the levels divide by zero. fmax returns its other argument for a NaN, so
        // that becomes -Far, and the limits keep the later casts to int in range.
        row = std::fmin(std::fmax(row, -Far), Far); // also what isn't a number
        return isVertical ? Point{row, bottom - column} : Point{column, bottom - row};
    };

    OxDrawerToOxBitmap drawer(&bitmap);
    for (int channel = 0; channel < sample->ChannelCount; channel++) {
        const float* frames = sample->Channels[channel];
        OxColor color = colors[channel % 2];
        if (framesPerColumn <= 1) {
            OxList<Point> line;
            // Goes one frame past the last column, so that the line reaches the edge when frames
            // are wider than a column. For a single frame, i runs to 1 while min(i, last) reads
            // frame 0 twice.
            for (int i = getFrame(0); i <= std::min(getFrame(columns) + 1, end); i++) {
                Range level = GetLevels(frames + std::min(i, last), 1, scale);
                line.Add(place((i - first) / framesPerColumn, level.from));
            }
            drawer.PolyLineAntialiased(line, color, OxColorOp::Overlay);
            continue;
        }
        for (int column = 0; column <= columns; column++) { // each reaches the next one: there are no gaps
            int frame = getFrame(column), next = getFrame(column + 1);
            // Includes the first frame of the next column: at 10 frames a column, column 3 takes
            // frames 30 to 40.
            Range span = GetLevels(frames + frame, next - frame + 1, scale);
            Point from = place(column, span.from), to = place(column, span.to);
            // A higher level lies further up, or further right when time runs upwards, so these
            // corners are in order both ways.
            drawer.FillRectangle({(int)from.x, (int)to.y, (int)to.x, (int)from.y}, color, OxColorOp::Overlay);
        }
    }
    bitmap.Blur(Softness);
}
