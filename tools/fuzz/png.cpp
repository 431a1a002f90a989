#include "Images.h"

#include <algorithm>
#include <cstring>
#include <zlib.h>

// Changed bytes hardly ever have right checksums, so the file is made around them: the first ones choose size
// and kind, the next two are the lengths of a palette and of its alphas, and all the rest are rows, to be
// compressed, or, after an odd length, compressed data.
namespace {
struct File {
    OxMemoryStream stream;

    void WriteNumber(uint32_t number)
    {
        number = __builtin_bswap32(number);
        stream.Write(&number, sizeof number);
    }

    void WriteChunk(const char* type, const uint8_t* data, size_t size)
    {
        WriteNumber((uint32_t)size);
        stream.Write(type, 4);
        stream.Write(data, (int)size);
        WriteNumber((uint32_t)crc32(crc32(0, (const Bytef*)type, 4), data, (uInt)size));
    }
};

void WriteRows(File& file, const uint8_t* data, size_t size, bool isCompressed)
{
    if (isCompressed)
        return file.WriteChunk("IDAT", data, size);
    static uint8_t buffer[1 << 16];
    uLongf length = sizeof buffer;
    if (compress2(buffer, &length, data, size, 1) == Z_OK)
        file.WriteChunk("IDAT", buffer, length);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    constexpr size_t HeaderSize = 7;
    if (size < HeaderSize + 2)
        return 0;
    const uint8_t types[] = {0, 2, 3, 4, 6};
    const uint8_t header[] = {0,
                              0,
                              data[0],
                              data[1],
                              0,
                              0,
                              data[2],
                              data[3],
                              (uint8_t)(1 << data[4] % 5),
                              types[data[5] % 5],
                              0,
                              0,
                              (uint8_t)(data[6] % 2)};
    File file;
    file.stream.Write("\x89PNG\r\n\x1A\n", 8);
    file.WriteChunk("IHDR", header, sizeof header);
    size_t colors = data[HeaderSize], alphas = data[HeaderSize + 1];
    data += HeaderSize + 2;
    size -= HeaderSize + 2;
    if (colors && colors * 3 + alphas < size) {
        file.WriteChunk("PLTE", data, colors * 3);
        file.WriteChunk("tRNS", data + colors * 3, alphas);
        data += colors * 3 + alphas;
        size -= colors * 3 + alphas;
    }
    WriteRows(file, data, size, alphas % 2);
    file.WriteChunk("IEND", data, 0);
    LoadAndDraw<OxBitmap>(file.stream.GetBuffer().GetData(), (size_t)file.stream.GetSize(),
                          [](OxBitmap& image, OxStream& stream) { image.LoadPNG(stream); });
    return 0;
}
