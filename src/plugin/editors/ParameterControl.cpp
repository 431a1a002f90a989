/*
 * Turns the description of a parameter into controls that edit it in place. OxCreateParameterValue
 * wraps numbers and choices in value objects that take texts, positions and defaults from the
 * OxParameterInfo, and OxCreateParameterControl puts such a value into a control chosen by kind,
 * flags and arrangement. Switches and texts have no value object and are bound to the info
 * directly. The info has to outlive what is made from it, as references to it are kept.
 */
#include "plugin/editors/ParameterControl.h"

#include "core/Format.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/Edit.h"
#include "gui/controls/Knob.h"
#include "gui/controls/Selector.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueButton.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/ValueIndex.h"
#include "values/ValueNumber.h"

namespace {
// Numbers and choices read and stand as hosts have them.
template <class T>
class ParameterNumber : public OxValueNumber<T> {
public:
    // Range is a template argument because the float and integer parts of the info are separate
    // members; Value, Min, Max and Default are what they need to have in common.
    template <class Range>
    ParameterNumber(OxParameterInfo& info, Range& range, double step)
        : OxValueNumber<T>(&range.Value, range.Min, range.Max), info(info)
    {
        this->defaultValue = range.Default;
        // The step is a share of the range: 0.001 of 0 to 20000 gives an increment of 20 and a
        // largest one of 200. Integers keep the increments of the base class.
        if constexpr (std::floating_point<T>) {
            this->inc = (range.Max - range.Min) * step;
            this->maxInc = 10 * this->inc;
        }
    }

    double GetNormalized() const override
    {
        // The parameter's own mapping counts here, with GetNumberAt as its counterpart. The clamp
        // holds a value outside the range at the nearer end.
        return std::clamp(info.ValueTo01(this->binding.Get()), 0.0, 1.0);
    }
    bool SetDefault() override // which may have changed
    {
        this->defaultValue = (T)info.GetDefault();
        return OxValueNumber<T>::SetDefault();
    }
    bool StepSmall(int count) override
    {
        // With a scale, equal steps in value can be unequal in position, so the step goes by
        // position.
        return info.Scale ? this->StepPosition(count) : OxValueNumber<T>::StepSmall(count);
    }

protected:
    OxString FormatNumber(T number) const override { return info.FormatValue(number); }
    bool ReadNumber(const OxString& text, T& number) const override
    {
        return this->Take(info.ParseValue(text), number);
    }
    T GetNumberAt(double position) const override { return (T)info.ValueFrom01(position); }

private:
    OxParameterInfo& info;
};

class ParameterChoice : public OxValueIndex {
public:
    explicit ParameterChoice(OxParameterInfo& info)
        : OxValueIndex(&info.Enumeration.Value, info.Enumeration.Count), info(info)
    {
        defaultIndex = info.Enumeration.Default;
    }
    bool ParseText(const OxString& text) override
    {
        double index = info.ParseValue(text);
        // A negative index or NAN fails the comparison, so such a text is refused before the cast
        // to int.
        return index >= 0 && MoveTo((int)index);
    }

protected:
    OxString GetEntry(int index) const override { return info.FormatValue(index); }

private:
    OxParameterInfo& info;
};

class ParameterEdit : public OxEdit {
public:
    ParameterEdit(OxControl& parent, OxParameterInfo& info)
        : OxEdit(&parent, info.Caption, info.Text), info(info)
    {
        OnNotify.AddHandler(this, &ParameterEdit::OnEdit);
    }
    // The text goes both ways: OnEdit stores what the user enters, and this shows what was changed
    // elsewhere.
    void Actualise() override { SetText(info.Text); }

private:
    void OnEdit(OxOnNotifyParams*) { info.Text = GetText(); }

