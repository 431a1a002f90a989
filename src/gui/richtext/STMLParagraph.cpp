/*
 * Breaks paragraphs of styled runs and inline objects into lines, measures them and draws them.
 * RunSource walks the runs character by character, an object counting as one, and feeds the line
 * layout, which hands the elements back with their positions while drawing. Layout and Measure
 * keep nothing of the lines but the height, so Draw breaks them anew for its rectangle. The first
 * run is used without a check, so a paragraph needs at least one run.
 */
#include "gui/richtext/STMLParagraph.h"

#include "graphics/Drawer.h"
#include "graphics/TextLayout.h"

namespace {
OxFont& GetFont(const OxSTMLLayoutContext& context, const OxSTMLRun& run)
{
    return *context.drawer.GetFont(OxStdFont(run.font < 0 ? context.font : run.font));
}

// The characters and objects of a paragraph.
class RunSource {
public:
    struct Element : OxTextElement {
        const OxSTMLRun* run = nullptr;
        const OxFont* font = nullptr;
        const OxGlyph* glyph = nullptr; // null for objects
    };

    RunSource(const OxList<OxSTMLRun*>& runs, const OxSTMLLayoutContext& context)
        : runs(&runs), context(&context)
    {
        Seek(0);
    }

    // Skips used up and empty runs first: after the b of "ab", "", "c" it goes on to c. At the end
    // the position stays in the last run, so further calls return false as well.
    bool Read(Element& element)
    {
        while (position >= GetRun().text.GetLength()) {
            if (run + 1 >= runs->GetCount())
                return false;
            EnterRun(run + 1);
        }
        // The caller passes the same element again and again; without the reset an object would
        // keep the glyph of the character before it.
        element = Element();
        element.run = &GetRun();
        if (element.run->object)
            ReadObject(element);
        else
            ReadCharacter(element);
        position++;
        return true;
    }

    // The index counts through all runs. With lengths 3, 0 and 4, index 5 becomes 2 in the third
    // run. An index beyond the end stays in the last run, where Read then returns false.
    void Seek(int index)
    {
        int target = 0;
        while (target + 1 < runs->GetCount() && index >= (*runs)[target]->text.GetLength())
            index -= (*runs)[target++]->text.GetLength();
        // Must come before the position is set, as entering a run puts it back to 0.
        EnterRun(target);
        position = index;
    }

private:
    const OxSTMLRun& GetRun() const { return *(*runs)[run]; }

    void EnterRun(int newRun)
    {
        run = newRun;
        position = 0;
        font = &GetFont(*context, GetRun());
    }

    void ReadObject(Element& element) const
    {
        OxSTMLObject::Size size = element.run->object->GetNaturalSize(*context);
        // Unicode's object replacement character. It lies above the space, so GetMinimalWidth
        // counts an object as part of a word.
        element.code = 0xFFFC;
        element.advance = size.width;
        element.height = size.height;
    }

    void ReadCharacter(Element& element) const
    {
        element.code = element.run->text[position];
        element.height = element.characterHeight = font->GetLineHeight();
        element.ascent = font->GetAscent();
        element.font = font;
        // Control characters get the height and ascent of their font but no glyph.
        if (element.IsControl())
            return;
        element.glyph = font->GetGlyph(element.code);
        element.advance = element.glyph->advance + font->GetCharacterSpacing();
    }

    const OxList<OxSTMLRun*>* runs;
    const OxSTMLLayoutContext* context;
    int run = 0;
    int position = 0; // in the run
    OxFont* font = nullptr;
};

using RunLayout = OxLineLayout<RunSource>;

// An empty paragraph is a blank line.
int GetTotalHeight(const RunLayout& layout, const OxSTMLLayoutContext& context, const OxSTMLRun& firstRun)
{
    return layout.GetTotalHeight() ? layout.GetTotalHeight() : GetFont(context, firstRun).GetLineHeight();
}
} // namespace

