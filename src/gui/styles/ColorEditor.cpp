/*
 * Edits one color through a palette, a field, seven sliders, a hexadecimal box, the clipboard and
 * presets. The color is held in rgba, while the field holds its own hue, saturation and value, and
 * the sliders write straight into both. A change of RGB, text, palette, clipboard or preset goes
 * through SetColor, which updates the field and then calls Show for the rest. A change of hue,
 * saturation or value starts in the field and goes to Show alone, so the field is never recomputed
 * from its own result. Handlers of user changes end with PostNotify; loading from a document or
 * kept state does not.
 */
#include "gui/styles/ColorEditor.h"

#include "core/Clipboard.h"
#include "graphics/ColorPresets.h"
#include "graphics/Drawer.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Edit.h"
#include "gui/controls/Static.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/presets/PresetBar.h"

namespace {
constexpr const char* Palette[] = {"808080", "FF0000", "FFFF00", "00FF00", "00FFFF", "0000FF",
                                   "FF00FF", "FFFFFF", "000000", "800000", "808000", "008000",
                                   "008080", "000080", "800080", "404040"};
constexpr int SliderWidth = 128;

// Copying and pasting both ask here, so that one looks for the format that the other writes.
int GetClipboardFormat()
{
    return OxRegisterClipboardFormat("KorvantaColor");
}
} // namespace

OxColorEditor::OxColorEditor(OxControl* parent, const OxString& id, const ColorBinding& color)
    : OxPanel(parent, id), color(color), presets(this, "oxcolor")
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::SaveChildState, false);
    captionButtons &= ~CaptionHelp;
    SetHelp(OxTranslate(
        "<name>Color</name> is chosen in the field and the strip beside it, from the palette, by its "
        "components, or as a hexadecimal number. The boxes select the component that the strip shows."));
    const struct {
        const char* name;
        OxStdIcon icon;
        void (OxColorEditor::*onClick)(OxOnItemParams<OxCaptionButton*>*);
        const char* help;
    } buttons[] = {{"copy", OxStdIcon::ClipboardCopy, &OxColorEditor::OnCopy,
                    "<name><img icon=clipboardcopy> button</name> copies the color to the clipboard."},
                   {"paste", OxStdIcon::ClipboardPaste, &OxColorEditor::OnPaste,
                    "<name><img icon=clipboardpaste> button</name> takes the color from the clipboard."}};
    for (const auto& [name, icon, onClick, buttonHelp] : buttons)
        new OxCaptionButton(*this, name, OxContentDataRef::FromStdIcon(icon), OxTranslate(buttonHelp), this,
                            onClick);
    OxCreateRandomPresetButton(*this, presets);
    OxCreatePresetBar(*this, presets);
    AddPalette();
    // The field has to exist before AddComponents, which binds sliders to its hsv and asks which
    // component its strip shows.
    field = new OxColorEditorField(this, "field");
    field->OnNotify.AddHandler(this, &OxColorEditor::OnFieldChange);
    (new OxLayoutLeft(this))->Add(field);
    AddComponents();
}

// Contents

void OxColorEditor::AddPalette()
{
    // Sixteen colors with 8 in a row make two rows.
    auto* layout = new OxLayoutGrid(this, 8);
    for (const char* text : Palette) {
        auto* button = new OxColorButton(this, OxString(), OxColor::FromText(text));
        button->Set(OxControlFlag::UseParentHelp);
        button->OnClick.AddHandler(this, &OxColorEditor::OnPaletteClick);
        layout->AddFromXml(button);
    }
}

// The tracker keeps a pointer to the component and writes the new number there before onChange
// runs, so handlers find it already changed. The integer must therefore live as long as the slider
// and keep its address: it is an element of rgba or of the field's hsv.
void OxColorEditor::AddSlider(const char* name, int& component,
                              void (OxColorEditor::*onChange)(OxOnNotifyParams*))
{
    auto* slider = new OxTracker(this, name, new OxValueNumber<int>(&component, 0, 255), true);
    slider->minimalClientSize.x = SliderWidth;
    slider->Set(OxControlFlag::UseParentHelp);
    slider->OnNotify.AddHandler(this, onChange);
    sliders.Add(slider);
    // The last layout has to be the grid that AddComponents made. A layout created between the two
    // would get the sliders instead.
    layouts.GetLast()->AddFromXml(slider);
}

