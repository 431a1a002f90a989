#pragma once

// What the processor can do, detected when the library is loaded.
extern bool HasSSE, HasSSE2, HasSSE3, HasSSSE3, HasSSE41, HasSSE42, HasAVX, HasAVX2;

void DetectProcessorFeatures();
