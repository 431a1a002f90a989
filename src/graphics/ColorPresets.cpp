/*
 * Keeps colours as text in the attributes of an XML item, a single one under "value" and those of
 * a style under "value0" to "value3". The images for lists are painted from the same attributes.
 */
#include "graphics/ColorPresets.h"

#include "core/XMLItem.h"
#include "graphics/Bitmap.h"

static OxString GetKey(int index)
{
    return "value" + OxString::FromInt64(index);
}

void OxColorPreset::Store(OxXMLItem& preset, OxColor color)
{
    preset.SetAttribute("value", color.ToText());
}

OxColor OxColorPreset::Load(const OxXMLItem& preset)
{
    return OxColor::FromText(preset.GetAttribute("value"));
}

OxBitmap* OxColorPreset::CreateImage(const OxXMLItem& preset, int width, int height)
{
    // Frees the image if painting throws. Detach then passes ownership to the caller.
    OxOwnedPointer<OxBitmap> image(new OxBitmap(width, height, true));
    image->Fill(Load(preset));
    return image.Detach();
}

void OxStylePreset::Store(OxXMLItem& preset, const OxColor* colors)
{
    for (int i = 0; i < ColorCount; i++)
        preset.SetAttribute(GetKey(i), colors[i].ToText());
}

void OxStylePreset::Load(const OxXMLItem& preset, OxColor* colors)
{
    // The present colour, as text, is the fallback for a missing attribute, so colors must be
    // filled before the call.
    for (int i = 0; i < ColorCount; i++)
        colors[i] = OxColor::FromText(preset.GetAttribute(GetKey(i), colors[i].ToText()));
}

OxBitmap* OxStylePreset::CreateImage(const OxXMLItem& preset, int colorWidth, int height)
{
    OxOwnedPointer<OxBitmap> image(new OxBitmap(ColorCount * colorWidth, height, true));
    for (int i = 0; i < ColorCount; i++) {
        OxColor color = OxColor::FromText(preset.GetAttribute(GetKey(i)));
        // Both corners are included: at width 10 the second stripe covers 10 to 19.
        image->FillRectangleSolid({i * colorWidth, 0, (i + 1) * colorWidth - 1, height - 1}, color);
    }
    return image.Detach();
}
