/*
 * Builds the content of a menu row: the constructors that take text fill a one-row table with an
 * icon cell and a text cell and hand it to the one that takes finished content.
 */
#include "gui/lists/MenuItem.h"

#include "gui/lists/Menu.h"
#include "gui/richtext/STML.h"

namespace {
// A row with a cell for the icon and one for the text.
constexpr char Row[] = "<tr padding=0 cellspaces=0 height=100%><td valign=center width=MaxStdIconSizeX "
                       "fill=FFFFFF0C padding=3>{0}</td><td valign=center{1}>{2}</td></tr>";

OxContentDataRef MakeRow(const OxString& icon, const char* attributes, const OxString& text,
                         const OxBitmap* bitmap = nullptr)
{
    auto* row = new OxSTML;
    OxContentDataRef content = OxContentDataRef::FromSTML(row);
    row->SetText(OxFormat(Row).Arg(icon).Arg(attributes).Arg(text));
    // Becomes image 0, which the constructor that takes a bitmap names in its markup.
    if (bitmap)
        row->SetImage(0, bitmap);
    content.Change().SetBorders(0, 0);
    return content;
}
} // namespace

OxMenuItem::OxMenuItem(const OxContentDataRef& content, int id) : id(id), content(content) {}

OxMenuItem::OxMenuItem(const OxString& text, int icon, int id)
    : OxMenuItem(MakeRow(OxSTML::MakeIcon(icon), "", text), id)
{
}

OxMenuItem::OxMenuItem(const OxString& text, const OxBitmap* icon, int id)
    : OxMenuItem(MakeRow("<img number=0 align=center valign=center>", "", text, icon), id)
{
}

// The attribute starts with a space because Row puts it straight after another one.
OxMenuItem::OxMenuItem(const OxString& title, const OxString& description, int icon, int id)
    : OxMenuItem(MakeRow(OxSTML::MakeIcon(icon), " autosize=1",
                         OxFormat("<p><b>{0}</b><p>{1}").Arg(title).Arg(description)),
                 id)
{
}

// Defined here, where OxMenu is complete; the header just declares that class, and submenu may
// have to delete one.
OxMenuItem::~OxMenuItem() = default;
