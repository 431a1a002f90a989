// Included once for each processor, with FFT_TARGET naming the instructions and WideLanes the widest
// registers. No standard headers in here: their inline functions must not be compiled for another processor.
//
// A real transform is a complex one of half the size, of pairs of neighbours. That one works in passes of
// radix 4 between two buffers, each with its real parts first, and leaves everything in order.

#define FFT_INLINE FFT_TARGET [[gnu::always_inline]] inline

template <class T>
FFT_INLINE T Load(const float* source)
{
    T value;
    __builtin_memcpy(&value, source, sizeof(value));
    return value;
}

template <class T>
FFT_INLINE void Store(float* out, const T& value)
{
    __builtin_memcpy(out, &value, sizeof(value));
}

template <class T>
struct Complex {
    T re, im;

    FFT_INLINE Complex operator+(const Complex& b) const { return {re + b.re, im + b.im}; }
    FFT_INLINE Complex operator-(const Complex& b) const { return {re - b.re, im - b.im}; }
    template <class Factor>
    FFT_INLINE Complex operator*(const Complex<Factor>& b) const
    {
        return {re * b.re - im * b.im, re * b.im + im * b.re};
    }
    FFT_INLINE Complex Conjugate() const { return {re, -im}; }
    FFT_INLINE Complex TimesI() const { return {-im, re}; }
};

// Combines the elements of four quarters. The factors are w, w^2 and w^3.
template <class Factor, class T>
FFT_INLINE void Combine(Complex<T>* x, const float* factors)
{
    Complex<Factor> w[3];
    __builtin_memcpy(&w, factors, sizeof(w));
    Complex<T> even = x[0] + x[2], evenDifference = x[0] - x[2];
    Complex<T> odd = x[1] + x[3], oddDifference = (x[1] - x[3]).TimesI();
    x[0] = even + odd;
    x[1] = (evenDifference - oddDifference) * w[0];
    x[2] = (even - odd) * w[1];
    x[3] = (evenDifference + oddDifference) * w[2];
}

// Turns the four results of four positions into neighbours.
FFT_INLINE void Transpose(Lanes4& a, Lanes4& b, Lanes4& c, Lanes4& d)
{
    Lanes4 ab = __builtin_shufflevector(a, b, 0, 4, 1, 5), ab2 = __builtin_shufflevector(a, b, 2, 6, 3, 7);
    Lanes4 cd = __builtin_shufflevector(c, d, 0, 4, 1, 5), cd2 = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    a = __builtin_shufflevector(ab, cd, 0, 1, 4, 5), b = __builtin_shufflevector(ab, cd, 2, 3, 6, 7);
    c = __builtin_shufflevector(ab2, cd2, 0, 1, 4, 5), d = __builtin_shufflevector(ab2, cd2, 2, 3, 6, 7);
}

FFT_INLINE Complex<Lanes4> LoadPairs(const float* source)
{
    Lanes4 a = Load<Lanes4>(source), b = Load<Lanes4>(source + 4);
    return {__builtin_shufflevector(a, b, 0, 2, 4, 6), __builtin_shufflevector(a, b, 1, 3, 5, 7)};
}

FFT_INLINE void StorePairs(float* out, const Complex<Lanes4>& x)
{
    Store(out, __builtin_shufflevector(x.re, x.im, 0, 4, 1, 5));
    Store(out + 4, __builtin_shufflevector(x.re, x.im, 2, 6, 3, 7));
}

FFT_INLINE Complex<Lanes4> Reverse(const Complex<Lanes4>& x)
{
    return {__builtin_shufflevector(x.re, x.re, 3, 2, 1, 0), __builtin_shufflevector(x.im, x.im, 3, 2, 1, 0)};
}

FFT_INLINE void StorePairs(float* out, const Complex<Lanes8>& x)
{
    Lanes8 a = __builtin_shufflevector(x.re, x.im, 0, 8, 1, 9, 4, 12, 5, 13);
    Lanes8 b = __builtin_shufflevector(x.re, x.im, 2, 10, 3, 11, 6, 14, 7, 15);
    Store(out, __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11));
    Store(out + 8, __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15));
}

