#include "passthrough/PassThrough.h"

#include "core/StoreContext.h"
#include "hosts/Product.h"
#include "platform/vst2/Effect.h"

#include <atomic>
#include <cmath>

class PassThrough::Parameters : public OxAutomationAdapter {
public:
    Parameters()
    {
        parameterCount = ParameterCount;
        groupName = "Test";
    }

    void SetParameter(int index, double value, bool) override { values[index] = value; }
    double GetParameter(int index) override { return values[index]; }
    OxString GetParameterName(int index) override { return GetName(index); }
    OxString GetParameterValueName(int index) override
    {
        return GetParameterValueNameFrom01(index, values[index]);
    }
    OxString GetParameterValueNameFrom01(int, double value) override
    {
        return OxString::FromDouble(value, 4);
    }
    OxString GetParameterUnitsName(int index) override { return index == Gain ? "times" : ""; }
    int GetParameterType(int index) override { return index == Mute ? 4 : 1; }
    double GetParameterDefaultValue(int index) override { return defaults[index]; }

    static const char* GetName(int index)
    {
        constexpr const char* names[] = {"Gain", "Mute",
                                         "Spare parameter with a name that is longer than any host's room"};
        return names[index];
    }

    static constexpr double defaults[ParameterCount] = {1, 0, 0.5};
    std::atomic<double> values[ParameterCount] = {1, 0, 0.5}; // hosts set them while a block runs
};

PassThrough::PassThrough() : parameters(new Parameters)
{
    name = "PassThrough";
    for (const char* channel : {"Left", "Right", "Side-chain left", "Side-chain right"})
        inputChannelNames.Add(channel);
    for (const char* channel : {"Left", "Right"})
        outputChannelNames.Add(channel);
    receivesMIDI = true;
    AddAutomationAdapter(parameters);
    UpdateParameterIndices();
}

PassThrough::~PassThrough() = default;

void PassThrough::Process(float** inputs, float** outputs, int count)
{
    const float gain = parameters->values[Mute] > 0.5 ? 0 : (float)parameters->values[Gain];
    for (int c = 0; c < GetOutputChannelCount(); c++)
        for (int i = 0; i < count; i++)
            outputs[c][i] = gain * (std::abs(inputs[c][i]) <= 1000 ? inputs[c][i] : 0); // NaN as well
}

void PassThrough::Store(OxStoreContext& context)
{
    const OxLocker locker(stateLock);
    for (int i = 0; i < ParameterCount; i++) {
        double value = parameters->values[i];
        context.Store(OxString("Value") + OxString::FromInt64(i), value, Parameters::defaults[i]);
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
