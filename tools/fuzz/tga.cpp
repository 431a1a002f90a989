/*
 * Runs OxBitmap::LoadTGA on the bytes and draws the resulting picture.
 */
#include "Images.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    LoadAndDraw<OxBitmap>(data, size, [](OxBitmap& image, OxStream& stream) { image.LoadTGA(stream); });
    return 0;
}
