/*
 * Keeps the list of targets in step with the host, the editor and the document. The second to
 * fourth targets have rows of settings that the host automates; SyncTargetEditValues merges both
 * sides with the help of a cache, and ShowTargetsToHost overwrites the host's side. A change of
 * the list needs the former before it and the latter after it. Learning runs from StartLearn
 * through LearnAutomation to FinishLearn. InsertTarget, RemoveTarget and StoreTargets take no lock
 * themselves.
 */
#include "modulation/ParameterToEditContainer.h"

#include "core/Format.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/lists/Menu.h"
#include "gui/richtext/STML.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/Settings.h"

#include <cmath>

template <class T>
OxParameterToEditContainer<T>::OxParameterToEditContainer(OxAudioEffectPluginToAudioPluginAdapter& adapter)
    : Adapter(adapter)
{
    constexpr const char* Names[] = {"Value", "MaxValue", "Range"};
    constexpr double Defaults[] = {0.5, 0.5, 1};
    for (int row = 0; row < AutomatedTargets - 1; row++) {
        for (int setting = 0; setting < SettingCount; setting++) {
            // Row 0 belongs to the second target, so its names begin with "Parameter 2"; the first
            // target has its settings in its own record.
            OxString name = OxFormat("Parameter {0} ").Arg(row + 2).GetString() + Names[setting];
            OxInitSetting(editSettings[row][setting], name, 0, 1, Defaults[setting], OxUnits::Percent);
            editCache[row][setting] = Defaults[setting];
        }
    }
    AddTarget(first);
    first->ParameterEnabled = false;
}

template <class T>
OxParameterToEditContainer<T>::~OxParameterToEditContainer() = default;

template <class T>
OxParameterInfo& OxParameterToEditContainer<T>::GetSetting(int target, int setting)
{
    // Targets 1 to 3 map to rows 0 to 2. A higher number would read past the array.
    if (target > 0)
        return editSettings[target - 1][setting];
    T& first = GetFirstTarget();
    return setting == Value ? first.Value : setting == MaxValue ? first.MaxValue : first.Range;
}

// The list

template <class T>
void OxParameterToEditContainer<T>::AddTarget(T* target)
{
    InsertTarget(Targets.GetCount(), target);
}

// The target gets a pointer to this container's unit, so it must not be used after the container
// has gone. A host change still waiting in a row would be lost without the sync, since
// ShowTargetsToHost overwrites it.
template <class T>
void OxParameterToEditContainer<T>::InsertTarget(int index, T* target)
{
    target->Value.Unit = target->MaxValue.Unit = &targetUnit;
    SyncTargetEditValues(); // before they move on to other rows
    Targets.Insert(index, target);
    ShowTargetsToHost();
}

template <class T>
void OxParameterToEditContainer<T>::RemoveTarget(int index)
{
    if (Targets.GetCount() == 1) {
        GetFirstTarget().ParameterEnabled = GetFirstTarget().Chosen = false;
        return;
    }
    SyncTargetEditValues();
    // The first record has to stay the same object, so it takes over the second one's content and
    // that one goes instead: from A, B, C remain A with the content of B, and C.
    if (index == 0) {
        GetFirstTarget().Assign(*Targets[1]);
        index = 1;
    }
    DropTarget(index);
    ShowTargetsToHost();
}

// Neither syncs nor refreshes the host's rows; that is left to the caller. While an editor is open
// the target only moves to the dropped list, which SetEdited clears when the last editor leaves.
template <class T>
void OxParameterToEditContainer<T>::DropTarget(int index)
{
    T* target = Targets.Detach(index);
    if (editorCount)
        dropped.Add(target);
    else
        delete target;
}

template <class T>
void OxParameterToEditContainer<T>::DropFurtherTargets()
{
    if (editorCount)
        CloseEditor();
    // Goes from the end, so no target changes its row and index 0 is never reached.
    while (Targets.GetCount() > 1)
        DropTarget(Targets.GetCount() - 1);
}

template <class T>
void OxParameterToEditContainer<T>::SetEdited(bool on)
{
    OxLocker locker(Adapter.GetStateLock());
    editorCount += on ? 1 : -1; // a new editor may come before the old one goes
    if (!editorCount)
        dropped.Clear();
}

