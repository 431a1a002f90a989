#pragma once

// What the processor can do, detected when the library is loaded.
extern bool HasSSE, HasSSE2, HasSSE3, HasSSSE3, HasSSE41, HasSSE42, HasAVX, HasAVX2;

void DetectProcessorFeatures();

template <class Body>
[[gnu::target("avx2")]] void OxRunWide(const Body& body)
{
    body();
}

// Runs a body, a lambda marked OX_INLINE, as it is compiled for this processor. The results are the same.
#define OX_INLINE __attribute__((always_inline))
template <class Body>
void OxRunForProcessor(const Body& body)
{
    if (HasAVX2)
        OxRunWide(body);
    else
        body();
}
