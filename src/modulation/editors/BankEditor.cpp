/*
 * Shows a column for each bank of a multiparameter and lets the user load, save, randomize,
 * reorder and gain-match the banks. Bank n stands at the value n / (BankCount - 1), so loading a
 * bank means setting the multiparameter to that value. The columns edit the Banks arrays of the
 * targets in place, and what rearranges banks goes through ChangeBanks(), which permutes all
 * targets alike. Gain matching runs on the timer: OnAutoGain() starts it, ContinueMeasurement()
 * takes one bank after another, and EndMeasurement() finishes it, with the progress window as the
 * sign that it is running.
 */
#include "modulation/editors/BankEditor.h"

#include "core/Format.h"
#include "core/Random.h"
#include "core/Rounding.h"
#include "gui/controls/Button.h"
#include "gui/controls/ColorBox.h"
#include "gui/controls/Scroller.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueButton.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/ProgressWindow.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"
#include "plugin/editors/ParameterSelector.h"

namespace {
// One bank is measured for 40 steps of 100 ms, that is 4 s.
constexpr int StepTime = 100; // ms, of measuring gains
constexpr int StepsPerBank = 40;

// Makes random settings of the whole plug-in, of which the bank keeps the positions of its parameters.
// Replaces the editors of the targets, and so the bank's.
void RandomizeBank(OxMultiParameter& multiParameter, OxBankEditor::Targets& targets, int bank)
{
    OxAudioEffectPluginToAudioPluginAdapter& adapter = multiParameter.Adapter;
    OxAudioPlugin::HostPause pause(adapter);
    OxXMLItem plugin, own;
    // Saves or restores the multiparameter alone. It saves twice into the same item, so the item
    // is cleared first, or the second state would be mixed with the first.
    auto storeOwn = [&](bool saving) {
        OxLocker locker(adapter.GetStateLock());
        if (saving)
            own.Clear();
        multiParameter.Store({saving, own});
    };
    targets.ReplaceTargets([&] {
        // The order matters. Both states are saved, then everything is randomized, the
        // multiparameter included. Its own settings come back first, so that CaptureBank() reads
        // the random positions for the right targets. These settings, now with the new bank, are
        // saved again, because restoring the whole plug-in also brings back the old bank. The last
        // step puts the new one in its place.
        adapter.StoreSettings({true, plugin});
        storeOwn(true);
        adapter.DrawSettings([](auto& plugin) { plugin.GenerateRandomSettings(1, true); });
        storeOwn(false);
        multiParameter.CaptureBank(bank);
        storeOwn(true);
        adapter.StoreSettings({false, plugin});
        storeOwn(false);
    });
    adapter.SendAllParameterValues();
    // Moves to the new bank so that it is heard: bank 2 of 5 banks is 2 / 4 = 0.5. There must be
    // at least two banks, here and in GetValue(), or the divisor is zero.
    multiParameter.SetValue(bank / (multiParameter.BankCount - 1.0));
}
} // namespace

// The column of one bank: a mark with its number, the buttons, and a value for each target. The
// bank is fixed for the life of the column, so a change of the number of banks makes new columns,
// while a change of order only needs new values.
class OxBankEditor::Column : public OxPanel {
public:
    Column(OxControl* parent, OxBankEditor& owner, int bank)
        : OxPanel(parent, OxString::FromInt64(bank + 1)), owner(owner), bank(bank)
    {
        mark = new OxColorBox(this, "Mark", OxContentDataRef::FromText(GetID(), OxTextFlags::Center));
        // Invisible until SetShare() is called for the first time.
        mark->opacity = 0;
        mark->minimalClientSize.y = 18;
        (new OxLayoutTop(this))->Add(mark);
        auto add = [&](const char* buttonId, const OxContentDataRef& content, const char* buttonHelp,
                       void (Column::*onClick)(OxOnClickParams*)) {
            auto* button = new OxButton(this, buttonId, content, this, onClick);
            button->SetHelp(OxTranslate(buttonHelp));
            // The columns are alike, so only the first one contributes its buttons to the help.
            button->Set(OxControlFlag::InHelp, bank == 0);
            (new OxLayoutTop(this))->Add(button);
        };
        add("Load", OxContentDataRef::FromStdIcon(OxStdIcon::Load),
            "<name><img icon=load> button</name> loads the bank by setting all associated parameters to its "
            "values.",
            &Column::OnLoad);
        add("Save", OxContentDataRef::FromStdIcon(OxStdIcon::Save),
            "<name><img icon=save> button</name> saves the bank settings by storing current values of all "
            "associated parameters into the particular bank.",
            &Column::OnSave);
        add("Random", OxContentDataRef::FromLabel("R"),
            "<name>R button</name> loads random settings to the bank.", &Column::OnRandom);
        add("Process", OxContentDataRef::FromStdIcon(OxStdIcon::Process),
            "<name><img icon=Process> button</name> provides some additional options related to the bank.",
            &Column::OnProcess);
        int index = 0;
        for (OxMultiParameterParameter* target : owner.multiParameter.GetTargets()) {
            // The value points right into the Banks array of the target. A column therefore must
            // not outlive the targets that it was made for.
            auto* value = new OxParameterPosition<float>(owner.multiParameter.Adapter, target->ParameterIndex,
                                                         &target->Banks[bank], 0.5f);
            auto* button = new OxValueButton(this, OxString::FromInt64(index++), value, true);
            button->minimalClientSize.x = 60; // "20.00 kHz"
            button->Set(OxControlFlag::InHelp, false);
            button->SetHelp(OxTranslate("<name>Value</name> is what the bank holds for one of the "
                                        "parameters, in the order of their list."));
            button->OnNotify.AddHandler(this, &Column::OnPosition);
            (new OxLayoutTop(this))->Add(button);
            positions.Add(button);
        }
    }

