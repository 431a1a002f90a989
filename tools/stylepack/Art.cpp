/*
 * Draws pictures at any scale from a text that describes them as blocks of simple shapes. The
 * constructor of Art reads the text into blocks of words, and the words of a shape are interpreted
 * when a block is drawn. Draw then makes a Canvas, and Paint goes through the block's lines in
 * order, following "use" into other blocks and turning the other lines into a Shape. A Shape
 * answers how far a point is from its edge, from which the Canvas works out how much of a pixel is
 * covered. Later lines lie over earlier ones, so their order matters.
 */
#include "Art.h"

#include "core/StdFileStream.h"
#include "core/TextReader.h"

#include <cmath>

namespace {
using Point = OxVector2DT<double>;

constexpr int Samples = 8;     // a pixel's coverage is measured at 8 x 8 points
// Must be more than half the diagonal of a pixel, about 0.707, or pixels that an edge just touches
// at a corner would count as whole.
constexpr double Margin = 0.8; // from the middle of a pixel that is wholly inside or outside

[[noreturn]] void Refuse(const OxStringList& words)
{
    OxThrow(OxException::General, "Can't draw \"{0}\".", words.Join(" "));
}

double GetDistance(Point p, Point a, Point b) // from a segment
{
    Point d = b - a, to = p - a;
    double square = d.x * d.x + d.y * d.y;
    // t is the place on the segment nearest to p, from 0 at a to 1 at b. For a = (0, 0), b = (2,
    // 0) and p = (5, 4) it is 2.5, limited to 1, and the distance from b is 5. When both ends are
    // the same point, t is 0 and the distance is from that point.
    double t = square > 0 ? std::clamp((to.x * d.x + to.y * d.y) / square, 0.0, 1.0) : 0;
    return std::hypot(to.x - t * d.x, to.y - t * d.y);
}

OxColor GetColor(const OxString& text)
{
    int grey = text.ToInt32();
    // Up to three characters are a grey level, so "128" is a medium grey; longer texts are read as
    // colours.
    return text.GetLength() <= 3 ? OxColor::FromRGB(grey, grey, grey) : OxColor::FromText(text);
}

// One drawn line, already enlarged.
class Shape {
public:
    // `middle` is how far enlarging moved the middle of the picture; it goes along with round shapes.
    Shape(const OxStringList& words, int first, double scale, Point middle);

    double GetDistance(Point p) const; // from the edge; negative inside
    OxColor GetColor(double y) const;

    // Canvas visits just the pixels around this box, so it may be too large but not too small. For
    // rectangles it is also the exact outline, and the colour gradient runs from its top to its
    // bottom.
    Point from, to; // what it may cover

private:
    double GetRectangleDistance(Point p) const;
    double GetRingDistance(Point p) const;
    double GetPathDistance(Point p) const;

