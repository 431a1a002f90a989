#pragma once

#include <cstdint>

// Parts of the editor that show the modulation. Those that have changed are named to RefreshView, from any
// thread and with any lock held.
struct OxModulationView {
    enum Part : uint32_t { // bits
        ModulatorButtons = 1,
        ModulatorEditors = 2,
        ModulatorLayouts = 4,
        MultiParameterButtons = 8,
        MultiParameterEditors = 0x10,
        Controllers = 0x20,
        Processing = 0x40,              // sample rate or channels
        MultiParameterControls = 0x100, // of the first one, then the others
        EffectParameters = 0x80,        // any of them, and which matter
        Settings = 0xFBF,               // all of the above but the processing, after a load

        // Editors to close, of the first modulator or multiparameter, then the others
        CloseModulator = 0x1000,
        CloseMultiParameter = 0x10000,
    };
};
