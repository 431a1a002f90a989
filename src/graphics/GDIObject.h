#pragma once

#include "core/Object.h"

#include <memory>

// Base of the drawing objects: copies share one record, which goes with the last of them.
template <class Record>
class OxGDIObject : public OxObject {
public:
    explicit operator bool() const { return record != nullptr; }
    bool IsSame(const OxGDIObject& other) const { return record == other.record; }

protected:
    std::shared_ptr<Record> record;
};
