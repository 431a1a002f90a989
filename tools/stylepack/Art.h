#pragma once

#include "core/StringList.h"
#include "core/Vector2D.h"
#include "graphics/Bitmap.h"

// The style's pictures, drawn from text, so that they are sharp at any size. A block of the text begins with
//
//     image NAME WIDTH HEIGHT
//     cursor NAME WIDTH HEIGHT hot X Y
//
// Indented lines below it draw, each over those before it:
//
//     rrect X Y WIDTH HEIGHT RADIUS COLOUR [COLOUR]    two colours run from top to bottom
//     disc  X Y RADIUS COLOUR [COLOUR]
//     ring  X Y RADIUS WIDTH COLOUR [FROM TO]          middle of the line; degrees, 0 is up, clockwise
//     poly  COLOUR X,Y X,Y ...
//     line  COLOUR WIDTH X,Y X,Y ...                   round ends and joints
//     clear SHAPE ...                                  any of the above, whose place becomes transparent
//     use   NAME X Y                                   another block's lines, moved
//
// Coordinates are pixels from the upper left corner. Colours are a grey 0..255, RRGGBB or RRGGBBAA. A '#'
// begins a comment.
class Art {
public:
    struct Block {
        OxString name;
        int width = 0, height = 0;
        bool isCursor = false;
        int hotX = 0, hotY = 0;
        OxList<OxStringList> lines = {};
    };

    explicit Art(const OxString& path);

    const OxList<Block>& GetBlocks() const { return blocks; }
    const Block* Find(const OxString& name) const; // null when there is none
    void Draw(const Block& block, double scale, OxBitmap& image) const;

private:
    OxList<Block> blocks;
};
