/*
 * Passes an element through the clipboard as an indented XML document, which is parsed back like
 * one from another stream.
 */
#include "core/Clipboard.h"
#include "core/XMLItem.h"

void OxXMLItem::SaveToClipboard(int format, const OxXMLItem& item)
{
    OxMemoryStream document;
    item.WriteDocument(document);
    OxClipboard::PutStream(format, document);
}

bool OxXMLItem::LoadFromClipboard(int format, OxXMLItem& item)
{
    OxMemoryStream document;
    OxClipboard::GetStream(format, document);
    return item.LoadFromStream(document);
}
