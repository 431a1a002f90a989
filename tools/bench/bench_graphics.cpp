// Drawing beside the same operation of other libraries, on one thread. A ratio below 1 means less time.

#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"
#include "graphics/Font.h"

#include <cairo.h>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <functional>
#include <pixman.h>

namespace {
using Clock = std::chrono::steady_clock;
using Work = std::function<void()>;

// Gives the mean time of one call in microseconds. The count must be above zero, as it divides the
// total.
double Measure(const Work& work, int count)
{
    auto start = Clock::now();
    for (int i = 0; i < count; i++)
        work();
    return std::chrono::duration<double, std::micro>(Clock::now() - start).count() / count;
}

// Both sides take turns; the best of each counts.
void Compare(const char* name, const char* size, const Work& ours, const char* otherName, const Work& other)
{
    // Three trial runs of our side choose a count that fills about 2000 microseconds, and both
    // sides then use it. Work of 50 microseconds is repeated 40 times in a round, work slower than
    // 2000 once. The floor of 0.01 avoids a division by zero and limits the count to 200,000.
    int count = std::max(1, (int)(2000 / std::max(Measure(ours, 3), 0.01)));
    double best = 1e9, otherBest = 1e9;
    // Alternating lets a slow phase of the machine touch both sides, and the minimum drops rounds
    // that were interrupted.
    for (int round = 0; round < 40; round++) {
        best = std::min(best, Measure(ours, count));
        otherBest = std::min(otherBest, Measure(other, count));
    }
    std::printf("%-28s %-10s %10.3f us  %-7s %10.3f us   %.2f\n", name, size, best, otherName, otherBest,
                best / otherBest);
}

pixman_image_t* Wrap(OxBitmap& bitmap)
{
    // The image uses the bitmap's own memory, so the bitmap must outlive it. The stride is in
    // bytes and takes rows to follow each other without padding.
    return pixman_image_create_bits(PIXMAN_a8r8g8b8, bitmap.GetWidth(), bitmap.GetHeight(),
                                    (uint32_t*)bitmap.GetPixels(), bitmap.GetWidth() * 4);
}

// Soft round spots on a transparent ground, as icons and textures have them.
void DrawSpots(OxBitmap& bitmap)
{
    for (int y = 0; y < bitmap.GetHeight(); y++)
        for (int x = 0; x < bitmap.GetWidth(); x++) {
            // Distance from the middle of a tile of 64 x 64 pixels.
            double distance = std::hypot(x % 64 - 32, y % 64 - 32);
            // Opaque up to a distance of about 19.8 and clear from 30 on, with a slope between
            // them: a distance of 25 gives an alpha of 125.
            int alpha = std::clamp((int)((30 - distance) * 25), 0, 255);
            bitmap.GetRow(y)[x] = OxColor::FromRGB(x * 3, y * 5, x + y, alpha);
        }
}

void CompareRectangles(int width, int height)
{
    char size[20];
    std::snprintf(size, sizeof size, "%d x %d", width, height);
    OxBitmap target(1024, 768), window(1024, 768, true), image(width, height);
    target.Fill(OxColor::FromRGB(40, 50, 60));
    window.Fill(OxColor::FromRGB(40, 50, 60));
    DrawSpots(image);
    // Pixman's OVER expects colours already multiplied by their alpha, so its source is this copy.
    const OxBitmap& premultiplied = image.CreatePremultipliedCopy();
    pixman_image_t* to = Wrap(window);
    pixman_image_t* from = Wrap(const_cast<OxBitmap&>(premultiplied));
    // The same colour as `glass` below, in 16 bits and premultiplied: red is 128 of 255, about a
    // half, and half the alpha makes it a quarter, 0x4000. As a mask only its alpha matters, which
    // gives the 50 % of the last comparison.
    pixman_color_t half = {0x4000, 0x2000, 0x6000, 0x8000};
    pixman_image_t* color = pixman_image_create_solid_fill(&half);

    // Both corners belong to the rectangle, hence the minus one.
    OxRectangle place{0, 0, width - 1, height - 1};
    // Smaller sizes move away from the origin and keep their extent: a width of 200 covers columns
    // 11 to 210.
    if (width < 1024)
        place = {11, 7, 10 + width, 6 + height};
    auto copyRows = [&] {
        for (int y = 0; y < height; y++)
            std::memcpy((void*)(window.GetRow(place.y1 + y) + place.x1), image.GetRow(y), width * 4);
    };
    auto composite = [&](pixman_image_t* source, pixman_image_t* mask) {
        // Copies the image pointers, as the parameters are gone by the time the returned function
        // runs.
        return [=] {
            pixman_image_composite32(PIXMAN_OP_OVER, source, mask, to, 0, 0, 0, 0, place.x1, place.y1, width,
                                     height);
        };
    };
    auto blit = [&](OxBitmap& bitmap, const OxBitmap& source, int alpha, OxColorOp op) {
        // The bitmaps are held by reference and must live until Compare returns; alpha, operation
        // and place are copied.
        return
            [&bitmap, &source, alpha, op, place] { bitmap.BitBlt(place, source, 0, 0, (uint8_t)alpha, op); };
    };
    OxColor solid = OxColor::FromRGB(1, 2, 3), glass = OxColor::FromRGB(128, 64, 192, 128);
    Compare("opaque fill", size, [&] { target.FillRectangleSolid(place, solid); }, "memcpy", copyRows);
    Compare("copy", size, blit(target, image, 255, OxColorOp::Copy), "memcpy", copyRows);
    Compare(
        "alpha fill", size, [&] { target.FillRectangle(place, glass, OxColorOp::Alphablend); }, "pixman",
        composite(color, nullptr));
    Compare("alpha blit", size, blit(target, image, 255, OxColorOp::Alphablend), "pixman",
            composite(from, nullptr));
    // Here both sides blend the same premultiplied pixels into the same bitmap.
    Compare("alpha blit, window", size, blit(window, premultiplied, 255, OxColorOp::Alphablend), "pixman",
            composite(from, nullptr));
    Compare("alpha blit, window, 50 %", size, blit(window, premultiplied, 128, OxColorOp::Alphablend),
            "pixman", composite(from, color));
    pixman_image_unref(color);
    pixman_image_unref(from);
    pixman_image_unref(to);
}

// A line of text, ours with its layout.
void CompareText(int size)
{
    const char* text = "Resonance 12.5 dB, Cutoff 440 Hz, Drive 30 %";
    OxBitmap target(1024, 64);
    OxFont font;
    font.LoadFromFile("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    font.SetSize(size);
    OxColor ink = OxColor::FromRGB(250, 240, 230, 230);

    pixman_image_t* to = Wrap(target);
    // Roughly `ink` after premultiplication: red is 250 * 230 / 255, about 225, against 0xE0 or
    // 224 in the high byte.
    pixman_color_t color = {0xE000, 0xD000, 0xC000, 0xE600};
    pixman_image_t* source = pixman_image_create_solid_fill(&color);
    pixman_glyph_cache_t* cache = pixman_glyph_cache_create();
    // Pixman accepts insertions only while the cache is frozen, and the glyph pointers collected
    // below stay valid until it thaws.
    pixman_glyph_cache_freeze(cache);
    OxList<pixman_glyph_t> glyphs;
    int x = 0;
    for (const char* code = text; *code; code++) {
        const OxGlyph& glyph = *font.GetGlyph(*code);
        const OxAlphaMask& mask = glyph.mask;
        // A glyph without pixels gets no image but still moves the pen by its advance.
        if (!mask.IsEmpty()) {
            // Without given memory pixman allocates the pixels and picks the stride itself, so the
            // copy below has to ask for it. The stride counts bytes, hence the cast before the
            // offset is added.
            pixman_image_t* image =
                pixman_image_create_bits(PIXMAN_a8, mask.GetWidth(), mask.GetHeight(), nullptr, 0);
            for (int row = 0; row < mask.GetHeight(); row++)
                for (int column = 0; column < mask.GetWidth(); column++)
                    ((uint8_t*)pixman_image_get_data(image))[row * pixman_image_get_stride(image) + column] =
                        mask.GetValue(column, row);
            // The addresses of font and glyph form the key. A glyph that is already cached is
            // taken from there, and its new image is simply dropped.
            const void* known = pixman_glyph_cache_lookup(cache, &font, (void*)&glyph);
            if (!known)
                known = pixman_glyph_cache_insert(cache, &font, (void*)&glyph, 0, 0, image);
            glyphs.Add({x + glyph.left, glyph.topOffset, known});
            // The cache keeps a copy of its own, so this reference can go.
            pixman_image_unref(image);
        }
        x += glyph.advance;
    }

    char name[20];
    std::snprintf(name, sizeof name, "%d px", size);
    // Pixman's side gets glyphs that were cached and placed beforehand, so its time is compositing
    // alone.
    Compare(
        "text, 44 letters", name,
        [&] { target.AlignedTextOut(target.GetBounds(), text, font, {}, ink, OxColorOp::Alphablend); },
        "pixman",
        [&] {
            pixman_composite_glyphs_no_mask(PIXMAN_OP_OVER, source, to, 0, 0, 0, 0, cache, glyphs.GetCount(),
                                            glyphs.GetData());
        });
    // The cache must be thawed before it may be destroyed.
    pixman_glyph_cache_thaw(cache);
    pixman_glyph_cache_destroy(cache);
    pixman_image_unref(source);
    pixman_image_unref(to);
}

void CompareShapes()
{
    OxBitmap target(512, 512);
    target.Fill(OxColor::FromRGB(40, 50, 60));
    // Cairo draws into the pixels of `target` itself, so both sides work on the same memory.
    cairo_surface_t* surface = cairo_image_surface_create_for_data((uint8_t*)target.GetPixels(),
                                                                   CAIRO_FORMAT_ARGB32, 512, 512, 512 * 4);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgba(cairo, 0.5, 0.3, 0.7, 0.8);
    cairo_set_line_width(cairo, 1);
    // Equals cairo's colour in bytes: 0.5, 0.3, 0.7 and 0.8 times 255 are about 128, 77, 178 and
    // 204.
    OxColor color = OxColor::FromRGB(128, 77, 178, 204);
    constexpr OxColorOp Blend = OxColorOp::Alphablend;

    auto circle = [&](int radius, bool fill) {
        return [=] {
            // Cairo counts from pixel corners, so the middle of pixel 256 is at 256.5. Fill and
            // stroke both clear the path, so each call starts with an empty one.
            cairo_arc(cairo, 256.5, 256.5, radius, 0, 2 * M_PI);
            (fill ? cairo_fill : cairo_stroke)(cairo);
        };
    };
    auto rounded = [&](bool fill) {
        return [=] {
            cairo_new_sub_path(cairo);
            // Goes from the lower right corner by lower left and upper left to upper right, as y
            // points down. The centres lie 8 inside the edges: 20.5 + 8 = 28.5 and 310.5 - 8 =
            // 302.5. Cairo joins the arcs with straight lines by itself.
            for (int corner = 0; corner < 4; corner++)
                cairo_arc(cairo, corner == 0 || corner == 3 ? 302.5 : 28.5, corner < 2 ? 102.5 : 28.5, 8,
                          corner * M_PI / 2, (corner + 1) * M_PI / 2);
            cairo_close_path(cairo);
            (fill ? cairo_fill : cairo_stroke)(cairo);
        };
    };
    OxList<OxVector2DT<int>> wave, star;
    // Steps of 4 below 500 give the 125 points.
    for (int x = 0; x < 500; x += 4)
        wave.Add({x, 256 + (int)(200 * std::sin(x * 0.05))});
    // Radii of 240 and 90 take turns every 9 degrees, which makes a star of 20 tips.
    for (int i = 0; i < 40; i++)
        star.Add({256 + (int)((i % 2 ? 90 : 240) * std::cos(i * M_PI / 20)),
                  256 + (int)((i % 2 ? 90 : 240) * std::sin(i * M_PI / 20))});
    auto path = [&](const OxList<OxVector2DT<int>>& points, bool fill) {
        // The points are held by reference and have to outlive the returned function. With an
        // empty path the first cairo_line_to acts as a move.
        return [&, fill] {
            for (OxVector2DT<int> point : points)
                cairo_line_to(cairo, point.x + 0.5, point.y + 0.5);
            (fill ? cairo_fill : cairo_stroke)(cairo);
        };
    };

    Compare(
        "circle", "r = 100", [&] { target.Circle({256, 256}, 100, color, Blend); }, "cairo",
        circle(100, false));
    Compare(
        "filled circle", "r = 100", [&] { target.FillCircle({256, 256}, 100, color, Blend); }, "cairo",
        circle(100, true));
    Compare(
        "filled circle", "r = 5", [&] { target.FillCircle({256, 256}, 5, color, Blend); }, "cairo",
        circle(5, true));
    Compare(
        "round rectangle", "290 x 90", [&] { target.RoundRectangle({20, 20, 310, 110}, 8, color, Blend); },
        "cairo", rounded(false));
    Compare(
        "filled round rectangle", "290 x 90",
        [&] { target.FillRoundRectangle({20, 20, 310, 110}, 8, color, Blend); }, "cairo", rounded(true));
    Compare(
        "polyline", "125 points", [&] { target.PolyLine(wave, color, Blend); }, "cairo", path(wave, false));
    Compare(
        "smooth polyline", "125 points",
        [&] {
            // The fraction of 0.3 puts the points between pixels, while cairo gets the same wave
            // at pixel centres.
            target.MoveTo(OxVector2DT<double>{0, 256});
            for (OxVector2DT<int> point : wave)
                target.LineToSmooth({point.x + 0.3, point.y + 0.3}, color, Blend);
        },
        "cairo", path(wave, false));
    Compare(
        "filled polygon", "40 points", [&] { target.FillPolygon(star, color, Blend); }, "cairo",
        path(star, true));
    // The context goes before its surface, and both before the bitmap whose pixels they use.
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
}
} // namespace

int main()
{
    CompareRectangles(1024, 768);
    CompareRectangles(200, 40);
    CompareRectangles(16, 16);
    for (int size : {10, 12, 14, 20, 32})
        CompareText(size);
    CompareShapes();
}
