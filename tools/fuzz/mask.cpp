/*
 * Runs OxAlphaMask::Load on the bytes and draws the resulting mask.
 */
#include "Images.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    LoadAndDraw<OxAlphaMask>(data, size, [](OxAlphaMask& mask, OxStream& stream) { mask.Load(stream); });
    return 0;
}
