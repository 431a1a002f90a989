#pragma once

#include "core/Lock.h"
#include "core/StoreContext.h"
#include "values/UnitValues.h"

// A labelled range of frequencies, shown behind the bands of an equalizer.
class OxFrequencyArea : public OxObject {
public:
    void Store(const OxStoreContext& context);

    int shown = 3; // two bits; either shows the area
    OxString name = "Undefined";
    OxValueFrequencyLog from{1.3010299956639813, 1.3010299956639813, 4.301029995663981};
    OxValueFrequencyLog to{4.301029995663981, 1.3010299956639813, 4.301029995663981};
    uint32_t color = 0xFF000064; // red, green, blue, alpha
    int row = 0, height = 1;
};

struct OxFrequencyAreas {
    void Store(const OxStoreContext& context);

    OxList<OxFrequencyArea*> items;
    OxLock lock; // guards the items
    int rowHeight = 20;
    bool fromTop = false, invertRows = false, maximizeRows = true;
    double alpha = 0.5;
};
