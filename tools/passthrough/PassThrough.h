#pragma once

#include "plugin/AudioPlugin.h"

// The least that a plug-in can be: it copies its input, with a gain. Shows whether the host adapters do their
// part, whatever the effect does.
class PassThrough : public OxAudioPlugin {
public:
    enum { Gain, Mute, Spare, ParameterCount };

    PassThrough();
    ~PassThrough() override;

    void Store(OxStoreContext& context) override;

protected:
    void Process(float** inputs, float** outputs, int count) override;
    void CreateEditorContents() override;
    void DestroyEditorContents() override;

private:
    class Parameters;

    Parameters* parameters; // owned by the plug-in
};