    OxParameterInfo& info;
};

OxString GetRangeHelp(const OxParameterInfo& info, double min, double max)
{
    // The range isn't shown by itself: a parameter without a help text gets no help at all.
    if (info.Help.IsEmpty())
        return OxString();
    return info.Help + "<p><range>" +
           OxFormat(OxTranslate("Range: {0} to {1}, default {2}"))
               .Arg(info.FormatValue(min))
               .Arg(info.FormatValue(max))
               .Arg(info.FormatValue(info.GetDefault()))
               .GetString() +
           "</range>";
}

OxControl* CreateNumberControl(OxControl& parent, OxParameterInfo& info, OxValue* value, int arrangement,
                               bool& hasLabel)
{
    if (arrangement == OxEditorMode::Buttons)
        return new OxValueButton(&parent, info.Caption, value, true);
    if (arrangement != OxEditorMode::Knobs)
        return new OxTracker(&parent, info.Caption, value, true);
    // Only the knob carries the name; for the others the false that the caller has set stands.
    hasLabel = true;
    auto* knob = new OxKnob(&parent, info.Caption, value, true);
    knob->SetLabel(OxContentDataRef::FromText(info.Name));
    return knob;
}

OxControl* CreateChoice(OxControl& parent, OxParameterInfo& info, OxValue* value)
{
    if (!info.Enumeration.Selector)
        return new OxSwitcher(&parent, info.Caption, value, true);
    auto* selector = new OxSelector(&parent, info.Caption, value, true);
    selector->SetSelected(&info.Enumeration.Value);
    selector->minimalClientSize.y = 24;
    return selector;
}

OxControl* CreateSwitch(OxControl& parent, OxParameterInfo& info)
{
    // Either control gets this reference, so it works on the parameter's own flag and needs no
    // OxValue.
    OxBoolRef state(&info.Switch.Value);
    OxContentDataRef name = OxContentDataRef::FromText(info.Name);
    if (!info.Switch.PushButton)
        return new OxCheckBox(&parent, info.Caption, name, state);
    auto* button = new OxButton(&parent, info.Caption, name);
    button->switchable = true;
    button->SetSwitchedState(state);
    return button;
}
} // namespace

OxValue* OxCreateParameterValue(OxParameterInfo& info, double step)
{
    switch (info.Kind) {
    case OxParameterInfo::FloatKind:
        return new ParameterNumber<double>(info, info.Float, step);
    case OxParameterInfo::IntegerKind:
        return new ParameterNumber<int>(info, info.Integer, step);
    case OxParameterInfo::EnumerationKind:
        return new ParameterChoice(info);
    }
    return nullptr;
}

OxControl* OxCreateParameterControl(OxControl& parent, OxParameterInfo& info, int arrangement, bool& hasLabel,
                                    double step)
{
    OxControl* control;
    // Numbers replace this below by a text with their range and default; the other kinds keep it
    // as it is.
    OxString help = info.Help;
    OxValue* value = OxCreateParameterValue(info, step);
    hasLabel = false;
    switch (info.Kind) {
    case OxParameterInfo::FloatKind:
        control = CreateNumberControl(parent, info, value, arrangement, hasLabel);
        help = GetRangeHelp(info, info.Float.Min, info.Float.Max);
        break;
    case OxParameterInfo::IntegerKind:
        control = info.Integer.AlternativeControl
                      ? new OxSwitcher(&parent, info.Caption, value, true)
                      : CreateNumberControl(parent, info, value, arrangement, hasLabel);
        help = GetRangeHelp(info, info.Integer.Min, info.Integer.Max);
        break;
    case OxParameterInfo::EnumerationKind:
        control = CreateChoice(parent, info, value);
        break;
    case OxParameterInfo::SwitchKind:
        control = CreateSwitch(parent, info);
        hasLabel = true;
        break;
    case OxParameterInfo::TextKind:
        control = new ParameterEdit(parent, info);
        break;
    // No control means no value either: OxCreateParameterValue returns null for the kinds that end
    // here, so nothing is left over to delete.
    default:
        return nullptr;
    }
    control->SetHelp(help);
    return control;
}
