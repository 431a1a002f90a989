#pragma once

#include "core/XMLItem.h"

class OxMLTokenizer;

// Scans markup and reports its elements and texts in their order.
class OxMLParser {
public:
    virtual ~OxMLParser() = default;

    // False when there was no markup at all.
    bool Parse(OxMLTokenizer& tokenizer);
    bool Parse(const OxString& text);

protected:
    // Both return true to stop. An empty element is opened and closed; its attributes may be taken out of the
    // list, which is sorted by name.
    virtual bool OnElement(const OxString& name, OxList<OxAttribute*>& attributes, bool closing) = 0;
    virtual bool OnText(const OxString&) { return false; }

private:
    bool ParseMarkup(OxMLTokenizer& tokenizer);
    bool ParseClosingTag(OxMLTokenizer& tokenizer);
    bool ParseDeclaration(OxMLTokenizer& tokenizer);
    bool ParseTag(OxMLTokenizer& tokenizer);
};
