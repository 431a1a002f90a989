#pragma once

#include "core/Event.h"
#include "core/Relaxed.h"
#include "values/Unit.h"

class OxAutomationAdapter;
class OxBitmap;
class OxControl;
class OxPresetManagerBase;

// One parameter of an inner plug-in: its description and the place where its value lives. The signal
// processing reads it; hosts, editor, modulation and snapshots write it.
struct OxParameterInfo {
    enum KindType {
        None,
        FloatKind,
        IntegerKind,
        EnumerationKind,
        SwitchKind,
        GroupKind,
        ActionKind,
        TextKind
    };

    enum Flag : uint32_t {
        Automatable = 0x1, // the host sees it
        EmphasizedCaption = 0x2,
        HiddenFromPanel = 0x4,
        Interpolated = 0x8, // host changes glide across the sub-blocks of a block
        Ramping = 0x10,     // such a glide is running: RampValue counts instead of Value
        NeedsUpdate = 0x20, // a change calls for the plug-in's Update
        Randomizable = 0x40,
        Break0 = 0x80,         // group: starts a new column in arrangement 0
        HasBackground = 0x100, // group
        InUse = 0x400,         // matters under the current settings
        GroupEnd = 0x800,
        Collapsible = 0x1000, // group
        WholeNumbers = 0x4000,
        Break1 = 0x8000,
        Break2 = 0x10000,
        ShowInMode0 = 0x40000,
        ShowInMode1 = 0x80000,
        OutputGain = 0x100000, // automatic gain compensation adjusts this one
        NewFlags = Automatable | NeedsUpdate | Randomizable | HasBackground | InUse | ShowInMode0,
    };

    struct FloatValue {
        double Min = 0, Max = 1, Default = 0;
        OxRelaxed<double> Value = 0, RampValue = 0, PreviousValue = 0;
    };
    struct IntegerValue {
        int Min = 0, Max = 1, Default = 0;
        OxRelaxed<int> Value = 0, RampValue = 0;
        bool AlternativeControl = false; // a switcher instead of a slider
    };
    struct EnumerationValue {
        const char* const* ItemNames = nullptr;
        int Count = 0, Default = 0;
        OxRelaxed<int> Value = 0;
        bool Selector = false; // a drop-down list instead of a switcher
    };
    struct SwitchValue {
        bool Default = false;
        OxRelaxed<bool> Value = false;
        bool HeaderButton = false, PushButton = false;
    };
    struct GroupValue {
        OxRelaxed<bool>* Enable = nullptr; // owned by the plug-in; null for a group without a switch
        bool EnableAtInit = false;
        OxBitmap* Icon = nullptr;
    };
    using ActionFunction = void (*)(int index);

    // Stays with the original: a copy owns nothing.
    struct Ownership {
        Ownership(bool on) : on(on) {}
        Ownership(const Ownership&) : on(false) {}
        Ownership& operator=(bool newOn)
        {
            on = newOn;
            return *this;
        }
        operator bool() const { return on; }

        bool on;
    };

    OxParameterInfo() = default;
    OxParameterInfo(const OxParameterInfo& other) = default;
    OxParameterInfo& operator=(const OxParameterInfo&) = delete; // see CopyValue
    ~OxParameterInfo();

    void InitFloat(const OxString& name, const OxString& caption, const OxString& help, double min,
                   double max, double defaultValue, const OxString& format = OxString(),
                   const OxUnit* unit = nullptr);
    void InitInt(const OxString& name, const OxString& caption, const OxString& help, int min, int max,
                 int defaultValue, const OxString& format = OxString(), const OxUnit* unit = nullptr);
    void InitEnum(const OxString& name, const OxString& caption, const OxString& help,
                  const char* const* itemNames, int count, int defaultValue);
    void InitSwitch(const OxString& name, const OxString& caption, const OxString& help, bool defaultValue,
                    bool headerButton = false);
    void InitGroup(const OxString& name, const OxString& help, bool newColumn, const OxString& caption,
                   OxRelaxed<bool>* enable = nullptr);

    bool Has(uint32_t flag) const { return Flags & flag; }
    void Set(uint32_t flag, bool on = true) // any thread may call it
    {
        std::atomic_ref flags(Flags.GetVariable());
        on ? flags.fetch_or(flag) : flags.fetch_and(~flag);
    }
    OxString GetPrefix() const;
    bool GetBreak(int arrangement) const;

