#pragma once

#include "core/List.h"

class OxAutomationAdapter;

// Values of a group as the host knows them, so that it can be told of those that an editor has changed.
class OxReportedValues {
public:
    explicit OxReportedValues(int count); // none is known

    void Remember(OxAutomationAdapter& group); // the present ones
    void SendChanges(OxAutomationAdapter& group, int first, int last);

private:
    OxList<double> values;
};
