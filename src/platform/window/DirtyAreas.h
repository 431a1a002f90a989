#pragma once

#include "platform/window/WindowEvents.h"

namespace platform {

// What has to be shown anew. Areas that lie far apart stay apart, so that little is sent for two small ones.
class DirtyAreas {
public:
    bool IsEmpty() const { return count == 0; }
    void Clear() { count = 0; }
    void Add(Area added);

    const Area* begin() const { return areas; }
    const Area* end() const { return areas + count; }

private:
    static constexpr int Most = 16;

    Area areas[Most];
    int count = 0;
};

} // namespace platform
