#pragma once

// What the processor can do. False until the library, when it is loaded, has detected it.
extern bool HasSSE, HasSSE2, HasSSE3, HasSSSE3, HasSSE41, HasSSE42, HasAVX;

void DetectProcessorFeatures();
