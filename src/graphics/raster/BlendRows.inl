// Included once for each processor, with BLEND_TARGET naming the instructions and WideCount the pixels in a
// register. No standard headers in here: their inline functions must not be compiled for another processor.
//
// Pixels are worked on as 16-bit lanes: blue and red in one register, green and alpha in another. A product
// of two bytes fits a lane, so nothing has to be widened or packed.

#define BLEND_INLINE BLEND_TARGET [[gnu::always_inline]] inline
#define BLEND_LAMBDA __attribute__((BLEND_TARGET_NAME always_inline))

template <class T>
BLEND_INLINE T Read(const void* from)
{
    T value;
    __builtin_memcpy(&value, from, sizeof value);
    return value;
}

// The pixels that are worked on together.
template <int count>
struct Whole {
    using Lanes = typename Vector<count>::Lanes;
    using Pixels = typename Vector<count>::Pixels;

    BLEND_INLINE Lanes Load(const OxColor* from) const { return Read<Lanes>(from); }
    BLEND_INLINE void Store(void* to, Lanes pixels) const { __builtin_memcpy(to, &pixels, sizeof pixels); }
    BLEND_INLINE bool IsEmpty(const uint8_t* values) const
    {
        return count == 8 ? Read<uint64_t>(values) == 0 : Read<uint32_t>(values) == 0;
    }
    BLEND_INLINE Pixels LoadBytes(const uint8_t* from) const { return Widen(from, Pixels()); }
};

// One to three pixels. They go through registers: a vector put together in memory would have to wait for it.
struct Part {
    using Lanes = Vector<4>::Lanes;
    using Pixels = Vector<4>::Pixels;
    using Halves = uint64_t __attribute__((vector_size(16)));

    int count;

    BLEND_INLINE Lanes Load(const OxColor* from) const
    {
        Halves pixels{};
        pixels[0] = count == 1 ? Read<uint32_t>(from) : Read<uint64_t>(from);
        if (count == 3)
            pixels[1] = Read<uint32_t>(from + 2);
        return (Lanes)pixels;
    }
    BLEND_INLINE void Store(void* to, Lanes pixels) const
    {
        uint64_t first = ((Halves)pixels)[0], second = ((Halves)pixels)[1];
        __builtin_memcpy(to, &first, count == 1 ? 4 : 8);
        if (count == 3)
            __builtin_memcpy((uint32_t*)to + 2, &second, 4);
    }
    BLEND_INLINE Pixels LoadBytes(const uint8_t* from) const
    {
        return Pixels{from[0], count > 1 ? from[1] : 0u, count > 2 ? from[2] : 0u};
    }
};

// Replaces pixels by change(part, index), which loads them through the part. The last ones may overlap those
// before them, so they are computed first.
template <class Change>
BLEND_INLINE void ReplaceAll(OxColor* to, int count, Change change)
{
    auto replace = [&](auto part, int size) BLEND_LAMBDA {
        auto last = change(part, count - size);
        for (int i = 0; i + size < count; i += size)
            part.Store(to + i, change(part, i));
        part.Store(to + count - size, last);
    };
    if (count >= WideCount)
        replace(Whole<WideCount>(), WideCount);
    else if (count >= 4)
        replace(Whole<4>(), 4);
    else if (count > 0)
        replace(Part{count}, count);
}

template <class Lanes>
BLEND_INLINE Lanes GetBlueRed(Lanes pixels)
{
    return pixels & 255;
}
template <class Lanes>
BLEND_INLINE Lanes GetGreenAlpha(Lanes pixels)
{
    return pixels >> 8;
}
template <class Lanes>
BLEND_INLINE Lanes Join(Lanes blueRed, Lanes greenAlpha) // of which the upper bytes count
{
    return blueRed >> 8 | (greenAlpha & 0xFF00);
}

// Each weight belongs to blue, green and red; alpha stays. So does the whole pixel where `kept` has all bits
// set and the weight is 0.
template <class Lanes, class Pixels>
BLEND_INLINE Lanes Mix(Lanes to, Lanes from, Pixels weights, Pixels kept = Pixels{})
{
    Lanes spread = (Lanes)(weights | weights << 16);
    Lanes greenRest = (Lanes)((256 << 16 | 255) - weights - kept);
    return Join(GetBlueRed(to) * (255 - spread - (Lanes)kept) + GetBlueRed(from) * spread,
                GetGreenAlpha(to) * greenRest + GetGreenAlpha(from) * (Lanes)weights);
}

BLEND_TARGET void BlendColor(OxColor* to, int count, OxColor color, int weight)
{
    uint16_t rest = (uint16_t)(255 - weight);
    uint32_t blueRed = (uint32_t)(color.blue * weight | color.red * weight << 16);
    uint32_t green = (uint32_t)(color.green * weight);
    ReplaceAll(to, count, [=](auto part, int i) BLEND_LAMBDA {
        using Lanes = typename decltype(part)::Lanes;
        using Pixels = typename decltype(part)::Pixels;
        Lanes pixels = part.Load(to + i);
        return Join(GetBlueRed(pixels) * rest + (Lanes)(Pixels{} + blueRed),
                    GetGreenAlpha(pixels) * (Lanes)(Pixels{} + (256u << 16 | rest)) +
                        (Lanes)(Pixels{} + green));
    });
}