FFT_INLINE Complex<Lanes8> Reverse(const Complex<Lanes8>& x)
{
    return {__builtin_shufflevector(x.re, x.re, 7, 6, 5, 4, 3, 2, 1, 0),
            __builtin_shufflevector(x.im, x.im, 7, 6, 5, 4, 3, 2, 1, 0)};
}

FFT_TARGET void FirstPass(int half, const float* pairs, float* out, const float* twiddles)
{
    for (int p = 0; p < half / 4; p += 4, twiddles += 24) {
        Complex<Lanes4> x[4];
#pragma GCC unroll 4
        for (int k = 0; k < 4; k++)
            x[k] = LoadPairs(pairs + 2 * (p + k * (half / 4)));
        Combine<Lanes4>(x, twiddles);
        Transpose(x[0].re, x[1].re, x[2].re, x[3].re);
        Transpose(x[0].im, x[1].im, x[2].im, x[3].im);
#pragma GCC unroll 4
        for (int k = 0; k < 4; k++) {
            Store(out + 4 * (p + k), x[k].re);
            Store(out + half + 4 * (p + k), x[k].im);
        }
    }
}

// `stride` transforms of `size` elements lie side by side.
template <class T>
FFT_TARGET void Pass(int half, int size, int stride, const float* source, float* out, const float* twiddles)
{
    constexpr int Width = sizeof(T) / sizeof(float);
    for (int p = 0; p < size / 4; p++, twiddles += 6)
        for (int q = 0; q < stride; q += Width) {
            Complex<T> x[4];
#pragma GCC unroll 4
            for (int k = 0; k < 4; k++) {
                const float* from = source + q + stride * (p + k * (size / 4));
                x[k] = {Load<T>(from), Load<T>(from + half)};
            }
            Combine<float>(x, twiddles);
#pragma GCC unroll 4
            for (int k = 0; k < 4; k++) {
                float* to = out + q + stride * (4 * p + k);
                Store(to, x[k].re);
                Store(to + half, x[k].im);
            }
        }
}

template <class T>
FFT_TARGET void PassOfTwo(int half, const float* source, float* out)
{
    constexpr int Width = sizeof(T) / sizeof(float);
    for (int part = 0; part < 2 * half; part += half)
        for (int q = part; q < part + half / 2; q += Width) {
            T a = Load<T>(source + q), b = Load<T>(source + q + half / 2);
            Store(out + q, a + b);
            Store(out + q + half / 2, a - b);
        }
}

// Leaves the result in `work`, or behind it in its second half; returns where.
FFT_TARGET const float* TransformPairs(int half, const float* pairs, float* work, const float* twiddles)
{
    float *source = work, *out = work + 2 * half;
    FirstPass(half, pairs, source, twiddles);
    twiddles += half / 4 * 6;
    int size = half / 4, stride = 4;
    for (; size >= 4; size /= 4, stride *= 4) {
        (stride == 4 ? Pass<Lanes4> : Pass<WideLanes>)(half, size, stride, source, out, twiddles);
        twiddles += size / 4 * 6;
        float* next = source;
        source = out;
        out = next;
    }
    if (size == 1)
        return source;
    PassOfTwo<WideLanes>(half, source, out);
    return out;
}

// The spectra of the even and the odd samples lie in the symmetric and antisymmetric parts of the pairs'
// spectrum. Bin k and bin half - k are made of the same values.
template <class T>
FFT_INLINE void Separate(Complex<T>& x, Complex<T>& mirrored, const Complex<T>& turn)
{
    Complex<T> even = (x + mirrored.Conjugate()) * Complex<float>{0.5f, 0};
    Complex<T> odd = (x - mirrored.Conjugate()) * Complex<float>{0, -0.5f} * turn.Conjugate();
    x = even + odd;
    mirrored = (even - odd).Conjugate();
}

