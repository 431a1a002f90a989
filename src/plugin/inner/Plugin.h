#pragma once

#include "core/StoreContext.h"
#include "plugin/inner/CounterGainState.h"
#include "plugin/parameters/ParameterInfo.h"

#include <atomic>

class OxMIDIProcessorBase;
class OxPresetMixes;

// Arguments of an opcode or a callback code
struct OxPluginCallData {
    enum SlotKind { Empty, PlainValue, OwnedObject };
    struct Slot {
        int kind = Empty;
        intptr_t value = 0;
    };

    OxPluginCallData() = default;
    explicit OxPluginCallData(intptr_t a, intptr_t b = 0, intptr_t c = 0, intptr_t d = 0)
        : slots{{PlainValue, a}, {PlainValue, b}, {PlainValue, c}, {PlainValue, d}}
    {
    }
    OxPluginCallData(const OxPluginCallData&) = delete;
    ~OxPluginCallData();

    intptr_t operator[](int index) const { return slots[index].value; }
    template <class T>
    T* GetPointer(int index) const
    {
        return reinterpret_cast<T*>(slots[index].value);
    }

    Slot slots[4];
};

// Both directions of the inner interface: (instance or user data, opcode or code, arguments).
using OxPluginFunction = intptr_t (*)(void* object, int code, OxPluginCallData* data);

// Where an inner plug-in may add controls of its own, around those of its parameters.
struct OxPluginEditorAreas {
    OxControl* user = nullptr;  // below them
    OxControl* right = nullptr; // beside them; null unless the plug-in asks for it
};

struct OxPluginParameterTable {
    enum Flag : uint32_t {
        PanelNoScroll = 0x04,
        PanelUserAreas = 0x08,
        PanelRightSide = 0x10,
        PanelSplit = 0x20, // with PanelUserAreas: the parameters and the user's area in a half of their own
        HasExtraSets = 0x80,
        ReportsGainReduction = 0x200,
    };

    uint32_t Flags = 0;
    OxParameterInfo* Descriptors = nullptr; // position = inner index
    int DescriptorCount = 0;
    OxSpecialParameterInfo* Specials = nullptr;
    int SpecialCount = 0;
    OxList<OxBorrowed<OxParameterInfo>> ExtraDescriptors;
    OxList<OxBorrowed<OxSpecialParameterInfo>> ExtraSpecials;
    int InputGroupNames = 1;                     // input groups that the host sees
    int InputGroupCount = 1;                     // input groups that are processed now
    OxMIDIProcessorBase* LinkedObject = nullptr; // receives the plug-in's MIDI input
    CounterGainState ProcessingState;
    CounterGainState* ProcessingStateRef = &ProcessingState; // the host side may share its own
    int MaxBlockSize = 0x7FFFFFFF;
};

// Base of the effects inside: knows no host, only a callback. Opcodes come through Dispatch.
class OxPlugin : public OxEventTarget {
public:
    enum Opcode {
        ConnectCode = 0,
        DestroyCode,
        GetParameterTableCode,
        InitializeCode,
        ParameterChangeCode,
        CreateEditorCode,
        DestroyEditorCode,
        GetInstanceCode, // answered by the entry function
        StoreSettingsCode = 11,
        LoadSettingsCode,
        ResetCode,
        RandomizeCode = 15,
    };
    enum CallbackCode {
        ParametersChanged = 2, // many of them, or which matter
        ParameterChanged,
        ExtraSetsLeave, // before ExtraDescriptors and ExtraSpecials change
        ExtraSetsChanged,
        ExtraSetsShown,
        UnmodulatedAccess, // 1: a preset reads or replaces parameters, 0: it has done so. Under the lock.
        GroupIsDrawn,      // the host is to draw random settings for the group that starts here
    };

    OxPlugin() = default;

    virtual intptr_t Dispatch(int opcode, OxPluginCallData& data);
    void* Connect(void* userData, OxPluginFunction callback);
    virtual void Initialize() {}
    void ResetEditValues(); // the next ramps start at the present values
    virtual void OnParameterChange(int /*index*/) {}
    virtual void Update() {}
    virtual void CreateEditor(const OxPluginEditorAreas& /*areas*/) {}
    virtual void DestroyEditor() {}
    virtual void ShowSettings() {} // in windows of its own, which the host side doesn't know
    virtual bool StoreSettings(OxXMLItem& item);
    virtual bool LoadSettings(OxXMLItem& item);
    virtual void StoreCustom(const OxStoreContext& /*context*/) {}
    virtual void StoreParameterGroup(int first, OxXMLItem& item);
    virtual void LoadParameterGroup(int first, OxXMLItem& item);
    virtual void Reset() {}
    int Randomize(double amount);
    void RandomizePresets(OxPresetMixes& mixes);      // shapes and the like take random presets
    void RandomizePresetsSmart(OxPresetMixes& mixes); // some groups take random presets

    intptr_t CallPluginCallback(int code, OxPluginCallData& data); // -1 without a callback
    void NotifyParameterChanged(int index);
    void NotifyParametersChanged();
    virtual bool IsInUse(int index) const;            // whether a change of the parameter can be heard now
    void SetUpdatePending() { updatePending = true; } // a parameter that needs Update has changed
    void UpdateIfNeeded();

    OxLock lock;
    OxLock* lockRef = &lock; // guards the processing; the host side points it at its state lock
    OxPluginParameterTable parameters;

protected:
    static void StoreParameter(OxXMLItem& item, const OxParameterInfo& info, bool groupMode);
    static void LoadParameter(OxXMLItem& item, OxParameterInfo& info, bool groupMode);

private:
    int GetGroupEnd(int first) const;
    void FinishLoad();

    std::atomic<bool> updatePending = false;
    OxPluginFunction hostCallback = nullptr;
    void* hostUserData = nullptr;
};
