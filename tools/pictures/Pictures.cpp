// Draws one page with everything that drawers can do, to be looked at: pictures FILE.png [zoom]

#include "core/ByteBuffer.h"
#include "graphics/Bitmap.h"
#include "graphics/DrawerToOxBitmap.h"
#include "graphics/TextLayout.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {
constexpr OxColorOp Blend = OxColorOp::Alphablend;
const OxColor Ground = OxColor::FromRGB(38, 42, 48), Panel = OxColor::FromRGB(50, 55, 63);
const OxColor Ink = OxColor::FromRGB(225, 228, 232), Faint = OxColor::FromRGB(150, 156, 165);
const OxColor Accent = OxColor::FromRGB(255, 160, 50), Blue = OxColor::FromRGB(80, 170, 255);

using Point = OxDrawer::Point;
using SmoothPoint = OxDrawer::SmoothPoint;

// Draws into a bitmap that it doesn't own and that must outlive it. It adds a small font for
// captions and access to the inherited shadow setting.
struct Page : OxDrawerToOxBitmap {
    explicit Page(OxBitmap* bitmap) : OxDrawerToOxBitmap(bitmap)
    {
        bitmap->Fill(Ground);
        // FONTS must be a string literal that ends in a separator, as the compiler joins it to the
        // file name.
        small.LoadFromFile(FONTS "Roboto-Regular.ttf");
        small.SetSize(10);
    }

    void Write(const OxRectangle& r, const OxString& text, OxTextFlags flags = {})
    {
        AlignedTextOut(small, r, text, flags, Faint, Blend);
    }
    OxRectangle BeginPanel(int x, int y, int width, int height, const char* title)
    {
        FillRoundRectangle({x, y, x + width - 1, y + height - 1}, 5, Panel, Blend);
        Write({x + 8, y + 4, x + width - 1, y + 17}, title);
        // Returns the room below the title. Rectangles include their last row and column, so a
        // panel at 10, 10 of 880 by 236 ends at 889, 245 and its contents run from 18, 32 to 881,
        // 237.
        return {x + 8, y + 22, x + width - 9, y + height - 9};
    }
    // Stays in force for later texts until it is set again. The cast keeps eight bits, so alpha
    // must lie within 0 to 255.
    void SetShadow(int alpha) { textShadowAlpha = (uint8_t)alpha; }

    OxFont small;
};

void DrawTexts(Page& page)
{
    OxRectangle r =
        page.BeginPanel(10, 10, 880, 236, "Text: regular, bold, oblique, made-up bold, made-up oblique");
    // The first three rows load a file that has the style. The last two ask for bold or italic
    // with the regular file, so the style has to be made up.
    struct {
        const char* file;
        bool bold, italic;
    } const styles[] = {{"Regular", false, false},
                        {"Bold", true, false},
                        {"Italic", false, true},
                        {"Regular", true, false},
                        {"Regular", false, true}};
    int x = r.x1;
    for (const auto& style : styles) {
        int y = r.y1;
        for (int size : {8, 9, 10, 11, 12, 14, 17, 20, 24, 32}) {
            OxFont font;
            font.LoadFromFile(FONTS "Roboto-" + OxString(style.file) + ".ttf");
            font.SetStyle(style.bold, style.italic);
            font.SetSize(size);
            // Larger sizes get shorter words, to fit the 173 pixels of a column on one line.
            const char* text = size > 20   ? "Filter"
                               : size > 14 ? "Cutoff 440"
                               : size > 11 ? "Resonance 12 dB"
                                           : "Resonance -12.5 dB";
            // The bottom of 999 lies far below the panel, so the height doesn't limit the text.
            page.AlignedTextOut(font, {x, y, x + 172, 999}, text, OxTextFlags::SingleLine, Ink, Blend);
            // Steps by the font's own line height, so a wrong height shows as overlapping or
            // gaping lines.
            y += font.GetLineHeight();
        }
        x += 173;
    }
}

