/*
 * Keeps the text of an edit control, breaks it into lines, scrolls and paints it, and moves it to
 * and from XML. A change of text or options runs through UpdateText, which derives shownText, has
 * BreakLines cut it into lines and ends in SetSelection, where ShowCursor brings the cursor into
 * view. Painting and hit tests work on the results, so lines, textRect, firstLine and scrollX have
 * to be up to date first. Positions are indexes into text and shownText alike, which works because
 * both have the same length.
 */
#include "gui/controls/Edit.h"

#include "core/Characters.h"
#include "core/XMLItem.h"
#include "graphics/Drawer.h"
#include "graphics/Font.h"
#include "gui/ControlHelp.h"
#include "gui/controls/Button.h"
#include "gui/layouts/LayoutSide.h"

namespace {
constexpr int CaretWidth = 1, Margin = 2; // unscaled

void DrawKeyboard(const OxContentData&, OxDrawer& drawer, const OxRectangle& rectangle)
{
    OxColor color = drawer.GetColor(OxStdColor::Shape).GetFaded(drawer.GetStateMetric());
    // A unit is one cell of the 14 by 9 icon, the same on both axes so that cells stay square. In
    // an area from x 0 to 17 with a unit of 1, left is 9 - 7 = 2 and the icon spans 2 to 15.
    int unit = drawer.ScaleX(1), left = (rectangle.x1 + rectangle.x2 + 1) / 2 - 7 * unit;
    int top = (rectangle.y1 + rectangle.y2 + 1) / 2 - 4 * unit;
    auto fill = [&](int x, int y, int width, int height) {
        x = left + x * unit;
        y = top + y * unit;
        drawer.FillRectangle({x, y, x + width * unit - 1, y + height * unit - 1}, color,
                             OxColorOp::Alphablend);
    };
    fill(0, 0, 14, 1);
    fill(0, 8, 14, 1);
    // The sides leave out the corner cells, which the two rows have filled; a faded color blended
    // twice would stand out there.
    fill(0, 1, 1, 7);
    fill(13, 1, 1, 7);
    for (int x = 2; x < 12; x += 2)
        for (int y : {2, 4})
            fill(x, y, 1, 1);
    fill(4, 6, 6, 1);
}
} // namespace

OxEdit::OxEdit(OxControl* parent, const OxString& id, const OxString& newText, bool hasKeyboardButton)
    : OxControl(parent, id), text(newText)
{
    Set(OxControlFlag::HotTrack);
    Set(OxControlFlag::ShowPressed, false);
    controlType = OxControlType::Edit;
    verticalBar = new OxScrollBar(this, "VScrollBar", OxOrientation::Vertical);
    horizontalBar = new OxScrollBar(this, "HScrollBar", OxOrientation::Horizontal);
    for (OxScrollBar* bar : {verticalBar, horizontalBar}) {
        bar->OnNotify.AddHandler(this, &OxEdit::OnScroll);
        bar->Set(OxControlFlag::EnableSaveState, false);
        bar->SetVisible(false);
    }
    (new OxLayoutRight(this))->Add(verticalBar);
    (new OxLayoutBottom(this))->Add(horizontalBar);
    layoutRatio.y = 0;
    SetDefaultSize();
    if (hasKeyboardButton) {
        keyboardButton = new OxButton(this, "Key", OxContentDataRef(), this, &OxEdit::ShowKeyboard);
        OxContentDataRef icon;
        icon.Change().draw = DrawKeyboard;
        keyboardButton->SetContent(icon);
        keyboardButton->SetButtonLook(false);
        keyboardButton->Set(OxControlFlag::UseParentHelp);
        keyboardButton->Set(OxControlFlag::TabStop, false);
        keyboardButton->minimalClientSize = {18, 12}; // the icon is never drawn smaller than 14 x 9 pixels
        (new OxLayoutRight(this))->Add(keyboardButton);
    }
    // Gives lines its first entry; other methods index it without asking whether it is empty.
    UpdateText();
}

OxMultiLineEdit::OxMultiLineEdit(OxControl* parent, const OxString& id, const OxString& text,
                                 bool hasKeyboardButton)
    : OxEdit(parent, id, text, hasKeyboardButton)
{
    OxEditOptions lines;
    lines.multiLine = true;
    SetOptions(lines);
}

