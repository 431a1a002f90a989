#pragma once

// Operations on whole channels. Outputs may be the inputs themselves.

// Gains start at `gain` and grow by `step` with each sample.
void ApplyGainRamp(float* out, const float* source, int n, float gain, float step);
void AddWithGainRamp(float* out, const float* source, int n, float gain, float step);

void EncodeMidSide(float* mid, float* side, const float* left, const float* right, int n);
void DecodeMidSide(float* left, float* right, const float* mid, const float* side, int n);

void CopyFinite(float* out, const float* source, int n); // silence for what is no number or beyond 120 dB

void DeinterleaveStereo(float* left, float* right, const float* interleaved, int totalCount);

// Stretches or shrinks a table in place; the first and last entries stay. The memory must hold both sizes.
void ResampleLinear(float* values, int oldCount, int newCount);