void DrawLayouts(Page& page)
{
    OxRectangle r = page.BeginPanel(10, 254, 436, 128, "Alignment, wrapping, justification, shadows");
    OxFont font;
    font.LoadFromFile(FONTS "Roboto-Regular.ttf");
    font.SetSize(11);
    // One entry for each box below; the empty one shows the default alignment.
    const OxTextFlags flags[] = {{},
                                 OxTextFlags::Center | OxTextFlags::Middle,
                                 OxTextFlags::Right | OxTextFlags::Bottom,
                                 OxTextFlags::Justify};
    for (int i = 0; i < 4; i++) {
        // Boxes of 100 by 65 pixels, 6 apart. The inset of 3 leaves 94 pixels for the sentence,
        // narrow enough to make it wrap.
        OxRectangle box{r.x1 + i * 106, r.y1, r.x1 + i * 106 + 99, r.y1 + 64};
        page.Rectangle(box, Faint, Blend);
        page.AlignedTextOut(font, {box.x1 + 3, box.y1 + 3, box.x2 - 3, box.y2 - 3},
                            "Two filters in series follow the envelope.", flags[i], Ink, Blend);
    }
    font.SetSize(14);
    const OxColor colors[] = {Ink, Accent, OxColor::FromRGB(20, 22, 25), Blue};
    for (int i = 0; i < 4; i++) {
        // Shadows of alpha 0, 50, 100 and 150, so the first word has none to compare with.
        page.SetShadow(i * 50);
        page.AlignedTextOut(font, {r.x1 + i * 106, r.y1 + 72, r.x2, r.y2}, "Shadow", {}, colors[i], Blend);
    }
    // The setting belongs to the page, and the panels drawn after this one would get shadows too.
    page.SetShadow(0);
}

void DrawShapes(Page& page)
{
    OxRectangle r = page.BeginPanel(454, 254, 436, 128, "Rounded shapes and circles, radius 0 to 12");
    const int radii[] = {0, 1, 2, 3, 4, 6, 8, 12};
    for (int i = 0; i < 8; i++) {
        // Boxes are 46 by 27 pixels. The largest radius, 12, leaves 3 pixels of straight side in
        // the height, so the corners don't meet.
        int x = r.x1 + i * 53, radius = radii[i];
        page.RoundRectangle({x, r.y1, x + 45, r.y1 + 26}, radius, Ink, Blend);
        page.FillRoundRectangle({x, r.y1 + 31, x + 45, r.y1 + 57}, radius, Accent, Blend);
        // At radius 12 the two circles reach from x - 2 to x + 48, while those of the next column
        // begin at x + 51.
        page.Circle(x + 10, r.y1 + 78, radius, Ink, Blend);
        page.FillCircle(x + 36, r.y1 + 78, radius, Blue, Blend);
    }
}

void DrawLines(Page& page)
{
    OxRectangle r =
        page.BeginPanel(10, 390, 436, 150, "Lines: whole points, smooth points; polylines; polygons");
    for (int i = 0; i <= 12; i++) {
        // Thirteen rays, 7.5 degrees apart, from 0 to 90. As y grows downwards, they turn from the
        // right to straight down.
        double angle = i * M_PI / 24;
        page.MoveTo(Point{r.x1, r.y1});
        // The end is cut to whole pixels, so these rays miss their exact angles a little. The
        // smooth fan beside them keeps the fractions.
        page.LineTo(Point{r.x1 + (int)(95 * std::cos(angle)), r.y1 + (int)(95 * std::sin(angle))}, Ink,
                    Blend);
        page.MoveTo(SmoothPoint{r.x1 + 105.5, r.y1 + 0.5});
        page.LineTo(SmoothPoint{r.x1 + 105.5 + 95 * std::cos(angle), r.y1 + 0.5 + 95 * std::sin(angle)}, Ink,
                    Blend);
    }
    OxList<Point> wave, star, ring;
    OxList<SmoothPoint> curve;
    // The same sine twice: 26 rounded points here, 201 exact ones below. What differs between the
    // two pictures is the rounding and the kind of line.
    for (int x = 0; x <= 100; x += 4)
        wave.Add({r.x1 + 212 + x, r.y1 + 24 + (int)std::lround(20 * std::sin(x * 0.12))});
    for (double x = 0; x <= 100; x += 0.5)
        curve.Add({r.x1 + 212 + x, r.y1 + 76 + 20 * std::sin(x * 0.12)});
    for (int i = 0; i < 10; i++) {
        // Ten corners, 36 degrees apart, alternate between radius 48 and 20. Subtracting a quarter
        // turn puts the first one at the top.
        double radius = i % 2 ? 20 : 48, angle = i * M_PI / 5 - M_PI / 2;
        star.Add({r.x1 + 368 + (int)std::lround(radius * std::cos(angle)),
                  r.y1 + 52 + (int)std::lround(radius * std::sin(angle))});
    }
    page.PolyLine(wave, Accent, Blend);
    page.PolyLineAntialiased(curve, Blue, Blend);
    page.FillPolygon(star, Accent.WithAlpha(120), Blend);
    // Repeats the first corner so that the outline returns to it. The fill before it got the ten
    // corners alone.
    star.Add(star[0]);
    page.PolyLine(star, Accent, Blend);
}

