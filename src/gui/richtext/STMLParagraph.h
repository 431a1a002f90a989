#pragma once

#include "gui/richtext/STMLObject.h"

// A stretch of text in one style, or an object in the line, whose text is a single character.
struct OxSTMLRun {
    OxSTMLRun() = default;
    OxSTMLRun(const OxSTMLRun& other);
    ~OxSTMLRun() { delete object; }

    OxSTMLObject* object = nullptr; // owned
    OxString text;
    int font = -1, color = -1; // OxStdFont and OxStdColor; -1: those of the whole text
    uint8_t alpha = 255;
    bool isInverse = false; // drawn out of a block of the text colour
};

class OxSTMLParagraph : public OxSTMLItem {
public:
    OxSTMLItem* Clone() const override { return new OxSTMLParagraph(*this); }

    int Layout(const OxSTMLLayoutContext& context, int width, int heightLimit) override;
    void Draw(const OxSTMLLayoutContext& context, const OxRectangle& rectangle, bool inverted) override;
    int Measure(const OxSTMLLayoutContext& context, int width, int& naturalWidth) override;
    int GetMinimalWidth(const OxSTMLLayoutContext& context) override;
    int GetMinimalHeight(const OxSTMLLayoutContext& context) override;
    bool CanWrap() const override;

    OxList<OxSTMLRun*> runs; // at least one
    int flags = 0;           // horizontal alignment and single line of OxTextFlags
};