BLEND_TARGET void BlendMask(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height,
                            OxColor color)
{
    uint32_t source = Read<uint32_t>(&color);
    uint16_t opacity = color.alpha + 1;
    for (int y = 0; y < height; y++, to += rowLength, coverage += OxMaskRowLength)
        ReplaceAll(to, width, [=](auto part, int i) BLEND_LAMBDA {
            using Lanes = typename decltype(part)::Lanes;
            using Pixels = typename decltype(part)::Pixels;
            Pixels weights = (Pixels)((Lanes)part.LoadBytes(coverage + i) * opacity >> 8);
            return Mix(part.Load(to + i), (Lanes)(Pixels{} + source), weights);
        });
}

// Whole registers, since what isn't covered stays as it is: the pixels behind the width as well.
BLEND_TARGET void BlendGlyph(OxColor* to, int rowLength, const uint8_t* coverage, int width, int height,
                             OxColor color)
{
    using Part = Whole<WideCount>;
    using Lanes = Part::Lanes;
    using Pixels = Part::Pixels;
    Part part;
    decltype(Pixels() < Pixels()) indices; // signed
    for (int i = 0; i < WideCount; i++)
        indices[i] = i;
    Lanes source = (Lanes)(Pixels{} + Read<uint32_t>(&color));
    uint16_t opacity = color.alpha + 1;
    for (int x = 0; x < width; x += WideCount) {
        Pixels visible = (Pixels)(indices < width - x) & 255;
        OxColor* pixels = to + x;
        const uint8_t* values = coverage + x;
        for (int y = 0; y < height; y++, pixels += rowLength, values += OxMaskRowLength) {
            if (part.IsEmpty(values))
                continue;
            Pixels covered = part.LoadBytes(values) & visible;
            Pixels weights = (Pixels)((Lanes)covered * opacity >> 8);
            part.Store(pixels, Mix(part.Load(pixels), source, weights, (Pixels)(covered == 0)));
        }
    }
}

// Pixels of images are mostly transparent or opaque. True when all of these are; `opaque` then has the bits
// of the latter set.
template <class Pixels>
BLEND_INLINE bool AreAllOrNothing(Pixels source, Pixels& opaque)
{
    constexpr uint32_t AlphaBits = 0xFF000000;
    opaque = (Pixels)((decltype(source < source))source >> 31);
    return IsZero((source ^ opaque) & AlphaBits);
}

template <bool isSolid>
BLEND_TARGET void BlendImage(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    ReplaceAll(to, count, [=](auto part, int i) BLEND_LAMBDA {
        using Lanes = typename decltype(part)::Lanes;
        using Pixels = typename decltype(part)::Pixels;
        Pixels source = (Pixels)part.Load(from + i), pixels = (Pixels)part.Load(to + i), opaque;
        if (isSolid && AreAllOrNothing(source, opaque)) {
            opaque &= 0xFFFFFF; // x * 255 >> 8 is x - 1, or 0
            return (Lanes)SubtractBytes((source & opaque) | (pixels & ~opaque), Pixels{} + 0x010101);
        }
        Pixels alpha = source >> 24;
        if (!isSolid)
            alpha = (Pixels)((Lanes)(alpha + 1) * opacity >> 8);
        return Mix((Lanes)pixels, (Lanes)source, alpha);
    });
}

// Weights run to 256 here: an opaque source replaces the target, a transparent one leaves it.
template <bool isSolid>
BLEND_TARGET void BlendPremultiplied(OxColor* to, const OxColor* from, int count, uint8_t opacity)
{
    uint16_t scale = opacity + (opacity >> 7);
    ReplaceAll(to, count, [=](auto part, int i) BLEND_LAMBDA {
        using Lanes = typename decltype(part)::Lanes;
        using Pixels = typename decltype(part)::Pixels;
        Lanes source = part.Load(from + i), pixels = part.Load(to + i);
        Pixels opaque;
        if (isSolid && AreAllOrNothing((Pixels)source, opaque))
            return (Lanes)((Pixels)source | ((Pixels)pixels & ~opaque));
        if (!isSolid && IsZero((Pixels)source & 0xFF000000))
            return pixels;
        Lanes blueRed = isSolid ? source << 8 : GetBlueRed(source) * scale & 0xFF00;
        Lanes greenAlpha = isSolid ? source & 0xFF00 : GetGreenAlpha(source) * scale & 0xFF00;
        Pixels alpha = (Pixels)greenAlpha >> 24;
        Lanes rest = 255 - (Lanes)(alpha | alpha << 16);
        rest += rest >> 7;
        return Join(blueRed + GetBlueRed(pixels) * rest + 128,
                    greenAlpha + GetGreenAlpha(pixels) * rest + 128);
    });
}

#undef BLEND_INLINE
#undef BLEND_LAMBDA
