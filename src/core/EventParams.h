#pragma once

#include "core/Object.h"
#include "core/Vector2D.h"

class OxEventProcessor;
class OxMenu;
class OxThread;

// What events hand to their handlers. The processor is null when the event was called at once.
struct OxOnNotifyParams {
    OxEventProcessor* processor = nullptr;
    OxObject* sender = nullptr;
};

struct OxOnThreadNotifyParams {
    OxEventProcessor* processor = nullptr;
    OxThread* sender = nullptr;
};

template <class T>
struct OxOnItemParams : OxOnNotifyParams {
    T item = T();
};

struct OxOnClickParams : OxOnNotifyParams {
    intptr_t values[2] = {}; // a mouse click's position
};

struct OxOnMenuParams : OxOnNotifyParams {
    OxMenu* menu = nullptr; // null when a title was chosen itself
    OxObject* item = nullptr;
};

struct OxOnPluginParameterChangeParams : OxOnNotifyParams {
    intptr_t values[2] = {};
};

struct OxOnStringParams : OxOnNotifyParams { // never posted
    OxString text;
};

struct OxOnKeyboardShortcutParams : OxOnNotifyParams {
    int keyCode = 0;
    uint8_t modifiers = 0;
    int values[2] = {}; // what the key event brought
    uint8_t scope = 0;
    intptr_t shortcutValues[2] = {}; // what the matching shortcut carries
};