// The list is a snapshot, but its pointers lead to the live targets. Call SetEdited(true) first,
// or a target removed later is deleted while the snapshot still points to it.
template <class T>
OxList<OxBorrowed<T>> OxParameterToEditContainer<T>::GetTargets()
{
    OxLocker locker(Adapter.GetStateLock());
    OxList<OxBorrowed<T>> result;
    for (T* target : Targets)
        result.Add(target);
    return result;
}

template <class T>
void OxParameterToEditContainer<T>::ResetTargets()
{
    // With one target left no row is in use, so the host's side needs no refresh here.
    DropFurtherTargets();
    GetFirstTarget().Assign(T());
    GetFirstTarget().ParameterEnabled = false;
}

template <class T>
template <class Keep>
void OxParameterToEditContainer<T>::KeepTargets(Keep keep)
{
    for (int i = 0; i < Targets.GetCount();) {
        // Has to be read before the removal: when one of two goes, the count is 1 as well, but the
        // other has moved to i and must still be asked. The only target is just disabled, so i has
        // to advance or the loop would never end.
        bool isOnly = Targets.GetCount() == 1;
        bool stays = keep(*Targets[i]);
        if (!stays)
            RemoveTarget(i);
        if (stays || isOnly)
            i++;
    }
}

template <class T>
void OxParameterToEditContainer<T>::ResolveTargets()
{
    OxLocker locker(Adapter.GetStateLock());
    KeepTargets([this](T& target) { return target.ResolveParameter(Adapter); });
}

// Calls visit(setting of the target, what the host sees of it, cache).
template <class T>
template <class Visit>
void OxParameterToEditContainer<T>::VisitEditSettings(Visit visit)
{
    for (int row = 0; row < AutomatedTargets - 1 && row + 1 < Targets.GetCount(); row++) {
        T& target = *Targets[row + 1];
        // In the order of the enum Setting, by which GetSetting finds the same columns.
        OxParameterInfo* settings[] = {&target.Value, &target.MaxValue, &target.Range};
        for (int setting = 0; setting < SettingCount; setting++)
            visit(*settings[setting], editSettings[row][setting], editCache[row][setting]);
    }
}

// The side that differs from the cache has changed and wins. With a cache of 0.5, a host value of
// 0.8 goes to the target, and a target value of 0.3 goes to the host; if both have changed, the
// host's 0.8 stays.
template <class T>
void OxParameterToEditContainer<T>::SyncTargetEditValues()
{
    VisitEditSettings([](OxParameterInfo& setting, OxParameterInfo& edit, double& cache) {
        if (edit.Float.Value != cache)
            setting.Float.Value = cache = edit.Float.Value;
        else if (setting.Float.Value != cache)
            edit.Float.Value = cache = setting.Float.Value;
        setting.SetRampValue(edit.GetFloat()); // what editors show doesn't glide
        setting.Set(OxParameterInfo::Ramping, edit.Has(OxParameterInfo::Ramping));
    });
}

// Afterwards all three values agree, so the next sync finds nothing to take over from the host's
// earlier automation.
template <class T>
void OxParameterToEditContainer<T>::ShowTargetsToHost()
{
    VisitEditSettings([](OxParameterInfo& setting, OxParameterInfo& edit, double& cache) {
        edit.Float.Value = cache = setting.Float.Value;
    });
}

// Learning

enum LearnCommand { Learn, ClearAndLearn };

template <class T>
void OxParameterToEditContainer<T>::StartLearn(bool clear)
{
    CloseEditor();
    {
        OxLocker locker(Adapter.GetStateLock());
        OnLearn();
        // Set under the lock: LearnAutomation may see it at once, but then waits for the lock and
        // finds the ranges already reset.
        Learning = true;
        if (clear)
            DropFurtherTargets();
        for (T* target : Targets) {
            target->LearnedMin = target->LearnedMax = -1;
            target->LearnRequired = clear;
        }
    }
    Adapter.RefreshView(OxModulationView::MultiParameterButtons | OxModulationView::ModulatorButtons);
}

template <class T>
void OxParameterToEditContainer<T>::LearnAutomation(int parameter, double position)
{
    // Asked before the lock is taken, so that parameter changes outside of learning don't wait for
    // it.
    if (!Learning)
        return;
    OxLocker locker(Adapter.GetStateLock());
    for (T* target : Targets)
        if (target->ParameterIndex == parameter && target->IsAssigned())
            return target->LearnRange(position);
    T* target = new T;
    target->AssignParameter(parameter, Adapter);
    target->LearnRange(position);
    AddTarget(target);
}

