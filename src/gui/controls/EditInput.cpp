/*
 * Turns mouse, keyboard, clipboard and menu input into changes of an edit control. ProcessEvent
 * sorts the events and hands those it has no use for to the base class. Moves end in SetSelection;
 * typed, pasted and erased text goes through ReplaceSelection, which rebuilds the lines and posts
 * the notification. The menu and the keyboard window are shown asynchronously, so what the user
 * did there arrives in their close handlers.
 */
#include "core/Characters.h"
#include "core/Clipboard.h"
#include "core/Format.h"
#include "gui/controls/Edit.h"
#include "gui/controls/KeyboardControl.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/layouts/Layout.h"
#include "gui/lists/Menu.h"

namespace {
constexpr int CaretPeriod = 200; // milliseconds

enum MenuCommand { CopyCommand, PasteCommand, CutCommand, ClearCommand };

bool IsWordCharacter(char16_t unit)
{
    unit = OxGetBaseLetter(unit);
    return OxIsLetter(unit) || OxIsDigit(unit);
}

bool TypesCharacter(int key)
{
    // Letter keys carry the codes of capitals, so OxIsUpper covers them with or without Shift.
    return key == OxKey::Space || OxIsDigit(key) || OxIsUpper(key) ||
           (key >= OxKey::Keypad0 && key < OxKey::F1) || key >= OxKey::Semicolon;
}
} // namespace

bool OxEdit::ProcessEvent(const OxSystemEvent& event)
{
    bool extends = event.Has(OxSystemEvent::Shift);
    switch (event.type) {
    case OxSystemEvent::LeftButtonDown:
        MoveCursor(GetPositionAt(ToControl(event)), extends);
        return true;
    case OxSystemEvent::MouseMove:
        if (!Is(OxControlFlag::LeftDown))
            break;
        MoveCursor(GetPositionAt(ToControl(event)), true);
        return true;
    case OxSystemEvent::LeftDoubleClick:
        // SelectWord searches outward from the cursor, so the cursor has to be at the click first.
        SetCursor(GetPositionAt(ToControl(event)));
        SelectWord();
        return true;
    case OxSystemEvent::RightButtonDown:
        return true;
    case OxSystemEvent::RightButtonUp:
        ShowMenu();
        return true;
    case OxSystemEvent::MouseWheel:
        if (!options.multiLine)
            break;
        return verticalBar->ProcessEvent(event);
    case OxSystemEvent::KeyDown:
    case OxSystemEvent::KeyUp:
        if (ProcessKey(event))
            return true;
        break;
    case OxSystemEvent::Character: {
        constexpr char16_t Delete = 127;
        // The selection gives way to the new character: with a maxLength of 5, a text of 5 and 2
        // selected, 3 is below 5 and typing works.
        bool fits = text.GetLength() - GetSelectionLength() < options.maxLength;
        if (!options.readOnly && fits && event.character >= ' ' && event.character != Delete &&
            options.filter->Accept(event.character) && !event.Has(OxSystemEvent::Ctrl))
            ReplaceSelection(OxString::FromCodeUnit(event.character));
        return true;
    }
    case OxSystemEvent::FocusGained:
        isCaretOn = true;
        SetTimer(CaretPeriod);
        break;
    case OxSystemEvent::FocusLost:
        isCaretOn = false;
        KillTimer();
        break;
    default:
        break;
    }
    return OxControl::ProcessEvent(event);
}

void OxEdit::OnTimer()
{
    isCaretOn = !isCaretOn;
    Invalidate();
}

