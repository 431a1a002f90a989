/*
 * Turns a resource package into the fields of a style: zooms, colours, sizes, metrics, pictures,
 * fonts and cursors. SetMainColors, LoadSettings and LoadResourcePackage change just the package;
 * the fields keep their old values until Load reads it through LoadDefinition. SetPackage holds on
 * to the package that was last loaded, so that Load can return to it when the new one fails. The
 * zooms are read before the sizes, metrics, pictures and fonts that are derived from them.
 */
#include "core/StoreContext.h"
#include "gui/styles/BaseStyle.h"
#include "gui/styles/PictureScales.h"

#include <cmath>

extern "C" const char OxStylePackage[], OxStylePackageEnd[];

namespace {
constexpr const char* MainColorKeys[] = {"maincolor0", "maincolor1", "maincolor2", "maincolor3"};
constexpr double SmallestZoom = 0.1, LargestZoom = 10;

// A zoom outside 0.1 to 10 isn't clamped but dropped: "20" gives 1, not 10. A missing attribute
// gives 1 too.
double ReadZoom(const OxXMLItem& item, const char* name)
{
    double zoom = item.GetAttribute(name, "1").ToDouble();
    return zoom >= SmallestZoom && zoom <= LargestZoom ? zoom : 1;
}

// Tells attributes that hold a colour as text from those that hold a number. In the item "colors"
// a name with "alpha" means a number, as in "disabledalpha", and other names mean colours.
// Elsewhere the name has to contain "color", as maincolor0 does.
bool IsColor(const OxXMLItem& item, const OxString& attribute)
{
    if (item.GetName().EqualsNoCase("colors"))
        return attribute.FindNoCase("alpha") < 0;
    return attribute.FindNoCase("color") >= 0 && attribute.FindNoCase("changecolor") < 0; // an opacity
}

// Bitmap fonts have few sizes. A smaller one is better than none.
void SetFontSize(OxFont& font, double height, double width)
{
    // From height 12 and width 0 it tries 12, 10.8, 9.72 and so on. Once both are below 1 the
    // exception goes on to the caller, here after the try at about 0.96.
    for (;; height *= 0.9, width *= 0.9)
        try {
            return font.SetSize(height, width);
        } catch (const OxException&) {
            if (height < 1 && width < 1)
                throw;
        }
}
} // namespace

// Packages

void OxBaseStyle::SetPackage(Package newPackage)
{
    // With A loaded, setting B and then C before the next Load keeps A here, not B, which hasn't
    // been loaded.
    if (!previousPackage.contents)
        previousPackage = std::move(package);
    package = std::move(newPackage);
}

void OxBaseStyle::SetEmbeddedPackage()
{
    OxMemoryStream stream;
    stream.SetData(OxStylePackage, (int)(OxStylePackageEnd - OxStylePackage));
    OxOwnedPointer embedded(new OxResourceArchive);
    embedded->LoadPackageFromMemory(stream);
    SetPackage({"Default", std::move(embedded)});
}

void OxBaseStyle::LoadResourcePackage(OxStream& stream)
{
    // Read in full before SetPackage, so a stream that fails leaves the current package in place.
    // The new package takes over the old name.
    OxOwnedPointer loaded(new OxResourceArchive);
    loaded->LoadPackageFromStream(stream);
    SetPackage({package.name, std::move(loaded)});
}

void OxBaseStyle::SetLoadError(const OxString& name, const OxException& reason)
{
    loadError = OxFormat(OxTranslate("The style \"{0}\" is damaged, so another one is used.")).Arg(name) +
                " " + reason.message;
}

// A package may be any file. What is read of a bad one is replaced as a whole, never left half.
void OxBaseStyle::Load(OxWindows* newOwner)
{
    OxStyle::Load(newOwner);
    if (!package.contents)
        SetEmbeddedPackage();
    try {
        LoadDefinition(*package.contents);
    } catch (const OxException& exception) {
        SetLoadError(package.name, exception);
        Package failed = std::move(package); // fonts refer to it
        bool hasPrevious = (bool)previousPackage.contents;
        if (hasPrevious) {
            package = std::move(previousPackage);
        } else {
            SetEmbeddedPackage();
            // Keeps the user's colours and zooms, which lie in the package that failed. The
            // qualified name calls this class's version even if a derived class overrides it.
            OxBaseStyle::LoadSettings(*failed.contents);
        }
        LoadDefinition(*package.contents);
        // The caller hears of the failure when the earlier package is back in use. Without one,
        // Load returns normally on the embedded package, and loadError tells what happened.
        if (hasPrevious)
            throw;
    }
    // Emptied after a success, so that the next SetPackage stores the package that works now.
    previousPackage.contents.Release();
}