void OxColorEditor::AddComponents()
{
    // The order is that of rgba, and that of Components is that of OxColorEditorField::Component,
    // since the loops use the position of a name as the index of its number.
    constexpr const char* Channels[] = {"Red", "Green", "Blue", "Alpha"};
    constexpr const char* Components[] = {"Hue", "Saturation", "Value"};
    auto* layout = new OxLayoutGrid(this, 2);
    for (int i = 0; i < (int)std::size(Channels); i++) {
        const char* name = Channels[i];
        layout->AddFromXml(new OxStatic(this, OxString(name) + "label", OxContentDataRef::FromLabel(name)));
        AddSlider(name, rgba[i], &OxColorEditor::OnRGBAChange);
    }
    for (int i = 0; i < OxColorEditorField::ComponentCount; i++) {
        const char* name = Components[i];
        modes[i] = new OxCheckBox(this, OxString(name) + "label", OxContentDataRef::FromLabel(name),
                                  i == field->GetStripComponent());
        modes[i]->layoutRatio.x = 0;
        modes[i]->Set(OxControlFlag::UseParentHelp);
        modes[i]->OnNotify.AddHandler(this, &OxColorEditor::OnModeChange);
        modeGroup.Add(modes[i]);
        layout->AddFromXml(modes[i]);
        AddSlider(name, field->hsv[i], &OxColorEditor::OnHSVChange);
    }
    hex = new OxEdit(this, "hex", GetColor().ToText(), false);
    hex->Set(OxControlFlag::UseParentHelp);
    hex->OnNotify.AddHandler(this, &OxColorEditor::OnHexChange);
    AddLabeledControl(OxContentDataRef::FromLabel("Hex"), hex);
}

// Room for the sample of the color that Paint fills, before the user's zoom.
void OxColorEditor::GetContentSize(int& width, int& height)
{
    width = ScaleX(32);
    height = ScaleY(32);
}

void OxColorEditor::Paint(OxDrawer& drawer)
{
    // Blending lets a color with an alpha below 255 show what lies under the panel.
    drawer.FillRectangle(GetClientRect(), GetColor(), OxColorOp::Alphablend);
}

// The colour

void OxColorEditor::SetColor(const ColorBinding& newColor)
{
    color.Rebind(newColor);
    // The field comes first because Show leaves it out. For black or grey it keeps the components
    // that such a color doesn't define, and the sliders that Show refreshes then display those.
    field->SetColor(color.Get());
    Show(color.Get());
}

// Brings the bound color, rgba, the sliders and the text to the same color. The sliders are bound
// to plain integers and don't notice when these change, so all seven are refreshed here, those of
// the field's hsv too.
void OxColorEditor::Show(OxColor newColor)
{
    color.Set(newColor);
    const uint8_t bytes[] = {newColor.red, newColor.green, newColor.blue, newColor.alpha};
    std::copy_n(bytes, 4, rgba);
    ActualiseControls(sliders);
    // The colors are compared, not the letters: when OnHexChange leads here, the text already
    // gives this color and stays as it was typed.
    if (OxColor::FromText(hex->GetText()) != newColor) // else it may be typed at the moment
        hex->SetText(newColor.ToText());
    Invalidate();
}

void OxColorEditor::OnRGBAChange(OxOnNotifyParams*)
{
    // The slider has already changed its element of rgba, so GetColor gives the new color. From
    // white, moving Blue to 0 makes {255, 255, 0, 255}, and the field then works out the hue and
    // saturation of yellow.
    SetColor(GetColor());
    PostNotify();
}

