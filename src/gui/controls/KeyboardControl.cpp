/*
 * Builds an on-screen keyboard out of buttons, choosing the blocks by the kinds of character that
 * the filter of an edit takes. Each key holds a ready-made event; a click brings it to OnKey,
 * which settles the case of characters and passes the event through Send to the receiver and then
 * the edit. The horizontal layout made in the constructor must exist before a block is added,
 * since AddBlock puts its blocks there. The window at the end sets such a keyboard below a copy of
 * an edit, from which the result is fetched.
 */
#include "gui/controls/KeyboardControl.h"

#include "core/Characters.h"
#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"

namespace {
// Bits of the mask that GetKind of the filter fills in, so the values must agree with those of the
// filter.
enum KeyGroup { Letters = 1, Digits = 2, Punctuation = 4, HexadecimalLetters = 8, Symbols = 16 };

} // namespace

// Button whose click goes to OnKey of the keyboard, which casts the sender to this class; other
// controls must not use that handler.
class OxKeyboardControl::Key : public OxButton {
public:
    Key(OxControl* parent, OxKeyboardControl* keyboard, const OxString& id, const OxString& label)
        : OxButton(parent, id, OxContentDataRef::FromLabel(label), keyboard, &OxKeyboardControl::OnKey)
    {
        Set(OxControlFlag::TabStop, false); // the edit keeps the focus
        Set(OxControlFlag::UseParentHelp);
    }

    OxSystemEvent event; // that it stands for
};

OxKeyboardControl::OxKeyboardControl(OxControl* parent, const OxString& id, const OxEditOptions& options,
                                     OxEdit* edit)
    : OxControl(parent, id), options(options), edit(edit)
{
    controlType = OxControlType::Empty;
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::EnableSaveState, false);
    Set(OxControlFlag::InHelp, false);
    SetHelp(OxTranslate("<name>Keyboard</name> types into the field, where there is no other one."));
    new OxLayoutHorizontal(this);
    uint8_t groups;
    // The options must bring a filter: it is used here and for each key in AddRows.
    options.filter->GetKind(groups);
    // Hexadecimal letters alone bring the whole letter block, too; AddRows then disables the keys
    // that the filter refuses.
    bool hasLetters = groups & (Letters | HexadecimalLetters);
    if (hasLetters) {
        AddCapsOptions();
        AddLetters();
    }
    if (groups & Digits) {
        OxControl* numbers = AddBlock("Numbers", 3);
        AddRows(*numbers, {"789", "456", "123", ".0-"});
        // Alone, the number block asks for a width of at least 150; beside the letters it takes
        // its share by ratio, 3 to their 10.
        numbers->minimalClientSize.x = hasLetters ? 0 : 150;
    }
    AddSpecialKeys();
    constexpr int All = Digits | Punctuation | Symbols;
    // The block mixes all three groups, so the filter must have all of them: digits and
    // punctuation alone make 6 of the 22 and leave it out.
    if ((groups & All) == All)
        AddRows(*AddBlock("SpecChar", 0), {"+-/*=", ".,!?:", "`@#$%", "<>()~"});
}

OxControl* OxKeyboardControl::AddBlock(const char* id, int ratio)
{
    OxLayout* blocks = layouts[0];
    // A gap goes before each block but the first.
    if (!blocks->GetControls().IsEmpty())
        blocks->Add(new OxSpacer(this, "spacer", {8, 8}));
    auto* block = new OxContainer(this, id);
    block->layoutRatio.x = ratio;
    new OxLayoutVertical(block);
    blocks->Add(block);
    return block;
}

// The id of a row is its characters, as that of a key.
void OxKeyboardControl::AddRows(OxControl& block, std::initializer_list<const char*> rows, int indent)
{
    // Grows from row to row: with an indent of 10 the letter rows are inset by 0, 10 and 20 at
    // both sides.
    int rowIndent = 0;
    for (const char* characters : rows) {
        auto* row = new OxContainer(&block, characters);
        block.layouts[0]->Add(row);
        new OxLayoutOccupyBorder(row, rowIndent, 0, rowIndent, 0);
        auto* keys = new OxLayoutHorizontal(row);
        for (const char* character = characters; *character; character++) {
            OxString label = OxString::FromCodeUnit(*character);
            auto* key = new Key(row, this, label, label);
            key->event.type = OxSystemEvent::Character;
            key->event.character = *character;
            key->SetFont(OxStdFont::Large1);
            // A refused character keeps its place as a disabled key, so the rows have the same
            // shape for each filter.
            key->SetEnabled(options.filter->Accept(*character));
            keys->Add(key);
        }
        rowIndent += indent;
    }
}

// Three boxes of one group set how letters are typed: by the text before them, as capitals or
// small. The third needs no pointer, since it is what remains when neither of the others is
// selected.
void OxKeyboardControl::AddCapsOptions()
{
    OxControl* block = AddBlock("SpecKeys1", 0);
    auto add = [&](const char* id, const char* text) {
        auto* box = new OxCheckBox(block, id, OxLabel(text));
        box->Set(OxControlFlag::TabStop, false);
        box->Set(OxControlFlag::UseParentHelp);
        caps.Add(box);
        block->layouts[0]->Add(box);
        return box;
    };
    autoCaps = add("AutoCapsLock", " Auto Caps ");
    capsLock = add("CapsLock", " Caps Lock ");
    add("NoCapsLock", " Disabled ");
    caps.Select(autoCaps);
}

