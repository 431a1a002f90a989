/*
 * Turns a control and its children into an HTML manual, and saves screenshots. The writer captures
 * the window once, then walks down the tree of controls, writes their help texts and cuts their
 * pictures out of that capture. On the same walk it collects a section for each new kind of
 * control, so that chapter can be written only after the walk. Help texts have tags of their own,
 * which become HTML shortly before they reach the page. The picture folders are emptied first,
 * since the writer numbers its way around files that exist.
 */
#include "gui/dialogs/Documentation.h"

#include "core/File.h"
#include "core/Library.h"
#include "core/NameHashTable.h"
#include "core/StdFileStream.h"
#include "graphics/Bitmap.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/CaptionButton.h"
#include "gui/Control.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

namespace {
// An empty closing drops the end tag, so a paragraph tag becomes a mere line break.
constexpr struct {
    const char *tag, *opening, *closing;
} Replacements[] = {
    {"p", "<br />", ""},
    {"l1", "<h2>", "</h2>"},
    {"l2", "<h1>", "</h1>"},
    {"l3", "<h1>", "</h1>"},
};
// Each name is both a tag in the help texts and the class of the span that replaces it.
constexpr const char* Classes[] = {"name",      "shortcut", "shortcutnop", "control", "value", "range",
                                   "reference", "symbol",   "example",     "cred",    "cblue", "cgreen"};
// Has no closing bracket, since attributes may stand before it.
constexpr char IconTag[] = "<img icon";

// Tags are matched whole, with both brackets, so HTML with attributes passes through unchanged,
// and so do the spans that are made here.
OxString ToHTML(OxString markup)
{
    auto replace = [&](const OxString& tag, const OxString& opening, const OxString& closing) {
        markup.ReplaceNoCase("<" + tag + ">", opening);
        markup.ReplaceNoCase("</" + tag + ">", closing);
    };
    for (const char* name : Classes)
        replace(name, OxFormat("<span class=\"{0}\">").Arg(name), "</span>");
    for (const auto& [tag, opening, closing] : Replacements)
        replace(tag, opening, closing);
    return markup;
}

// The part that a help text marks as the name of what it explains
OxString GetName(const OxString& help)
{
    // The length of the opening tag with its brackets. If that tag is at 0 and the closing one at
    // 9, the name is the 9 - 0 - 6 = 3 characters from 6 on.
    constexpr int TagLength = 6;
    int from = help.FindNoCase("<name>"), to = help.FindNoCase("</name>");
    // A missing closing tag is at -1, which is less than any valid start, so it gives an empty
    // name too.
    return from < 0 || to < from ? OxString() : help.Mid(from + TagLength, to - from - TagLength);
}

// An icon tag is removed up to and including its closing bracket. Without a bracket the rest of
// the text goes with it.
OxString ReplaceIcons(OxString text, const OxString& replacement)
{
    // Goes on behind the inserted text, which is thus not searched itself. An empty replacement
    // leaves the position as it is, but the tag there is gone, so the loop still ends.
    for (int from = 0; (from = text.FindNoCase(IconTag, from)) >= 0; from += replacement.GetLength()) {
        int end = text.Find('>', from);
        text.Delete(from, (end < 0 ? text.GetLength() : end + 1) - from);
        text.Insert(from, replacement);
    }
    return text;
}

OxString MakeImage(const OxString& file)
{
    return "<img src=\"images/" + file + "\" />";
}

OxString MakeHeading(const char* level, const OxString& text)
{
    return "<" + OxString(level) + ">" + text + "</" + level + ">";
}

// Removes the pictures of an earlier run, and nothing else that lies there.
void PrepareFolder(const OxString& folder)
{
    OxFile::CreatePath(folder);
    OxFileTypeList pictures("Pictures", "png");
    OxDirectoryListing listing;
    listing.path = folder;
    listing.fileTypes = &pictures;
    OxFile::ListDirectory(listing);
    for (const OxString& picture : listing.result)
        OxFile::DeleteFile(picture);
}

class Writer {
public:
    // Members are initialized in the order of their declaration, so images has to stay declared
    // before kindImages, which is built from it. The chapter on kinds depends on the top window
    // having no owner, even if the control is only a part of that window.
    Writer(OxControl& control, const OxString& file)
        : control(control), page(file, OxStdFileStream::ForWriting | OxStdFileStream::Create),
          images(OxFile::CombinePath(OxFile::GetDirectory(file), "images")),
          kindImages(OxFile::CombinePath(images, "controls")), hasKinds(!control.GetTopWindow()->owner)
    {
        PrepareFolder(images);
        if (hasKinds)
            PrepareFolder(kindImages);
        // One capture serves all controls, so their pictures show the same moment and fit
        // together.
        OxWindows::Get()->GetWindowSystem().CaptureWindow(control, windowImage);
    }

