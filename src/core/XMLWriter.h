#pragma once

#include "core/TextWriter.h"
#include "core/XMLItem.h"

// Writes a tree as a document, indented or compact.
class OxXMLWriter {
public:
    OxXMLWriter(OxStream& stream, const OxString& codec);
    void Write(const OxXMLItem& item, bool compact);

private:
    void WriteIndented(const OxXMLItem& item, int depth);
    void WriteCompact(const OxXMLItem& item, int depth);
    void AppendTag(const OxXMLItem& item, int depth);
    void AppendWrapped(const OxString& text, int indent);
    void EndLine();

    OxTextWriter writer;
    OxString line; // text whose end hasn't been reached yet
};
