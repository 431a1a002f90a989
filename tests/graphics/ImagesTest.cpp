/*
 * Feeds image files made in memory to the PNG, TGA and alpha mask readers. The Make functions put
 * a file together as bytes, the Read functions load it and turn an exception into its message, and
 * GetPixels turns the result into text that a failed check can print. Good files must give an
 * empty message and the expected pixels. Damaged ones must give an exact message, so a change of
 * wording in a reader shows up here as well.
 */
#include "core/MemoryStream.h"
#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"

#include <gtest/gtest.h>
#include <png.h>
#include <zlib.h>

namespace {
using Bytes = std::vector<uint8_t>;

// The message when it fails, else an empty text.
template <class Image, class Load>
std::string Read(Image& image, const Bytes& bytes, Load load)
{
    // The reader comes as a pointer to a member, so that bitmaps and masks can share this
    // function. An exception of another type passes through to the test.
    OxMemoryStream stream;
    stream.SetData(bytes.data(), (int)bytes.size());
    try {
        (image.*load)(stream);
    } catch (const OxException& exception) {
        // The characters belong to a temporary, which lives just long enough to be copied into the
        // result.
        return exception.message.ToUTF8().GetChars();
    }
    return "";
}

std::string ReadTGA(OxBitmap& bitmap, const Bytes& bytes)
{
    OxMemoryStream stream;
    stream.SetData(bytes.data(), (int)bytes.size());
    try {
        bitmap.LoadTGA(stream);
    } catch (const OxException& exception) {
        return exception.message.ToUTF8().GetChars();
    }
    return "";
}

// A header for `width` x `height` pixels and what follows it.
Bytes MakeTGA(int type, int width, int height, int depth, int descriptor, const Bytes& rest)
{
    // The 18 bytes of a TGA header, with sizes as low byte before high byte. The fields for an
    // identifier and a palette stay 0, and a test that needs them sets them afterwards.
    Bytes bytes = {0,
                   0,
                   (uint8_t)type,
                   0,
                   0,
                   0,
                   0,
                   0,
                   0,
                   0,
                   0,
                   0,
                   (uint8_t)width,
                   (uint8_t)(width >> 8),
                   (uint8_t)height,
                   (uint8_t)(height >> 8),
                   (uint8_t)depth,
                   (uint8_t)descriptor};
    bytes.insert(bytes.end(), rest.begin(), rest.end());
    return bytes;
}

std::string GetPixels(const OxBitmap& bitmap)
{
    // Paletted bitmaps are compared by the colours their indices lead to, so a palette in another
    // order with matching indices would count as equal. Rows go from top to bottom, and a bitmap
    // without pixels gives an empty text.
    const OxBitmap& colors = bitmap.GetTrueColor();
    std::string text;
    for (int y = 0; y < bitmap.GetHeight(); y++)
        for (int x = 0; x < bitmap.GetWidth(); x++)
            text += (text.empty() ? "" : " ") + std::string(colors.GetRow(y)[x].ToText().ToUTF8().GetChars());
    return text;
}

// Written by the library itself, in forms that bitmaps don't have.
Bytes MakePNG(int type, int depth, bool isInterlaced, int width, int height, const Bytes& rows)
{
    Bytes bytes;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // The library hands over the file in pieces, which are appended to `bytes` through the pointer
    // given here. The vector must therefore stay in place until png_write_end is done.
    png_set_write_fn(
        png, &bytes,
        [](png_structp png, png_bytep data, size_t length) {
            auto& bytes = *(Bytes*)png_get_io_ptr(png);
            bytes.insert(bytes.end(), data, data + length);
        },
        nullptr);
    png_set_IHDR(png, info, width, height, depth, type, isInterlaced, 0, 0);
    png_color colors[4] = {{10, 20, 30}, {40, 50, 60}, {70, 80, 90}, {100, 110, 120}};
    // Transparency for the first two palette entries only; by the PNG standard the remaining ones
    // are opaque.
    uint8_t alphas[2] = {0, 128};
    if (type == PNG_COLOR_TYPE_PALETTE) {
        png_set_PLTE(png, info, colors, 4);
        png_set_tRNS(png, info, alphas, 2, nullptr);
    }
    png_write_info(png, info);
    // The rows are packed without gaps, and a row may be shorter than a byte per pixel: two pixels
    // of 2 bits take one byte. The library knows that length once the header is set.
    std::vector<const uint8_t*> pointers;
    for (int y = 0; y < height; y++)
        pointers.push_back(rows.data() + y * png_get_rowbytes(png, info));
    // Also runs the passes of an interlaced image, picking their pixels out of the complete rows.
    // The cast drops a const, but the rows are only read.
    png_write_image(png, (png_bytepp)pointers.data());
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return bytes;
}
} // namespace

