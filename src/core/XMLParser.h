#pragma once

#include "core/MLParser.h"

// Builds the tree of an element, which takes the document's root.
class OxXMLParser : public OxMLParser {
public:
    explicit OxXMLParser(OxXMLItem& root) : root(root) {}

    OxXMLItem* GetOpenElement() const { return current; } // the innermost one; null when all are closed

protected:
    bool OnElement(const OxString& name, OxList<OxAttribute*>& attributes, bool closing) override;
    bool OnText(const OxString& text) override;

private:
    OxXMLItem& root;
    OxXMLItem* current = nullptr; // the innermost open element
    int nesting = 0;
};