// Keys that are used are so when they go down and when they come up.
bool OxEdit::ProcessKey(const OxSystemEvent& event)
{
    bool isDown = event.type == OxSystemEvent::KeyDown;
    bool ctrl = event.Has(OxSystemEvent::Ctrl), extends = event.Has(OxSystemEvent::Shift);
    bool canEdit = !options.readOnly;
    // Acts only when the key goes down but gives the same answer for both events, so the base
    // class does not get the release of a key that was used here.
    auto when = [&](bool used, auto action) {
        if (used && isDown)
            action();
        return used;
    };
    auto moveTo = [&](auto getPosition) { return when(true, [&] { MoveCursor(getPosition(), extends); }); };
    auto moveLines = [&](int count) { return when(options.multiLine, [&] { MoveLines(count, extends); }); };
    int selectionStart = GetSelectionStart(), selectionLength = GetSelectionLength();
    // Left and Right without Shift then go to an edge of the selection instead of one step on:
    // with 2 to 5 selected, Left gives 2 and Right gives 5.
    bool collapses = selectionLength && !extends;
    int page = verticalBar->GetPage();
    switch (event.key) {
    case OxKey::Back:
        return when(canEdit, [&] { Erase(-1); });
    case OxKey::Delete:
        return when(canEdit, [&] { Erase(1); });
    case OxKey::Tab:
        return when(canEdit && ctrl, [&] { ReplaceSelection("\t"); });
    case OxKey::Return:
        if (options.multiLine)
            return when(canEdit, [&] { ReplaceSelection("\n"); });
        // Without a handler, or when read-only, Return counts as unused and goes on to the base
        // class.
        return when(canEdit && OnEnter.HasHandlers(), [&] { OnEnter.Post({nullptr, this}); });
    case OxKey::PageUp:
        return moveLines(-page);
    case OxKey::PageDown:
        return moveLines(page);
    case OxKey::Up:
        return moveLines(-1);
    case OxKey::Down:
        return moveLines(1);
    case OxKey::Home:
        return moveTo([&] { return lines[GetLineAt(cursor)].start; });
    case OxKey::End: {
        const Line& line = lines[GetLineAt(cursor)];
        return moveTo([&] { return line.start + line.length; });
    }
    case OxKey::Left:
        // May be -1 at the start or fall inside a pair; SetSelection puts both right through
        // GetBoundary.
        return moveTo([&] { return collapses ? selectionStart : cursor - 1; });
    case OxKey::Right:
        return moveTo([&] { return collapses ? selectionStart + selectionLength : cursor + 1; });
    case 'A':
        if (ctrl)
            return when(true, [&] { SelectAll(); });
        break;
    case 'C':
        if (ctrl)
            return when(CanCopy(), [&] { Copy(); });
        break;
    case 'V':
        if (ctrl)
            return when(canEdit && options.clipboardAllowed, [&] { Paste(); });
        break;
    }
    // What types a character must not work elsewhere.
    return canEdit && TypesCharacter(event.key);
}

void OxEdit::MoveCursor(int position, bool extendsSelection)
{
    SetSelection(extendsSelection ? anchor : position, position);
}

void OxEdit::MoveLines(int count, bool extendsSelection)
{
    int line = GetLineAt(cursor), target = std::clamp(line + count, 0, lines.GetCount() - 1);
    // The column is taken anew from the cursor each time, in pixels. After a move through a short
    // line, the cursor therefore stays at that line's column. At the first or last line, nothing
    // happens.
    if (target != line)
        MoveCursor(GetPositionAt(target, GetX(line, cursor)), extendsSelection);
}

void OxEdit::SelectWord()
{
    int start = cursor, end = cursor;
    // Where neither neighbor is a word character, start and end stay at the cursor and nothing is
    // selected.
    while (start > 0 && IsWordCharacter(text[start - 1]))
        start--;
    while (end < text.GetLength() && IsWordCharacter(text[end]))
        end++;
    SetSelection(start, end);
}

// Changes

void OxEdit::ReplaceSelection(const OxString& by)
{
    int start = GetSelectionStart();
    text.Delete(start, GetSelectionLength());
    text.Insert(start, by);
    // Set before UpdateText, which scrolls to the cursor and clamps it if maxLength cuts the text.
    cursor = anchor = start + by.GetLength();
    UpdateText();
    PostNotify();
}

