/*
 * Shows the targets of a modulator or multiparameter as a list, and builds controls for the
 * selected one. Those controls are bound straight to the target's fields, so another selection
 * means deleting them and making new ones in CreateSettings. Adding, deleting or choosing a
 * parameter changes the container and ends in Rebuild, which fills the list and then the settings.
 * Changes of range, options and shape are reported through the container's OnTargetEdited. The
 * handlers change targets inside Change, which holds the state lock, and rebuild or enable
 * controls after it has been released.
 */
#include "modulation/editors/TargetEditor.h"

#include "core/Format.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/ValueRows.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/graphs/EnvelopeEditor.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "modulation/Settings.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterSelector.h"
#include "values/UnitValues.h"
#include "values/ValueEnum.h"

namespace {
constexpr char RangeModeHelp[] =
    "<name>Range mode</name> controls how the range is defined. <value>Up and down</value> takes values "
    "above and below <reference>Value</reference>, and compresses the interval when it doesn't fit: with "
    "value 10% and depth 100% it goes from 0% to 20%. <value>Full range</value> never compresses it, so the "
    "value may not stay in the middle: with value 10% and depth 50% it goes from 0% to 50%, with value 50% "
    "from 25% to 75%. <value>Up only</value> and <value>Down only</value> start from the value and go one "
    "way: with value 10% and depth 50% from 10% up to 60%. <value>Interval</value> goes from "
    "<reference>Value</reference> to <reference>Maximal value</reference>.";

} // namespace

// Leaves the list and the settings empty. The creator has to call Rebuild once the whole object
// exists, because AddSettings is virtual and an override can't be reached from here.
// SetEdited(true) at the end is paired with SetEdited(false) in the destructor.
template <class T>
OxTargetEditor<T>::OxTargetEditor(OxControl* parent, const OxString& id, Container& container,
                                  ListPlace place)
    : OxPanel(parent, id, "Parameters", OxCaptionType::Normal), container(container)
{
    list = new OxStringListBox(this, "List");
    list->itemChecks = true;
    list->SetHelp(OxTranslate("<name>List</name> holds the controlled parameters. A box switches one on or "
                              "off, a double-click chooses another one."));
    list->minimalClientSize.x = 250;
    list->OnChange.AddHandler(this, &OxTargetEditor::OnSelect);
    list->OnCheck.AddHandler(this, &OxTargetEditor::OnCheck);
    list->OnDoubleClick.AddHandler(this, &OxTargetEditor::OnChooseParameter);
    auto* buttons = new OxLayoutTop(list);
    auto addButton = [&](const char* buttonId, OxStdIcon icon, const char* buttonHelp,
                         void (OxTargetEditor::*onClick)(OxOnClickParams*)) {
        auto* button = new OxButton(list, buttonId, OxContentDataRef::FromStdIcon(icon), this, onClick);
        button->SetHelp(OxTranslate(buttonHelp));
        buttons->Add(button);
    };
    addButton("add", OxStdIcon::Add,
              "<name><img icon=add> button</name> adds a parameter to the list of controlled parameters. "
              "Alternatively you can use the learn feature, which opens with the right mouse button in the "
              "main window.",
              &OxTargetEditor::OnAdd);
    addButton("delete", OxStdIcon::Delete,
              "<name><img icon=delete> button</name> deletes the selected parameter from the list of "
              "controlled parameters.",
              &OxTargetEditor::OnDelete);

    settings = new OxContainer(this, "ParameterSettings");
    // The cast names the common type of both branches, to which the second one then converts.
    OxLayout* layout = place == ListPlace::Above ? (OxLayout*)new OxLayoutTop(this) : new OxLayoutLeft(this);
    layout->Add(list);
    if (place == ListPlace::Above)
        list->minVisibleRows = 8;
    SetClientControl(settings);
    container.SetEdited(true);
}

template <class T>
OxTargetEditor<T>::~OxTargetEditor()
{
    // Done here because the base class's destructor runs only after SetEdited(false), which would
    // be too late.
    DeleteChildren(); // they are bound to the targets
    container.SetEdited(false);
}

