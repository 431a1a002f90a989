/*
 * Reads and writes PNG images through libpng, with a stream as source or target. Reader and Writer
 * each own one pair of libpng structs and free it in their destructors. An error inside libpng
 * jumps back to the setjmp of the method at work, which returns false, and the bitmap's methods
 * turn that into an exception. Loading must go in order: header, checks of the size, palette,
 * allocation, rows, because the header decides what kind of bitmap is made.
 */
#include "core/Format.h"
#include "core/StdFileStream.h"
#include "graphics/Bitmap.h"

#include <png.h>

// The library leaves its functions by jumps, which skip destructors: whatever it calls, and the functions
// that set the target of a jump, hold nothing that has one. Exceptions mustn't cross it either.
namespace {
// An error handler of libpng must not return. The 1 makes setjmp return a second time, now with a
// nonzero value, so the method that called it takes its failure branch.
void JumpOut(png_structp png, png_const_charp)
{
    png_longjmp(png, 1);
}

void Ignore(png_structp, png_const_charp) {}

// Runs a stream operation for one of the callbacks below. A false result becomes a libpng error,
// and so a jump. png_error is called only once the guard has returned, so the jump never starts
// inside the action.
template <class Action>
void CallStream(png_structp png, const char* error, Action action)
{
    auto* stream = (OxStream*)png_get_io_ptr(png);
    if (!OxGuard(false, [&] { return action(*stream); }))
        png_error(png, error);
}

void ReadStream(png_structp png, png_bytep data, size_t length)
{
    // libpng counts on getting every byte it asked for, so a short read is an error too.
    CallStream(png, "read error",
               [=](OxStream& stream) { return stream.Read(data, (int)length) == (int)length; });
}

void WriteStream(png_structp png, png_bytep data, size_t length)
{
    CallStream(png, "write error", [=](OxStream& stream) { return stream.Write(data, (int)length), true; });
}

void FlushStream(png_structp png)
{
    CallStream(png, "write error", [](OxStream& stream) { return stream.Flush(), true; });
}

void Require(const void* object, const char* error)
{
    if (!object)
        OxThrow(OxException::General, error);
}

void RequireSuccess(bool success)
{
    if (!success)
        OxThrow(OxException::General, "Error loading a PNG file.");
}

struct Reader {
    explicit Reader(OxStream& stream)
        : png(png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, JumpOut, Ignore))
    {
        // A throw here leaves nothing to free: png is null, and the destructor doesn't run for an
        // unfinished object.
        Require(png, "Could not initialize libpng.");
        // May be null. The owner of the Reader checks it after construction, when a throw does run
        // the destructor and frees png.
        info = png_create_info_struct(png);
        png_set_read_fn(png, &stream, ReadStream);
    }
    ~Reader() { png_destroy_read_struct(&png, &info, nullptr); }

    // Asks for bytes of indices, or for pixels in the order of a bitmap.
    bool ReadHeader()
    {
        // Each method sets the target anew, since a jump into a function that has already returned
        // is undefined.
        if (setjmp(png_jmpbuf(png)))
            return false;
        png_read_info(png, info);
        width = (int)png_get_image_width(png, info);
        height = (int)png_get_image_height(png, info);
        // Taken before the conversions below change the length of a row, so it counts bytes as the
        // file holds them. The 64-bit factor keeps the product from overflowing an int.
        fileBytes = (int64_t)png_get_rowbytes(png, info) * height;
        int type = png_get_color_type(png, info);
        // Plain grey is treated as paletted: its values serve as indices into the grey ramp that
        // GetPalette makes.
        isPaletted = type == PNG_COLOR_TYPE_GRAY || type == PNG_COLOR_TYPE_PALETTE;
        png_set_strip_16(png);
        // Grey values must be scaled to fit that ramp, so 15 of a 4-bit file becomes 255. Palette
        // indices must keep their values, and png_set_packing just spreads them to a byte each.
        if (type == PNG_COLOR_TYPE_GRAY)
            png_set_expand_gray_1_2_4_to_8(png);
        png_set_packing(png);
        if (!isPaletted) {
            png_set_gray_to_rgb(png);
            // Gives RGB pixels an opaque fourth byte. Pixels that bring their own alpha keep it.
            png_set_filler(png, 255, PNG_FILLER_AFTER);
            png_set_bgr(png);
        }
        // 1, or 7 for an interlaced file. It has to be asked for before the update below, which
        // applies all the conversions.
        passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
        // ReadRows relies on this match to stay inside the bitmap: a row of 10 pixels must take 10
        // bytes of indices or 40 of colours.
        return png_get_rowbytes(png, info) == (size_t)width * (isPaletted ? 1 : sizeof(OxColor));
    }