void OxEdit::Erase(int direction)
{
    // Without a selection, the neighboring character is selected and then deleted. GetBoundary
    // keeps pairs whole: with one at 3 and 4 and the cursor at 5, Erase(-1) puts the anchor at 3,
    // and both units go. At the edge of the text the anchor does not move, so there is no
    // notification either.
    if (anchor == cursor)
        anchor = GetBoundary(cursor + direction);
    if (anchor != cursor)
        ReplaceSelection(OxString());
}

void OxEdit::Copy()
{
    // Tested here as well because the Cut command calls this without a check of its own.
    if (CanCopy() && anchor != cursor)
        OxReportErrors(this,
                       [&] { OxClipboard::PutText(text.Mid(GetSelectionStart(), GetSelectionLength())); });
}

void OxEdit::Paste()
{
    OxString pasted;
    if (!OxReportErrors(this, [&] { pasted = OxClipboard::GetText(); }))
        return;
    // Lines break at "\n" alone, so pairs from the clipboard are reduced to it first.
    pasted.ReplaceNoCase("\r\n", "\n");
    if (!options.multiLine)
        pasted = pasted.BlankControlChars();
    pasted.Filter(*options.filter);
    // Cut after filtering, so refused characters take up no room. With a maxLength of 10, a text
    // of 8 and 3 selected, 10 - 8 + 3 = 5 characters go in.
    ReplaceSelection(pasted.Mid(0, options.maxLength - text.GetLength() + GetSelectionLength()));
}

// Menu and keyboard

void OxEdit::ShowMenu()
{
    bool hasSelection = anchor != cursor, canEdit = !options.readOnly;
    // The order has to match MenuCommand, since the index of an entry becomes the id that
    // OnMenuClose switches on.
    const struct {
        const char* text;
        OxStdIcon icon;
        bool isEnabled;
    } commands[] = {{"Copy", OxStdIcon::ClipboardCopy, hasSelection && CanCopy()},
                    {"Paste", OxStdIcon::ClipboardPaste, canEdit && options.clipboardAllowed},
                    {"Cut", OxStdIcon::Delete, canEdit && hasSelection},
                    {"Clear", OxStdIcon::Cancel, canEdit && !text.IsEmpty()}};
    auto* menu = new OxMenu;
    // The popup owns the menu, which has to outlive this method because it is still open when
    // ShowModalAsync returns.
    popup.Set(menu);
    for (const auto& command : commands) {
        auto* item = new OxMenuItem(OxTranslate(command.text), command.icon, &command - commands);
        item->isEnabled = command.isEnabled;
        menu->AddItem(item);
    }
    menu->OnClose.AddHandler(this, &OxEdit::OnMenuClose);
    menu->ShowModalAsync(this);
}

void OxEdit::OnMenuClose(OxOnNotifyParams* params)
{
    switch (static_cast<OxMenu*>(params->sender)->chosenId) {
    case CopyCommand:
        Copy();
        break;
    case PasteCommand:
        Paste();
        break;
    case CutCommand:
        // Copies first, as the next line deletes the selection.
        Copy();
        ReplaceSelection(OxString());
        break;
    case ClearCommand:
        SelectAll();
        ReplaceSelection(OxString());
        break;
    }
}

void OxEdit::ShowKeyboard(OxOnClickParams*)
{
    auto* window = new OxKeyboardWindow(*this);
    popup.Set(window);
    window->OnClose.AddHandler(this, &OxEdit::OnKeyboardClose);
    window->ShowModalAsync(this);
}

void OxEdit::OnKeyboardClose(OxOnNotifyParams* params)
{
    const OxEdit& typed = static_cast<OxKeyboardWindow*>(params->sender)->GetEdit();
    // An unchanged text leaves cursor and selection as they were and notifies nobody.
    if (typed.GetText() == text)
        return;
    SetText(typed.GetText());
    // Comes after SetText, which would clamp the cursor to the old text's position and not take
    // over the one from the window.
    SetCursor(typed.GetCursor());
    PostNotify();
}