void DrawGradients(Page& page)
{
    OxRectangle r = page.BeginPanel(454, 390, 436, 150, "Gradients: across, down, mirrored, fading out");
    OxColor dark = OxColor::FromRGB(20, 40, 80);
    page.FillRectangleGradient({r.x1, r.y1, r.x1 + 99, r.y2}, dark, Blue, OxGradientDirection::ToRight,
                               Blend);
    page.FillRectangleGradient({r.x1 + 106, r.y1, r.x1 + 205, r.y2}, dark, Blue, OxGradientDirection::Down,
                               Blend);
    page.FillRectangleGradientMirrored({r.x1 + 212, r.y1, r.x1 + 311, r.y2}, dark, Blue,
                                       OxGradientDirection::Down, Blend);
    // Both ends have the same colour and only the alpha falls to 0, so the panel should show
    // through without a change of hue.
    page.FillRectangleGradient({r.x1 + 318, r.y1, r.x2, r.y2}, Accent, Accent.WithAlpha(0),
                               OxGradientDirection::Down, Blend);
}

// Soft drops of all hues on a transparent ground.
void MakeImage(OxBitmap& image, int size)
{
    // Size should be even: the centre is found with a whole division, and an odd size would put it
    // half a pixel off.
    image.CreateSystemBitmap(size, size);
    for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++) {
            // Measured from pixel centres, with 1 at the middle of an edge. For size 40, columns
            // 19 and 20 lie at -0.5 and 0.5, so the picture is symmetric.
            double distance = std::hypot(x - size / 2 + 0.5, y - size / 2 + 0.5) * 2 / size;
            double angle = std::atan2(y - size / 2 + 0.5, x - size / 2 + 0.5);
            // A full turn maps to hues 0 to 254, and saturation grows outwards from white. With
            // size 40 the alpha factor is 5080, so the image is opaque up to a distance of 0.95
            // and fades within the last pixel; the corners have alpha 0.
            image.GetRow(y)[x] = OxColor::FromHSV((int)((angle / M_PI + 1) * 127), (int)(distance * 255), 255,
                                                  std::clamp((int)((1 - distance) * size * 127), 0, 255));
        }
}

void DrawImages(Page& page)
{
    OxRectangle r =
        page.BeginPanel(10, 548, 880, 90, "Images: plain, at 50 %, stretched, stretched one way, repeated");
    OxBitmap image;
    MakeImage(image, 40);
    OxRectangle all = image.GetBounds();
    // Coordinates include the last pixel, so adding 39 makes the 40 pixels of the image. The next
    // one is alike but for the opacity of 128 out of 255.
    page.BitBlt({r.x1, r.y1, r.x1 + 39, r.y1 + 39}, image, 0, 0, 255, Blend);
    page.BitBlt({r.x1 + 50, r.y1, r.x1 + 89, r.y1 + 39}, image, 0, 0, 128, Blend);
    // Enlarged to 60 by 60, then reduced to 20 by 20, to show both directions of scaling.
    page.StretchBlt({r.x1 + 100, r.y1, r.x1 + 159, r.y1 + 59}, image, all, 255, Blend);
    page.StretchBlt({r.x1 + 170, r.y1, r.x1 + 189, r.y1 + 19}, image, all, 255, Blend);
    // These targets of 140 by 60 exceed the image in both directions, so the one that isn't
    // stretched has room to show how it is filled.
    page.StretchBltH({r.x1 + 200, r.y1, r.x1 + 339, r.y1 + 59}, image, all, 255, Blend);
    page.StretchBltV({r.x1 + 350, r.y1, r.x1 + 489, r.y1 + 59}, image, all, 255, Blend);
    // The width of 364 takes 9.1 images and the height of 60 takes 1.5, so the cut at the edges
    // shows as well.
    page.PatBlt({r.x1 + 500, r.y1, r.x2, r.y1 + 59}, image, all, 255, Blend);
}