    void GetPalette(OxColor* palette)
    {
        png_colorp colors = nullptr;
        png_bytep alphas = nullptr;
        int count = 0, alphaCount = 0;
        // Without a palette in the file, colors stays null and count 0, which selects the grey
        // ramp below.
        png_get_PLTE(png, info, &colors, &count);
        png_get_tRNS(png, info, &alphas, &alphaCount, nullptr);
        if (count > 256)
            OxThrow(OxException::General, "Error loading PNG palette.");
        // Fills all 256 entries, so an index past the end of a short palette gives opaque black.
        for (int i = 0; i < 256; i++)
            palette[i] = colors ? OxColor() : OxColor::FromRGB(i, i, i);
        for (int i = 0; i < count; i++)
            palette[i] = OxColor::FromRGB(colors[i].red, colors[i].green, colors[i].blue,
                                          alphas && i < alphaCount ? alphas[i] : 255);
    }

    bool ReadRows(uint8_t* pixels)
    {
        if (setjmp(png_jmpbuf(png)))
            return false;
        size_t length = png_get_rowbytes(png, info);
        // Each pass of an interlaced image adds pixels to the same rows, so the buffer must keep
        // what earlier passes wrote.
        for (int pass = 0; pass < passes; pass++)
            for (int y = 0; y < height; y++)
                png_read_row(png, pixels + y * length, nullptr);
        return true;
    }

    png_structp png;
    png_infop info = nullptr;
    int width = 0, height = 0, passes = 0;
    int64_t fileBytes = 0; // of the rows, decompressed
    bool isPaletted = false;
};

struct Writer {
    explicit Writer(OxStream& stream)
        : png(png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, JumpOut, Ignore))
    {
        Require(png, "Could not initialize libpng.");
        info = png_create_info_struct(png);
        png_set_write_fn(png, &stream, WriteStream, FlushStream);
    }
    ~Writer() { png_destroy_write_struct(&png, &info); }

    bool Write(const OxBitmap& bitmap)
    {
        if (setjmp(png_jmpbuf(png)))
            return false;
        bool isPaletted = bitmap.IsPaletted();
        png_set_compression_level(png, 9);
        png_set_IHDR(png, info, (unsigned)bitmap.GetWidth(), (unsigned)bitmap.GetHeight(), 8,
                     isPaletted ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                     PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        // Palette and byte order have to be set before png_write_info, which writes out everything
        // that precedes the pixels.
        if (isPaletted)
            SetPalette(bitmap.GetPalette());
        else
            png_set_bgr(png);
        png_write_info(png, info);
        for (int y = 0; y < bitmap.GetHeight(); y++)
            png_write_row(png, isPaletted ? bitmap.GetIndices() + (ptrdiff_t)y * bitmap.GetWidth()
                                          : (const uint8_t*)bitmap.GetRow(y));
        png_write_end(png, info);
        return true;
    }

    // Runs under the setjmp of Write, hence the plain arrays. libpng copies both tables, so they
    // may end with this call. Alphas are written only if some entry isn't opaque.
    void SetPalette(const OxColor* palette)
    {
        png_color colors[256];
        uint8_t alphas[256];
        bool isOpaque = true;
        for (int i = 0; i < 256; i++) {
            colors[i] = {palette[i].red, palette[i].green, palette[i].blue};
            alphas[i] = palette[i].alpha;
            isOpaque &= alphas[i] == 255;
        }
        png_set_PLTE(png, info, colors, 256);
        if (!isOpaque)
            png_set_tRNS(png, info, alphas, 256, nullptr);
    }

    png_structp png;
    png_infop info = nullptr;
};
} // namespace

void OxBitmap::ReadPNG(OxStream& stream, int largest)
{
    Free();
    Reader reader(stream);
    Require(reader.info, "Could not initialize libpng info structure.");
    // The order matters: width and height are still 0 until ReadHeader has succeeded.
    RequireSuccess(reader.ReadHeader() && reader.width <= largest && reader.height <= largest);
    constexpr int BestCompression = 1032; // that the format is capable of
    // Refuses a size that the rest of the stream can't hold, before memory is allocated for it.
    // For example, 16,000,000 bytes of rows need at least 15,503 bytes here.
    RequireSuccess(reader.fileBytes / BestCompression <= stream.GetSize() - stream.GetPosition());
    if (reader.isPaletted) {
        OxColor palette[256];
        reader.GetPalette(palette);
        CreatePalettedSystemBitmap(reader.width, reader.height, palette);
    } else {
        CreateSystemBitmap(reader.width, reader.height, true);
    }
    RequireSuccess(reader.ReadRows(IsPaletted() ? indices : (uint8_t*)colors));
}

void OxBitmap::SavePNG(OxStream& stream) const
{
    if (IsEmpty())
        OxThrow(OxException::General, "Empty image cannot be saved to PNG.");
    Writer writer(stream);
    Require(writer.info, "Could not initialize libpng info structure.");
    RequireSuccess(writer.Write(*this));
}

void OxBitmap::LoadFromFile(const OxString& path, int largest)
{
    OxStdFileStream stream(path, OxStdFileStream::ForReading);
    ReadPNG(stream, largest);
}

void OxBitmap::SaveToFile(const OxString& path) const
{
    // Encoding goes to memory first, so if it throws, the file hasn't been touched yet.
    OxMemoryStream contents;
    SavePNG(contents);
    OxStdFileStream::Save(path, contents);
}
