#include "gui/controls/Button.h"
#include "gui/controls/ControlValue.h"
#include "gui/controls/WindowMenu.h"
#include "gui/layouts/LayoutSide.h"

namespace {
constexpr int FirstResult = 100; // the modal result of the first entry; results below have a meaning

// What entries of one kind begin with, as "LP" of "LP 24"; empty unless it is a word.
OxString GetFirstWord(const OxString& text)
{
    char16_t letter = text.GetChar(0) | 0x20;
    if (letter < 'a' || letter > 'z')
        return OxString();
    int blank = text.Find(u' ');
    return blank < 0 ? text : text.Mid(0, blank);
}

// Where columns begin: long lists whose entries go by kinds have one for each kind, and for what stands
// between kinds; others fill columns of the same length.
OxList<int> GetColumnStarts(const OxValue& value)
{
    constexpr int GroupedFrom = 20, SmallestKind = 5, LongestColumn = 24;
    OxList<int> starts;
    int count = value.GetStepCount(), run = 0, longestRun = 0;
    auto isKind = [&](int i) { // entries i - 1 and i
        OxString word = i > 0 && i < count ? GetFirstWord(value.GetTextForIndex(i)) : OxString();
        return !word.IsEmpty() && word.EqualsNoCase(GetFirstWord(value.GetTextForIndex(i - 1)));
    };
    for (int i = 0; i < count; i++) {
        if (isKind(i)) {
            longestRun = std::max(longestRun, ++run + 1);
            continue;
        }
        if (i == 0 || run > 0 || isKind(i + 1))
            starts.Add(i);
        run = 0;
    }
    if (count >= GroupedFrom && longestRun >= SmallestKind)
        return starts;

    int columns = value.GetMenuColumnCount();
    if (columns <= 0)
        columns = (count + LongestColumn - 1) / LongestColumn;
    starts.Clear();
    for (int i = 0; i < columns; i++)
        starts.Add((i * count + columns - 1) / columns);
    return starts;
}
} // namespace

void OxControlValue::ShowValueMenu()
{
    if (!menuEnabled || !HasDiscreteValues())
        return;
    auto* window = new OxWindowMenu(GetID() + "Menu");
    menu.Set(window);
    menu->InheritStyle(this);
    OxList<int> starts = GetColumnStarts(*value);
    for (int column = 0; column < starts.GetCount(); column++) {
        auto* layout = new OxLayoutLeft(window);
        int end = column + 1 < starts.GetCount() ? starts[column + 1] : value->GetStepCount();
        for (int i = starts[column]; i < end; i++) {
            auto* button = new OxButton(window, OxString::FromInt64(i), value->GetContentForIndex(i));
            button->modalValue = FirstResult + i;
            button->layoutRatio.y = 0;
            button->SetSwitched(i == value->GetIndex());
            layout->Add(button);
        }
    }
    menu->OnClose.AddHandler(this, &OxControlValue::OnMenuClosed);
    menu->RealizeWindow();
    menu->PlaceOnScreen(GetMouseScreenPosition());
    menu->ShowModalAsync(this);
}

void OxControlValue::OnMenuClosed(OxOnNotifyParams*)
{
    int index = menu->modalResult - FirstResult;
    if (index >= 0 && HasDiscreteValues() && value->SetIndex(index))
        OnChanged();
}

// Typing comes with the dialogs.
void OxControlValue::AskValue(Target) {}
