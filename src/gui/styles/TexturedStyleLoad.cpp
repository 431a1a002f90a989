/*
 * Finds style packages, loads one and turns its definition into the elements, numbers and colours
 * that controls are drawn with. LoadSettings puts a package in place, from a file or the embedded
 * copy, before the base class reads the settings. LoadDefinition then fills the members through
 * tables that pair item names with references to them, and finally raises the control sizes to fit
 * the pictures. Dials are optional and end up empty when they are missing or faulty, whereas the
 * other controls' items are required.
 */
#include "core/File.h"
#include "core/Library.h"
#include "core/StoreContext.h"
#include "gui/Control.h"
#include "gui/styles/TexturedStyle.h"

#include <cmath>

namespace {
constexpr const char* DefaultStyle = "Default";
constexpr const char* PackageExtension = "krf";
} // namespace

// Packages

// Where they may lie: those of the user first, those that came with the plug-in last.
OxStringList OxTexturedStyle::GetStyleFolders() const
{
    OxStringList folders;
    // A stylesFolder that is set replaces the other places; they aren't searched after it.
    if (!stylesFolder.IsEmpty()) {
        folders.Add(stylesFolder);
        return folders;
    }
    for (int path : {OxFile::UserData, OxFile::Data})
        folders.Add(OxFile::CombinePath(OxFile::GetSystemPath(path), "OxTexturedStyles"));
    if (OxModule* module = OxGetModule())
        folders.Add(OxFile::ResolvePath(module->GetFilePath(), "OxTexturedStyles"));
    return folders;
}

OxStringList OxTexturedStyle::GetStyleNames() const
{
    OxStringList names;
    // Listed even when no folder holds such a file, since LoadSettings can fall back to the
    // embedded package. FindSorted and InsertSorted need a sorted list, which a single entry is. A
    // name found in two folders is listed once.
    names.Add(DefaultStyle);
    OxFileTypeList types("Styles", PackageExtension);
    for (const OxString& folder : GetStyleFolders()) {
        if (!OxFile::DirectoryExists(folder))
            continue;
        OxDirectoryListing listing;
        listing.path = folder;
        listing.fileTypes = &types;
        OxFile::ListDirectory(listing);
        for (const OxString& path : listing.result)
            if (OxString name = OxFile::GetNameWithoutExtension(path); names.FindSorted(name) < 0)
                names.InsertSorted(name);
    }
    return names;
}

// Takes the first file of that name that loads, in the order of GetStyleFolders. When one throws,
// the error is noted and the search goes on, so a damaged file in the user's folder doesn't hide a
// good one of the same name that came with the plug-in.
bool OxTexturedStyle::TryLoadPackage(const OxString& name)
{
    for (const OxString& folder : GetStyleFolders()) {
        OxString path = OxFile::CombinePath(folder, OxFile::AddExtension(name, PackageExtension));
        if (!OxFile::Exists(path))
            continue;
        try {
            OxOwnedPointer package(new OxResourceArchive);
            package->LoadPackageFromFile(path);
            // Reached only after the whole file has loaded, so a file that throws leaves the
            // current package in place.
            SetPackage({name, std::move(package)});
            return true;
        } catch (const OxException& exception) { // a damaged file is as good as none
            SetLoadError(name, exception);
        }
    }
    return false;
}

void OxTexturedStyle::LoadSettings(const OxXMLItem& newSettings)
{
    // The steps are tried in turn: the package that the settings name, then "Default" from a file,
    // then the embedded one. So some package has been set, whatever the settings say, before the
    // base class reads them.
    if (!TryLoadPackage(newSettings.GetAttribute("Style", DefaultStyle)) && !TryLoadPackage(DefaultStyle))
        SetEmbeddedPackage();
    OxBaseStyle::LoadSettings(newSettings);
}

void OxTexturedStyle::SaveSettings(OxXMLItem& target) const
{
    OxBaseStyle::SaveSettings(target);
    target.SetAttribute("Style", GetPackageName());
}

// Definition

