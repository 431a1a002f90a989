#pragma once

// Order in which the process-wide objects are built when the library is loaded, whatever file and layer they
// are defined in; they are destroyed in the reverse order. All of them stand before other static objects.
//
//     OX_BUILT_AT(OxLoadOrder_EventProcessor) OxEventProcessor eventProcessor;
enum {
    OxLoadOrder_Bitmaps = 1001,
    OxLoadOrder_ModulatorsLock,
    OxLoadOrder_MultiParametersLock,
    OxLoadOrder_GlobalLock,
    OxLoadOrder_EventProcessor,
    OxLoadOrder_Random,
    OxLoadOrder_SignalRandom,
    OxLoadOrder_SystemFonts,
    OxLoadOrder_ControlCreators,
    OxLoadOrder_ControlInvalidator,
};

#define OX_BUILT_AT(order) [[gnu::init_priority(order)]]