// The way back, at twice the scale.
template <class T>
FFT_INLINE void Merge(Complex<T>& x, Complex<T>& mirrored, const Complex<T>& turn)
{
    Complex<T> even = x + mirrored.Conjugate();
    Complex<T> odd = ((x - mirrored.Conjugate()) * turn).TimesI();
    x = even + odd;
    mirrored = (even - odd).Conjugate();
}

// From bin k on, as many as fill registers; returns the next one.
template <class T>
FFT_INLINE int SeparateBins(int k, int half, const float* z, const float* cosines, float* data)
{
    constexpr int Width = sizeof(T) / sizeof(float);
    for (const float* sines = cosines + half / 2; k + Width <= half / 2; k += Width) {
        int m = half - k - Width + 1;
        Complex<T> x = {Load<T>(z + k), Load<T>(z + half + k)};
        Complex<T> mirrored = Reverse(Complex<T>{Load<T>(z + m), Load<T>(z + half + m)});
        Separate(x, mirrored, {Load<T>(cosines + k), Load<T>(sines + k)});
        StorePairs(data + 2 * k, x);
        StorePairs(data + 2 * m, Reverse(mirrored));
    }
    return k;
}

FFT_TARGET void Forward(const Tables& tables, float* data)
{
    int half = tables.half;
    const float* z = TransformPairs(half, data, tables.work, tables.twiddles);
    data[0] = z[0] + z[half];
    data[1] = z[0] - z[half];
    data[half] = z[half / 2];
    data[half + 1] = -z[half + half / 2];
    const float *cosines = tables.turns, *sines = cosines + half / 2;
    int k = SeparateBins<WideLanes>(1, half, z, cosines, data);
    k = SeparateBins<Lanes4>(k, half, z, cosines, data);
    for (; k < half / 2; k++) {
        int m = half - k;
        Complex<float> x = {z[k], z[half + k]}, mirrored = {z[m], z[half + m]};
        Separate(x, mirrored, {cosines[k], sines[k]});
        Store(data + 2 * k, x);
        Store(data + 2 * m, mirrored);
    }
}

// The inverse of pairs is the forward transform with real and imaginary parts exchanged on both sides.
FFT_TARGET void Inverse(const Tables& tables, float* data, float scale)
{
    int half = tables.half;
    const float *cosines = tables.turns, *sines = cosines + half / 2;
    float sum = data[0] + data[1], difference = data[0] - data[1];
    data[0] = difference;
    data[1] = sum;
    float middle = 2 * data[half];
    data[half] = -2 * data[half + 1];
    data[half + 1] = middle;
    int k = 1;
    for (; k + 4 <= half / 2; k += 4) {
        int m = half - k - 3;
        Complex<Lanes4> x = LoadPairs(data + 2 * k), mirrored = Reverse(LoadPairs(data + 2 * m));
        Merge(x, mirrored, {Load<Lanes4>(cosines + k), Load<Lanes4>(sines + k)});
        mirrored = Reverse(mirrored);
        StorePairs(data + 2 * k, {x.im, x.re});
        StorePairs(data + 2 * m, {mirrored.im, mirrored.re});
    }
    for (; k < half / 2; k++) {
        int m = half - k;
        Complex<float> x = {data[2 * k], data[2 * k + 1]}, mirrored = {data[2 * m], data[2 * m + 1]};
        Merge(x, mirrored, {cosines[k], sines[k]});
        Store(data + 2 * k, Complex<float>{x.im, x.re});
        Store(data + 2 * m, Complex<float>{mirrored.im, mirrored.re});
    }
    const float* z = TransformPairs(half, data, tables.work, tables.twiddles);
    for (int i = 0; i < half; i += 4)
        StorePairs(data + 2 * i, {Load<Lanes4>(z + half + i) * scale, Load<Lanes4>(z + i) * scale});
}

#undef FFT_INLINE