// Settings

void OxBaseStyle::LoadSettings(const OxXMLItem& settings)
{
    if (!package.contents)
        SetEmbeddedPackage();
    // A colour missing from the settings keeps the package's own value, whereas a missing zoom is
    // set to 1.
    for (const char* key : MainColorKeys)
        if (const OxString* color = settings.FindAttribute(key))
            package.contents->SetAttribute(key, *color);
    for (const char* key : {"ResizeX", "ResizeY"})
        package.contents->SetAttribute(key, ReadZoom(settings, key));
}

void OxBaseStyle::SetMainColors(const OxColor (&colors)[MainColorCount])
{
    for (int i = 0; i < MainColorCount; i++)
        package.contents->SetAttribute(MainColorKeys[i], colors[i].ToText());
}

// Takes the loaded fields, not the package: a colour that was set but not yet loaded isn't in the
// result.
void OxBaseStyle::SaveSettings(OxXMLItem& target) const
{
    for (int i = 0; i < MainColorCount; i++)
        target.SetAttribute(MainColorKeys[i], mainColors[i].ToText());
    target.SetAttribute("ResizeX", zoomX);
    target.SetAttribute("ResizeY", zoomY);
}

// Definition

bool OxBaseStyle::HasUsableNumbers(const OxXMLItem& item)
{
    constexpr double Largest = 1000;
    // Colours are left out because their text can look like a huge number: "00402010" would read
    // as 402010. Exactly 1000 or -1000 still passes.
    for (const OxAttribute* attribute : item.GetAttributes())
        if (!IsColor(item, attribute->name) && std::abs(attribute->value.ToDouble()) > Largest)
            return false;
    for (const OxXMLItem* child : item.GetChildren()) {
        const OxString& name = child->GetName(); // dials are checked when they are loaded
        bool isDial = name.EqualsNoCase("rotator") || name.EqualsNoCase("knob");
        if (!isDial && !name.EqualsNoCase("resources") && !HasUsableNumbers(*child))
            return false;
    }
    return true;
}

void OxBaseStyle::LoadDefinition(OxXMLItem& root)
{
    if (!HasUsableNumbers(root))
        OxThrowInvalidFile("A number is out of range.");
    zoomX = ReadZoom(root, "ResizeX");
    zoomY = ReadZoom(root, "ResizeY");
    for (int i = 0; i < MainColorCount; i++)
        mainColors[i] = OxColor::FromText(root.GetAttribute(MainColorKeys[i], "FFFFFFFF"));
    // The order matters: LoadMetrics widens the check box sizes that LoadSizes sets, and LoadIcons
    // raises metrics that a later LoadMetrics would overwrite.
    LoadSizes(root);
    LoadMetrics(root);
    LoadIcons(root);
    LoadFonts(root.GetRequiredSubItem("fonts"));
    LoadCursors();
    LoadColors(root);
}

void OxBaseStyle::LoadSizes(OxXMLItem& root)
{
    OxXMLItem& usual = root.GetRequiredSubItem("defaultcontrolsizes");
    OxXMLItem& minimal = root.GetRequiredSubItem("minimalcontrolsizes");
    for (int type = 0; type < TypeCount; type++) {
        defaultSizes[type] = minimalSizes[type] = {};
        if (type < OxControlType::Panel)
            continue;
        auto read = [&](const char* axis, double zoom, int Point::* length) {
            OxString name = OxControlType::Identifiers[type] + OxString(axis);
            // The two items back each other up. With x="20" in the usual one, x="16" in the
            // minimal one and no entry for the type, smallest is 20 and size is max(16, 20) = 20.
            // A zoom of 1.5 then makes the default 30, while the minimum isn't zoomed. With no
            // entries at all, both are 12 before the zoom.
            int smallest = minimal.GetInt32(name, usual.GetInt32(axis, 12));
            int size = usual.GetInt32(name, std::max(minimal.GetInt32(axis, 12), smallest));
            minimalSizes[type].*length = smallest;
            defaultSizes[type].*length = (int)(size * zoom);
        };
        read("x", zoomX, &Point::x);
        read("y", zoomY, &Point::y);
    }
}

