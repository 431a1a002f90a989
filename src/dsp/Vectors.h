#pragma once

#include "dsp/VectorKernels.h"

#include <cstring>

// The vector operations that the system uses, in place or between arrays. A count below 1 does nothing.

inline void OxClipVector(float* values, int n, float low, float high)
{
    ClipVectorSSE(values, n, low, high);
}
inline void OxMultiplyVectors(float* out, const float* a, const float* b, int n)
{
    MultiplyVectorsSSE(out, a, b, n);
}
inline void ScaleVector(float* values, int n, float c)
{
    ScaleVectorSSE(values, n, c);
}
inline void ScaleVectorTo(float* out, const float* source, int n, float c)
{
    ScaleVectorToSSE(out, source, n, c);
}
inline void MultiplyAddVector(float* out, const float* source, int n, float c)
{
    MultiplyAddVectorSSE(out, source, n, c);
}
inline void MixVectors(float* out, const float* a, float ca, const float* b, float cb, int n)
{
    MixVectorsSSE(out, a, ca, b, cb, n);
}
inline void SquareVector(float* out, const float* source, int n)
{
    MultiplyVectorsSSE(out, source, source, n);
}
inline void ConvertInt16ToFloat(float* out, const int16_t* source, int n, float scale)
{
    Int16ToFloatSSE(out, source, n, scale);
}
inline void ConvertInt32ToFloat(float* out, const int32_t* source, int n, float scale)
{
    Int32ToFloatSSE(out, source, n, scale);
}
inline void CopyVector(float* out, const float* source, int n)
{
    if (n > 0)
        memmove(out, source, n * sizeof(float));
}
inline void ZeroVector(float* values, int n)
{
    if (n > 0)
        memset(values, 0, n * sizeof(float));
}

void SqrtVector(float* values, int n);
void ExpVector(float* values,
               int n); // accurate to 2 units of the last place; saturates instead of overflowing

// Leads low..high to 0..1, where the rest is cut off. A range without extent separates what is above it.
void OxNormalizeVector(float* out, const float* source, int n, float low, float high);

float OxPeakOfVector(const float* values, int n); // greatest magnitude; 0 without values
float SumOfVector(const float* values, int n);
void MinMaxOfVector(const float* values, int n, float* min, float* max); // both 0 without values
