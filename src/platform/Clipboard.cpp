/*
 * Keeps one clipboard entry in memory and, once a SharedClipboard is set, offers each written
 * entry to it and reads from it while the content there isn't the program's own. Formats are
 * numbers from a table of names, through which both sides understand each other.
 */
#include "platform/Clipboard.h"

#include <cstdlib>
#include <cstring>
#include <strings.h>

namespace platform {

namespace {

constexpr int FirstNamed = 0xC000;
constexpr int MaxNames = 256;

struct Store {
    int format = 0;
    void* data = nullptr;
    int size = 0;
    // Released at the next read, so a caller must use or copy what it got before then.
    void* foreign = nullptr; // read last
    char* names[MaxNames] = {};
    SharedClipboard* shared = nullptr;

    ~Store()
    {
        std::free(data);
        std::free(foreign);
        for (char* name : names)
            std::free(name);
    }
} store;

} // namespace

int RegisterClipboardFormat(const char* name)
{
    // Names are compared without case. The third different one gets 0xC002; a full table gives 0.
    for (int i = 0; i < MaxNames; i++) {
        if (!store.names[i])
            store.names[i] = strdup(name);
        if (store.names[i] && strcasecmp(store.names[i], name) == 0)
            return FirstNamed + i;
    }
    return 0;
}

const char* GetClipboardFormatName(int format)
{
    int index = format - FirstNamed;
    return index >= 0 && index < MaxNames && store.names[index] ? store.names[index] : "UTF8_STRING";
}

ClipboardResult WriteClipboard(int format, const void* data, int size)
{
    // Copied before the old entry is freed, so a failed allocation leaves that entry intact.
    void* copy = std::malloc(size);
    if (!copy)
        return ClipboardResult::NoMemory;
    std::memcpy(copy, data, size);
    std::free(store.data);
    store.format = format;
    store.data = copy;
    store.size = size;
    if (store.shared)
        store.shared->Offer(GetClipboardFormatName(format), copy, size);
    return ClipboardResult::Done;
}

ClipboardResult ReadClipboard(int format, const void*& data, int& size)
{
    std::free(store.foreign);
    store.foreign = nullptr;
    if (store.shared && !store.shared->IsOwn()) {
        if (!store.shared->Fetch(GetClipboardFormatName(format), store.foreign, size))
            return ClipboardResult::NoData;
        data = store.foreign;
        return ClipboardResult::Done;
    }
    if (!store.data || store.format != format)
        return ClipboardResult::NoData;
    data = store.data;
    size = store.size;
    return ClipboardResult::Done;
}

void ShareClipboard(SharedClipboard* shared)
{
    store.shared = shared;
}

} // namespace platform
