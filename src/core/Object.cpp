/*
 * Supplies the default memory functions, which throw rather than return null when memory runs out,
 * and the trace output, which is empty when NDEBUG is defined.
 */
#include "core/ByteBuffer.h"
#include "core/Format.h"

#include <cstdio>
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
    // malloc may answer null for 0 bytes, which Check would take for a lack of memory.
    return Check(std::malloc(size ? size : 1));
}

void* OxReallocate(void* pointer, size_t size)
{
    // A null pointer means a new block and size 0 a release. Both go through the function table,
    // so that replaced functions are used there.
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
    // Constant initialization makes the table usable by constructors of static objects, whatever
    // their order.
    static constinit OxMemoryFunctions functions;
    return functions;
}

#ifdef NDEBUG
void OxTrace(const OxString&) {}

void OxTraceException(const std::source_location&, const OxException*) {}
#else
void OxTrace(const OxString& text)
{
    std::fprintf(stderr, "%s\n", text.ToUTF8().GetChars());
}

void OxTraceException(const std::source_location& place, const OxException* exception)
{
    try {
        OxTrace(OxFormat("{0}:{1}: {2}: {3}")
                    .Arg(place.file_name())
                    .Arg((int)place.line())
                    .Arg(place.function_name())
                    .Arg(exception ? exception->message : "unknown exception"));
    } catch (const OxException&) { // no memory for the report
    }
}
#endif