// The list

template <class T>
void OxTargetEditor<T>::Rebuild()
{
    {
        // The pause ends with this block; CreateSettings takes one of its own.
        LayoutPause pause(*this);
        list->ClearItems();
        // Rows are added in the order of the targets, so a row number is also a target index.
        // OnCheck and GetTarget rely on that.
        for (T* target : container.GetTargets()) {
            auto* item = new OxStringListBoxItem(
                OxGetShownParameter(container.Adapter, target->ParameterName, target->ParameterIndex));
            item->SetCheck(target->ParameterEnabled ? OxCheckBoxState::On : OxCheckBoxState::Off);
            list->AddItem(item);
        }
        // After the last of 3 targets is deleted, selected is 2 and becomes 1. The list must hold
        // at least one item, or the upper bound would be -1, below the lower one; OnDelete keeps
        // the last target for that reason too.
        selected = std::clamp(selected, 0, list->GetCount() - 1);
        list->SetSelected(selected);
    }
    // Called directly, since OnSelect does nothing when the index is the same, though another
    // target may now stand there.
    CreateSettings();
}

template <class T>
void OxTargetEditor<T>::OnSelect(OxOnNotifyParams*)
{
    // Stops here for the row whose settings are already shown, including when Rebuild selects it
    // again.
    if (selected == list->GetSelected())
        return;
    selected = list->GetSelected();
    CreateSettings();
}

// A parameter that is let go is put back, as when the whole modulator is switched off.
template <class T>
void OxTargetEditor<T>::OnCheck(OxOnItemParams<OxListItem*>* params)
{
    // The checked row need not be the selected one, so it is looked up by its item. If it isn't
    // found, index ends up as the number of rows.
    int index = 0;
    while (index < list->GetCount() && list->GetListItem(index) != params->item)
        index++;
    Change([&] {
        // Compared with the lock held; a row that has no target is ignored.
        if (index < container.Targets.GetCount())
            container.EnableTarget(*container.Targets[index],
                                   params->item->GetCheck() != OxCheckBoxState::Off);
    });
}

template <class T>
void OxTargetEditor<T>::OnAdd(OxOnClickParams*)
{
    // The lock is not held while the user chooses. A negative result means that nothing was
    // chosen.
    int parameter = OxSelectParameter(container.Adapter, 0, *topWindow);
    if (parameter < 0)
        return;
    Change([&] {
        bool isFree = !GetTarget().IsAssigned(); // the one that is there before anything was chosen
        // With one unassigned target, the first parameter goes into it and selected stays 0. The
        // next one is inserted at 1, right after the selected target, and as selected has already
        // moved to 1, GetTarget below returns the new target.
        if (!isFree)
            container.InsertTarget(++selected, new T);
        GetTarget().AssignParameter(parameter, container.Adapter);
        GetTarget().ParameterEnabled = true;
    });
    // Targets behind the inserted one now have an index higher by one, and the settings bound in
    // AddValue go by index.
    container.Adapter.SendAllParameterValues();
    Rebuild();
}

template <class T>
void OxTargetEditor<T>::OnDelete(OxOnClickParams*)
{
    if (container.Targets.GetCount() == 1) {
        OxShowInformation(OxTranslate("There must be at least one parameter for each modulator."), topWindow);
        return;
    }
    Change([&] {
        // Switched off while it is still in the container, so that its parameter is let go before
        // the target disappears. If it was the last one, selected points past the end until
        // Rebuild clamps it; GetTarget allows for that.
        container.EnableTarget(GetTarget(), false);
        container.RemoveTarget(selected);
    });
    container.Adapter.SendAllParameterValues(); // the others have moved up
    Rebuild();
}