    // How much of the bank is in the present value, 0..1
    void SetShare(double share)
    {
        constexpr int Most = 90; // the number has to stay readable
        // A share of 0.5 gives the opacity 45, a full share gives 90.
        auto opacity = (uint8_t)OxRoundHalfUp(Most * share);
        // Repaints only when the rounded opacity differs, as small moves of the value often leave
        // it the same.
        if (std::exchange(mark->opacity, opacity) != opacity)
            mark->Invalidate();
    }
    void Actualise() override { ActualiseControls(positions); }

private:
    // Doesn't touch the parameters itself: it moves the multiparameter to the place of the bank,
    // where no other bank has a share.
    void OnLoad(OxOnClickParams*) { owner.multiParameter.SetValue(owner.GetValue(bank)); }
    void OnSave(OxOnClickParams*)
    {
        owner.multiParameter.CaptureBank(bank);
        Actualise();
    }
    // Replacing the targets' editors takes this column with them, so nothing may use it after the
    // call.
    void OnRandom(OxOnClickParams*) { RandomizeBank(owner.multiParameter, owner.targets, bank); }
    void OnProcess(OxOnClickParams* params)
    {
        owner.ShowProcessMenu(bank, *static_cast<OxControl*>(params->sender));
    }
    // Takes the same way as a turn of the multiparameter's knob, so an edited position is heard if
    // its bank has a share in the present value.
    void OnPosition(OxOnNotifyParams*) { owner.multiParameter.OnKnob(nullptr); }

    OxBankEditor& owner;
    const int bank;
    OxColorBox* mark;
    OxControlList positions;
};

OxBankEditor::OxBankEditor(OxControl* parent, OxMultiParameter& multiParameter, Targets& targets)
    : OxPanel(
          parent, "Banks", "Bank control", OxCaptionType::Small,
          "<name>Bank control panel</name> contains the banks, between whose values the multiparameter "
          "moves. The save button of a bank takes the current values of all parameters, and the load button "
          "brings them back. So choose the number of banks, set the parameters as the first bank should be "
          "and save it, then go on with the second one."),
      multiParameter(multiParameter), targets(targets)
{
    auto* count =
        new OxTracker(this, "Banks",
                      new OxValueNumber<int>(&multiParameter.BankCount, OxMultiParameterParameter::MinBanks,
                                             OxMultiParameterParameter::MaxBanks),
                      true);
    count->SetHelp(OxTranslate(
        "<name>Number of banks</name> defines how many settings are stored. They share the range from 0% to "
        "100%, so existing automation of the multiparameter means something else after a change."));
    count->OnNotify.AddHandler(this, &OxBankEditor::OnBankCount);
    AddLabeledControl(OxLabel("Number of banks"), count);

    // AddButton() puts its buttons into the layout that was added last, so this one has to exist
    // before the first of them and no other may come in between.
    new OxLayoutTop(this);
    OxString sort = OxTranslate("Sort banks");
    AddButton("SortUp", OxContentDataRef::FromTextAndIcon(sort, OxStdIcon::Up),
              "<name><img icon=up> Sort banks button</name> reorders the banks so that values of selected "
              "parameters are increasing.",
              &OxBankEditor::OnSortUp);
    AddButton("SortDown", OxContentDataRef::FromTextAndIcon(sort, OxStdIcon::Down),
              "<name><img icon=down> Sort banks button</name> reorders the banks so that values of selected "
              "parameters are decreasing.",
              &OxBankEditor::OnSortDown);
    AddButton("Reverse", OxLabel("Reverse"),
              "<name>Reverse button</name> reverses the order of banks, so that the first bank contains "
              "values of the previously last one and vice versa.",
              &OxBankEditor::OnReverse);
    // The call with 1 is made for its result: without an output gain to adjust there is no button.
    if (multiParameter.Adapter.AdjustOutputGain(1))
        AddButton("Auto-gain", OxLabel("Auto-gain"),
                  "<name>Auto-gain button</name> sets the main gain of the plug-in so that all banks are "
                  "similarly loud. The main gain has to be among the parameters, and the host has to play "
                  "meanwhile. It takes several seconds for each bank.",
                  &OxBankEditor::OnAutoGain);

    auto* scroller = new OxScroller(this, "Scroller", OxScroller::HorizontalBar);
    SetClientControl(scroller);
    container = &scroller->GetContainer();
    CreateColumns();
}

