/*
 * Sends the host only those values of a group that differ from the ones last remembered. The
 * values are read under the plugin's state lock, and the host is called after its release.
 */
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
    // SendChanges compares the old value, handed back here, with the new one.
    return std::exchange(values[index], group.GetParameter(index));
}

void OxReportedValues::SendChanges(OxAutomationAdapter& group, bool isHeld)
{
    struct Change {
        int index;
        double value;
    };
    OxList<Change> changes;
    OxLocker locker(group.plugin->GetStateLock()); // once: each time may take as long as a block
    for (int i = 0; i < values.GetCount(); i++)
        if (double before = Remember(group, i); !OxAreEqual(values[i], before))
            changes.Add({i, values[i]});
    locker.Release(); // the host may wait for its audio thread, which waits for the lock
    for (auto [index, value] : changes) {
        // An index gets one BeginEdit however often it changes while held; its EndEdit waits for
        // the first call that isn't held, even if that one finds no change.
        if (isHeld && openEdits.IndexOf(index) < 0) {
            openEdits.Add(index);
            group.plugin->BeginEdit(group.firstIndex + index);
        }
        group.SendAutomationValue(index, value);
    }
    if (isHeld)
        return;
    for (int i : openEdits)
        group.plugin->EndEdit(group.firstIndex + i);
    openEdits.Clear();
}