// The destructor deletes the object, so a copy needs its own clone; sharing the pointer would
// delete it twice.
OxSTMLRun::OxSTMLRun(const OxSTMLRun& other)
    : object(other.object ? (OxSTMLObject*)other.object->Clone() : nullptr), text(other.text),
      font(other.font), color(other.color), alpha(other.alpha), isInverse(other.isInverse)
{
}

int OxSTMLParagraph::Layout(const OxSTMLLayoutContext& context, int width, int)
{
    int naturalWidth;
    return layoutHeight = Measure(context, width, naturalWidth);
}

int OxSTMLParagraph::Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth)
{
    RunLayout layout({runs, context});
    // Edges are inclusive, hence the width less one.
    layout.Begin({0, 0, width - 1, Unlimited}, OxTextFlags(flags));
    naturalWidth = layout.GetMaxWidth();
    return GetTotalHeight(layout, context, *runs[0]);
}

// Without wrapping this is the full natural width, otherwise the widest word. Letters of 5 and 5,
// a space and a letter of 7 give 10.
int OxSTMLParagraph::GetMinimalWidth(const OxSTMLLayoutContext& context)
{
    int widest = 0;
    if (!CanWrap()) {
        Measure(context, Unlimited, widest);
        return widest;
    }
    RunSource source(runs, context);
    RunSource::Element element;
    int longest = OxLongestWord * GetFont(context, *runs[0]).GetLineHeight();
    for (int word = 0; source.Read(element); widest = std::max(widest, word)) {
        word = element.code > ' ' ? word + element.advance : 0;
        // Glyphs cannot push a word beyond the limit, so one endless word does not dictate the
        // width. An object may: its width has already entered the maximum when the next glyph cuts
        // the word back.
        if (element.glyph)
            word = std::min(word, longest);
    }
    return widest;
}

// Looks at the fonts of the runs, not at the heights of objects.
int OxSTMLParagraph::GetMinimalHeight(const OxSTMLLayoutContext& context)
{
    int highest = 0;
    for (const OxSTMLRun* run : runs)
        highest = std::max(highest, GetFont(context, *run).GetLineHeight());
    return highest;
}

bool OxSTMLParagraph::CanWrap() const
{
    return !(flags & OxTextFlags::SingleLine);
}

void OxSTMLParagraph::Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted)
{
    OxDrawer& drawer = context.drawer;
    RunLayout layout({runs, context});
    layout.Begin(rectangle, OxTextFlags(flags));
    inverted = DrawBackground(drawer, rectangle, inverted);
    OxColor block = drawer.GetColor(OxStdColor::Text);
    if (inverted)
        block = block.GetInverted();

    // Null, so that the first element enters its run and sets the colour.
    const OxSTMLRun* run = nullptr;
    OxColor color;
    auto enterRun = [&](const OxSTMLRun& newRun) {
        run = &newRun;
        color = run->color < 0 ? context.color : drawer.GetColor(OxStdColor(run->color));
        color = color.GetFaded(run->alpha);
        // An inverse run on an inverted ground keeps its colour, as the two cancel out.
        if (run->isInverse != inverted)
            color = color.GetInvertedBrightness();
    };
    layout.DrawLines([&](const RunSource::Element& element, int x, int top, int bottom, int baseline) {
        if (element.run != run)
            enterRun(*element.run);
        OxRectangle cell{x, top, x + element.advance - 1, bottom};
        // The block goes first, or it would cover the glyph.
        if (run->isInverse)
            drawer.FillRectangle(cell, block, OxColorOp::Alphablend);
        if (run->object) {
            run->object->Draw(context, cell, inverted);
        } else if (const OxAlphaMask& mask = element.glyph->mask; !mask.IsEmpty()) {
            int left = x + element.glyph->left;
            // Glyph offsets count from the top of the font's ascent: baseline 20, ascent 12 and
            // offset 3 put the mask at 11.
            int glyphTop = baseline - element.font->GetAscent() + element.glyph->topOffset;
            drawer.AlphaMaskBlt({left, glyphTop, left + mask.GetWidth() - 1, glyphTop + mask.GetHeight() - 1},
                                mask, 0, 0, color, OxColorOp::Alphablend);
        }
    });
}
