/*
 * Writes the XML declaration and then the tree, recursively, in one of two layouts. Both collect
 * output in a shared line, which EndLine hands to the text writer and empties. AppendTag does the
 * start tags and the checks for both.
 */
#include "core/XMLWriter.h"

#include "core/Format.h"
#include "core/XMLEscaper.h"

#include <algorithm>

// Deeper elements are written with the same 32 tabs, so indentation doesn't grow with the nesting.
static constexpr int MaxIndent = 32;
static constexpr int TextWidth = 60; // a longer text breaks at the next space

OxXMLWriter::OxXMLWriter(OxStream& stream, const OxString& codec) : writer(stream, codec)
{
    writer.WriteLine(OxFormat("<?xml version=\"1.0\" encoding=\"{0}\"?>").Arg(codec));
}

void OxXMLWriter::Write(const OxXMLItem& item, bool compact)
{
    compact ? WriteCompact(item, 0) : WriteIndented(item, 0);
    // Closing the writer ends the document, so an object serves for one Write.
    writer.Close();
}

void OxXMLWriter::EndLine()
{
    line.Append("\n");
    writer.WriteText(line);
    line.Delete(0, OxString::Max); // keeps its storage
}

void OxXMLWriter::AppendTag(const OxXMLItem& item, int depth)
{
    // The root has depth 0, so depths 0 to 999 pass: the same 1000 levels that the parser accepts.
    if (depth >= OxXMLItem::MaxNesting)
        OxThrow(OxException::General, "Elements are nested too deeply.");
    if (item.GetName().IsEmpty())
        OxThrow(OxException::General, "XML entity cannot have empty name.");
    line.Append("<");
    line.Append(item.GetName());
    for (const OxAttribute* attribute : item.GetAttributes()) {
        line.Append(" ");
        line.Append(attribute->name);
        line.Append("=\"");
        line.Append(OxXMLEscaper::Escape(attribute->value));
        line.Append("\"");
    }
    // Both layouts test the same condition to leave out the closing tag, so the three places must
    // agree.
    if (item.GetChildren().IsEmpty() && item.GetText().IsEmpty())
        line.Append("/");
    line.Append(">");
}

void OxXMLWriter::AppendWrapped(const OxString& text, int indent)
{
    for (int start = 0; start < text.GetLength();) {
        // With spaces at 58 and 64, the search from 60 finds 64: the line takes characters 0 to
        // 63, the space is dropped and the next line starts at 65. Without a further space, the
        // whole rest stays on one line.
        int end = text.Find(' ', start + TextWidth);
        if (end < 0)
            end = text.GetLength();
        line.AppendChars('\t', indent);
        line.Append(text.Mid(start, end - start));
        EndLine();
        start = end + 1;
    }
}

void OxXMLWriter::WriteIndented(const OxXMLItem& item, int depth)
{
    int indent = std::min(depth, MaxIndent);
    line.AppendChars('\t', indent);
    AppendTag(item, depth);
    EndLine();
    if (item.GetChildren().IsEmpty() && item.GetText().IsEmpty())
        return;
    // Escaping comes before wrapping, so the width counts the characters really written.
    AppendWrapped(OxXMLEscaper::Escape(item.GetText()), indent + 1);
    for (const OxXMLItem* child : item.GetChildren())
        WriteIndented(*child, depth + 1);
    line.AppendChars('\t', indent);
    line.Append("</");
    line.Append(item.GetName());
    line.Append(">");
    EndLine();
}

void OxXMLWriter::WriteCompact(const OxXMLItem& item, int depth)
{
    AppendTag(item, depth);
    if (!item.GetChildren().IsEmpty() || !item.GetText().IsEmpty()) {
        line.Append(OxXMLEscaper::Escape(item.GetText()));
        for (const OxXMLItem* child : item.GetChildren())
            WriteCompact(*child, depth + 1);
        line.Append("</");
        line.Append(item.GetName());
        line.Append(">");
    }
    // Only the root and its direct children end a line. For a root a with children b and c, the
    // first line holds the start of a and all of b, the second c, the third the end of a.
    if (depth <= 1)
        EndLine();
}
