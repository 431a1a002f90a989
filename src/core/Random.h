#pragma once

#include <atomic>
#include <cstdint>

// The pseudo-random sequence of the system: x = x * 214013 + 2531011, of which bits 16 and up are used.
class OxRandomState {
public:
    explicit OxRandomState(uint32_t seed = 0) : state(seed) {}
    uint32_t Next() // 16 bits
    {
        std::atomic_ref<uint32_t> shared(state); // the one of the process is drawn from by any thread
        uint32_t next = shared.load(std::memory_order_relaxed) * 214013u + 2531011u;
        shared.store(next, std::memory_order_relaxed);
        return next >> 16;
    }
    uint32_t GetState() const { return state; }

private:
    uint32_t state;
};

OxRandomState& OxGetRandom(); // one for the process, seeded by the clock when the library is loaded
double OxRandom01();          // drawn from it, both ends included

// Its 64-bit relative, whose whole state is the value drawn.
class OxRandomState64 {
public:
    explicit OxRandomState64(uint64_t seed = 0) : state((seed + 1) * (seed * 0xABCDEF12u)) {}
    uint64_t Next()
    {
        std::atomic_ref<uint64_t> shared(state);
        uint64_t next = shared.load(std::memory_order_relaxed) * 214013u + 2531011u;
        shared.store(next, std::memory_order_relaxed);
        return next;
    }

private:
    uint64_t state;
};

OxRandomState64& OxGetRandom64(); // one for the process, seeded by the local date and time
