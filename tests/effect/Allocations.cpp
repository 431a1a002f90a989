/*
 * Replaces the global operators new and delete to count the allocations of the calling thread.
 */
#include "Allocations.h"

#include <cstddef>
#include <cstdlib>
#include <new>

// It never goes down, so compare two readings.
static thread_local int count = 0;

int GetAllocationCount()
{
    return count;
}

void* operator new(size_t size, std::align_val_t alignment)
{
    count++;
    size_t unit = size_t(alignment);
    // The size is rounded up to a multiple of the alignment, as aligned_alloc expects: 20 bytes at
    // 16 become 32.
    if (void* memory = std::aligned_alloc(unit, (size + unit - 1) / unit * unit))
        return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size)
{
    return operator new(size, std::align_val_t(alignof(std::max_align_t)));
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept
{
    std::free(memory);
}