template <class T>
void OxTargetEditor<T>::OnChooseParameter(OxOnClickParams*)
{
    int parameter = OxSelectParameter(container.Adapter, GetTarget().ParameterIndex, *topWindow);
    if (parameter < 0)
        return;
    Change([&] {
        // Read before the target is switched off below. A target that was switched off stays so
        // with its new parameter, while one that had no parameter yet is switched on.
        bool isEnabled = GetTarget().ParameterEnabled || !GetTarget().IsAssigned();
        // Must come before AssignParameter, while the target still refers to the old parameter;
        // afterwards the new one would be let go instead.
        container.EnableTarget(GetTarget(), false);
        GetTarget().AssignParameter(parameter, container.Adapter);
        GetTarget().ParameterEnabled = isEnabled;
    });
    Rebuild();
}

// Settings of the selected target

template <class T>
void OxTargetEditor<T>::CreateSettings()
{
    {
        LayoutPause pause(*this);
        // The list points to the controls that are deleted next, and Actualise walks through it.
        values.Clear();
        settings->DeleteChildren();
        // The text comes from the selected row, so the list has to be filled before the settings
        // are made.
        auto* parameter =
            new OxButton(settings, "Parameter", OxContentDataRef::FromLabel(list->GetItem(selected)->text),
                         this, &OxTargetEditor::OnChooseParameter);
        parameter->SetHelp(OxTranslate("<name>Parameter</name> defines target parameter being modulated. The "
                                       "set contains all automatable parameters."));
        settings->AddLabeledControl(OxLabel("Parameter"), parameter);
        AddSettings(*settings);
    }
    ResetMinimalSize();
}

template <class T>
void OxTargetEditor<T>::AddSettings(OxControl& panel)
{
    int kind = container.Adapter.GetArrangement();
    T& target = GetTarget();
    rangeMode = new OxSwitcher(&panel, "RangeMode", new OxValueEnum<OxRangeMode>(&target.RangeMode), true);
    rangeMode->SetHelp(OxTranslate(RangeModeHelp));
    rangeMode->OnNotify.AddHandler(this, &OxTargetEditor::OnOption);
    panel.AddLabeledControl(OxLabel("Range mode"), rangeMode);

    if (kind != OxEditorMode::Sliders)
        new OxLayoutGrid(&panel, 6);
    auto makePosition = [&](OxParameterInfo& info) {
        return new OxParameterPosition<double>(container.Adapter, target.ParameterIndex, &info.Float.Value,
                                               0.5);
    };
    // Depth is a share from 0 to 1, unlike the two values around it, which are positions on the
    // target parameter. Its default of 1 is 100%.
    auto* depth = new OxValuePercents(&target.Range.Float.Value, 0, 1);
    depth->defaultValue = 1;
    AddValue(panel, Container::Value, "Value", "Value",
             "<name>Value</name> defines center value of the modulation.", makePosition(target.Value));
    AddValue(
        panel, Container::MaxValue, "MaxValue", "Maximal value",
        "<name>Maximal value</name> defines limit when <reference>interval mode</reference> is being used.",
        makePosition(target.MaxValue));
    AddValue(panel, Container::Range, "Depth", "Depth",
             "<name>Depth</name> defines modulation range, size of the interval from which the values are "
             "used. Higher depth causes higher modulation and more audible effect.",
             depth);

    // AddCheckBox puts its box into the panel's last layout, so this one has to be created after
    // any grid and before the boxes.
    new OxLayoutTop(&panel);
    AddCheckBox(panel, "Invert", "Invert",
                "<name>Invert</name> checkbox inverts the modulator shape, so minimum becomes maximum etc.",
                target.Invert);
    AddCheckBox(panel, "UseFirstRange", "Use first parameter's range",
                "<name>Use first parameter's range</name> makes the parameter use the range of the first one "
                "in the list, so that one range controls several parameters at once.",
                target.UseFirstRange);
    // Picks up the box that was just added; a control created in between, such as the shape, would
    // be taken for it.
    useFirstRange = panel.GetChildren().GetLast();
    AddShape(panel);
    // Comes last because it uses rangeMode, useFirstRange and the positions, which are set only by
    // now.
    EnableSettings();
}

