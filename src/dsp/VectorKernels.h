#pragma once

#include <cstdint>

// Loops over plain arrays, at any alignment, compiled to the instructions that every 64-bit processor has.
// An array written to may be one of those read, element by element. Counts below 1 do nothing.
// Vectors.h names those that most callers want.

// Reductions; the four of the greatest and least need at least one element.
void MaxVectorSSE(const float* source, int n, float* result);
void MinVectorSSE(const float* source, int n, float* result);
void MinMaxVectorSSE(const float* source, int n, float* min, float* max);
void MaxAbsVectorSSE(const float* source, int n, float* result);
void SumVectorSSE(const float* source, int n, float* result);
void SumAbsVectorSSE(const float* source, int n, float* result);
void SumOfSquaresSSE(const float* source, int n, float* result);
void DotProductSSE(const float* a, const float* b, int n, float* result);

// In place
void AddConstantSSE(float* values, int n, float c);
void AddVectorSSE(float* values, const float* source, int n);
void SubtractVectorSSE(float* values, const float* source, int n);
void ScaleVectorSSE(float* values, int n, float c);
void ClipVectorSSE(float* values, int n, float low, float high);                  // NaN becomes `low`
void DecayingMaxSSE(float* values, const float* source, int n, float a, float b); // max(value a + b, source)

// Products: plain ones store, `Add` and `Accumulate` add; those with a 2 do so to two arrays.
void ScaleVectorToSSE(float* out, const float* source, int n, float c);
void ScaleVectorTo2SSE(float* out1, float* out2, const float* source, int n, float c);
void MultiplyAddVectorSSE(float* out, const float* source, int n, float c);
void MultiplyAddVector2SSE(float* out1, float* out2, const float* source, int n, float c);
void MultiplyVectorsSSE(float* out, const float* a, const float* b, int n);
void MultiplyVectorsScaledSSE(float* out, const float* a, const float* b, int n, float c);
void MultiplyVectorsScaled2SSE(float* out1, float* out2, const float* a, const float* b, int n, float c);
void MultiplyAccumulateSSE(float* out, const float* a, const float* b, int n);
void MultiplyAccumulateScaledSSE(float* out, const float* a, const float* b, int n, float c);
void MultiplyAccumulateScaled2SSE(float* out1, float* out2, const float* a, const float* b, int n, float c);
void MixVectorsSSE(float* out, const float* a, float ca, const float* b, float cb, int n);

// Two signals through a matrix: out1 = a m11 + b m12, out2 = a m21 + b m22; `Gain` scales a and b by g first.
void MatrixMix2SSE(float* out1, float* out2, const float* a, const float* b, int n, float m11, float m12,
                   float m21, float m22);
void MatrixMix2GainSSE(float* out1, float* out2, const float* a, const float* b, const float* g, int n,
                       float m11, float m12, float m21, float m22);
void MatrixMixAdd2SSE(float* out1, float* out2, const float* a, const float* b, int n, float m11, float m12,
                      float m21, float m22);
void MatrixMixAdd2GainSSE(float* out1, float* out2, const float* a, const float* b, const float* g, int n,
                          float m11, float m12, float m21, float m22);

// Pairs of a real and an imaginary part; n counts pairs.
void ComplexMultiplySSE(float* out, const float* a, const float* b, int n);
void ComplexMultiplyAddSSE(float* out, const float* a, const float* b, int n);
void ComplexMagnitudeSSE(float* out, const float* source, int n);

// Integers. Floats are scaled, then rounded to the nearest; 16-bit results keep the low bits of larger
// numbers.
void Int16ToFloatSSE(float* out, const int16_t* source, int n, float scale);
void Int32ToFloatSSE(float* out, const int32_t* source, int n, float scale);
void FloatToInt16SSE(int16_t* out, const float* source, int n, float scale);
void FloatToInt32SSE(int32_t* out, const float* source, int n, float scale);
void FloatToInt16ClampedSSE(int16_t* out, const float* source, int n, float scale, float low, float high);
void FloatToInt32ClampedSSE(int32_t* out, const float* source, int n, float scale, float low, float high);

// Interpolated reading at position, position + step, ... The table must reach from -1 to maxIndex + 2.
// Entries of 16 bits are scaled by 2^-15. The caller's position stays as it is.
void ReadCubicFloatSSE(const double* position, const double* step, int n, const float* table, float* out,
                       int maxIndex);
void ReadCubicInt16SSE(const double* position, const double* step, int n, const int16_t* table, float* out,
                       int maxIndex);
void ReadLinearInt16SSE(const double* position, const double* step, int n, const int16_t* table, float* out,
                        int maxIndex);

// One second-order section with the coefficients b0, b2, -a2, b1, -a1 over x[n-2], y[n-2], x[n-1], y[n-1].
// 1e-15 is added to each output inside the recursion.
void BiquadFloatSSE(const float* coefficients, float* state, const float* source, float* out, int n);
void BiquadDoubleSSE(const double* coefficients, double* state, const float* source, float* out, int n);
void BiquadDoubleIOSSE(const double* coefficients, double* state, const double* source, double* out, int n);

// A polynomial of 3 to 5 coefficients, highest power first, at position, position + step, ...
template <int Count, class T>
void OxPolynomialRampSSE(const double* coefficients, T* out, const double* position, const double* step,
                         int n);

// The quadratic of u = p[0] + p[3] sqrt(max(0, p[1] + p[2] x)).
template <class T>
void OxPolynomialRampSSE(const double* coefficients, const double* p, T* out, const double* position,
                         const double* step, int n);