template <class T>
void OxParameterToEditContainer<T>::FinishLearn()
{
    {
        OxLocker locker(Adapter.GetStateLock());
        Learning = false;
        // An unassigned first record goes here as well. If it was alone and one parameter was
        // learned at index 1, RemoveTarget copies that one into the first record.
        KeepTargets([](T& target) {
            bool stays = target.IsAssigned() && target.HasLearnedRange();
            if (stays)
                target.ParameterEnabled = true;
            return stays;
        });
        // KeepTargets refreshes the host's rows only when it removes something, but learned ranges
        // have to show in any case.
        ShowTargetsToHost();
    }
    OnLearned();
    Adapter.SendAllParameterValues();
    Adapter.RefreshView(OxModulationView::MultiParameterButtons | OxModulationView::ModulatorButtons);
}

template <class T>
void OxParameterToEditContainer<T>::OnLearnClick(OxOnClickParams* params)
{
    if (Learning)
        return FinishLearn();
    // Kept in a member, since the choice comes after this method has returned and OnLearnMenu
    // reads it from there.
    menu.Set(new OxMenu);
    menu->AddItem(new OxMenuItem(OxTranslate("Learn"),
                                 OxTranslate("Records any parameters including ranges."), OxStdIcon::Pencil,
                                 Learn));
    menu->AddItem(new OxMenuItem(OxSTML::Escape(OxTranslate("Clear & Learn")),
                                 OxTranslate("Clears current parameters and then records parameters."),
                                 OxStdIcon::Pencil, ClearAndLearn));
    BuildMenu(*menu);
    menu->OnClose.AddHandler(this, &OxParameterToEditContainer::OnLearnMenu);
    menu->ShowModalAsync(static_cast<OxControl*>(params->sender));
}

// Learn is 0 and ClearAndLearn 1, which is why the owner's ids start higher. Closing the menu
// without a choice does nothing.
template <class T>
void OxParameterToEditContainer<T>::OnLearnMenu(OxOnNotifyParams*)
{
    if (menu->chosenId == Learn || menu->chosenId == ClearAndLearn)
        StartLearn(menu->chosenId == ClearAndLearn);
    else if (menu->chosenId != OxMenu::NothingChosen)
        OxReportErrors(menu->owner, [this] { OnMenuCommand(menu->chosenId); });
}

// Documents and texts

template <class T>
void OxParameterToEditContainer<T>::StoreTargets(const OxStoreContext& context)
{
    constexpr const char* Name = "Parameter";
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving()) {
        // Without this, saving into the same item again would add the targets a second time.
        item.RemoveSubItems(Name);
        SyncTargetEditValues();
        for (T* target : Targets)
            StoreTarget({true, item.AppendSubItem(Name)}, *target);
        return;
    }
    ResetTargets();
    OxXMLItemIterator elements(item, Name);
    OxXMLItem* first = elements.Next();
    // When there is no element, the single target is read from the item itself and the loop below
    // doesn't run.
    StoreTarget({false, first ? *first : item}, GetFirstTarget());
    while (OxXMLItem* element = first ? elements.Next() : nullptr) {
        AddTarget(new T);
        StoreTarget({false, *element}, *Targets.GetLast());
    }
    // Several targets all count as chosen; a single one keeps what the document says.
    for (T* target : Targets)
        target->Chosen |= Targets.GetCount() > 1;
    ShowTargetsToHost();
}

template <class T>
OxString OxParameterToEditContainer<T>::TargetUnit::Format(double value) const
{
    // The outer call finds depth 0 and asks for the parameter's text. If that leads back here, the
    // inner call finds 1 and answers with a percentage, which ends the circle.
    OxNesting nesting(owner.formatDepth);
    return nesting ? FormatPercent(value)
                   : owner.Adapter.GetParameterValueNameFrom01(owner.GetFirstTarget().ParameterIndex, value);
}

template <class T>
double OxParameterToEditContainer<T>::TargetUnit::Parse(const OxString& text) const
{
    OxNesting nesting(owner.parseDepth);
    return nesting ? ParsePercent(text)
                   : owner.Adapter.ParseParameterValueName(owner.GetFirstTarget().ParameterIndex, text);
}

// The templates are defined in this file alone, so another type needs a line here and one in the
// header.
template class OxParameterToEditContainer<OxLFOParameter>;
template class OxParameterToEditContainer<OxMultiParameterParameter>;
