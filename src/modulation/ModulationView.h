#pragma once

#include "core/Object.h"

// What modulation tells the editor that shows it; this one shows nothing. The functions may be called from
// any thread that the host uses for its interface, without locks held.
class OxModulationView : public OxObject {
public:
    virtual void RefreshModulatorButtons() {}
    virtual void RefreshMultiParameterButtons() {}
    virtual void RefreshMultiParameterControls(int /*index*/) {}
    virtual void CloseModulatorEditor(int /*index*/) {}
    virtual void CloseMultiParameterEditor(int /*index*/) {}
    virtual void ActualiseModulatorEditors(bool /*layout*/) {}
    virtual void ActualiseMultiParameterEditors() {}
    virtual void ActualiseControllers() {}
    virtual void Actualise() {} // everything, after settings were loaded
    virtual void OpenControllerEditor(int /*row*/, bool /*learn*/) {}
    virtual void InitProcessing() {} // sample rate or channels have changed

    // By the audio thread, for who learns a controller
    virtual void OnMIDIController(int /*channel*/, int /*controller*/) {}
    virtual void OnMIDINote(int /*channel*/, int /*note*/) {}
};
