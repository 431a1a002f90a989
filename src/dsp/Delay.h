#pragma once

#include "core/List.h"
#include "dsp/ChannelBuffers.h"
#include "dsp/Vectors.h"

#include <algorithm>

namespace OxAudioFilters {
// Ring of the last `Length` samples.
template <class T>
class Delay : public OxObject {
public:
    // Makes room, so that no length up to this one allocates later.
    void Reserve(int length) { samples.EnsureCapacity(length); }

    // At least 1. The samples inside are stretched to the new length. False when it is the length already.
    bool SetLength(int length);
    void Silence() { std::fill_n(samples.GetData(), length, T()); }
    void Release(); // length 0, and no memory

    // Each output is the input of `Length` samples ago. Input and output may be the same array.
    void Process(const T* input, T* output, int n);
    void ProcessInPlace(T* values, int n);

    void Read(T* out, int n) const; // the oldest samples, which stay; n <= Length
    void Write(const T* source, int n);

    // The value between samples, by a cubic through the four around it. The index counts from the start of
    // the ring's memory and wraps; the fraction is 0..1.
    float ReadCubic(int index, float fraction) const;
    void ReadCubic(int index, float fraction, float* out, int n) const; // n neighbours in a row

    int GetLength() const { return length; }
    int GetPosition() const { return position; }

private:
    void Unroll(); // the oldest sample comes first
    template <class Exchange>
    void Walk(int n, Exchange exchange);
    static T Interpolate(T y0, T y1, T y2, T y3, float t);

    OxList<T> samples; // `length` of them or more
    int length = 0;
    int position = 0; // the oldest sample, overwritten next
};

template <class T>
bool Delay<T>::SetLength(int newLength)
{
    newLength = std::max(newLength, 1);
    if (newLength == length)
        return false;
    Unroll();
    if (samples.GetCount() < newLength)
        samples.Resize(newLength);
    ResampleLinear(samples.GetData(), length, newLength);
    length = newLength;
    return true;
}

template <class T>
void Delay<T>::Release()
{
    samples.Clear();
    length = position = 0;
}

template <class T>
void Delay<T>::Unroll()
{
    std::rotate(samples.begin(), samples.begin() + position, samples.begin() + length);
    position = 0;
}

// Calls exchange(ring, done, count) for each stretch of the ring that lies in one piece.
template <class T>
template <class Exchange>
void Delay<T>::Walk(int n, Exchange exchange)
{
    for (int done = 0; done < n && length > 0;) {
        int run = std::min(n - done, length - position);
        exchange(samples.GetData() + position, done, run);
        position = position + run == length ? 0 : position + run;
        done += run;
    }
}

template <class T>
void Delay<T>::Process(const T* input, T* output, int n)
{
    if (input == output)
        return ProcessInPlace(output, n);
    Walk(n, [=](T* ring, int done, int count) {
        std::copy_n(ring, count, output + done);
        std::copy_n(input + done, count, ring);
    });
}

template <class T>
void Delay<T>::ProcessInPlace(T* values, int n)
{
    Walk(n, [=](T* ring, int done, int count) { std::swap_ranges(ring, ring + count, values + done); });
}

template <class T>
void Delay<T>::Read(T* out, int n) const
{
    int run = std::min(n, length - position);
    std::copy_n(samples.GetData() + position, run, out);
    std::copy_n(samples.GetData(), n - run, out + run);
}

template <class T>
void Delay<T>::Write(const T* source, int n)
{
    Walk(n, [=](T* ring, int done, int count) { std::copy_n(source + done, count, ring); });
}

template <class T>
float Delay<T>::ReadCubic(int index, float t) const
{
    int i = index < length ? index : index - length;
    if (i >= length)
        i %= length;
    const T* x = samples.GetData();
    T y0 = x[i ? i - 1 : length - 1], y1 = x[i], y2, y3;
    if (i + 2 < length) {
        y2 = x[i + 1], y3 = x[i + 2];
    } else {
        y2 = x[(i + 1) % length], y3 = x[(i + 2) % length];
    }
    return Interpolate(y0, y1, y2, y3, t);
}

template <class T>
void Delay<T>::ReadCubic(int index, float t, float* out, int n) const
{
    for (int done = 0; done < n;) {
        int i = (index + done) % length;
        if (i == 0 || i + 2 >= length) {
            out[done++] = ReadCubic(i, t);
            continue;
        }
        int run = std::min(n - done, length - 2 - i);
        const T* x = samples.GetData() + i;
        for (int k = 0; k < run; k++)
            out[done + k] = Interpolate(x[k - 1], x[k], x[k + 1], x[k + 2], t);
        done += run;
    }
}

template <class T>
T Delay<T>::Interpolate(T y0, T y1, T y2, T y3, float t)
{
    T c1 = (y2 - y0) / 2, c2 = 2 * y2 + y0 - (5 * y1 + y3) / 2, c3 = (y3 + 3 * (y1 - y2) - y0) / 2;
    return y1 + t * (c1 + t * (c2 + t * c3));
}
} // namespace OxAudioFilters
