/*
 * Turns the events of the markup parser into a tree: an opening element becomes a child of the
 * current one, and a closing one steps back to its parent.
 */
#include "core/XMLParser.h"

#include "core/Format.h"

bool OxXMLParser::OnElement(const OxString& name, OxList<OxAttribute*>& attributes, bool closing)
{
    if (closing) {
        // Names are matched without regard to case; a closing element with none open is refused
        // too.
        if (!current || !current->GetName().EqualsNoCase(name))
            OxThrowInvalidFile("Invalid closing element name.");
        // The count decides when the root is closed, because the root may itself have a parent in
        // a larger tree.
        current = --nesting ? current->GetParent() : nullptr;
        return !current;
    }
    if (++nesting > OxXMLItem::MaxNesting)
        OxThrowInvalidFile("Elements are nested too deeply.");
    if (current) {
        current = &current->AppendSubItem(name);
    } else {
        current = &root;
        root.SetName(name);
    }
    current->TakeAttributes(attributes);
    return false;
}

bool OxXMLParser::OnText(const OxString& text)
{
    // Text of white space alone is dropped, so the indentation of a document doesn't become
    // content.
    OxString trimmed = text.GetTrimmed();
    if (trimmed.IsEmpty())
        return false;
    if (!current)
        OxThrow(OxException::General, "Text outside of any element.");
    if (current->GetText().IsEmpty()) {
        current->SetText(trimmed); // without a copy
        return false;
    }
    // Pieces separated by child elements are joined with a space.
    current->AppendText(" ");
    current->AppendText(trimmed);
    return false;
}
