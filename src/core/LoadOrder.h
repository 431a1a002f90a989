#pragma once

// Order in which the process-wide objects are built when the library is loaded, whatever file and layer they
// are defined in; they are destroyed in the reverse order. All of them stand before other static objects.
//
//     OX_BUILT_AT(OxLoadOrder_EventProcessor) OxEventProcessor eventProcessor;
enum {
    OxLoadOrder_FrequencyBounds = 1001, // of the logarithmic scale
    OxLoadOrder_BandColors,
    OxLoadOrder_Bitmaps,
    OxLoadOrder_ModulatorsLock,
    OxLoadOrder_MultiParametersLock,
    OxLoadOrder_Resources, // registration of the embedded package
    OxLoadOrder_GlobalLock,
    OxLoadOrder_EventProcessor,
    OxLoadOrder_Codecs,
    OxLoadOrder_ReferencePitch,
    OxLoadOrder_Random,
    OxLoadOrder_SignalRandom,
    OxLoadOrder_SystemFonts,
    OxLoadOrder_ControlCreators,
    OxLoadOrder_ControlInvalidator,
    OxLoadOrder_Library, // its end is the start of unloading
};

#define OX_BUILT_AT(order) [[gnu::init_priority(order)]]