    enum Kind { Rectangle, Disc, Ring, Polygon, Line } kind;
    OxList<Point> points; // of polygons and lines
    Point center;
    double radius = 0, width = 0;
    double start = 0, end = 0; // radians; equal for a closed ring
    OxColor colors[2];
};

// Words are taken strictly from left to right, beginning at `first`, which is 1 when "clear"
// stands before the shape. The order in which they are read below is thus the format of a line.
Shape::Shape(const OxStringList& words, int first, double scale, Point middle)
{
    int next = first;
    auto hasMore = [&] { return next < words.GetCount(); };
    // Refuse throws, so the empty string is there just to give both branches a type.
    auto word = [&] { return hasMore() ? words[next++] : (Refuse(words), OxString()); };
    auto number = [&] { return word().ToDouble(); };
    OxString name = word();
    if (name == "poly" || name == "line") {
        kind = name == "poly" ? Polygon : Line;
        colors[0] = colors[1] = ::GetColor(word());
        width = kind == Line ? number() * scale : 0;
        while (hasMore()) {
            OxStringList pair;
            word().Split(',', pair);
            points.Add({pair[0].ToDouble() * scale, pair[1].ToDouble() * scale});
        }
        from = to = points[0];
        for (Point p : points) {
            // The full width is more than needed, as a line reaches half of it to either side.
            from = {std::min(from.x, p.x - width), std::min(from.y, p.y - width)};
            to = {std::max(to.x, p.x + width), std::max(to.y, p.y + width)};
        }
        return;
    }
    if (name == "rrect") {
        kind = Rectangle;
        // The variables are initialized in the order written, which matters as each takes the next
        // word. The third and fourth numbers are sizes: "10 20 30 5" ends at 40 and 25.
        double x = number(), y = number(), right = x + number(), bottom = y + number();
        // Edges on whole pixels stay there at any scale, and thin lines stay thin.
        auto place = [scale](double v, double round) {
            // With 0.499 for left and top but 0.5 for right and bottom, halves widen the shape. At
            // scale 1.5 the edges 1 and 2 become 1 and 3, and the edges 2 and 3 become 3 and 5, so
            // both lines are 2 pixels wide. Edges that aren't whole numbers are just multiplied.
            return v == std::floor(v) ? std::floor(v * scale + round) : v * scale;
        };
        from = {place(x, 0.499), place(y, 0.499)};
        to = {place(right, 0.5), place(bottom, 0.5)};
        // Limited to half the shorter side, where the corners meet: a radius of 100 in a box of 20
        // x 10 becomes 5.
        radius = std::min({number() * scale, (to.x - from.x) / 2, (to.y - from.y) / 2});
        center = {(from.x + to.x) / 2, (from.y + to.y) / 2};
    } else if (name == "disc" || name == "ring") {
        kind = name == "disc" ? Disc : Ring;
        double x = number(), y = number();
        center = Point{x * scale, y * scale} + middle;
        radius = number() * scale;
        width = kind == Ring ? number() * scale : 0;
        from = center - Point{radius + width, radius + width};
        to = center + Point{radius + width, radius + width};
    } else {
        Refuse(words);
    }
    colors[0] = colors[1] = ::GetColor(word());
    // A second colour makes a gradient. For a ring the words after the colour are angles instead.
    if (kind != Ring && hasMore())
        colors[1] = ::GetColor(word());
    if (kind == Ring && hasMore()) {
        // Degrees go clockwise from the top. Without them both angles stay 0, which means a closed
        // ring; with a start, the end is required too.
        start = number() * M_PI / 180;
        end = number() * M_PI / 180;
    }
}

double Shape::GetDistance(Point p) const
{
    switch (kind) {
    case Rectangle:
        return GetRectangleDistance(p);
    case Disc:
        return std::hypot(p.x - center.x, p.y - center.y) - radius;
    case Ring:
        return GetRingDistance(p);
    default:
        return GetPathDistance(p);
    }
}

double Shape::GetRectangleDistance(Point p) const
{
    // Measured from an inner box that is smaller by the radius on each side; subtracting the
    // radius at the end gives the round corners. In the middle of a box of 20 x 10 with radius 2,
    // dx is -8 and dy is -3, so the result is -3 - 2 = -5, the distance to the top edge.
    double dx = std::abs(p.x - center.x) - (to.x - from.x) / 2 + radius;
    double dy = std::abs(p.y - center.y) - (to.y - from.y) / 2 + radius;
    return std::hypot(std::max(dx, 0.0), std::max(dy, 0.0)) + std::min(std::max(dx, dy), 0.0) - radius;
}

double Shape::GetRingDistance(Point p) const
{
    p = p - center;
    // The angle is 0 at the top and grows clockwise, as y points down. It is taken from the middle
    // of the arc and brought into half a turn either way, so arcs may cross the top: for 270 to
    // 450 degrees the middle is 360, and a point at 10 degrees is 10 away, within the 90 allowed.
    // The end has to be the greater number.
    double angle = std::remainder(std::atan2(p.x, -p.y) - (start + end) / 2, 2 * M_PI);
    if (start == end || std::abs(angle) <= (end - start) / 2)
        return std::abs(std::hypot(p.x, p.y) - radius) - width / 2;
    double distance = INFINITY; // from the round ends
    // The end at angle a lies at (radius * sin a, -radius * cos a) from the center, hence the plus
    // sign for y.
    for (double a : {start, end})
        distance = std::min(distance, std::hypot(p.x - radius * std::sin(a), p.y + radius * std::cos(a)));
    return distance - width / 2;
}

double Shape::GetPathDistance(Point p) const
{
    double distance = INFINITY;
    bool inside = false;
    for (int i = 0; i < points.GetCount(); i++) {
        // The first pass joins the last point to the first, which closes a polygon but not a line.
        // A line of a single point keeps it and becomes a dot.
        if (i == 0 && kind == Line && points.GetCount() > 1)
            continue;
        Point a = points[i ? i - 1 : points.GetCount() - 1], b = points[i];
        distance = std::min(distance, ::GetDistance(p, a, b));
        // Counts the edges to the right of p; an odd number means inside, so areas that overlap an
        // even number of times are holes. Comparing both ends with the same > counts a corner
        // shared by two edges once, and skips horizontal edges, for which the division would be by
        // zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y))
            inside = !inside;
    }
    return kind == Line ? distance - width / 2 : inside ? -distance : distance;
}

OxColor Shape::GetColor(double y) const
{
    // 0 at the top of the shape and 1 at its bottom. Halfway between 0 and 255 the mix is 127.5,
    // which rounds to 128.
    double t = std::clamp((y - from.y) / (to.y - from.y), 0.0, 1.0);
    auto mix = [t](int a, int b) { return (int)(a + (b - a) * t + 0.5); };
    return OxColor::FromRGB(mix(colors[0].red, colors[1].red), mix(colors[0].green, colors[1].green),
                            mix(colors[0].blue, colors[1].blue), mix(colors[0].alpha, colors[1].alpha));
}

// A picture in the making, in more steps than a byte has.
class Canvas {
public:
    Canvas(int width, int height) : width(width), height(height) { pixels.Resize(width * height); }