TEST(PNG, KeepsBitmaps)
{
    OxBitmap pixels(19, 7), back;
    // 133 different pixels in an odd width, with alphas from 255 down to 123, so mixed up rows,
    // channels or alphas would show.
    for (int i = 0; i < 19 * 7; i++)
        pixels.GetPixels()[i] = {(uint8_t)i, (uint8_t)(3 * i), (uint8_t)(i * i), (uint8_t)(255 - i)};
    OxColor palette[256];
    // One entry is not quite opaque, and the image must still come back with a palette.
    for (int i = 0; i < 256; i++)
        palette[i] = OxColor::FromRGB(i, 255 - i, 7, i == 9 ? 254 : 255);
    OxBitmap indexed;
    indexed.CreatePalettedSystemBitmap(5, 3, palette);
    for (int i = 0; i < 15; i++)
        indexed.GetIndices()[i] = (uint8_t)(i * 17);
    // `back` is used twice, so the second load also has to replace a true colour bitmap with a
    // paletted one.
    for (const OxBitmap* bitmap : {&pixels, &indexed}) {
        OxMemoryStream stream;
        bitmap->SavePNG(stream);
        // Saving leaves the stream at its end, and loading reads from the current position.
        stream.Seek(0, OxStream::FromStart);
        back.LoadPNG(stream);
        EXPECT_EQ(back.IsPaletted(), bitmap->IsPaletted());
        EXPECT_EQ(GetPixels(back), GetPixels(*bitmap));
    }
    OxMemoryStream stream;
    EXPECT_THROW(OxBitmap().SavePNG(stream), OxException);
}

TEST(PNG, ReadsEveryKind)
{
    // Grey values are widened to the full range: of 4 bits, F becomes FF and 1 becomes 11. Of 16
    // bits the high byte is kept, so {1, 99} gives 01. In the palette case 0x60 holds the bits 01
    // 10, which are entry 1 (40, 50, 60 with alpha 128) and entry 2, opaque.
    struct {
        int type, depth;
        Bytes row; // of two pixels
        const char* expected;
    } const cases[] = {
        {PNG_COLOR_TYPE_GRAY, 1, {0x40}, "000000FF FFFFFFFF"},
        {PNG_COLOR_TYPE_GRAY, 4, {0xF1}, "FFFFFFFF 111111FF"},
        {PNG_COLOR_TYPE_GRAY, 16, {1, 99, 2, 99}, "010101FF 020202FF"},
        {PNG_COLOR_TYPE_GRAY_ALPHA, 8, {1, 2, 3, 4}, "01010102 03030304"},
        {PNG_COLOR_TYPE_PALETTE, 2, {0x60}, "28323C80 46505AFF"},
        {PNG_COLOR_TYPE_RGB, 8, {1, 2, 3, 4, 5, 6}, "010203FF 040506FF"},
        {PNG_COLOR_TYPE_RGB_ALPHA, 16, {1, 0, 2, 0, 3, 0, 4, 0, 5, 0, 6, 0, 7, 0, 8, 0}, "01020304 05060708"},
    };
    for (const auto& c : cases)
        for (bool isInterlaced : {false, true}) {
            // The same row twice makes an image of 2 x 2 pixels, hence the expected text twice.
            Bytes rows = c.row;
            rows.insert(rows.end(), c.row.begin(), c.row.end());
            OxBitmap bitmap;
            EXPECT_EQ(Read(bitmap, MakePNG(c.type, c.depth, isInterlaced, 2, 2, rows), &OxBitmap::LoadPNG),
                      "");
            EXPECT_EQ(GetPixels(bitmap), std::string(c.expected) + " " + c.expected);
        }
}