void OxTexturedStyle::LoadDefinition(OxXMLItem& root)
{
    // The order counts: RaiseSizes at the end measures the elements that the steps before it have
    // loaded.
    OxBaseStyle::LoadDefinition(root);
    LoadElements(root);
    LoadNumbers(root);
    rotator.Load(root.AddSubItem("rotator"), *this);
    knob.Load(root.AddSubItem("knob"), *this);

    const struct {
        const char* name;
        Frame& frame;
    } frames[] = {{"window", window}, {"panel", panel}, {"control", control}, {"edit", edit}, {"menu", menu}};
    for (const auto& [name, frame] : frames) {
        OxXMLItem& item = root.GetRequiredSubItem(name);
        frame.captions[0].Load(item.GetRequiredSubItem("smallcaption"), *this);
        frame.captions[1].Load(item.GetRequiredSubItem("normalcaption"), *this);
        frame.captions[2].Load(item.GetRequiredSubItem("largecaption"), *this);
    }

    const char* const icons[] = {"iconoff", "iconon", "icongrayed"};
    for (int i = 0; i < 3; i++) {
        LoadPicture(root.GetRequiredSubItem("controlcheckbox").GetRequiredAttribute(icons[i]), checkIcons[i]);
        for (OxStdMetric size : {OxStdMetric::ListBoxItemCheckBoxSize, OxStdMetric::TreeItemCheckBoxSize})
            MakeRoom(size, size, checkIcons[i]);
    }
    OxXMLItem& tree = root.GetRequiredSubItem("treecontrol");
    treeLineColor = OxColor::FromText(tree.GetAttribute("linecolor", "000000A0"));
    treeFillColor = OxColor::FromText(tree.GetAttribute("fillcolor", "C0C0C0C0"));

    // The text of a knob stands beside its dial, whose size depends on the zoom.
    int half = knob.image.GetPictureSize().x / 2;
    // With a picture 40 wide, half is 20, and a border.x of 4 becomes 24. This doesn't add up over
    // several loads, because Dial::Load resets the knob each time.
    knob.image.border.x += half;
    knob.image.contentOffset.x += half;
    RaiseSizes();
}

void OxTexturedStyle::LoadElements(OxXMLItem& root)
{
    // Without an item of their own, radio buttons take the image and the three marks of the check
    // box.
    const char* radio = root.HasSubItem("radiobutton") ? "radiobutton" : "checkbox"; // may be missing
    const struct {
        const char* control;
        const char* name;
        OxStyleElement& element;
    } elements[] = {
        {"window", "image", window.image},
        {"panel", "image", panel.image},
        {"control", "image", control.image},
        {"edit", "image", edit.image},
        {"menu", "image", menu.image},
        {"menu", "selector", menuItems.current},
        {"menu", "selecteditem", menuItems.selected},
        {"button", "image", button.image},
        {"captionbutton", "image", captionButton.image},
        {"checkbox", "image", checkBox.image},
        {"checkbox", "off", checkBox.marks[OxCheckBoxState::Off]},
        {"checkbox", "on", checkBox.marks[OxCheckBoxState::On]},
        {"checkbox", "grayed", checkBox.marks[OxCheckBoxState::Grayed]},
        {radio, "image", radioButton.image},
        {radio, "off", radioButton.marks[OxCheckBoxState::Off]},
        {radio, "on", radioButton.marks[OxCheckBoxState::On]},
        {radio, "grayed", radioButton.marks[OxCheckBoxState::Grayed]},
        {"tracker", "image", tracker.image},
        {"tracker", "selector", tracker.selector},
        {"progressbar", "image", progressBar.image},
        {"progressbar", "selector", progressBar.selector},
        {"hscrollbar", "image", hScrollBar.image},
        {"hscrollbar", "locator", hScrollBar.thumb},
        {"vscrollbar", "image", vScrollBar.image},
        {"vscrollbar", "locator", vScrollBar.thumb},
        {"tabset", "image", tabSet.image},
        {"tabset", "item", tabSet.item},
        {"tabset", "selecteditem", tabSet.selectedItem},
        {"menubar", "image", menuBar.image},
        {"menubar", "item", menuBar.item},
        {"menubar", "selecteditem", menuBar.selectedItem},
        {"listcontrol", "selector", listItems.current},
        {"listcontrol", "selecteditem", listItems.selected},
        {"splitter", "vimage", verticalSplitter},
        {"splitter", "himage", horizontalSplitter},
    };
    // Each element is a reference to a member of this style, so loading it here fills the member
    // directly. A new picture needs just a row in the table.
    for (const auto& [name, part, element] : elements)
        element.Load(root.GetRequiredSubItem(name).GetRequiredSubItem(part), *this);

    OxXMLItem& slider = root.GetRequiredSubItem("tracker");
    // Emptied first, because a definition without "enablevaluebutton" would otherwise keep the
    // text element of the one loaded before it.
    trackerText = {}; // the value stands on the track
    if (slider.GetInt32("enablevaluebutton"))
        trackerText.Load(slider.GetRequiredSubItem("valuebutton"), *this);
}

void OxTexturedStyle::LoadNumbers(OxXMLItem& root)
{
    const struct {
        const char* control;
        const char* name;
        int& number;
        int defaultValue;
    } numbers[] = {
        {"button", "contentmovex", button.contentMove.x, 0},
        {"button", "contentmovey", button.contentMove.y, 0},
        {"captionbutton", "contentmovex", captionButton.contentMove.x, 0},
        {"captionbutton", "contentmovey", captionButton.contentMove.y, 0},
        {"tracker", "selectoroverlay", tracker.overlaysSelector, 0},
        {"tracker", "bordersize", tracker.borderSize, 0},
        {"progressbar", "selectoroverlay", progressBar.overlaysSelector, 0},
        {"progressbar", "bordersize", progressBar.borderSize, 0},
        {"hscrollbar", "arrowsize", hScrollBar.arrowSize, 0},
        {"vscrollbar", "arrowsize", vScrollBar.arrowSize, 0},
        {"controlcheckbox", "alpha", checkIconAlpha, 255},
        {"treecontrol", "parentcrossoffset", treeCrossOffset, 3},
    };
    // A context opened with false reads: Store puts the attribute into number, or the default when
    // there is none. A "treecontrol" without "parentcrossoffset" thus gets 3.
    for (const auto& [name, key, number, defaultValue] : numbers)
        OxStoreContext(false, root.GetRequiredSubItem(name)).Store(key, number, defaultValue);
}

