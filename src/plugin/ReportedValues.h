#pragma once

#include "core/List.h"

class OxAutomationAdapter;

// Values of a group as the host knows them, so that only those that an editor has changed are sent.
class OxReportedValues {
public:
    explicit OxReportedValues(int count); // the host knows none yet

    void Remember(OxAutomationAdapter& group);                 // the present ones
    double Remember(OxAutomationAdapter& group, int index);    // under the state lock; returns the one before
    void SendChanges(OxAutomationAdapter& group, bool isHeld); // all of them are one edit while it is held

private:
    OxList<double> values;
    OxList<int> openEdits;
};
