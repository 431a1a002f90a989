#pragma once

#include "gui/styles/TexturedStyle.h"

#include "core/MemoryStream.h"
#include "core/XMLItem.h"

#include <string>

// No borders, a font of equal widths and a space of 4 between controls, so that places can be told by heart.
class LayoutStyle : public OxTexturedStyle {
public:
    LayoutStyle()
    {
        font.LoadFromFile("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf");
        font.SetSize(10);
    }

    OxFont* GetFont(OxStdFont, const OxControl*, int) override { return &font; }
    int GetMetric(OxStdMetric id) const override { return id == OxStdMetric::DefLayoutSpace ? 4 : 0; }

private:
    OxFont font;
};

inline void LoadXml(OxXMLItem& item, std::string text) // with ' in place of "
{
    std::replace(text.begin(), text.end(), '\'', '"');
    OxMemoryStream stream;
    stream.SetData(text.data(), (int)text.size());
    item.LoadFromStream(stream);
}
