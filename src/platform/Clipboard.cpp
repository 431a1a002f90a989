#include "platform/Clipboard.h"

#include <cerrno>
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
    char* names[MaxNames] = {};

    ~Store()
    {
        std::free(data);
        for (char* name : names)
            std::free(name);
    }
} store;

} // namespace

int RegisterClipboardFormat(const char* name)
{
    for (int i = 0; i < MaxNames; i++) {
        if (!store.names[i])
            store.names[i] = strdup(name);
        if (store.names[i] && strcasecmp(store.names[i], name) == 0)
            return FirstNamed + i;
    }
    return 0;
}

ClipboardResult WriteClipboard(int format, const void* data, int size)
{
    void* copy = std::malloc(size);
    if (!copy)
        return ClipboardResult::NoMemory;
    std::memcpy(copy, data, size);
    std::free(store.data);
    store.format = format;
    store.data = copy;
    store.size = size;
    return ClipboardResult::Done;
}

ClipboardResult ReadClipboard(int format, const void*& data, int& size)
{
    errno = 0;
    if (!store.data || store.format != format)
        return ClipboardResult::NoData;
    data = store.data;
    size = store.size;
    return ClipboardResult::Done;
}

} // namespace platform
