/*
 * Writes colours into an XML item, reads them back, and checks what the readers give when a value
 * is absent.
 */
#include "graphics/ColorPresets.h"
#include "core/XMLItem.h"
#include "graphics/Bitmap.h"

#include <gtest/gtest.h>

TEST(ColorPresets, KeepColours)
{
    OxXMLItem preset("preset");
    EXPECT_TRUE(OxColorPreset::Load(preset) == OxColor::FromText("000000FF"));
    OxColorPreset::Store(preset, OxColor::FromText("11223344"));
    EXPECT_TRUE(OxColorPreset::Load(preset) == OxColor::FromText("11223344"));
}

TEST(ColorPresets, ShowTheFourColoursOfAStyle)
{
    OxXMLItem preset("preset");
    OxColor colors[OxStylePreset::ColorCount], loaded[OxStylePreset::ColorCount];
    // The texts run from 10203040 to 10203043, so neighbouring colours differ by one, and in alpha
    // alone.
    for (int i = 0; i < OxStylePreset::ColorCount; i++)
        colors[i] = OxColor::FromText(OxString::FromInt64(0x10203040 + i, 16, 8, '0'));
    OxStylePreset::Store(preset, colors);
    OxOwnedPointer<OxBitmap> image(OxStylePreset::CreateImage(preset, 3, 2));
    ASSERT_EQ(image->GetWidth(), 12);
    // Two rows of four bars, each three pixels wide: i = 16 is x = 4 of the second row, in bar 1.
    for (int i = 0; i < 24; i++)
        EXPECT_TRUE(image->GetPixels()[i] == colors[i % 12 / 3]) << i;

    // Load keeps the caller's colour where its attribute is missing.
    preset.RemoveAttribute("value2");
    loaded[2] = OxColor::FromText("FF0000");
    OxStylePreset::Load(preset, loaded);
    EXPECT_TRUE(loaded[2] == OxColor::FromText("FF0000") && loaded[3] == colors[3]);
}
