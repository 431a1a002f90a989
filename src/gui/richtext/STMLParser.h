#pragma once

#include "core/MLParser.h"
#include "graphics/TextFlags.h"
#include "gui/richtext/STMLItem.h"

class OxSTMLParagraph;
class OxSTMLTableCell;
class OxSTMLTableRow;

// Builds the items of a rich text from its markup. Unknown tags are ignored; `<tagset name=key><b></tagset>`
// defines one.
class OxSTMLParser : public OxMLParser {
public:
    OxSTMLParser(OxSTMLContainer& document, bool isSingleLine)
        : container(&document), isSingleLine(isSingleLine)
    {
    }

protected:
    bool OnElement(const OxString& name, OxList<OxAttribute*>& attributes, bool closing) override;
    bool OnText(const OxString& text) override;

private:
    using Attributes = OxList<OxAttribute*>;

    struct Tag {
        const Attributes& attributes;
        bool closing;
        int value; // of the table of tags
    };
    struct TagDefinition {
        const char* name;
        void (OxSTMLParser::*handle)(const Tag&);
        int value;
    };
    static const TagDefinition Tags[];

    struct TagSet {
        struct Entry {
            OxString name;
            Attributes attributes;
            bool closing;
        };
        OxString name;
        OxList<Entry> entries;
    };

    void Dispatch(const OxString& name, const Attributes& attributes, bool closing);
    void Replay(const TagSet& set, bool closing);

    void OnFont(const Tag& tag);
    void OnColor(const Tag& tag);
    void OnAlpha(const Tag& tag);
    void OnInverse(const Tag& tag);
    void OnParagraph(const Tag& tag);
    void OnAlignment(const Tag& tag);
    void OnRow(const Tag& tag);
    void OnCell(const Tag& tag);
    void OnListItem(const Tag& tag);
    void OnImage(const Tag& tag);
    void OnLine(const Tag& tag);
    template <class Object>
    void OnObject(const Tag& tag);

    void SetStyle(OxList<int>& stack, int value, bool closing);
    void BeginParagraph();
    void BeginRun();
    template <class Item>
    Item& AddItem();
    OxSTMLTableRow& OpenRow();
    OxSTMLTableCell& OpenCell();
    void CloseRow();

    struct Row {
        OxSTMLTableRow* row;    // not owned
        OxSTMLContainer* outer; // in which it stands
    };

    OxSTMLContainer* container;           // null between cells, where text is dropped
    OxSTMLParagraph* paragraph = nullptr; // takes the text; begun when there is some
    OxList<Row> openRows;

    OxList<int> fonts, colors, alphas; // of the open tags
    int inverseCount = 0;
    int alignment = OxTextFlags::Justify;
    bool isSingleLine;

    OxList<TagSet*> tagSets;
    TagSet* definedSet = nullptr; // between its tags
    int replayDepth = 0;
};