TEST(PNG, RefusesDamagedFiles)
{
    Bytes file = MakePNG(PNG_COLOR_TYPE_GRAY, 8, false, 40, 40, Bytes(1600));
    OxBitmap bitmap;
    // Nothing at all, an end within the header just after the width, and an end halfway through
    // the file.
    for (size_t length : {(size_t)0, (size_t)20, file.size() / 2})
        EXPECT_EQ(Read(bitmap, Bytes(file.begin(), file.begin() + length), &OxBitmap::LoadPNG),
                  "Error loading a PNG file.");

    // 65536 x 65536 pixels, which the data can't hold.
    uint8_t* header = &file[12];
    // `header` points at the chunk's type, after 8 bytes of signature and 4 of length. Width and
    // height follow at 4 and 8, and the checksum at 17 covers the type and 13 bytes of data. It
    // has to be made anew, or the file would be refused for its checksum and not for its size. The
    // number of pixels, 2^32, would be 0 in 32 bits.
    png_save_uint_32(header + 4, 1 << 16);
    png_save_uint_32(header + 8, 1 << 16);
    png_save_uint_32(header + 17, (uint32_t)crc32(0, header, 17));
    EXPECT_EQ(Read(bitmap, file, &OxBitmap::LoadPNG), "Error loading a PNG file.");
    // A failed load leaves no half-filled bitmap behind.
    EXPECT_TRUE(bitmap.IsEmpty());
}

TEST(TGA, ReadsEveryKind)
{
    // Colours are stored as blue, green, red, so 1, 2, 3 reads 030201. With 16 bits each channel
    // has 5, moved up by 3: 31 becomes F8, and the top bit gives an alpha of 80 or 00. Descriptor
    // 0x20 means that the top row comes first.
    struct {
        Bytes file;
        // In the run-length cases 0x82 repeats the next value three times, and 0x01 announces two
        // single values.
        const char* expected;
    } const cases[] = {
        {MakeTGA(2, 1, 2, 24, 0, {1, 2, 3, 4, 5, 6}), "060504FF 030201FF"}, // from the bottom up
        {MakeTGA(2, 1, 2, 32, 0x20, {1, 2, 3, 4, 5, 6, 7, 8}), "03020104 07060508"},
        {MakeTGA(2, 2, 1, 16, 0x20, {0xFF, 0xFF, 0x00, 0x7C}), "F8F8F880 F8000000"},
        {MakeTGA(3, 2, 1, 8, 0x20, {7, 8}), "070707FF 080808FF"},
        {MakeTGA(10, 5, 1, 8, 0x20, {0x82, 7, 0x01, 8, 9}), "070707FF 070707FF 070707FF 080808FF 090909FF"},
        {MakeTGA(10, 2, 1, 8, 0x20, {0x8F, 7}), "070707FF 070707FF"}, // the run is longer than the image
        {MakeTGA(2, 0, 5, 24, 0, {}), ""},
    };
    // Shared by the cases, so each load has to replace the size and pixels of the one before. An
    // image without width loads without an error and gives no text.
    OxBitmap bitmap;
    for (const auto& c : cases) {
        EXPECT_EQ(ReadTGA(bitmap, c.file), "");
        EXPECT_EQ(GetPixels(bitmap), c.expected);
    }

    // An identifier of two bytes, two colours, and indices in runs.
    Bytes palette = MakeTGA(9, 3, 1, 99, 0x20, {'i', 'd', 1, 2, 3, 4, 5, 6, 0x81, 1, 0x00, 0});
    // Sets the length of the identifier, the presence of a palette, the low byte of its number of
    // entries, and the bits per entry. Without the first, 'i' and 'd' would be taken for colours.
    palette[0] = 2;
    palette[1] = 1;
    palette[5] = 2;
    palette[7] = 24;
    EXPECT_EQ(ReadTGA(bitmap, palette), "");
    EXPECT_TRUE(bitmap.IsPaletted());
    EXPECT_EQ(GetPixels(bitmap), "060504FF 060504FF 030201FF");
    // Only the size of the palette entries changes, and that alone makes the header invalid.
    palette[7] = 16;
    EXPECT_EQ(ReadTGA(bitmap, palette), "Invalid file contents. Invalid TGA header.");
}