void OxColorEditor::OnHSVChange(OxOnNotifyParams*)
{
    // The slider wrote into hsv behind the field's back, so its pictures have to be drawn again
    // before the color is taken from it.
    field->Actualise();
    OnFieldChange(nullptr);
}

// The field keeps the point that the user chose, also where the colour has none.
void OxColorEditor::OnFieldChange(OxOnNotifyParams*)
{
    // The field knows no alpha, so that of the slider is put back. SetColor would compute hue and
    // saturation from rounded bytes and move the chosen point: at value 1 a channel is 0 or 1, so
    // a saturation of 128 would return as 0 or 255.
    Show(field->GetColor().WithAlpha(rgba[3]));
    PostNotify();
}

void OxColorEditor::OnPaletteClick(OxOnClickParams* params)
{
    // Only the buttons of AddPalette have this handler, which is what makes the cast valid. The
    // alpha is replaced along with the rest.
    SetColor(static_cast<OxColorButton*>(params->sender)->GetColor());
    PostNotify();
}

void OxColorEditor::OnHexChange(OxOnNotifyParams*)
{
    SetColor(OxColor::FromText(hex->GetText()));
    PostNotify();
}

void OxColorEditor::OnModeChange(OxOnNotifyParams*)
{
    // The parameter isn't used, so LoadState may pass null. When no box is selected the strip
    // stays as it is.
    for (int i = 0; i < OxColorEditorField::ComponentCount; i++)
        if (modes[i] == modeGroup.GetSelected())
            field->SetStripComponent((OxColorEditorField::Component)i);
}

// The clipboard. When it can't be used nothing happens.

void OxColorEditor::OnCopy(OxOnItemParams<OxCaptionButton*>*)
{
    OxXMLItem item("OxColor");
    item.SetText(GetColor().ToText());
    try {
        OxXMLItem::SaveToClipboard(GetClipboardFormat(), item);
    } catch (const OxException&) {
    }
}

void OxColorEditor::OnPaste(OxOnItemParams<OxCaptionButton*>*)
{
    OxXMLItem item;
    try {
        // No color on the clipboard and a failure to read it end alike: the color stays and nobody
        // is notified.
        if (!OxXMLItem::LoadFromClipboard(GetClipboardFormat(), item))
            return;
    } catch (const OxException&) {
        return;
    }
    SetColor(OxColor::FromText(item.GetText()));
    PostNotify();
}

// Documents, kept state, presets

void OxColorEditor::LoadFromXml(OxXMLItem& element)
{
    OxPanel::LoadFromXml(element);
    if (const OxString* text = element.FindAttribute("color"))
        SetColor(OxColor::FromText(*text));
}

bool OxColorEditor::SaveState(OxXMLItem& element)
{
    OxPanel::SaveState(element);
    element.SetAttribute("color", GetColor().ToText());
    return true;
}

void OxColorEditor::LoadState(OxXMLItem& element)
{
    OxPanel::LoadState(element);
    // The constructor clears this flag, so the color that SaveState writes is taken back only
    // where the flag was set again afterwards.
    if (!Is(OxControlFlag::SaveChildState))
        return;
    // Without the attribute the current color is set once more, which changes nothing.
    SetColor(OxColor::FromText(element.GetAttribute("color", GetColor().ToText())));
    // The boxes may have another selection now, and the strip has to agree with it.
    OnModeChange(nullptr);
}

bool OxColorEditor::StorePresetElement(OxXMLItem& preset, int, OxControl*, bool)
{
    OxColorPreset::Store(preset, GetColor());
    return true;
}

bool OxColorEditor::LoadPresetElement(OxXMLItem& preset, OxControl*)
{
    // Choosing a preset counts as a change by the user, so it notifies, unlike LoadState.
    SetColor(OxColorPreset::Load(preset));
    PostNotify();
    return true;
}

bool OxColorEditor::GetPresetContent(OxXMLItem& preset, OxContentDataRef& content, OxControl*)
{
    content.Change().TakeImage(OxColorPreset::CreateImage(preset, ScaleX(48), ScaleY(24)));
    return true;
}