OxBankEditor::~OxBankEditor()
{
    // The editor can be closed in the middle of a measurement, and the adapter would otherwise go
    // on compensating.
    if (progress)
        multiParameter.Adapter.EndGainCompensation();
}

void OxBankEditor::AddButton(const char* buttonId, const OxContentDataRef& content, const char* buttonHelp,
                             void (OxBankEditor::*onClick)(OxOnClickParams*))
{
    auto* button = new OxButton(this, buttonId, content, this, onClick);
    button->SetHelp(OxTranslate(buttonHelp));
    layouts.GetLast()->Add(button);
}

void OxBankEditor::CreateColumns()
{
    {
        LayoutPause pause(*this);
        // The list only borrows the columns, so it is emptied before the container deletes them.
        columns.Clear();
        container->DeleteChildren();
        auto* row = new OxLayoutTop(container);
        for (int bank = 0; bank < multiParameter.BankCount; bank++) {
            columns.Add(new Column(container, *this, bank));
            row->Add(columns.GetLast());
        }
        Actualise();
    }
    ResetMinimalSize();
}

void OxBankEditor::Actualise()
{
    // The value as a place among the banks. With 5 banks and the value 0.3 it is 1.2, so bank 1
    // has the share 0.8, bank 2 has 0.2 and the others none. The loop goes by the columns that
    // exist, not by BankCount.
    double place = (multiParameter.BankCount - 1) * multiParameter.Value.GetFloat();
    for (int bank = 0; bank < columns.GetCount(); bank++)
        columns[bank]->SetShare(std::max(0.0, 1 - std::fabs(bank - place)));
}

// The same value is another bank now.
void OxBankEditor::OnBankCount(OxOnNotifyParams*)
{
    CreateColumns();
    multiParameter.Adapter.RefreshView(OxModulationView::MultiParameterButtons);
}

// Changes of the banks. The sound follows.

template <class Change>
void OxBankEditor::ChangeBanks(Change change)
{
    {
        // Held over all targets and ApplyValue(), so that whoever takes this lock never meets
        // banks that are only partly rearranged. The columns are updated after its release.
        OxLocker locker(multiParameter.Adapter.GetStateLock());
        OxList<int> order; // which bank each one becomes
        for (int bank = 0; bank < multiParameter.BankCount; bank++)
            order.Add(bank);
        // The list starts as 0, 1, 2 and so on, and the change may only rearrange it. Each entry
        // names the old bank that moves to its position: reversing 3 banks gives 2, 1, 0, so the
        // first bank receives the old third one.
        change(order);
        for (OxMultiParameterParameter* target : multiParameter.Targets) {
            // A copy is needed because writing in place would overwrite banks that are still to be
            // read. It has room for the whole array, though only the banks in use are rearranged.
            float before[OxMultiParameterParameter::MaxBanks + 1];
            std::ranges::copy(target->Banks, before);
            for (int bank = 0; bank < order.GetCount(); bank++)
                target->Banks[bank] = before[order[bank]];
        }
        // The value is the same, but the banks around it aren't, so the parameters have to be set
        // again.
        multiParameter.ApplyValue();
    }
    for (Column* column : columns)
        column->Actualise();
}

