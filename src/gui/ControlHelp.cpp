#include "gui/ControlHelp.h"

#include "core/Format.h"
#include "core/XMLItem.h"

void OxDescribeControl(OxXMLItem& item, const char* name, const char* description,
                       std::initializer_list<const char*> actions)
{
    item.SetAttribute("controlname", OxTranslate(name));
    item.SetAttribute("control", OxTranslate(description));
    for (const char* action : actions)
        if (action)
            item.AppendSubItem("controlitem").SetText(OxTranslate(action));
}