    void Paint(const Shape& shape, Point offset, bool cut);
    void SpreadColors();
    void CopyTo(OxBitmap& image) const;

private:
    struct Pixel {
        // Colours run from 0 to 255 and aren't multiplied by alpha, so a transparent pixel can
        // still have one.
        double red = 0, green = 0, blue = 0, alpha = 0; // alpha 0..1

        // Moves the colour towards the other by the weight, where 1 replaces it. Alpha is left to
        // the caller.
        void Add(const Pixel& other, double weight)
        {
            red += (other.red - red) * weight;
            green += (other.green - green) * weight;
            blue += (other.blue - blue) * weight;
        }
    };

    static double GetCoverage(const Shape& shape, Point corner);

    int width, height;
    OxList<Pixel> pixels;
};

double Canvas::GetCoverage(const Shape& shape, Point corner)
{
    double distance = shape.GetDistance(corner + Point{0.5, 0.5});
    // Far from the edge the middle decides for the whole pixel, which spares the 64 measurements
    // below for most of a large shape.
    if (std::abs(distance) > Margin)
        return distance < 0;
    int hits = 0;
    for (int y = 0; y < Samples; y++)
        for (int x = 0; x < Samples; x++)
            hits += shape.GetDistance(corner + Point{(x + 0.5) / Samples, (y + 0.5) / Samples}) < 0;
    return (double)hits / (Samples * Samples);
}

void Canvas::Paint(const Shape& shape, Point offset, bool cut)
{
    // One pixel is added on each side, because the conversion to int cuts off fractions; what lies
    // outside the canvas is left out.
    int left = std::max(0, (int)(shape.from.x + offset.x) - 1), right = (int)(shape.to.x + offset.x) + 1;
    int top = std::max(0, (int)(shape.from.y + offset.y) - 1), bottom = (int)(shape.to.y + offset.y) + 1;
    for (int y = top; y <= std::min(bottom, height - 1); y++)
        for (int x = left; x <= std::min(right, width - 1); x++) {
            // Shapes don't know the offset, so the pixel is moved back into their coordinates.
            Point corner = Point{(double)x, (double)y} - offset;
            double coverage = GetCoverage(shape, corner);
            if (coverage == 0)
                continue;
            Pixel& pixel = pixels[y * width + x];
            if (cut) {
                // Takes away what was painted before, in proportion: a pixel covered by a quarter
                // keeps three quarters of its alpha. The colour stays.
                pixel.alpha *= 1 - coverage;
                continue;
            }
            OxColor color = shape.GetColor(corner.y + 0.5);
            double alpha = coverage * color.alpha / 255;
            // The usual blending of one layer over another. Half opaque over half opaque gives 0.5
            // + 0.5 * 0.5 = 0.75, and the new colour weighs 0.5 / 0.75, or two thirds. The test
            // for 0 below avoids dividing by it when both layers are transparent.
            double total = alpha + pixel.alpha * (1 - alpha);
            pixel.Add({(double)color.red, (double)color.green, (double)color.blue},
                      total ? alpha / total : 1);
            pixel.alpha = total;
        }
}

// Transparent pixels take the colour of their neighbours: enlarging must not mix in black.
void Canvas::SpreadColors()
{
    OxList<bool> known;
    for (const Pixel& pixel : pixels)
        known.Add(pixel.alpha > 0);
    // Colours spread by one pixel in each pass, until a pass reaches nothing new. In a wholly
    // transparent picture that is the first one.
    for (bool changed = true; changed;) {
        changed = false;
        // A pass looks at the state before it; otherwise colours would run on to the right and
        // down within a single pass.
        OxList<bool> before(known);
        for (int i = 0; i < pixels.GetCount(); i++) {
            if (before[i])
                continue;
            int x = i % width, count = 0;
            // Left and right stop at the ends of the row, with -1 for no neighbour, while above
            // and below are caught by the range check. The weights 1, 1/2, 1/3 and 1/4 make the
            // result the mean of the neighbours found, and the first of them replaces the old
            // colour. Alpha stays 0.
            for (int j : {x > 0 ? i - 1 : -1, x < width - 1 ? i + 1 : -1, i - width, i + width})
                if (j >= 0 && j < pixels.GetCount() && before[j])
                    pixels[i].Add(pixels[j], 1.0 / ++count);
            if (count)
                known[i] = changed = true;
        }
    }
}

void Canvas::CopyTo(OxBitmap& image) const
{
    image.CreateSystemBitmap(width, height);
    // Filled in one run, row after row from the top, as the canvas keeps its pixels.
    OxColor* target = image.GetPixels();
    for (const Pixel& p : pixels)
        *target++ = OxColor::FromRGB((int)(p.red + 0.5), (int)(p.green + 0.5), (int)(p.blue + 0.5),
                                     (int)(p.alpha * 255 + 0.5));
}

void Paint(const Art& art, const Art::Block& block, Canvas& canvas, double scale, Point offset, Point middle)
{
    for (const OxStringList& words : block.lines) {
        if (words[0] == "use") {
            // Looked up while drawing, when all blocks have been read, so a block may use one that
            // stands further down.
            const Art::Block* used = words.GetCount() == 4 ? art.Find(words[1]) : nullptr;
            if (!used)
                Refuse(words);
            Point moved{words[2].ToDouble() * scale, words[3].ToDouble() * scale};
            // Offsets add up through nested blocks, while `middle` is passed on unchanged, as it
            // belongs to the whole picture.
            Paint(art, *used, canvas, scale, offset + moved, middle);
            continue;
        }
        bool cut = words[0] == "clear";
        // As a number, `cut` is also the index of the shape's name: 1 steps over "clear".
        canvas.Paint(Shape(words, cut, scale, middle), offset, cut);
    }
}

// Odd sizes stay odd: what is round needs a pixel in the middle.
int Enlarge(int size, double scale)
{
    int enlarged = (int)std::ceil(size * scale);
    // Adds a pixel when an odd size has become even: 5 at scale 2 is 10, and so 11. Even sizes are
    // left as they are.
    return enlarged + (size % 2 > enlarged % 2);
}
} // namespace

