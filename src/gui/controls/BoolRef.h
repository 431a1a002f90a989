#pragma once

#include "values/ValueBinding.h"

#include <cstdint>

// State that a button or a check box is given: a flag of its owner's, or a value for its own.
struct OxBoolRef : OxValueBinding<uint8_t> {
    using OxValueBinding::OxValueBinding;
    OxBoolRef(bool* flag) : OxValueBinding((uint8_t*)flag) {}
    OxBoolRef(OxRelaxed<bool>* flag) : OxBoolRef(&flag->GetVariable()) {}
};