void OxEdit::SetText(const OxString& newText)
{
    if (newText == text)
        return;
    text = newText;
    // The selection is dropped, and the cursor stays where it was if the new text reaches that
    // far: 8 becomes 5 in a text of 5.
    cursor = anchor = std::min(cursor, text.GetLength());
    UpdateText();
}

void OxEdit::SetSelection(int newAnchor, int newCursor)
{
    // The anchor goes first because GetBoundary compares with the old cursor, which the next line
    // overwrites.
    anchor = GetBoundary(newAnchor);
    cursor = GetBoundary(newCursor);
    ShowCursor();
}

// Emoji and others are made of two units. On the way from the cursor the second one is passed, too.
int OxEdit::GetBoundary(int position) const
{
    position = std::clamp(position, 0, text.GetLength());
    // With a pair at 3 and 4, position 4 is inside it. Coming from cursor 3 the result is 5,
    // coming from cursor 5 it is 3. Positions out of range were clamped above, so callers may pass
    // -1 or OxString::Max.
    bool isInside = position > 0 && position < text.GetLength() && OxIsHighSurrogate(text[position - 1]) &&
                    OxIsLowSurrogate(text[position]);
    return isInside ? position + (position > cursor ? 1 : -1) : position;
}

void OxEdit::SetOptions(const OxEditOptions& newOptions)
{
    options = newOptions;
    // Overwrites a ratio set before, so a caller that wants its own sets it after the options.
    layoutRatio.y = options.multiLine ? 100 : 0;
    verticalBar->SetVisible(options.multiLine);
    horizontalBar->SetVisible(options.multiLine && !options.wrapsLines);
    if (keyboardButton) {
        keyboardButton->SetVisible(!options.readOnly);
        keyboardButton->layoutRatio.y = options.multiLine ? 0 : 100;
        keyboardButton->layoutPlacement = OxAlignment::Right | OxAlignment::Top;
    }
    UpdateText();
}

void OxEdit::UpdateText()
{
    if (text.GetLength() > options.maxLength)
        text = text.Mid(0, options.maxLength);
    if (options.multiLine) {
        shownText = text;
    } else if (options.maskCharacter) {
        shownText.SetEmpty();
        shownText.AppendChars(options.maskCharacter, text.GetLength());
    } else {
        shownText = text.BlankControlChars();
    }
    // SetSelection looks up the cursor's line, so the lines have to be renewed before it. It also
    // pulls back a cursor that lies behind a text just cut to maxLength.
    BreakLines();
    SetSelection(anchor, cursor);
}

// Lines

void OxEdit::BreakLines()
{
    OxFont& font = GetFont();
    int margin = ScaleX(Margin);
    textRect = {clientRect.x1 + margin, clientRect.y1, clientRect.x2 - margin, clientRect.y2};
    lines.Reset();
    // A text that ends in a line feed gets an empty last line for the cursor: "ab\n" gives {0, 2}
    // and {3, 0}, as end is 2 after the first round and still below 3. The test for empty lines
    // lets an empty text pass once and get {0, 0}.
    for (int start = 0, end = 0; end < shownText.GetLength() || lines.IsEmpty(); start = end + 1) {
        end = shownText.Find(u'\n', start);
        if (end < 0)
            end = shownText.GetLength();
        BreakParagraph(start, end, font);
    }
    widestLine = 0;
    for (const Line& line : lines)
        widestLine = std::max(widestLine, font.GetTextWidth(shownText.Mid(line.start, line.length)));
    UpdateScrollBars();
}

void OxEdit::BreakParagraph(int start, int end, OxFont& font)
{
    int width = textRect.GetWidth();
    while (options.multiLine && options.wrapsLines && width > 0) {
        OxString rest = shownText.Mid(start, end - start);
        // At least one character is taken even where none fits; otherwise start would not move and
        // the loop would not end.
        int fitting = std::max(1, font.FitText(rest, width));
        if (fitting >= rest.GetLength())
            break;
        // A blank at the break is left out of the line but keeps its position. If 3 characters of
        // "ab cd" fit, the lines are {0, 2} and {3, 2}.
        bool endsAtBlank = rest[fitting - 1] <= ' ';
        lines.Add({start, fitting - endsAtBlank});
        start += fitting;
    }
    lines.Add({start, end - start});
}