void DrawOperations(Page& page)
{
    OxRectangle r =
        page.BeginPanel(10, 646, 880, 100, "Operations 1 to 16: a colour and an image over a gradient");
    OxBitmap image;
    MakeImage(image, 40);
    for (int i = 0; i < 16; i++) {
        // The number is turned straight into the operation, so the panel follows the enumeration's
        // values from 1 to 16.
        OxColorOp op(i + 1);
        int x = r.x1 + i * 54;
        // Runs from dark to light, since many ways of mixing look alike on a ground of one
        // brightness.
        page.FillRectangleGradient({x, r.y1, x + 49, r.y2}, OxColor::FromRGB(0, 30, 60),
                                   OxColor::FromRGB(250, 230, 210), OxGradientDirection::Down, Blend);
        page.FillRectangle({x, r.y1, x + 14, r.y2}, Accent.WithAlpha(160), op);
        // Starts 3 pixels inside the strip and ends 2 beyond the gradient, so the operation also
        // meets a flat colour and the bare panel. The next column starts 3 pixels further on.
        page.BitBlt({x + 12, r.y1 + 14, x + 51, r.y1 + 53}, image, 0, 0, 255, op);
        page.FillCircle(x + 25, r.y1 + 60, 6, Blue, op);
    }
}

void DrawKnob(Page& page, int x, int y, double value, const char* name)
{
    // With y downwards, 0.75 pi points to the lower left, and the range of 270 degrees runs
    // clockwise over the top to the lower right. A value of 0.5 points straight up.
    constexpr double Start = 0.75 * M_PI, Range = 1.5 * M_PI;
    page.FillCircle(x, y, 22, OxColor::FromRGB(28, 31, 36), Blend);
    page.FillCircle(x, y, 17, OxColor::FromRGB(78, 85, 96), Blend);
    page.Circle(x, y, 17, OxColor::FromRGB(110, 118, 130), Blend);
    // Five thin arcs, half a pixel apart, add up to a band between the cap of radius 17 and the
    // rim at 22.
    for (double radius : {19.0, 19.5, 20.0, 20.5, 21.0}) {
        OxList<SmoothPoint> arc;
        // At the outermost arc a step is about 0.3 pixels long, short enough to look round. A
        // value of 0 leaves a single point.
        for (double t = 0; t <= value; t += 0.003)
            arc.Add({x + radius * std::cos(Start + t * Range), y + radius * std::sin(Start + t * Range)});
        page.PolyLineAntialiased(arc, Accent, Blend);
    }
    double angle = Start + value * Range;
    // The pointer runs from radius 6 to 15, so it stays within the cap.
    page.MoveTo(SmoothPoint{x + 6 * std::cos(angle), y + 6 * std::sin(angle)});
    page.LineTo(SmoothPoint{x + 15 * std::cos(angle), y + 15 * std::sin(angle)}, Ink, Blend);
    page.Write({x - 30, y + 26, x + 30, y + 40}, name, OxTextFlags::Center);
}

// The response of a resonant low-pass, in decibels.
double GetLevel(double frequency)
{
    // Frequency is relative to the resonance: near 0 the level is 0 dB, at 1 it is 13 dB, at 10
    // about -40 dB. At 1 the first term vanishes, and the 0.05 keeps the logarithm finite.
    return -10 * std::log10(std::pow(1 - frequency * frequency, 2) + frequency * frequency * 0.05);
}

