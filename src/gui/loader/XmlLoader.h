#pragma once

#include "gui/Control.h"

class OxValue;

// Makes what the elements of a GUI document describe. Tables in the source file name every kind; names match
// whatever their case.
class OxControl::OxXmlLoader {
public:
    // Controls and layouts for the children of an element; unknown ones are passed over. A layout's children
    // belong to the layout's control.
    static void LoadChildren(OxControl& parent, OxXMLItem& element, bool addToLayout);

    // A value with a variable of its own, for the caller; null when the type is unknown.
    static OxValue* CreateValue(OxXMLItem& element);
};