void OxBankEditor::Sort(SortOrder order)
{
    // One target supplies the keys, and the others follow its order. The keys stay unchanged
    // during the sort, since the banks move only after it.
    const float* keys = targets.GetTarget().Banks;
    ChangeBanks([&](OxList<int>& banks) {
        banks.Sort([&](int a, int b) {
            float difference = order == Rising ? keys[a] - keys[b] : keys[b] - keys[a];
            // Reduces the difference to its sign. Positions are fractions, and a difference such
            // as 0.2 would become 0, that is equal, as an integer.
            return (difference > 0) - (difference < 0);
        });
    });
}

void OxBankEditor::OnReverse(OxOnClickParams*)
{
    ChangeBanks([](OxList<int>& banks) { std::reverse(banks.begin(), banks.end()); });
}

void OxBankEditor::ShowProcessMenu(int bank, OxControl& button)
{
    // The menu is shown asynchronously and this method returns before a choice is made. So the
    // bank is remembered and the menu kept as a member until OnProcessMenu() reads both. The ids
    // count from 0, the texts from 1.
    menuBank = bank;
    menu.Set(new OxMenu);
    for (int i = 0; i < multiParameter.BankCount; i++) {
        auto* item =
            new OxMenuItem(OxTranslate("Move to bank ") + OxString::FromInt64(i + 1), OxStdIcon::Process, i);
        item->isEnabled = i != bank;
        menu->AddItem(item);
    }
    menu->OnClose.AddHandler(this, &OxBankEditor::OnProcessMenu);
    menu->ShowModalAsync(&button);
}

void OxBankEditor::OnProcessMenu(OxOnNotifyParams*)
{
    int place = menu->chosenId;
    if (place == OxMenu::NothingChosen)
        return;
    ChangeBanks([&](OxList<int>& banks) { banks.MoveItem(menuBank, place); });
    // Follows the moved bank: as the third of 5 banks it stands at 2 / 4 = 0.5.
    multiParameter.SetValue(GetValue(place));
}

// Gain

void OxBankEditor::OnAutoGain(OxOnClickParams*)
{
    if (progress)
        return;
    auto all = multiParameter.GetTargets();
    // Measured gains are stored by CaptureBank() like other positions. Unless the output gain is
    // an enabled target, the banks can't hold different ones.
    bool hasGain = std::ranges::any_of(all, [&](const OxMultiParameterParameter* target) {
        return target->ParameterEnabled &&
               target->ParameterIndex == multiParameter.Adapter.GetOutputGainParameter();
    });
    if (!hasGain) {
        OxShowInformation(
            OxTranslate("Each bank needs a gain of its own: add the main \"Gain\" to the parameters "
                        "of the multiparameter first."),
            topWindow);
        return;
    }
    constexpr double Heard = 0.001 * StepTime * StepsPerBank; // s
    multiParameter.Adapter.StartGainCompensation(Heard);
    progress.Set(new OxProgressWindow(topWindow, OxTranslate("Computing optimal output gain using AGC"), 0,
                                      StepsPerBank * multiParameter.BankCount));
    progress->isTimed = true;
    measuringStep = 0;
    // Value 0 is the first bank, with which the measurement begins. For 5 banks the progress has
    // 40 * 5 = 200 steps, about 20 s.
    multiParameter.SetValue(0);
    SetTimer(StepTime);
}

void OxBankEditor::OnTimer()
{
    if (progress && !OxGuard(false, [this] { return ContinueMeasurement(); })) // or the user has cancelled it
        EndMeasurement();
}

bool OxBankEditor::ContinueMeasurement()
{
    progress->Advance();
    OxAudioEffectPluginToAudioPluginAdapter& adapter = multiParameter.Adapter;
    if (!adapter.IsMeasuringGain()) // the editor has been closed meanwhile
        return false;
    // Steps 1 to 39 only wait. Step 40 goes on with next = 1: it stores the gain of bank 0 and
    // moves to bank 1. With 5 banks, step 200 gives next = 5 and ends the measurement.
    if (++measuringStep % StepsPerBank)
        return true;
    int next = measuringStep / StepsPerBank;
    // The gain is set first and then captured, both while the value still stands at the measured
    // bank. After SetValue() the positions would belong to the next one.
    adapter.AdjustOutputGain(adapter.GetCompensationGain());
    multiParameter.CaptureBank(next - 1);
    if (next >= multiParameter.BankCount)
        return false;
    multiParameter.SetValue(GetValue(next));
    return true;
}

// Reached at the end as well as on cancelling. Banks that were measured by then keep their new
// gains, which the columns show only now. Without the progress window, OnAutoGain() can start
// again.
void OxBankEditor::EndMeasurement()
{
    KillTimer();
    progress.Release();
    multiParameter.Adapter.EndGainCompensation();
    for (Column* column : columns)
        column->Actualise();
}