void DrawEditor(Page& page)
{
    OxRectangle r = page.BeginPanel(10, 754, 880, 190, "As in an editor");
    OxRectangle graph{r.x1, r.y1, r.x1 + 520, r.y2};
    page.FillRectangleGradient(graph, OxColor::FromRGB(24, 27, 32), OxColor::FromRGB(34, 38, 44),
                               OxGradientDirection::Down, Blend);
    // Nine inner lines each way divide the graph into tenths. Those divisible by 3 are brighter,
    // and a rectangle one pixel wide serves as a line.
    for (int i = 1; i < 10; i++) {
        int x = graph.x1 + i * 52, y = graph.y1 + i * 16;
        page.FillRectangle({x, graph.y1, x, graph.y2}, Ink.WithAlpha(i % 3 ? 14 : 30), Blend);
        page.FillRectangle({graph.x1, y, graph.x2, y}, Ink.WithAlpha(i % 3 ? 14 : 30), Blend);
    }
    OxList<SmoothPoint> curve;
    OxList<Point> area;
    // The area begins and ends in the lower corners, so the polygon closes along the bottom edge
    // instead of cutting across the curve.
    area.Add({graph.x1, graph.y2});
    for (int x = 0; x <= 520; x++) {
        // The frequency scale is logarithmic with the resonance at x = 330. 0 dB lies 60 pixels
        // down and a decibel takes 3.2, so the peak of 13 dB rises to about 18. The steep fall on
        // the right would leave the graph and is held at its lower edge.
        double y = std::min(graph.y1 + 60 - 3.2 * GetLevel(std::exp((x - 330) / 80.0)), (double)graph.y2);
        curve.Add({(double)graph.x1 + x, y});
        area.Add({graph.x1 + x, (int)std::lround(y)});
    }
    area.Add({graph.x2, graph.y2});
    // Area, curve and frame are drawn in this order so that the line covers the area's rough edge
    // and the frame covers both.
    page.FillPolygon(area, Blue.WithAlpha(50), Blend);
    page.PolyLineAntialiased(curve, Blue, Blend);
    page.Rectangle(graph, OxColor::FromRGB(20, 22, 26), Blend);

    // Centres are 75 pixels apart, and the captions take 61 of them.
    DrawKnob(page, r.x1 + 565, r.y1 + 30, 0.7, "Cutoff");
    DrawKnob(page, r.x1 + 640, r.y1 + 30, 0.3, "Resonance");
    DrawKnob(page, r.x1 + 715, r.y1 + 30, 0.98, "Drive");
    OxFont font;
    font.LoadFromFile(FONTS "Roboto-Regular.ttf");
    font.SetSize(12);
    const char* const names[] = {"Low pass", "Analog", "Bypass"};
    for (int i = 0; i < 3; i++) {
        OxRectangle button{r.x1 + 536 + i * 84, r.y1 + 88, r.x1 + 613 + i * 84, r.y1 + 111};
        // The middle button is shown as switched on, with dark text because its ground is bright.
        page.FillRoundRectangle(button, 4, i == 1 ? Accent : OxColor::FromRGB(72, 79, 90), Blend);
        page.RoundRectangle(button, 4, Ink.WithAlpha(60), Blend);
        page.AlignedTextOut(font, button, names[i], OxTextFlags::Center | OxTextFlags::Middle,
                            i == 1 ? OxColor::FromRGB(30, 25, 15) : Ink, Blend);
    }
    OxRectangle meter{r.x1 + 536, r.y1 + 124, r.x1 + 781, r.y1 + 135};
    page.FillRectangle(meter, OxColor::FromRGB(24, 27, 32), Blend);
    // The gradient spans the filled 181 pixels, not the whole meter, so its last colour is reached
    // where the fill ends.
    page.FillRectangleGradient({meter.x1, meter.y1, meter.x1 + 180, meter.y2}, OxColor::FromRGB(60, 180, 90),
                               OxColor::FromRGB(240, 210, 60), OxGradientDirection::ToRight, Blend);
}