void OxKeyboardControl::AddLetters()
{
    constexpr int Indent = 10;
    OxControl* block = AddBlock("Letters", 10);
    AddRows(*block, {"QWERTYUIOP", "ASDFGHJKL", "ZXCVBNM"}, Indent);
    auto* row = new OxContainer(block, "SpacebarContainer");
    new OxLayoutOccupyBorder(row, 3 * Indent, 0, 4 * Indent, 0);
    auto* key = new Key(row, this, "Spacebar", OxString());
    key->event.type = OxSystemEvent::Character;
    key->event.character = ' ';
    row->SetClientControl(key);
    block->layouts[0]->Add(row);
}

void OxKeyboardControl::AddSpecialKeys()
{
    constexpr int NoIcon = -1;
    constexpr struct {
        const char* name;
        int key;
        bool isForLines;
        int icon; // of OxStdIcon
    } Keys[] = {{"Backspace", OxKey::Back, false, OxStdIcon::Left},
                {"Delete", OxKey::Delete, false, NoIcon},
                {"Tab", OxKey::Tab, true, NoIcon},
                {"Enter", OxKey::Return, true, OxStdIcon::OK}};
    OxControl* block = AddBlock("SpecKeys2", 0);
    for (const auto& [name, code, isForLines, icon] : Keys) {
        // Tab and Enter get no key where the edit has a single line.
        if (isForLines && !options.multiLine)
            continue;
        auto* key = new Key(block, this, name, OxTranslate(name));
        if (icon != NoIcon)
            key->SetContent(OxContentDataRef::FromTextAndIcon(OxTranslate(name), OxStdIcon(icon)));
        // Key codes instead of characters, so OnKey leaves the case alone and adds the KeyUp.
        key->event.type = OxSystemEvent::KeyDown;
        key->event.key = code;
        key->event.modifiers = code == OxKey::Tab ? OxSystemEvent::Ctrl : 0; // alone it would move the focus
        block->layouts[0]->Add(key);
    }
}

// At the beginning of a sentence
bool OxKeyboardControl::TypesCapitals() const
{
    // The text counts only with an edit and in automatic mode. Otherwise Caps Lock decides, so
    // automatic mode without an edit types small letters.
    if (!edit || caps.GetSelected() != autoCaps)
        return caps.GetSelected() == capsLock;
    // Walks back from the start of the selection, which typing replaces. Spaces and commas are
    // passed over: after "Yes. " the full stop is met first and a capital follows, after "Yes, "
    // the s is met first and a small letter follows.
    for (int i = edit->GetSelectionStart(); i-- > 0;) {
        char16_t unit = OxGetBaseLetter(edit->GetText()[i]);
        if (unit == '.' || unit == '!' || unit == '?')
            return true;
        if (OxIsLetter(unit) || OxIsDigit(unit))
            return false;
    }
    // Neither a letter, a digit nor the end of a sentence stands before: the text begins here.
    return true;
}

void OxKeyboardControl::OnKey(OxOnClickParams* params)
{
    // A copy, so that the folding below leaves the key its capital for the next click.
    OxSystemEvent event = static_cast<Key*>(params->sender)->event;
    if (event.type == OxSystemEvent::Character && !TypesCapitals())
        event.character = OxFoldCase(event.character);
    Send(event);
    // A key that goes down must come up again, with the same code and modifiers.
    if (event.type == OxSystemEvent::KeyDown) {
        event.type = OxSystemEvent::KeyUp;
        Send(event);
    }
}

// With both set, each gets the event; with neither, it is dropped.
void OxKeyboardControl::Send(const OxSystemEvent& event)
{
    if (receiver)
        receiver->ProcessEvent(event);
    if (edit)
        edit->ProcessEvent(event);
}

// Takes over style, text, options and selection, so that typing goes on where the original stood.
// The original is not changed here: the new text stays in this window's edit, for GetEdit to hand
// out.
OxKeyboardWindow::OxKeyboardWindow(OxEdit& original) : OxWindowMenu("Keyboard")
{
    InheritStyle(&original);
    SetHelp(
        OxTranslate("<name>Text</name> that you type here goes into the field when you close the keyboard."));
    edit = new OxEdit(this, "Edit", original.GetText(), false);
    edit->SetOptions(original.GetOptions());
    // Start and end, not start and length: a start of 3 with a length of 4 gives 3 and 7.
    edit->SetSelection(original.GetSelectionStart(),
                       original.GetSelectionStart() + original.GetSelectionLength());
    edit->SetFont(OxStdFont::Large1);
    edit->Set(OxControlFlag::UseParentHelp);
    (new OxLayoutTop(this))->Add(edit);
    auto* close = new OxButton(this, "Close", OxButton::Close);
    close->Set(OxControlFlag::TabStop, false);
    (new OxLayoutBottom(this))->Add(close);
    SetClientControl(new OxKeyboardControl(this, "Keyboard", *edit));
    edit->SetFocus();
    RealizeWindow();
    Point corner = original.GetScreenOrigin();
    // Uses the window's own size, hence after RealizeWindow. The window is centred over the field
    // with the tops level: a field 200 wide and a window 500 wide give an offset of -150.
    PlaceOnScreen({corner.x + (original.GetCurrentSize().x - GetCurrentSize().x) / 2, corner.y});
}