void OxEdit::UpdateScrollBars()
{
    if (!options.multiLine) {
        firstLine = 0;
        return;
    }
    int page = std::max(1, textRect.GetHeight() / GetFont().GetLineHeight());
    verticalBar->SetRange(0, lines.GetCount() - 1, firstLine, page);
    // Read back from the bar, so that firstLine and the bar agree after the range has changed.
    firstLine = verticalBar->GetPosition();
    horizontalBar->SetRange(0, widestLine, scrollX, std::max(1, textRect.GetWidth()));
    scrollX = options.wrapsLines ? 0 : horizontalBar->GetPosition();
}

void OxEdit::OnScroll(OxOnNotifyParams*)
{
    // The cursor is not consulted, so the user can scroll it out of view; the next SetSelection
    // brings it back.
    firstLine = verticalBar->GetPosition();
    scrollX = options.wrapsLines ? 0 : horizontalBar->GetPosition();
    Invalidate();
}

void OxEdit::ShowCursor()
{
    isCaretOn = HasFocus();
    Invalidate();
    if (textRect.IsEmpty())
        return;
    int line = GetLineAt(cursor), room = textRect.GetWidth();
    int x = GetX(line, cursor) - GetTextLeft(line); // in the line
    // Scrolls no further than needed. With a room of 100, a cursor at 130 moves scrollX from 0 to
    // 30; back at 20, it moves scrollX from 30 to 20.
    if (!options.multiLine || !options.wrapsLines)
        scrollX = std::clamp(scrollX, x - room, x);
    if (!options.multiLine) { // no room stays empty behind a text that is too long
        scrollX = std::max(0, std::min(scrollX, widestLine - room));
        return;
    }
    firstLine = std::clamp(firstLine, line - verticalBar->GetPage() + 1, line);
    UpdateScrollBars();
}

int OxEdit::GetLineAt(int position) const
{
    int line = 0;
    // The end of a line still belongs to it. Where a word was broken without a blank, that
    // position is also the start of the next line, and the earlier line gets it.
    while (line + 1 < lines.GetCount() && position > lines[line].start + lines[line].length)
        line++;
    return line;
}

OxRectangle OxEdit::GetLineRect(int line)
{
    if (!options.multiLine)
        return textRect;
    int height = GetFont().GetLineHeight(), y = textRect.y1 + (line - firstLine) * height;
    return {textRect.x1, y, textRect.x2, y + height - 1};
}

int OxEdit::GetTextLeft(int line)
{
    int left = textRect.x1 - scrollX;
    if (!options.centersText)
        return left;
    int width = GetFont().GetTextWidth(shownText.Mid(lines[line].start, lines[line].length));
    return left + std::max(0, (textRect.GetWidth() - width) / 2);
}

int OxEdit::GetX(int line, int position)
{
    // A position outside the line counts as its nearer end, so Paint can pass the ends of a
    // selection that spans several lines.
    int start = lines[line].start, length = std::clamp(position - start, 0, lines[line].length);
    return GetTextLeft(line) + GetFont().GetTextWidth(shownText.Mid(start, length));
}

int OxEdit::GetPositionAt(int line, int x)
{
    auto [start, length] = lines[line];
    int used = 0, room = x - GetTextLeft(line);
    int count = GetFont().MeasureText(shownText.Mid(start, length), room, &used);
    // With characters 10 pixels wide and a point 27 pixels into the line, 2 characters use 20; the
    // remaining 7 exceed half an advance, 5, so the result is behind the third.
    bool isBehindNext =
        count < length && room - used > GetFont().GetGlyph(shownText[start + count])->advance / 2;
    return start + count + isBehindNext; // the nearer side of the character there
}

int OxEdit::GetPositionAt(Point point)
{
    int line = 0;
    if (options.multiLine) {
        int height = GetFont().GetLineHeight(), distance = point.y - textRect.y1;
        line = std::clamp((firstLine * height + distance) / height, 0, lines.GetCount() - 1);
    }
    return GetPositionAt(line, point.x);
}

void OxEdit::GetContentSize(int& width, int& height)
{
    width = 0;
    height = options.rows * GetFont().GetLineHeight();
}