void DrawFitted(Page& page)
{
    OxRectangle r =
        page.BeginPanel(10, 952, 880, 90,
                        "Images whose corners keep their size, filled in four ways; aligned; scrolled "
                        "by quarters of a pixel");
    OxBitmap frame(20, 20);
    frame.Fill(Panel);
    // Ten nested rings, down to 2 by 2 pixels in the middle, each of its own hue. They make
    // visible which part of the image is kept, stretched or repeated.
    for (int i = 0; i < 10; i++)
        frame.Rectangle(frame.GetBounds().GetInset(i), OxColor::FromHSV(20 * i, 150, 120 + 10 * i),
                        OxColorOp::Copy);
    for (int i = 0; i < 4; i++) {
        OxBitmapFill fill(i);
        // Corners of 7 by 7 leave 6 pixels in the middle of the 20, which must fill 76 in a target
        // 90 wide. The edges and the middle get the same kind of fill.
        page.DrawBitmapFixedCorners({r.x1 + i * 100, r.y1, r.x1 + i * 100 + 89, r.y2}, frame,
                                    frame.GetBounds(), {7, 7}, fill, fill, fill, 255, Blend);
    }
    OxRectangle box{r.x1 + 400, r.y1, r.x1 + 489, r.y2};
    page.Rectangle(box, Faint, Blend);
    // The combined flags are an int, so the single one is cast to give the list one type.
    for (int alignment : {(int)OxAlignment::Center, OxAlignment::Right | OxAlignment::Bottom})
        page.FillRectangle(OxDrawer::AlignRect(alignment, box, {30, 15}), Accent, Blend);
    for (int i = 0; i < 4; i++) {
        // Twenty target pixels show one source pixel, so each quarter should move the picture by
        // 5. Without smooth positions the four would look alike or jump.
        double left = i * 0.25;
        page.GetTarget()->StretchBltSmooth({r.x1 + 500 + i * 90, r.y1, r.x1 + 579 + i * 90, r.y2}, frame,
                                           {left, 0, left + 4, 3}, OxBitmap::Stretched::BothWays, 255, Blend);
    }
}
} // namespace

int main(int count, char** arguments)
{
    if (count < 2) {
        std::fprintf(stderr, "pictures FILE.png [zoom [x y width height]]\n");
        return 1;
    }
    try {
        // Panels end at 889 and 1041, which leaves a margin of 10 at the right and bottom. Another
        // row of panels needs a greater height here.
        OxBitmap bitmap(900, 1052, true); // as the buffers of windows
        Page page(&bitmap);
        DrawTexts(page);
        DrawLayouts(page);
        DrawShapes(page);
        DrawLines(page);
        DrawGradients(page);
        DrawImages(page);
        DrawOperations(page);
        DrawEditor(page);
        DrawFitted(page);

        int numbers[] = {1, 0, 0, bitmap.GetWidth(), bitmap.GetHeight()}; // zoom and the part shown
        // What isn't given keeps its default: a zoom of 2 alone gives the whole page at 1800 by
        // 2104. Arguments after the fifth number are ignored.
        for (int i = 2; i < std::min(count, 7); i++)
            numbers[i - 2] = std::atoi(arguments[i]);
        auto [zoom, left, top, width, height] = numbers;
        OxBitmap enlarged(width * zoom, height * zoom);
        // Whole division repeats each pixel in a square: with a zoom of 3, columns 0 to 2 show the
        // first pixel and 3 to 5 the second. Nothing is smoothed, so single pixels can be judged.
        for (int y = 0; y < enlarged.GetHeight(); y++)
            for (int x = 0; x < enlarged.GetWidth(); x++)
                enlarged.GetRow(y)[x] = page.GetPixel({left + x / zoom, top + y / zoom});
        enlarged.SaveToFile(OxString::FromUTF8(arguments[1]));
    } catch (const OxException& exception) {
        std::fprintf(stderr, "%s\n", exception.message.ToUTF8().GetChars());
        return 1;
    }
    return 0;
}
