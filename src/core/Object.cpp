#include "core/Format.h"

#include <cstdlib>

namespace {

void* Check(void* pointer)
{
    if (!pointer)
        throw OxException(OxTranslate("Out of memory."));
    return pointer;
}

} // namespace

void* OxAllocate(size_t size)
{
    return Check(std::malloc(size ? size : 1));
}

void* OxReallocate(void* pointer, size_t size)
{
    if (!pointer)
        return size ? OxGetMemoryFunctions().allocate(size) : nullptr;
    if (size)
        return Check(std::realloc(pointer, size));
    OxGetMemoryFunctions().free(pointer);
    return nullptr;
}

void OxFree(void* pointer)
{
    if (!pointer)
        throw OxException("NULL cannot be released.");
    std::free(pointer);
}

OxMemoryFunctions& OxGetMemoryFunctions()
{
    static constinit OxMemoryFunctions functions;
    return functions;
}

void OxTrace(const OxString&) {}

void OxTraceSystemException(const char* label)
{
    try {
        OxTrace(OxFormat("SYSTEM EXCEPTION! {0}").Arg(label));
    } catch (const OxException&) { // no memory for the report
    }
}