void OxEdit::ArrangeChildren()
{
    OxControl::ArrangeChildren();
    BreakLines();
    // Several lines are not scrolled to the cursor here, so a new size does not undo the user's
    // scrolling.
    if (!options.multiLine)
        ShowCursor();
}

// Painting

void OxEdit::Paint(OxDrawer& drawer)
{
    OxClipRestorer restorer(drawer, clientRect);
    OxColor color = drawer.GetColor(OxStdColor::Text).GetFaded(drawer.GetStateMetric());
    OxTextFlags flags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    int selectionStart = GetSelectionStart(), selectionEnd = selectionStart + GetSelectionLength();
    for (int i = firstLine; i < lines.GetCount(); i++) {
        OxRectangle row = GetLineRect(i);
        if (row.y1 > textRect.y2)
            return;
        auto [start, length] = lines[i];
        drawer.AlignedTextOut(GetFont(), {GetTextLeft(i), row.y1, row.x2, row.y2},
                              shownText.Mid(start, length), flags, color, OxColorOp::Alphablend);
        // Inverts pixels, so it has to come after the text of the row is drawn.
        if (selectionStart < start + length && selectionEnd > start)
            drawer.FillRectangle({GetX(i, selectionStart), row.y1, GetX(i, selectionEnd) - 1, row.y2}, color,
                                 OxColorOp::Invert);
        if (isCaretOn && GetLineAt(cursor) == i) {
            int x = GetX(i, cursor);
            drawer.FillRectangle({x, row.y1, x + ScaleX(CaretWidth) - 1, row.y2}, color, OxColorOp::Invert);
        }
    }
}

// Documents

void OxEdit::LoadFromXml(OxXMLItem& element)
{
    // Starts from the current options, so a missing attribute changes nothing.
    OxEditOptions loaded = options;
    const struct {
        const char* name;
        bool& flag;
    } flags[] = {{"wraplines", loaded.wrapsLines},
                 {"readonly", loaded.readOnly},
                 {"multiline", loaded.multiLine},
                 {"centertext", loaded.centersText}};
    for (const auto& [name, flag] : flags)
        flag = element.GetInt32(name, flag);
    loaded.maxLength = std::max(0, element.GetInt32("maxlength", loaded.maxLength));
    if (const OxString* mask = element.FindAttribute("showchar"))
        loaded.maskCharacter = (*mask)[0];
    if (const OxString* name = element.FindAttribute("filter"))
        loaded.filter = name->EqualsNoCase("int")     ? &OxCharFilter::IntegerFilter
                        : name->EqualsNoCase("float") ? &OxCharFilter::FloatFilter
                                                      : &OxCharFilter::AllFilter;
    SetOptions(loaded); // first: they come with a layout ratio
    OxControl::LoadFromXml(element);
    SetText(element.GetAttribute("text", text));
    // The cursor is set first because it then serves as the default for both ends: cursorpos 4
    // with only selectionend 7 selects 4 to 7.
    SetCursor(element.GetInt32("cursorpos", cursor));
    SetSelection(element.GetInt32("selectionstart", anchor), element.GetInt32("selectionend", cursor));
}

bool OxEdit::SaveState(OxXMLItem& element)
{
    bool saved = OxControl::SaveState(element);
    // A masked text is left out of the state, and the result is then that of the base class alone.
    if (options.maskCharacter)
        return saved;
    element.SetAttribute("text", text);
    return true;
}

void OxEdit::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    SetText(element.GetAttribute("text", text));
    // SetText does not notify, so listeners are told here, even if the text is the same as before.
    Notify();
}

void OxEdit::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(item, "Edit",
                      "Edit control provides standard way to specify any kind of text string. It can have "
                      "limited length or limited set of allowed characters. ",
                      {"<control>Shift+arrows/home/end</control> modifies selection.",
                       "<control>Ctrl+C</control> copies selected text to clipboard.",
                       "<control>Ctrl+V</control> pastes text from clipboard replacing selected text or "
                       "inserting it into current cursor position.",
                       "<control>Ctrl+A</control> selects the whole text.",
                       "<control>Ctrl+Tab</control> inserts a tabulator character. This combination is "
                       "provided because tab key alone moves keyboard focus to the next control."});
}