TEST(TGA, RefusesDamagedFiles)
{
    OxBitmap bitmap;
    const char* shortData = "Could not read required data from stream.";
    // One byte short of a header.
    EXPECT_EQ(ReadTGA(bitmap, Bytes(17)), "Invalid file contents. No TGA header present.");
    EXPECT_EQ(ReadTGA(bitmap, MakeTGA(2, 2, 1, 15, 0, Bytes(9))),
              "Invalid file contents. Invalid TGA header.");
    // 30000 x 30000 pixels of 3 bytes are 2.7 billion bytes, more than a signed 32-bit number
    // holds. In the next case 9000 bytes could describe 4500 runs of 128 pixels at best, 576000 of
    // the 900 million.
    EXPECT_EQ(ReadTGA(bitmap, MakeTGA(2, 30000, 30000, 24, 0, Bytes(9000))), shortData);
    EXPECT_EQ(ReadTGA(bitmap, MakeTGA(10, 30000, 30000, 8, 0, Bytes(9000))), shortData);
    EXPECT_TRUE(bitmap.IsEmpty());
    // Two pixels are complete, and the third packet lacks its value.
    EXPECT_EQ(ReadTGA(bitmap, MakeTGA(10, 4, 1, 8, 0, {0x00, 1, 0x80, 2, 0x00})), shortData);
}

namespace {
Bytes MakeMask(int width, int height, const Bytes& sectors, const char* end = "MASK")
{
    // Width and height come first, and the other 12 bytes of the header stay 0. The sectors
    // follow, then four characters that mark the end.
    Bytes bytes(20);
    std::memcpy(&bytes[0], &width, 4);
    std::memcpy(&bytes[4], &height, 4);
    bytes.insert(bytes.end(), sectors.begin(), sectors.end());
    bytes.insert(bytes.end(), end, end + 4);
    return bytes;
}
} // namespace

TEST(AlphaMask, ReadsItsStream)
{
    // A width of 20 needs two sectors of 16 x 16 side by side. The first has state 0 and a single
    // value, 77, with three bytes after it that don't count. The second has state 1 and a value
    // for each of its 256 pixels.
    Bytes sectors = {0, 0, 0, 0, 77, 1, 2, 3, 1, 0, 0, 0};
    for (int i = 0; i < 256; i++)
        sectors.push_back((uint8_t)i);
    OxAlphaMask mask;
    EXPECT_EQ(Read(mask, MakeMask(20, 10, sectors), &OxAlphaMask::Load), "");
    EXPECT_EQ(mask.GetValue(15, 9), 77);
    // Column 2 and row 3 of the second sector: 3 * 16 + 2 = 50.
    EXPECT_EQ(mask.GetValue(18, 3), 50);

    EXPECT_EQ(Read(mask, MakeMask(20, 10, sectors, "KSAM"), &OxAlphaMask::Load),
              "Invalid file contents. No alpha mask terminator found.");
    sectors[0] = 2;
    EXPECT_EQ(Read(mask, MakeMask(20, 10, sectors), &OxAlphaMask::Load),
              "Invalid file contents. Invalid sector state.");
    // The sectors still begin with the invalid state 2, so this message shows that the size is
    // refused before a sector is looked at.
    for (int width : {-5, 0x7FFFFFFF})
        EXPECT_EQ(Read(mask, MakeMask(width, 100, sectors), &OxAlphaMask::Load),
                  "Could not read required data from stream.");
}
