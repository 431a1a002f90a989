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
    OxLocker locker(group.plugin->GetStateLock());
    for (int i = 0; i < values.GetCount(); i++)
        Remember(group, i);
}

double OxReportedValues::Remember(OxAutomationAdapter& group, int index)
{
    return std::exchange(values[index], group.GetParameter(index));
}

void OxReportedValues::SendChanges(OxAutomationAdapter& group, bool isHeld)
{
    for (int i = 0; i < values.GetCount(); i++) {
        OxLocker locker(group.plugin->GetStateLock());
        double before = Remember(group, i), value = values[i];
        locker.Release(); // the host may wait for its audio thread, which waits for the lock
        if (OxAreEqual(value, before))
            continue;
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
