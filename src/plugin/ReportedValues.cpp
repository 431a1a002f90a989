#include "plugin/ReportedValues.h"

#include "plugin/AutomationAdapter.h"

#include <cmath>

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

void OxReportedValues::SendChanges(OxAutomationAdapter& group, int first, int last)
{
    for (int i = first; i <= last; i++) {
        double value = group.GetParameter(i);
        if (std::fabs(value - values[i]) < 1e-50)
            continue;
        values[i] = value;
        group.SendAutomationValue(i, value);
    }
}