Art::Art(const OxString& path)
{
    OxStdFileStream file(path, OxStdFileStream::ForReading);
    OxTextReader reader(file, "utf-8");
    for (OxString line; reader.ReadText(line);) {
        // Decided before the line is cut into words, because a space at the beginning is what
        // makes a line part of the block above it.
        bool isBlock = !line.IsEmpty() && line[0] != ' ';
        // The rest of a line after # is dropped wherever it stands, so a colour can't be written
        // with one.
        if (int comment = line.Find('#'); comment >= 0)
            line = line.Mid(0, comment);
        OxStringList pieces, words;
        line.Split(' ', pieces);
        // Several spaces in a row give empty pieces, which are left out so that columns can be
        // aligned.
        for (const OxString& piece : pieces)
            if (OxString word = piece.GetTrimmed(); !word.IsEmpty())
                words.Add(word);
        if (words.IsEmpty())
            continue;
        if (!isBlock) {
            if (blocks.IsEmpty())
                Refuse(words);
            blocks[blocks.GetCount() - 1].lines.Add(words);
            continue;
        }
        bool isCursor = words[0] == "cursor";
        // The count is checked first, so that words[1] exists. A name that is already taken is
        // refused, since Find would return the earlier block.
        if (words.GetCount() != (isCursor ? 7 : 4) || Find(words[1]))
            Refuse(words);
        Block block{words[1], words[2].ToInt32(), words[3].ToInt32(), isCursor};
        if (isCursor) {
            block.hotX = words[5].ToInt32();
            block.hotY = words[6].ToInt32();
        }
        blocks.Add(block);
    }
}

// Null when no block has the name, which the constructor wants for a new block and Paint refuses
// for a "use".
const Art::Block* Art::Find(const OxString& name) const
{
    for (const Block& block : blocks)
        if (block.name == name)
            return &block;
    return nullptr;
}

void Art::Draw(const Block& block, double scale, OxBitmap& image) const
{
    int width = Enlarge(block.width, scale), height = Enlarge(block.height, scale);
    Canvas canvas(width, height);
    // The last argument is half of what Enlarge added beyond the exact size. A width of 5 at scale
    // 1.5 is 7.5 and becomes 9, so round shapes move by 0.75, and a disc at 2.5 lands on 4.5, the
    // middle.
    Paint(*this, block, canvas, scale, {},
          {(width - block.width * scale) / 2, (height - block.height * scale) / 2});
    // Waits until everything is painted, as a "clear" may still make pixels transparent.
    canvas.SpreadColors();
    canvas.CopyTo(image);
}