void OxBaseStyle::LoadMetrics(OxXMLItem& root)
{
    using Metric = OxStdMetric;
    for (int i = 0; i < Metric::GetCount(); i++)
        metrics[i] = root.GetInt32(Metric::Identifiers[i]);
    for (int i :
         {Metric::VSplitterSize, Metric::XSpaceInContent, Metric::XBorderInContent, Metric::WindowBorderSizeX,
          Metric::MaxStdIconSizeX, Metric::MaxStdBitmapSizeX, Metric::CheckBoxIconSize})
        metrics[i] = ScaleX(metrics[i]);
    for (int i : {Metric::DefaultListBoxItemHeight, Metric::DefaultTreeItemHeight, Metric::HSplitterSize,
                  Metric::MaxStdIconSizeY, Metric::MaxStdBitmapSizeY, Metric::ListBoxItemCheckBoxSize,
                  Metric::TreeItemCheckBoxSize})
        metrics[i] = ScaleY(metrics[i]);

    for (Point* size : {&defaultSizes[OxControlType::CheckBox], &minimalSizes[OxControlType::CheckBox]})
        size->x = std::max(size->x, metrics[Metric::CheckBoxIconSize]);
}

double OxBaseStyle::FindPictureScale(const OxString& id) const
{
    double zoom = std::min(zoomX, zoomY), fitting = OxPictureScales[0];
    // The last match wins, so the scales have to be in ascending order; if none matches, the first
    // one stays. The 0.01 lets a zoom of 1.495 still take a scale of 1.5. The smaller of the two
    // zooms decides.
    for (double scale : OxPictureScales)
        if (scale < zoom + 0.01)
            fitting = scale;
    return package.contents->HasResource(OxGetPictureName(id, fitting)) ? fitting : 1;
}

// A missing picture is no error here: the bitmap becomes a single pixel and the scale returned is
// 1.
double OxBaseStyle::LoadPicture(const OxString& id, OxBitmap& bitmap) const
{
    double scale = FindPictureScale(id);
    OxString name = OxGetPictureName(id, scale);
    if (package.contents->HasResource(name))
        bitmap.LoadTGAFromResource(package.contents->GetResource(name));
    else
        bitmap.CreateSystemBitmap(1, 1);
    return scale;
}

// Icons that the package has in one size only are stretched, but not by so little that it only blurs them.
void OxBaseStyle::LoadIcon(const OxString& id, OxBitmap& icon) const
{
    // LoadPicture also returns 1 when the package lacks the size for this zoom, so the first of
    // the scales is looked up to see whether there are several sizes. With one size, an icon of 16
    // stays 16 at a zoom of 1.25 and becomes 24 at 1.5.
    bool hasOneSize = LoadPicture(id, icon) == 1 &&
                      !package.contents->HasResource(OxGetPictureName(id, OxPictureScales[0]));
    if (hasOneSize && (std::min(zoomX, zoomY) < 1 || std::max(zoomX, zoomY) >= 1.5))
        icon.Resize(ScaleX(icon.GetWidth()), ScaleY(icon.GetHeight()));
}

// Pictures are rounded up, sizes down.
void OxBaseStyle::MakeRoom(OxStdMetric width, OxStdMetric height, const OxBitmap& picture)
{
    metrics[width] = std::max(metrics[width], picture.GetWidth());
    metrics[height] = std::max(metrics[height], picture.GetHeight());
}

void OxBaseStyle::LoadIcons(OxXMLItem& root)
{
    bool invertsIcons = root.GetInt32("inverticons"), invertsBitmaps = root.GetInt32("invertbitmaps");
    for (int i = 0; i < OxStdIcon::GetCount(); i++) {
        LoadIcon(OxString("icon") + OxStdIcon::Identifiers[i], icons[i]);
        if (invertsIcons)
            icons[i].InvertColors();
        MakeRoom(OxStdMetric::MaxStdIconSizeX, OxStdMetric::MaxStdIconSizeY, icons[i]);
    }
    for (int i = 0; i < OxStdBitmap::GetCount(); i++) {
        LoadIcon(OxString("bitmap") + OxStdBitmap::Identifiers[i], bitmaps[i]);
        if (invertsBitmaps)
            bitmaps[i].InvertColors();
        MakeRoom(OxStdMetric::MaxStdBitmapSizeX, OxStdMetric::MaxStdBitmapSizeY, bitmaps[i]);
    }
}

