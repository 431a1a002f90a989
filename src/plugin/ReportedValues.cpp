#include "plugin/ReportedValues.h"

#include "core/Rounding.h"
#include "plugin/AudioPlugin.h"

OxReportedValues::OxReportedValues(int count)
{
    for (int i = 0; i < count; i++)
        values.Add(NAN);
}

void OxReportedValues::Remember(OxAutomationAdapter& group)
{
    for (int i = 0; i < values.GetCount(); i++)
        values[i] = group.GetParameter(i);
}

void OxReportedValues::SendChanges(OxAutomationAdapter& group, bool isHeld)
{
    for (int i = 0; i < values.GetCount(); i++) {
        double value = group.GetParameter(i);
        if (OxAreEqual(value, values[i]))
            continue;
        values[i] = value;
        if (isHeld && openEdits.IndexOf(i) < 0) {
            openEdits.Add(i);
            group.plugin->BeginEdit(group.firstIndex + i);
        }
        group.SendAutomationValue(i, value);
    }
    if (isHeld)
        return;
    for (int i : openEdits)
        group.plugin->EndEdit(group.firstIndex + i);
    openEdits.Clear();
}
