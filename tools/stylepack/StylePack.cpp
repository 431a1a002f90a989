// Makes the style package from text:  stylepack PACKAGE STYLE.xml ART.txt REGULAR.ttf BOLD.ttf LICENSE.txt
// With two arguments, a sheet of all pictures to look at:  stylepack SHEET.png ART.txt
//
// The definition is written in a short form:
//     art="x"         hcorner, vcorner 5 and minimalsizebycorners 1 unless given, and art1
//     art1="x"        a child "normal" that shows the image x, unless there is one
//     captions="x"    the three captions of the set x under "shorthand"; of "caps" when a frame names none
#include "Art.h"

#include "core/MemoryStream.h"
#include "core/StdFileStream.h"
#include "core/XMLItem.h"
#include "core/ZLibStream.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/styles/PictureScales.h"

#include <cstdio>

namespace {
void SetDefault(OxXMLItem& element, const char* name, const char* value)
{
    if (!element.HasAttribute(name))
        element.SetAttribute(name, value);
}

// Each frame gets its own copies of the captions, since several frames may name the same set. The
// sets themselves then go, so one that no frame names never reaches CheckImages or the package.
void ExpandCaptions(OxXMLItem& root)
{
    OxXMLItem& shorthand = root.GetRequiredSubItem("shorthand");
    for (const char* frame : {"window", "panel", "control", "edit", "menu"}) {
        OxXMLItem& element = root.GetRequiredSubItem(frame);
        OxXMLItem& captions = shorthand.GetRequiredSubItem(element.GetAttribute("captions", "caps"));
        element.RemoveAttribute("captions");
        for (OxXMLItem* caption : captions.GetChildren())
            element.AppendSubItem(caption->GetName()).CopyFrom(*caption);
    }
    // Only after the loop, because every frame may still copy from it.
    shorthand.Delete();
}

// Works in place on the whole tree. For example, art="x" with hcorner="3" keeps the 3, gets
// vcorner="5" and minimalsizebycorners="1", and gains a child "normal" holding an image with the
// id "x". When both attributes are given, art wins over art1.
void ExpandArt(OxXMLItem& element)
{
    for (int i = 0; i < element.GetChildren().GetCount(); i++)
        ExpandArt(*element.GetChildren()[i]);
    OxString image = element.GetAttribute("art1");
    if (element.HasAttribute("art")) {
        image = element.GetAttribute("art");
        SetDefault(element, "hcorner", "5");
        SetDefault(element, "vcorner", "5");
        SetDefault(element, "minimalsizebycorners", "1");
    }
    // Both go even when the element has its own "normal", so the short form does not end up in the
    // package.
    element.RemoveAttribute("art");
    element.RemoveAttribute("art1");
    if (!image.IsEmpty() && !element.HasSubItem("normal"))
        element.AddSubItem("normal").AddSubItem("image").SetAttribute("id", image);
}

// Runs after both expansions, since these create many of the ids it looks up. The first missing
// picture ends the run before anything is drawn or written.
void CheckImages(const OxXMLItem& element, const Art& art)
{
    // An id on any other element does not have to name a picture, so it is not looked up.
    bool isImage = element.GetName() == "image" && element.GetAttributes().GetCount() > 0;
    for (const char* name : {"id", "iconon", "iconoff", "icongrayed"})
        if (OxString id = element.GetAttribute(name);
            !id.IsEmpty() && (isImage || element.GetName() == "controlcheckbox") && !art.Find(id))
            OxThrow(OxException::General, "There is no drawing of \"{0}\".", id);
    for (const OxXMLItem* child : element.GetChildren())
        CheckImages(*child, art);
}

// Gathers the bytes of all resources in one stream, while the definition gains an entry for each
// that tells where its bytes lie. It keeps references into the definition, which must outlive it.
class Package {
public:
    explicit Package(OxXMLItem& definition)
        : definition(definition), resources(definition.AddSubItem("resources"))
    {
    }

    // Offsets count from the start of the data, not of the file, as the index before it is still
    // growing. With 1000 bytes stored, a resource that packs to 400 gets offset 1000 and size 400.
    // The entry is returned so that the caller can add attributes.
    OxXMLItem& Add(const OxString& id, OxMemoryStream& contents, bool compress)
    {
        OxXMLItem& item = resources.AppendSubItem("resource");
        item.SetAttribute("id", id);
        item.SetAttribute("offset", data.GetSize());
        if (compress) {
            OxZLibStream packer(&data, true);
            packer.Write(contents.GetBuffer().GetData(), (int)contents.GetSize());
            // Must come before the size is taken below, or bytes still held by the packer would
            // not be counted.
            packer.Finish();
            item.SetAttribute("compressed", 1);
        } else {
            data.Write(contents.GetBuffer().GetData(), (int)contents.GetSize());
        }
        item.SetAttribute("size", data.GetSize() - item.GetAttribute("offset").ToInt64());
        return item;
    }

    void AddFile(const OxString& id, const char* path, bool compress)
    {
        OxStdFileStream file(OxString::FromUTF8(path), OxStdFileStream::ForReading);
        OxMemoryStream contents;
        file.CopyTo(contents);
        Add(id, contents, compress);
    }

