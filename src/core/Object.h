#pragma once

#include "core/String.h"

#include <cstddef>
#include <cxxabi.h>
#include <source_location>

// Root of every polymorphic class of the library.
class OxObject {
public:
    virtual ~OxObject() = default;
};

// The one exception type of the library, thrown by value. Codes: see the enumeration.
class OxException {
public:
    enum Code {
        General = 0,
        NotImplemented = 1,
        InvalidSeekOrigin = 2,
        InvalidData = 256,
        CannotOpen = 257,
        NotOpen = 258,
        Network = 512,
        HTTPReply = 513,
        Drawing = 768,
    };

    OxException(const OxString& caption, const OxString& message, int code = General)
        : caption(caption), message(message), code(code)
    {
    }
    explicit OxException(const OxString& message, int code = General) : OxException(OxString(), message, code)
    {
    }
    virtual ~OxException() = default;

    OxString caption; // always empty so far
    OxString message; // complete, as a user may see it
    int code;
};

// Plain memory whose failures are reported as OxException.
void* OxAllocate(size_t size);
void* OxReallocate(void* pointer, size_t size); // size 0 frees and returns null
void OxFree(void* pointer);

// What libraries of this family share when one loads another.
struct OxMemoryFunctions {
    void* (*allocate)(size_t) = OxAllocate;
    void (*free)(void*) = OxFree;
    void* (*reallocate)(void*, size_t) = OxReallocate;
    void (*unused[2])() = {[] {}, [] {}};
};

OxMemoryFunctions& OxGetMemoryFunctions();

// Receives one line for each trapped fault; callable from any thread. Debug builds write it to standard
// error.
void OxTrace(const OxString& text);
void OxTraceException(const std::source_location& place, const OxException* exception = nullptr);

// Runs the body of a function that is entered from outside (a host, a window, a timer, a thread):
// exceptions are traced and dropped, and `neutral` is returned for them. The unwinding of a cancelled
// thread passes.
template <class Result, class Body>
Result OxGuard(Result neutral, Body&& body, std::source_location place = std::source_location::current())
{
    try {
        return body();
    } catch (abi::__forced_unwind&) {
        throw;
    } catch (const OxException& exception) {
        OxTraceException(place, &exception);
    } catch (...) {
        OxTraceException(place);
    }
    return neutral;
}

template <class Body>
void OxGuard(Body&& body, std::source_location place = std::source_location::current())
{
    OxGuard(
        0,
        [&] {
            body();
            return 0;
        },
        place);
}