// Looks may lack dials or parts of them, and what is wrong isn't drawn, either.
void OxTexturedStyle::Dial::Load(OxXMLItem& item, OxBaseStyle& style)
{
    *this = {};
    // The dial has just been reset, so returning here leaves an empty one and not that of the
    // package before.
    if (!HasUsableNumbers(item))
        return;
    OxStoreContext context(false, item);
    // The default of 45 degrees is left free on both sides of the lowest point, which gives a
    // scale of 360 - 2 * 45 = 270 degrees.
    context.Store("baseangle", baseAngle, M_PI / 4);
    context.Store("selectorratio", selectorRatio, 0.5);
    const struct {
        const char* name;
        OxStyleElement& element;
    } parts[] = {{"image", image}, {"selector", selector}, {"valuebutton", text}};
    for (const auto& [name, element] : parts) {
        // AddSubItem supplies an empty item where the package has none, so a part that was left
        // out still has something for Load to read.
        OxXMLItem& part = item.AddSubItem(name);
        part.AddSubItem("normal");
        // Loading goes into a local element, so a part that throws halfway becomes the empty
        // fallback and not a half-filled element. The parts after it are still loaded.
        element = OxGuard(OxStyleElement(), [&] {
            OxStyleElement loaded;
            loaded.Load(part, style);
            return loaded;
        });
    }
}

void OxTexturedStyle::Caption::Load(OxXMLItem& item, OxBaseStyle& style)
{
    OxStyleElement::Load(item, style);
    textColor = OxColor::FromText(item.GetAttribute("captiontextcolor", "FFFFFF"));
    font = OxStdFont::Parse(item.GetAttribute("captionfont"));
    OxString operation = item.GetAttribute("captiontextop");
    textOp = operation.IsEmpty() ? OxColorOp(OxColorOp::Alphablend) : OxColorOp::Parse(operation);

    OxStoreContext context(false, item);
    int unscaled = item.GetRequiredAttribute("captionheight").ToInt32();
    height = style.ScaleY(unscaled);
    // The default is the unscaled height because the next line scales whatever was read. With a
    // "captionheight" of 20 and a vertical zoom of 1.5, both heights become 30; height as the
    // default would be scaled twice, to 45.
    context.Store("captionimageheight", imageHeight, unscaled);
    imageHeight = style.ScaleY(imageHeight);
    // From here on the numbers are kept as they are read, without ScaleY.
    context.Store("topborder", spaceBelow, 0);
    context.Store("contentleftborder", textBorders.x1, 0);
    context.Store("contenttopborder", textBorders.y1, 0);
    context.Store("contentrightborder", textBorders.x2, 0);
    context.Store("contentbottomborder", textBorders.y2, 0);
    context.Store("captiontextoffset", textOffset, 0);
    context.Store("backgroundundercaption", lowersFrame, false);
    context.Store("centertext", isCentered, true);
}

void OxTexturedStyle::RaiseSizes()
{
    // Raises width and height separately and never lowers them: a size of 50 x 10 with a least
    // size of 30 x 20 becomes 50 x 20. Default and minimal sizes are treated alike.
    auto raise = [this](int type, Point least) {
        for (Point* size : {&defaultSizes[type], &minimalSizes[type]})
            *size = {std::max(size->x, least.x), std::max(size->y, least.y)};
    };
    using Type = OxControlType;
    // A type may stand in this list only if GetElement returns an element for it, since the result
    // is dereferenced.
    for (Type type :
         {Type::Panel, Type::Control, Type::Edit, Type::Menu, Type::Button, Type::CaptionButton,
          Type::Tracker, Type::ProgressBar, Type::HScrollBar, Type::VScrollBar, Type::TabSet, Type::MenuBar})
        raise(type, GetElement(type)->GetSize());
    // The text of a rotator lies below its image, so the heights add up: an image of 40 x 40 with
    // text 14 high needs 40 x 54.
    raise(Type::Rotator, rotator.image.GetSize() + Point{0, rotator.text.GetSize().y});
    raise(Type::Knob, knob.text.GetSize());
    // The tab set and the menu bar were already raised to their own images above; together with
    // these calls each gets the larger of image and item.
    raise(Type::TabSet, tabSet.item.GetSize());
    raise(Type::MenuBar, menuBar.item.GetSize());
}