    OxXMLItem& AddImage(const OxString& id, const OxBitmap& image) // TGA, 32 bits, from the top
    {
        // Nine 16-bit numbers make the 18 bytes of the header, which relies on a little-endian
        // machine. Both sides of the picture must fit in 16 bits.
        uint16_t header[] = {0,     2, 0, 0, 0, 0, (uint16_t)image.GetWidth(), (uint16_t)image.GetHeight(),
                             0x2820};
        OxMemoryStream contents;
        contents.Write(header, sizeof header);
        contents.Write(image.GetPixels(), image.GetWidth() * image.GetHeight() * (int)sizeof(OxColor));
        return Add(id, contents, true);
    }

    // Call it last: the index is written out here, so a later Add would be missing from it. The
    // data begins after 12 bytes of header and the index, so with an index of 5000 bytes, offset
    // 1000 is byte 6012 of the file.
    void Save(const char* path)
    {
        OxMemoryStream index;
        definition.WriteDocument(index, true);
        uint32_t header[] = {0, (uint32_t)index.GetSize(), (uint32_t)data.GetSize()};
        OxMemoryStream package;
        package.Write(header, sizeof header);
        package.Write(index.GetBuffer().GetData(), (int)index.GetSize());
        package.Write(data.GetBuffer().GetData(), (int)data.GetSize());
        OxStdFileStream::Save(OxString::FromUTF8(path), package);
    }

private:
    OxXMLItem& definition;
    OxXMLItem& resources;
    OxMemoryStream data;
};

void MakePackage(const char* target, const char* style, const char* drawings, const char* regular,
                 const char* bold, const char* license)
{
    Art art(OxString::FromUTF8(drawings));
    OxXMLItem definition;
    definition.LoadFromFile(OxString::FromUTF8(style));
    ExpandCaptions(definition);
    ExpandArt(definition);
    CheckImages(definition, art);

    // Made only now, so that the functions above do not walk through the resource entries.
    Package package(definition);
    package.AddFile("fontregular", regular, false); // fonts are read where they lie
    package.AddFile("fontbold", bold, false);
    package.AddFile("fontlicense", license, true);
    OxBitmap image;
    for (const Art::Block& block : art.GetBlocks())
        for (double scale : OxPictureScales) {
            // Drawn anew for each scale instead of stretched. The bitmap can be reused because
            // AddImage has already stored its pixels.
            art.Draw(block, scale, image);
            OxXMLItem& item = package.AddImage(OxGetPictureName(block.name, scale), image);
            if (!block.isCursor)
                continue;
            // For a hot X of 3 at scale 1.5, 3.5 * 1.5 = 5.25 gives 5, where 3 * 1.5 would give 4.
            item.SetAttribute("hotx", (int)((block.hotX + 0.5) * scale)); // the same pixel's middle
            item.SetAttribute("hoty", (int)((block.hotY + 0.5) * scale));
        }
    package.Save(target);
}

void DrawSheet(const char* path, const char* drawings)
{
    constexpr int Width = 1380, Gap = 12, Zoom = 3;
    Art art(OxString::FromUTF8(drawings));
    OxBitmap sheet(Width, 820), image;
    OxDrawerToOxBitmap drawer(&sheet);
    sheet.Fill(OxColor::FromRGB(44, 48, 54));
    // The lowest edge so far, from which the next row starts, so that it clears the tallest
    // picture above.
    int x = Gap, y = Gap, bottom = y;
    for (const Art::Block& block : art.GetBlocks()) {
        art.Draw(block, 1, image);
        int width = image.GetWidth() * Zoom, height = image.GetHeight() * Zoom;
        // A picture 32 pixels wide takes 96 and a gap of 12, so twelve fit in a row: the
        // thirteenth would start at 1308 and pass the edge.
        if (x + width + Gap > Width) {
            x = Gap;
            y = bottom + Gap;
        }
        // Dividing by Zoom repeats each pixel as a 3 by 3 square. Blending lets the sheet's
        // background show through transparent parts.
        for (int j = 0; j < height; j++)
            for (int i = 0; i < width; i++)
                drawer.FillRectangle({x + i, y + j, x + i, y + j}, image.GetRow(j / Zoom)[i / Zoom],
                                     OxColorOp::Alphablend);
        x += width + Gap;
        bottom = std::max(bottom, y + height);
    }
    sheet.SaveToFile(OxString::FromUTF8(path));
}
} // namespace

// The count includes the program's own name, hence 3 and 7 for two and six arguments. A wrong
// count takes the same way out as a failure: a message on stderr and exit code 1.
int main(int count, char** arguments)
{
    try {
        if (count == 3)
            DrawSheet(arguments[1], arguments[2]);
        else if (count == 7)
            MakePackage(arguments[1], arguments[2], arguments[3], arguments[4], arguments[5], arguments[6]);
        else
            throw OxException("stylepack PACKAGE STYLE.xml ART.txt REGULAR.ttf BOLD.ttf LICENSE.txt");
    } catch (const OxException& exception) {
        std::fprintf(stderr, "%s\n", exception.message.ToUTF8().GetChars());
        return 1;
    }
    return 0;
}
