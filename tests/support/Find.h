#pragma once

#include "gui/Control.h"

#include <stdexcept>

// The first control with an id below another one, which has to exist.
template <class T>
T* FindIfAny(OxControl& parent, const OxString& id)
{
    for (OxControl* child : parent.GetChildren()) {
        if (auto* control = dynamic_cast<T*>(child); control && control->GetID() == id)
            return control;
        if (T* control = FindIfAny<T>(*child, id))
            return control;
    }
    return nullptr;
}

template <class T>
T& Find(OxControl& parent, const char* id)
{
    if (T* control = FindIfAny<T>(parent, id))
        return *control;
    throw std::runtime_error(std::string("There is no control ") + id);
}
