#pragma once

#include "core/CharFilter.h"
#include "gui/controls/ScrollBar.h"

class OxButton;
class OxMenu;

// How an edit shows its text and what it takes.
struct OxEditOptions {
    int maxLength = OxString::Max;
    const OxCharFilter::Interface* filter = &OxCharFilter::AllFilter;
    char16_t maskCharacter = 0; // shown for each character of a secret, which is neither copied nor kept
    int rows = 1;               // that it asks room for
    bool multiLine = false;
    bool wrapsLines = true;
    bool centersText = false;
    bool readOnly = false;
    bool clipboardAllowed = true;
};

// Text field of one line or several. Positions count characters; the selection lies between its anchor and
// the cursor. OnNotify tells of what the user changes.
class OxEdit : public OxControl {
public:
    explicit OxEdit(OxControl* parent, const OxString& id = OxString(), const OxString& text = OxString(),
                    bool hasKeyboardButton = true);

    const OxString& GetText() const { return text; }
    void SetText(const OxString& newText);
    int GetCursor() const { return cursor; }
    int GetSelectionStart() const { return std::min(anchor, cursor); }
    int GetSelectionLength() const { return std::abs(anchor - cursor); }
    void SetCursor(int position) { SetSelection(position, position); }
    void SetSelection(int newAnchor, int newCursor);
    void SelectAll() { SetSelection(0, OxString::Max); }
    const OxEditOptions& GetOptions() const { return options; }
    void SetOptions(const OxEditOptions& newOptions);

    // As the user does
    void ReplaceSelection(const OxString& by); // as it is, whatever the filter
    void Copy();
    void Paste();

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return options.multiLine ? AdaptBoth : AdaptX; }
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    using OxControl::GetCursor;
    OxStdCursor GetCursor(int, int, OxCursor*&) override { return OxStdCursor::IBeam; }
    void OnTimer() override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    OxOnNotify OnEnter; // Return in a single line

protected:
    OxOwnedPointer<OxControl> popup; // menu or keyboard, the last that was shown

private:
    struct Line {
        int start, length; // without the blank or line feed that ends it
    };

    void UpdateText();
    void BreakLines();
    void BreakParagraph(int start, int end, OxFont& font);
    void UpdateScrollBars();
    void OnScroll(OxOnNotifyParams*);
    void ShowCursor();

    OxFont& GetFont() { return GetStyleFont(GetDrawState()); }
    int GetLineAt(int position) const;
    OxRectangle GetLineRect(int line);
    int GetTextLeft(int line);
    int GetX(int line, int position);    // of the left edge of a character
    int GetBoundary(int position) const; // between two characters
    int GetPositionAt(int line, int x);
    int GetPositionAt(Point point);

    bool ProcessKey(const OxSystemEvent& event);
    bool CanCopy() const { return options.clipboardAllowed && !options.maskCharacter; }
    void MoveCursor(int position, bool extendsSelection);
    void MoveLines(int count, bool extendsSelection);
    void SelectWord();
    void Erase(int direction);
    void ShowMenu();
    void OnMenuClose(OxOnNotifyParams* params);
    void ShowKeyboard(OxOnClickParams*);
    void OnKeyboardClose(OxOnNotifyParams* params);

    OxEditOptions options;
    OxString text;
    OxString shownText; // as long as the text
    int cursor = 0, anchor = 0;
    bool isCaretOn = false; // it blinks

    OxRectangle textRect{0, 0, -1, -1};
    OxList<Line> lines; // never empty
    int widestLine = 0; // in pixels
    int firstLine = 0;  // in view
    int scrollX = 0;    // pixels

    OxScrollBar *verticalBar, *horizontalBar;
    OxButton* keyboardButton = nullptr;
};

class OxMultiLineEdit : public OxEdit {
public:
    explicit OxMultiLineEdit(OxControl* parent, const OxString& id = OxString(),
                             const OxString& text = OxString(), bool hasKeyboardButton = true);
};
