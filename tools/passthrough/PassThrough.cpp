/*
 * Multiplies the input by a gain, or by zero when muted, and offers three parameters to the host.
 * Their values are atomics in the nested Parameters: the host sets them through SetParameter and
 * the editor's slider through OnEdit, while Process reads them without a lock. The slider works on
 * a plain copy of the gain, which UpdateEditor refreshes. Store passes the values and the bypass
 * state through a context under the state lock.
 */
#include "passthrough/PassThrough.h"

#include "core/StoreContext.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutClient.h"
#include "hosts/Product.h"
#include "platform/vst2/Effect.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/UnitValues.h"

#include <atomic>
#include <cmath>

class PassThrough::Parameters : public OxAutomationAdapter {
public:
    Parameters()
    {
        parameterCount = ParameterCount;
        groupName = "Test";
    }

    // Leaves the slider's copy alone and just asks for an update; UpdateEditor then brings the new
    // value over.
    void SetParameter(int index, double value, bool) override
    {
        values[index] = value;
        plugin->NeedUpdateEditor(this);
    }
    double GetParameter(int index) override { return values[index]; }
    OxString GetParameterName(int index) override { return GetName(index); }
    OxString GetParameterValueName(int index) override
    {
        // Goes through the same conversion as any other value, so the current value and one that
        // is merely asked about read alike.
        return GetParameterValueNameFrom01(index, values[index]);
    }
    OxString GetParameterValueNameFrom01(int, double value) override
    {
        return OxString::FromDouble(value, 4);
    }
    OxString GetParameterUnitsName(int index) override { return index == Gain ? "times" : ""; }
    int GetParameterType(int index) override
    {
        return index == Mute ? OxParameterInfo::SwitchKind : OxParameterInfo::FloatKind;
    }
    double GetParameterDefaultValue(int index) override { return Defaults[index]; }

    // The gain in the editor

    void CreateControl(OxControl& editor)
    {
        // The control gets a pointer to a double, which an atomic can't provide; hence the
        // separate shownGain.
        slider = new OxTracker(&editor, "Gain", new OxValuePercents(&shownGain, 0, 1), true);
        slider->minimalClientSize = {300, 30};
        slider->OnEditBegin.AddHandler(this, &Parameters::OnEditBegin);
        slider->OnNotify.AddHandler(this, &Parameters::OnEdit);
        slider->OnEditEnd.AddHandler(this, &Parameters::OnEditEnd);
        (new OxLayoutVertical(&editor))->Add(slider);
    }
    void ForgetControl() { slider = nullptr; }
    void UpdateEditor() override
    {
        // The copy is refreshed even while no slider exists; just the redrawing depends on one.
        shownGain = values[Gain];
        if (slider)
            slider->Actualise();
    }
    void OnEditBegin(OxOnNotifyParams*) { plugin->BeginEdit(Gain); }
    void OnEdit(OxOnNotifyParams*)
    {
        // Stored before the host is told, so a host that reads the parameter back at once gets the
        // new value.
        values[Gain] = shownGain;
        SendAutomation(Gain);
    }
    void OnEditEnd(OxOnNotifyParams*) { plugin->EndEdit(Gain); }

    static const char* GetName(int index)
    {
        // In the order of the enumeration, as are the defaults and values below. A new parameter
        // needs an entry in all three.
        constexpr const char* Names[] = {"Gain", "Mute",
                                         "Spare parameter with a name that is longer than any host's room"};
        return Names[index];
    }

    static constexpr double Defaults[ParameterCount] = {1, 0, 0.5};
    std::atomic<double> values[ParameterCount] = {1, 0, 0.5}; // hosts set them while a block runs

private:
    double shownGain = 1;
    OxTracker* slider = nullptr;
};

PassThrough::PassThrough() : parameters(new Parameters)
{
    name = "PassThrough";
    // Four inputs face two outputs. Process pairs channels by number, so the side-chain is
    // accepted but not heard.
    for (const char* channel : {"Left", "Right", "Side-chain left", "Side-chain right"})
        inputChannelNames.Add(channel);
    for (const char* channel : {"Left", "Right"})
        outputChannelNames.Add(channel);
    receivesMIDI = true;
    hasEditor = true;
    // Set before the adapter is registered, because its methods call the plug-in through this
    // pointer.
    parameters->plugin = this;
    AddAutomationAdapter(parameters);
    UpdateParameterIndices();
}

PassThrough::~PassThrough()
{
    // Left to the base class's destructor, the virtual DestroyEditorContents would no longer reach
    // this class, whose part is gone by then.
    DestroyEditor(); // while its contents are known
}

void PassThrough::CreateEditorContents()
{
    parameters->CreateControl(*editor);
}

void PassThrough::DestroyEditorContents()
{
    parameters->ForgetControl();
}

void PassThrough::Process(float** inputs, float** outputs, int count)
{
    // Read once, so a change made during the block takes effect with the next one. Mute counts as
    // on above 0.5.
    float gain = parameters->values[Mute] > 0.5 ? 0 : (float)parameters->values[Gain];
    // Output c takes input c, so there must be at least as many inputs as outputs. Samples beyond
    // 1000 in size become silence, not a clipped value.
    for (int c = 0; c < GetOutputChannelCount(); c++)
        for (int i = 0; i < count; i++)
            outputs[c][i] = gain * (std::abs(inputs[c][i]) <= 1000 ? inputs[c][i] : 0); // NaN as well
}

void PassThrough::Store(OxStoreContext& context)
{
    OxLocker locker(stateLock);
    for (int i = 0; i < ParameterCount; i++) {
        // The context works on a plain variable, and writing that back is what makes a loaded
        // value take effect. The keys are Value0, Value1 and so on, so reordering the enumeration
        // would assign saved values to the wrong parameters.
        double value = parameters->values[i];
        context.Store(OxString("Value") + OxString::FromInt64(i), value, Parameters::Defaults[i]);
        parameters->values[i] = value;
    }
    context.Store("Bypass", bypass, false);
    OxAudioPlugin::Store(context);
}

const OxProduct Product = {
    "PassThrough",        "Korvanta", "", "", "1.0", "Fx", {0x50617373, 0x54687275, 0x54657374, 0x00000001},
    Vst2::MakeId("Pass"),
};

OxAudioPlugin* CreatePluginObject()
{
    return new PassThrough;
}
