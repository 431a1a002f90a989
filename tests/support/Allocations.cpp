#include "Allocations.h"

#include <cstddef>

static thread_local int count = 0;

int GetAllocationCount()
{
    return count;
}

// In place of those of the system, which lists, texts and the operator new all end in. The sanitizers have
// their own.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
extern "C" {
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t count, size_t size);
void* __libc_realloc(void* memory, size_t size);
void* __libc_memalign(size_t alignment, size_t size);

void* malloc(size_t size) noexcept
{
    count++;
    return __libc_malloc(size);
}
void* calloc(size_t number, size_t size) noexcept
{
    count++;
    return __libc_calloc(number, size);
}
void* realloc(void* memory, size_t size) noexcept
{
    count++;
    return __libc_realloc(memory, size);
}
void* aligned_alloc(size_t alignment, size_t size) noexcept
{
    count++;
    return __libc_memalign(alignment, size);
}
}
#endif