    void WritePage();

private:
    // The section is finished HTML, made when the kind is first met. The name is what the table is
    // searched by.
    struct Kind {
        OxString name, section;
    };

    void WriteFrame(const char* documentation)
    {
        page.WriteLine(OxGetModule()->LoadDocumentation(documentation));
    }
    void WriteFragment(const OxString& documentation) // of the authors; may be missing
    {
        // Adds no line break, unlike WriteFrame, so an empty fragment leaves no trace in the page.
        page.WriteString(OxGetModule()->LoadDocumentation(documentation));
    }
    void WriteControl(OxControl& part);
    void WriteMeaning(OxControl& part, const OxString& help);
    void WriteCaptionButton(OxControl& part, const OxCaptionButton& button);
    void WriteSmallHeading(const OxString& name, const OxString& picture);
    void WriteText(const OxString& help);
    void AddKind(OxControl& part, const OxXMLItem& help);
    void WriteKinds();

    OxString SaveImage(const OxBitmap& image, const OxString& folder, OxString name);
    OxString SaveControl(OxControl& part, const OxString& folder);
    OxString SaveCaptionButton(OxControl& part, const OxCaptionButton& button);

    OxControl& control;
    OxStdFileStream page;
    OxString images, kindImages; // folders
    bool hasKinds;
    OxBitmap windowImage;
    OxNameHashTable<Kind> kinds;
};

void Writer::WritePage()
{
    page.WriteLine("<!DOCTYPE HTML PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\">");
    page.WriteLine(
        "<html>\n<head>\n<meta http-equiv=\"Content-Type\" content=\"text/html; charset=utf-8\" />");
    page.WriteLine("<title>" + OxGetModule()->GetFullName() + "</title>");
    WriteFrame("DTAGS");
    page.WriteLine("<link rel=\"stylesheet\" href=\"styles.css\" type=\"text/css\" />\n</head>\n<body>");
    WriteFragment("GENDOC_INTRO");
    WriteFrame("DBEGIN");
    if (control.Is(OxControlFlag::EditorRoot))
        WriteFrame("DBEGINMAIN");
    // Has to come before WriteKinds, because this walk fills the table of kinds.
    WriteControl(control);
    for (const OxString& fragment : OxGetModule()->documentationFragments)
        WriteFragment(fragment);
    for (int i = 1; i <= 9; i++)
        WriteFragment("GENDOC_" + OxString::FromInt64(i));
    if (hasKinds)
        WriteKinds();
    WriteFrame("DEND");
    WriteFragment("GENDOC_OUTRO");
    page.WriteLine("</body>\n</html>");
}

void Writer::WriteControl(OxControl& part)
{
    // This leaves out the whole branch, even children that have the flag themselves.
    if (!part.Is(OxControlFlag::InHelp))
        return;
    OxXMLItem help;
    part.BuildHelp(help);
    WriteMeaning(part, help.GetAttribute("info"));
    if (part.captionType != OxCaptionType::None)
        for (const OxCaptionButton* button : part.captionButtonList)
            if (button->visible)
                WriteCaptionButton(part, *button);
    // Done even if WriteMeaning wrote nothing, since a control without a help text can still be
    // the first of its kind.
    if (hasKinds)
        AddKind(part, help);
    // Only children are tested for being visible. The control that the page is about is written in
    // any case.
    for (OxControl* child : part.GetChildren())
        if (child->Is(OxControlFlag::Visible))
            WriteControl(*child);
}

// Writes heading, picture and text of one control. Containers and help groups get a large heading
// with the picture below it, the others a small one with the picture inside.
void Writer::WriteMeaning(OxControl& part, const OxString& help)
{
    constexpr int SmallestPicture = 8; // pixels
    bool isWindow = part.controlType == OxControlType::Window;
    bool isContainer =
        isWindow || part.controlType == OxControlType::Panel || part.controlType == OxControlType::Control;
    OxString name = part.Is(OxControlFlag::EditorRoot) ? OxGetModule()->GetFullName() : GetName(help);
    if (name.IsEmpty() && isWindow)
        name = part.GetID();
    // Without help, just two cases get past this: a window that has an ID, and a container that is
    // the editor root. It comes before SaveControl, so that no picture is saved that the page
    // doesn't use.
    if (help.IsEmpty() && (name.IsEmpty() || !isContainer))
        return;

    OxControl::Point size = part.GetCurrentSize();
    // One long side is enough: a group of 200 by 4 pixels is large, one of 7 by 7 is not.
    bool isLarge =
        (isContainer || part.Is(OxControlFlag::HelpGroup)) && std::max(size.x, size.y) >= SmallestPicture;
    OxString picture = MakeImage(SaveControl(part, images));
    if (isLarge)
        page.WriteLine("\n" + MakeHeading(isWindow ? "h1" : "h2", ReplaceIcons(name, OxString())) + "\n" +
                       picture);
    else
        WriteSmallHeading(name, picture);
    WriteText(help);
}

// The picture stands for the icon that the name mentions.
void Writer::WriteSmallHeading(const OxString& name, const OxString& picture)
{
    bool hasIcon = name.FindNoCase(IconTag) >= 0;
    // Without an icon in the name, the picture is put in front of it.
    page.WriteLine("\n" + MakeHeading("h3", hasIcon ? ReplaceIcons(name, picture) : picture + "\n" + name));
}

void Writer::WriteText(const OxString& help)
{
    // An icon in running text becomes a word, so that "Press [icon] button" reads "Press the
    // button". The outer paragraph is added after ToHTML, which would turn it into a line break.
    if (!help.IsEmpty())
        page.WriteLine("<p>\n" + ToHTML(ReplaceIcons(help, "the")) + "\n</p>");
}

void Writer::WriteCaptionButton(OxControl& part, const OxCaptionButton& button)
{
    // Only buttons whose help text marks a name are written. The test precedes the drawing, so the
    // others leave no file behind.
    OxString name = GetName(button.helpText);
    if (name.IsEmpty())
        return;
    WriteSmallHeading(name, MakeImage(SaveCaptionButton(part, button)));
    WriteText(button.helpText);
}

// The first control of a kind also serves as its picture.
void Writer::AddKind(OxControl& part, const OxXMLItem& help)
{
    OxString name = help.GetAttribute("controlname");
    // Tested before the picture is saved, so there is one picture for each kind, however many
    // controls share it.
    if (name.IsEmpty() || kinds.Find(name))
        return;
    // SaveControl returns the bare file name, so the subfolder is added here to match kindImages.
    OxString section = "<h2>" + name + "</h2>\n" + MakeImage("controls/" + SaveControl(part, kindImages)) +
                       "\n<div class=\"controltypeinfo\">" + help.GetAttribute("control") + "</div>\n<ul>\n";
    for (OxXMLItemIterator i(help, "controlitem"); const OxXMLItem* action = i.Next();)
        section += "<li>" + action->GetText() + "</li>\n";
    // The whole section can go through ToHTML, since the headings, lists and items built here are
    // not among the tags it replaces.
    kinds.Add({name, ToHTML(section + "</ul>\n")});
}

void Writer::WriteKinds()
{
    page.WriteLine("\n<h1>Control specification</h1>");
    page.WriteLine(OxTranslate(
        "<p>Here we will discuss the general properties of all application controls. As a most important "
        "rule you should note, that you can always use any question mark button or F1 key with mouse cursor "
        "at a specified control to get detailed information about what it does and how to use it. If the F1 "
        "key does not work, it is possible that some other application is using it, so please try holding "
        "Ctrl, Alt, Shift or any combination.</p>"));
    kinds.ForEach([&](const Kind& kind) { page.WriteLine(kind.section); });
}

// Returns the name of the file, which is a new one.
OxString Writer::SaveImage(const OxBitmap& image, const OxString& folder, OxString name)
{
    constexpr int MaxLength = 100;                                // systems limit names to 255 bytes
    // The name ends up in the address of an image in the page, where these characters would end it
    // or change its meaning.
    for (char special : {'/', '%', '#', '?', '&', '"', '<', '>'}) // in addresses
        name.ReplaceChar(special, OxString());
    name = name.Mid(0, MaxLength);
    OxString file = name + ".png";
    // The first picture gets the plain name and later ones a number from 0: Gain.png, Gain0.png,
    // Gain1.png. The cut to the maximal length comes earlier, so the number is not cut off.
    for (int i = 0; OxFile::Exists(OxFile::CombinePath(folder, file)); i++)
        file = name + OxString::FromInt64(i) + ".png";
    image.SaveToFile(OxFile::CombinePath(folder, file));
    return file;
}

OxString Writer::SaveControl(OxControl& part, const OxString& folder)
{
    constexpr int IDLength = 56;
    OxControl::Point corner = part.GetWindowPosition(), size = part.GetCurrentSize();
    // At least one pixel each way, so a control without a size still gives a bitmap. The rectangle
    // below includes its last pixel: 40 by 20 runs from 0, 0 to 39, 19.
    OxBitmap image(std::max(size.x, 1), std::max(size.y, 1));
    image.BitBlt({0, 0, size.x - 1, size.y - 1}, windowImage, corner.x, corner.y, 255, OxColorOp::Copy);
    return SaveImage(image, folder, part.GetIDPath(IDLength));
}

OxString Writer::SaveCaptionButton(OxControl& part, const OxCaptionButton& button)
{
    // If the style shows the button as a control, it is cut out of the capture like any other.
    // Otherwise its content is drawn afresh.
    if (OxControl* shown = part.GetStyle().GetCaptionButtonControl(button))
        return SaveControl(*shown, images);
    OxOwnedPointer<OxDrawerToOxBitmap> drawer(part.CreateDrawer());
    int width, height;
    // Measured before the drawer has a target, because the bitmap is made in the size that
    // results.
    button.content->Measure(*drawer, width, height);
    OxBitmap image(std::max(width, 1), std::max(height, 1));
    drawer->SetTarget(&image);
    button.content->Draw(*drawer, {0, 0, width - 1, height - 1});
    return SaveImage(image, images, part.GetIDPath() + "_" + button.name);
}
} // namespace

void OxGenerateDocumentation(OxControl& control, const OxString& file)
{
    Writer(control, file).WritePage();
}

void OxSaveScreenshot(OxControl& control)
{
    constexpr int Max = 99; // is overwritten
    OxBitmap image;
    OxWindows::Get()->GetWindowSystem().CaptureWindow(control, image);
    OxString name = OxGetModule()->GetFullName(), path;
    name.ReplaceNoCase("Korvanta ", OxString());
    // Stops at the first free number, padded to two digits, such as 07. If none is free, path
    // still holds the last one tried.
    for (int i = 0; i <= Max; i++) {
        path = OxFile::CombinePath(OxFile::GetSystemPath(OxFile::User),
                                   name + OxString::FromInt64(i, 10, 2, '0') + ".png");
        if (!OxFile::Exists(path))
            break;
    }
    image.SaveToFile(path);
}
