#include "core/Format.h"
#include "gui/controls/Button.h"
#include "gui/controls/ControlValue.h"
#include "gui/controls/WindowMenu.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"
#include "gui/windows/Windows.h"

namespace {
constexpr int FirstResult = 100;  // the modal result of the first button; results below have a meaning
constexpr int LongestColumn = 30; // entries that the eye takes in at once

// What entries of one kind begin with, as "LP" of "LP 24"; empty unless it is a word.
OxString GetFirstWord(const OxString& text)
{
    char16_t letter = text.GetChar(0) | 0x20;
    if (letter < 'a' || letter > 'z')
        return OxString();
    int blank = text.Find(u' ');
    return blank < 0 ? text : text.Mid(0, blank);
}

// Long lists whose entries go by kinds are shown side by side: a column for each kind, and one for what
// stands between two kinds. Returns where columns begin; nothing for other lists.
OxList<int> GetColumnStarts(const OxValue& value)
{
    constexpr int GroupedFrom = 20, SmallestKind = 5;
    OxList<int> starts;
    int count = value.GetStepCount(), kindSize = 1, largestKind = 1;
    auto isSameKind = [&](int i) { // as the one before it
        OxString word = i < count ? GetFirstWord(value.GetTextForIndex(i)) : OxString();
        return !word.IsEmpty() && word.EqualsNoCase(GetFirstWord(value.GetTextForIndex(i - 1)));
    };
    starts.Add(0);
    for (int i = 1; i < count; i++) {
        if (isSameKind(i)) {
            largestKind = std::max(largestKind, ++kindSize);
            continue;
        }
        if (kindSize > 1 || isSameKind(i + 1))
            starts.Add(i);
        kindSize = 1;
    }
    if (count < GroupedFrom || largestKind < SmallestKind)
        starts.Clear();
    return starts;
}

// Left and Right go to the next column, Up and Down along the columns as in any window.
class GridMenu : public OxWindowMenu {
public:
    GridMenu(const OxString& id, const OxList<int>& columnStarts) : OxWindowMenu(id), starts(columnStarts) {}

private:
    bool PreviewEvent(OxControl* child, const OxSystemEvent& event) override
    {
        int move = (event.key == OxKey::Right) - (event.key == OxKey::Left);
        if (event.type != OxSystemEvent::KeyDown || !move || !child)
            return OxWindowMenu::PreviewEvent(child, event);
        int index = GetChildren().IndexOf(child), column = starts.GetCount() - 1;
        while (starts[column] > index)
            column--;
        int row = index - starts[column];
        column = (column + move + starts.GetCount()) % starts.GetCount();
        int end = column + 1 < starts.GetCount() ? starts[column + 1] : GetChildren().GetCount();
        GetChildren()[std::min(starts[column] + row, end - 1)]->SetFocus();
        return true;
    }

    OxList<int> starts;
};

// Offers the keys that a value is mostly typed with, and takes the others: units and names are read, too.
class TypedValueFilter final : public OxCharFilter::Interface {
public:
    explicit TypedValueFilter(const OxValue& value) : usual(value.GetCharFilter()) {}
    bool Accept(char16_t) const override { return true; }
    void GetKind(uint8_t& kind) const override { usual.GetKind(kind); }

private:
    const Interface& usual;
};
} // namespace

void OxControlValue::ShowValueMenu()
{
    if (!menuEnabled || !HasDiscreteValues())
        return;
    OxList<int> starts = GetColumnStarts(*value);
    if (starts.IsEmpty())
        ShowListMenu();
    else
        ShowGridMenu(starts);
}

void OxControlValue::ShowListMenu()
{
    auto* list = new OxMenu(this);
    menu.Set(list);
    for (int i = 0; i < value->GetStepCount(); i++)
        list->AddItem(new OxMenuItem(value->GetContentForIndex(i), i));
    if (value->GetMenuColumnCount() > 0)
        list->SetColumnCount(value->GetMenuColumnCount());
    else if (value->GetStepCount() > LongestColumn)
        list->SetColumnCount(4); // lengths of notes come in fours: straight, tuplets, dotted, triplets
    list->SetSelected(value->GetIndex());
    list->OnClose.AddHandler(this, &OxControlValue::OnListMenuClosed);
    list->ShowModalAsync(this);
}

void OxControlValue::ShowGridMenu(const OxList<int>& columnStarts)
{
    auto* grid = new GridMenu(GetID() + "Menu", columnStarts);
    menu.Set(grid);
    grid->InheritStyle(this);
    OxLayout* column = nullptr;
    for (int i = 0; i < value->GetStepCount(); i++) {
        if (columnStarts.IndexOf(i) >= 0)
            column = new OxLayoutLeft(grid);
        auto* button = new OxButton(grid, OxString::FromInt64(i), value->GetContentForIndex(i));
        button->modalValue = FirstResult + i;
        button->layoutRatio.y = 0;
        column->Add(button);
        if (i == value->GetIndex()) {
            button->SetSwitched(true);
            button->SetFocus(); // keys go on from there
        }
    }
    grid->OnClose.AddHandler(this, &OxControlValue::OnGridMenuClosed);
    grid->RealizeWindow();
    if (grid->GetCurrentSize().x > GetWorkArea().GetWidth())
        return ShowListMenu();
    grid->PlaceOnScreen(GetPopupPosition());
    grid->ShowModalAsync(this);
}

void OxControlValue::OnListMenuClosed(OxOnNotifyParams* params)
{
    SelectIndex(static_cast<OxMenu*>(params->sender)->chosenId);
}

void OxControlValue::OnGridMenuClosed(OxOnNotifyParams* params)
{
    SelectIndex(static_cast<OxControl*>(params->sender)->modalResult - FirstResult);
}

void OxControlValue::SelectIndex(int index)
{
    if (index < 0 || !HasDiscreteValues())
        return;
    value->SetIndex(index);
    OnChanged(); // a choice is told of, also when it is the present one
}

void OxControlValue::AskValue(Target target)
{
    if (!GetTarget(target))
        return;
    OxString text = GetTarget(target)->GetDisplayText();
    TypedValueFilter filter(*GetTarget(target));
    OxEditOptions options;
    options.filter = &filter;
    const char* explanation = target == Maximum ? "Enter new maximum value" : "Enter new value";
    OxNormalCursor cursor;
    OxEditTextDialog dialog(this, OxContentDataRef::FromText(OxTranslate(explanation)), text, OxString(),
                            options);
    dialog.PlaceBelow(*this);
    if (dialog.RunModal() != OxModalValue::OK || !GetTarget(target))
        return;
    GetTarget(target)->SetFromDisplayText(dialog.GetText());
    OnChanged();
}