// The first of the system's fonts that exists.
bool OxBaseStyle::LoadSystemFont(OxXMLItem& item, OxFont& font, double& height, double& width)
{
    // Faces without a name, or that can't be loaded, are passed over. If none is left, height and
    // width stay as the caller read them.
    for (OxXMLItemIterator i(item, "face"); OxXMLItem* face = i.Next();) {
        OxString name = face->GetAttribute("name");
        if (name.IsEmpty())
            continue;
        try {
            font.LoadSystemFont(name, face->GetInt32("bold"), face->GetInt32("italic"), true);
        } catch (const OxException&) {
            continue;
        }
        // The face's own height and width win; those of the font's item serve as defaults.
        OxStoreContext context(false, *face);
        context.Store("height", height, height);
        context.Store("width", width, width);
        return true;
    }
    return false;
}

void OxBaseStyle::LoadFonts(OxXMLItem& root)
{
    for (int i = 0; i < OxStdFont::GetCount(); i++) {
        // A package may lack Large4, which is then made from Large3 at three times the height: 20
        // at a zoomY of 1.5 gives 20 * 3 * 1.5 = 90.
        bool isMissing = i == OxStdFont::Large4 && !root.HasSubItem(OxStdFont::Identifiers[i]);
        OxXMLItem& item = root.GetRequiredSubItem(OxStdFont::Identifiers[isMissing ? OxStdFont::Large3 : i]);
        OxStoreContext context(false, item);
        double height, width;
        context.Store("height", height, 12);
        context.Store("width", width, 0);
        OxFont& font = fonts[i];
        if (!LoadSystemFont(item, font, height, width)) {
            // The font data lies in the package, which therefore has to outlive the font; Load
            // keeps a failed package until the fonts have been loaded again.
            OxMemoryStream& file = package.contents->GetResource(item.GetRequiredAttribute("id")).GetStream();
            font.LoadFromMemory(file.GetCurrentData(), (int)file.GetSize());
            font.SetStyle(item.GetInt32("bold"), item.GetInt32("italic"));
        }
        if (isMissing)
            height *= 3;
        SetFontSize(font, height * zoomY, width * zoomX);
        font.SetCharacterSpacing(item.GetInt32("spacebetweenchars"));
    }
}

void OxBaseStyle::LoadCursors()
{
    for (int i = 0; i < OxStdCursor::GetCount(); i++) {
        OxString id = OxString("cursor") + OxStdCursor::Identifiers[i];
        OxResourceEntry& entry = package.contents->GetResource(OxGetPictureName(id, FindPictureScale(id)));
        OxOwnedPointer image(new OxBitmap);
        image->LoadTGAFromResource(entry);
        // The hot spot comes from the entry of the very picture that was chosen, so it isn't
        // scaled.
        const OxXMLItem& item = entry.GetIndexItem();
        cursors[i].Set(image.Detach(), item.GetInt32("hotx"), item.GetInt32("hoty"),
                       item.GetInt32("minalpha", 50));
    }
}

void OxBaseStyle::LoadColors(OxXMLItem& root)
{
    OxXMLItem& item = root.GetRequiredSubItem("colors");
    for (int i = 0; i < OxStdColor::GetCount(); i++)
        colors[i] = OxColor::FromText(item.GetRequiredAttribute(OxStdColor::Identifiers[i]));
    OxStoreContext context(false, item);
    context.Store("disabledalpha", disabledOpacity, 1);
    context.Store("focusedalpha", focusedOpacity, 1);
    context.Store("highlightedalpha", hotOpacity, 1);
    context.Store("clickedalpha", pressedOpacity, 1);

    // Attributes that aren't there give -1 and 100, whereas the colours above are required.
    OxXMLItem& rendering = root.AddSubItem("contentrendering");
    for (int i = 0; i < TypeCount; i++) {
        OxStoreContext type(false, rendering.AddSubItem(OxControlType::Identifiers[i]));
        type.Store("invert", grounds[i].invert, -1);
        type.Store("textshadowalpha", grounds[i].textShadowAlpha, 100);
    }
}
