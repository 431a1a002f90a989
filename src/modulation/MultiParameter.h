#pragma once

#include "modulation/ModulationBlock.h"
#include "modulation/ParameterToEditContainer.h"

// One parameter that moves many: as a slider, as a switch or trigger that glides, or through banks of stored
// positions. The plug-in's state lock guards it.
class OxMultiParameter : public OxParameterToEditContainer<OxMultiParameterParameter> {
public:
    static constexpr int Count = 4; // number of multiparameters of a plug-in

    OxMultiParameter(OxAudioEffectPluginToAudioPluginAdapter& adapter, int index);

    void Reset(); // all defaults
    bool IsSwitch() const
    {
        return Mode == OxMultiParameterMode::Switch || Mode == OxMultiParameterMode::Trigger;
    }
    bool IsOn() const;               // what the button shows
    OxString GetParameterID() const; // identifies the value

    void OnKnob(OxOnNotifyParams*);                // the user has moved the value
    void OnButton(OxOnClickParams*);               // and pressed the button
    void OnValueChanged(OxOnNotifyParams*);        // by host or modulation: applies it if it has moved
    void OnRangeChanged(OxOnNotifyParams* params); // of a target
    void OnTargetEdited() override;

    void ApplyValue();              // to the targets
    void AcceptValue();             // without moving anything: the targets have their values
    void SetValue(double newValue); // by the user: applies it and tells the host
    bool Press();                   // the button; its new state
    bool SyncSwitchWithValue();     // follows the host before each block; true while it glides
    void ProcessBlock(const OxModulationBlock& block);
    void TellArrival(); // the host, where the button has led the targets; on the GUI thread
    void CaptureBank(int bank);

    void Store(const OxStoreContext& context);
    void CopyToClipboard();
    void PasteFromClipboard(); // throws, and changes nothing, when there is none

    enum Command { AttachController = 10, MoveToFirst = 20 }; // the other places follow as 21 to 23
    void CloseEditor() override;
    void BuildMenu(OxMenu& menu) override;
    void OnMenuCommand(int id) override; // throws what the user is to read

    OxString Name, Group, Info;
    OxParameterInfo Enabled;
    OxParameterInfo Value; // 0..1
    OxRelaxed<int> ValueMode = OxMultiParameterValueMode::Percents;
    OxParameterInfo SwitchTime; // seconds
    OxRelaxed<int> Mode = OxMultiParameterMode::Normal;
    OxRelaxed<int> BankCount = 4;
    double SampleRate = 44100;
    const int Index;

private:
    struct ValueUnit : OxUnit {
        explicit ValueUnit(OxMultiParameter& owner) : owner(owner) {}
        OxString Format(double value) const override { return owner.FormatValue(value); }
        double Parse(const OxString& text) const override { return owner.ReadText(text); }

        OxMultiParameter& owner;
    } valueUnit{*this};
    OxString FormatValue(double value);
    double ReadText(const OxString& text); // NaN when it can't be read
    double FindInBanks(double wanted) const;
    double MapByFirstTarget(double value);
    double SolveForFirstTarget(double target); // the nearest value found by halving
    void ShowValue();
    void MoveTo(int place);
    void StoreTarget(const OxStoreContext& context, OxMultiParameterParameter& target) override;

    double position = 0;     // where the switch stands
    int direction = 0;       // where it is going: 1 up, -1 down, 0 nowhere
    bool isPressed = false;  // by the user, and on its way
    double knownValue = 0.5; // the value that was applied or loaded last
    // Targets may lead back here.
    std::atomic<int> textDepth = 0;
    bool applying = false;
};
