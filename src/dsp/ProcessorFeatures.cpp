/*
 * Asks the processor for its vector instruction sets from a static initialiser and keeps the
 * answers in global flags; initialisers of other units that run earlier still see false.
 */
#include "dsp/ProcessorFeatures.h"

bool HasSSE, HasSSE2, HasSSE3, HasSSSE3, HasSSE41, HasSSE42, HasAVX, HasAVX2;

void DetectProcessorFeatures()
{
    // Static initialisers may run before the runtime's own detection, so it is started here ahead
    // of the queries.
    __builtin_cpu_init();
    HasSSE = __builtin_cpu_supports("sse");
    HasSSE2 = __builtin_cpu_supports("sse2");
    HasSSE3 = __builtin_cpu_supports("sse3");
    HasSSSE3 = __builtin_cpu_supports("ssse3");
    HasSSE41 = __builtin_cpu_supports("sse4.1");
    HasSSE42 = __builtin_cpu_supports("sse4.2");
    HasAVX = __builtin_cpu_supports("avx");
    HasAVX2 = __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma");
}

// Loops choose their instructions by these, whoever starts the library.
[[maybe_unused]] static const bool detected = (DetectProcessorFeatures(), true);