    // What the signal processing uses now.
    double GetFloat() const { return Has(Ramping) ? Float.RampValue.Get() : Float.Value.Get(); }
    int GetInt() const { return Has(Ramping) ? Integer.RampValue.Get() : Integer.Value.Get(); }

    // Every kind of value as a number; switches are 0 or 1. Neither texts nor actions have one.
    double GetValue() const;
    double GetDefault() const;
    void SetValue(double value);
    void SetRampValue(double value);           // moves the running glide and leaves the value alone
    double ValueFrom01(double position) const; // the host's position; numbers are not clamped
    double ValueTo01(double value) const;
    OxString FormatValue(double value) const;
    double ParseValue(const OxString& text) const; // NaN when it can't be read

    // What the signal processing does in the next frames: false when the value stands still. A change takes
    // `ShortestGlide` at least. It goes on to the host's next block, where the host may move the value on,
    // unless a note or modulation has made it. What modulation moves again and again gets there at once, as
    // soon as it has taken over. Remembers the end: call it once for all of the frames.
    bool GetRamp(int frames, double& start, double& end);
    // Whether the next ramp stands where the last one stood: what was made of that still holds.
    bool IsAtRest() const
    {
        return hasStood && !IsModulated && !wasModulated && !IsPlayed && GetTarget() == Float.PreviousValue;
    }
    void EndGlide();                                  // the next ramp starts at the present value
    void ForgetModulation() { wasModulated = false; } // another one takes over

    void CopyValue(const OxParameterInfo& other); // the value with its name and text form, not the bounds
    void Clamp();
    void Randomize(bool force, double amount); // tells nobody

    OxRelaxed<uint32_t> Flags = NewFlags;
    int Kind = None;
    OxString Name;    // shown by hosts and labels
    OxString Caption; // its identifier in stored settings
    OxString Help;
    OxString Prefix, PrefixGroup;
    const OxUnit* Unit = nullptr;
    OxString Format; // pattern of the display text when there is no unit
    int Order = 0;   // sort key of its host group

    FloatValue Float;
    IntegerValue Integer;
    EnumerationValue Enumeration;
    SwitchValue Switch;
    GroupValue Group;
    ActionFunction Action = nullptr;
    OxString Text;

    int ShortestGlide = 0;               // frames
    int FramesToNextBlock = 0;           // of the host
    OxRelaxed<bool> IsModulated = false; // since the last ramp
    OxRelaxed<bool> IsPlayed = false;    // a note has moved it last

    double HighestRandom = 1e100;                 // float: how far from 0 chance may leave it
    int Scale = 0;                                // float: 0 linear, 1 square, 2 fourth power
    OxPresetManagerBase* PresetManager = nullptr; // group: its presets
    Ownership OwnsPresetManager = true;
    int Columns[3] = {}; // per arrangement of the automatic panel
    int Moves[3] = {};
    OxControl* GroupControls[2] = {};               // made by the automatic panel
    OxAutomationAdapter* CustomParameter = nullptr; // host group made for it

private:
    double GetTarget() const { return Kind == FloatKind ? GetFloat() : GetValue(); }

    double glideTarget = 0;
    int glideLeft = 0;     // frames
    bool hasStood = false; // in the last ramp
    bool wasModulated = false;
};

// A parameter that is a whole object.
struct OxSpecialParameterInfo {
    enum KindType { SignalGenerator, SignalGeneratorHarmonics, ADSR, Envelope, ReadyGroup };

    OxString GetGroupName() const;

    int Kind = SignalGenerator;
    OxString Name, Prefix, PrefixGroup;
    void* Object = nullptr;           // its class follows from the kind
    OxControl** EditorSlot = nullptr; // the plug-in keeps the object's open editor there
    int Order = 0;
    int RandomizeDivisor = 1;                     // every n-th full randomisation, on average, changes it
    OxPresetManagerBase* PresetManager = nullptr; // a signal generator's presets; not owned
};

// "first - second", or the one that isn't empty.
OxString OxJoinNames(const OxString& first, const OxString& second);
