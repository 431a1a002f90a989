#include "gui/controls/ControlValue.h"

// The menu and the prompt come with the lists and the dialogs.
void OxControlValue::ShowValueMenu() {}

void OxControlValue::AskValue(Target) {}