template <class T>
void OxTargetEditor<T>::AddValue(OxControl& panel, int setting, const char* valueId, const char* label,
                                 const char* valueHelp, OxValue* value)
{
    OxControl* control =
        OxAddValueControl(panel, container.Adapter.GetArrangement(), OxLabel(label), valueId, value, true);
    control->SetHelp(OxTranslate(valueHelp));
    // Added before the binding below, so that OnEdit has brought the container up to date when the
    // host is told.
    control->OnNotify.AddHandler(this, &OxTargetEditor::OnEdit);
    // Only the first AutomatedTargets targets have parameters of their own for the host. Later
    // ones are edited in the same way, but without a binding.
    if (selected < Container::AutomatedTargets)
        OxBindControlToParameter(*control, container.GetSetting(selected, setting).CustomParameter);
    // The setting doubles as the array index and must be below Container::SettingCount.
    positions[setting] = control;
    values.Add(control);
}

template <class T>
void OxTargetEditor<T>::AddCheckBox(OxControl& panel, const char* boxId, const char* text,
                                    const char* boxHelp, OxRelaxed<bool>& state)
{
    auto* box = new OxCheckBox(&panel, boxId, OxLabel(text), &state);
    box->SetHelp(OxTranslate(boxHelp));
    box->OnNotify.AddHandler(this, &OxTargetEditor::OnOption);
    panel.layouts.GetLast()->Add(box);
}

template <class T>
void OxTargetEditor<T>::AddShape(OxControl& panel)
{
    T& target = GetTarget();
    auto* shape =
        new OxEnvelopeEditorControl(&panel, "Shape", &target.Shape, &container.Adapter.GetStateLock());
    shape->SetControlType(OxControlType::Panel);
    shape->SetCaption(OxTranslate("Shape"), OxCaptionType::Small);
    shape->SetHelp(OxTranslate("<name>Shape graph</name> lets you tweak how the input value, on the X axis, "
                               "is led to the resulting one, on the Y axis. It costs some processing time, "
                               "so it is used only when it is enabled by the button in its caption."));
    shape->OnNotify.AddHandler(this, &OxTargetEditor::OnShape);
    new OxEnableButton(*shape, &target.ShapeEnabled, OxString(), "ShapeEnabled");
    panel.SetClientControl(shape);
}

// Host and modulation may have moved them.
template <class T>
void OxTargetEditor<T>::Actualise()
{
    // Has to precede the refresh, because the controls read the values that are synchronised here.
    Change([this] { container.SyncTargetEditValues(); });
    ActualiseControls(values);
}

template <class T>
void OxTargetEditor<T>::EnableSettings()
{
    const T& target = GetTarget();
    // The first target has its own range even if UseFirstRange is set. For a second target with
    // UseFirstRange, the range mode, value, maximal value and depth are all disabled; without it,
    // Interval enables the maximal value and the other modes the depth.
    bool hasRange = selected == 0 || !target.UseFirstRange,
         isInterval = target.RangeMode == OxRangeMode::Interval;
    useFirstRange->SetEnabled(selected > 0);
    rangeMode->SetEnabled(hasRange);
    positions[Container::Value]->SetEnabled(hasRange);
    positions[Container::MaxValue]->SetEnabled(hasRange && isInterval);
    positions[Container::Range]->SetEnabled(hasRange && !isInterval);
}

// Before the host hears of it
template <class T>
void OxTargetEditor<T>::OnEdit(OxOnNotifyParams*)
{
    Change([this] {
        container.SyncTargetEditValues();
        container.OnTargetEdited();
    });
}

template <class T>
void OxTargetEditor<T>::OnOption(OxOnNotifyParams*)
{
    Change([this] { container.OnTargetEdited(); });
    EnableSettings();
}

template <class T>
void OxTargetEditor<T>::OnShape(OxOnNotifyParams*)
{
    Change([this] {
        // Rebuilt under the same lock as the report, so whoever takes the lock next finds the
        // computer matching the shape.
        GetTarget().ShapeComputer.Build(GetTarget().Shape);
        container.OnTargetEdited();
    });
}

// The member definitions are in this source file and the header declares these instances extern,
// so another target type needs a line here and there.
template class OxTargetEditor<OxLFOParameter>;
template class OxTargetEditor<OxMultiParameterParameter>;
