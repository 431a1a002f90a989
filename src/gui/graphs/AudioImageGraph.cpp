/*
 * Draws a waveform through a bitmap that is kept between paints. Paint describes the wanted
 * picture by sample, colors, mode and visible ranges, renders it when that differs from the last
 * one, then blends the bitmap over the plot.
 */
#include "gui/graphs/AudioImageGraph.h"

#include "dsp/audiofiles/AudioSample.h"
#include "gui/graphs/GraphEditor.h"

void OxAudioImageGraph::SetSource(const OxAudioSample* newSample, OxBitmap* target)
{
    sample = newSample;
    bitmap = target ? target : &ownBitmap;
    // Forces rendering at the next Paint, even if the same sample was passed with new contents.
    bitmap->Free();
}

OxGraph::Ranges OxAudioImageGraph::GetRanges() const
{
    double lowest = displayMode == OxSampleScale::Linear ? -1 : 0;
    return isVertical ? Ranges{lowest, 1, 0, 1} : Ranges{0, 1, lowest, 1};
}

void OxAudioImageGraph::Paint(OxGraphEditor& editor, OxDrawer& drawer)
{
    constexpr int ChannelOpacity = 190; // the others show through
    if (!sample)
        return;
    OxColor blue = drawer.GetColor(OxStdColor::Blue), red = drawer.GetColor(OxStdColor::Red);
    OxSampleImage shown{
        sample, {blue.GetFaded(ChannelOpacity), red.GetFaded(ChannelOpacity)}, displayMode, isVertical};
    if (sample->ChannelCount == 1)
        shown.colors[0] = GetColor(drawer);
    const OxRectangle& plot = editor.GetPlot();
    OxGraphScale x = GetScaleX(editor), y = GetScaleY(editor);
    OxSampleImage::Range across{x.ToValue(plot.x1), x.ToValue(plot.x2)};
    // Pixels count downwards, so the lower value is at y2.
    OxSampleImage::Range upwards{y.ToValue(plot.y2), y.ToValue(plot.y1)};
    shown.time = isVertical ? upwards : across;
    shown.levels = isVertical ? across : upwards;

    // bitmapAlpha isn't compared, since it acts when blending and needs no new rendering.
    if (shown != image || bitmap->GetWidth() != plot.GetWidth() || bitmap->GetHeight() != plot.GetHeight()) {
        image = shown;
        bitmap->CreateSystemBitmap(plot.GetWidth(), plot.GetHeight());
        image.Render(*bitmap);
    }
    OxClipRestorer clip(drawer, plot);
    drawer.BitBlt(plot, *bitmap, 0, 0, bitmapAlpha, OxColorOp::Alphablend);
}
