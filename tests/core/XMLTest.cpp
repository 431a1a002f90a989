/*
 * Checks the XML tree, its reader and writer, and the storing of settings on top of them. Most
 * cases are round trips: a tree is written into a memory stream, loaded again and compared as
 * text, in the indented and the compact layout. The reader is lenient with documents made by hand
 * but reports broken structure by exception, and the writer must refuse whatever the reader
 * wouldn't take back.
 */
#include "core/MemoryStream.h"
#include "core/StoreContext.h"
#include "core/StringList.h"
#include "core/ZLibStream.h"
#include "support/Text.h"

#include <gtest/gtest.h>

static std::string Write(const OxXMLItem& item, bool compact)
{
    OxMemoryStream stream;
    item.WriteDocument(stream, compact);
    return std::string(stream.GetBuffer().GetChars(), stream.GetSize());
}

// The stream refers to the bytes of the document, which must therefore exist until loading is
// done. False means that no markup was found.
static bool Load(OxXMLItem& item, const std::string& document)
{
    OxMemoryStream stream;
    stream.SetData(document.data(), (int)document.size());
    return item.LoadFromStream(stream);
}

// Gives an empty text on success, so each of the three outcomes can be compared as a string.
static std::string GetError(const std::string& document)
{
    try {
        OxXMLItem item;
        return Load(item, document) ? "" : "no markup";
    } catch (const OxException& exception) {
        return Text(exception.message);
    }
}

static std::string ListNames(const OxXMLItem& item)
{
    std::string names;
    // Follows the links between siblings and not the list of children, so that a move which
    // repairs only the list is noticed.
    for (const OxXMLItem* child = item.GetChildren().IsEmpty() ? nullptr : item.GetChildren()[0]; child;
         child = child->GetNext())
        names += Text(child->GetName()) + ",";
    return names;
}

TEST(XMLItem, KeepsAttributesSortedAndUnique)
{
    OxXMLItem item("item");
    item.SetAttribute("zeta", 1);
    item.SetAttribute("Alpha", 0.1);
    item.SetAttribute("mid", 0.1f);
    // Names are compared without case. This replaces the value of zeta and keeps the spelling that
    // came first.
    item.SetAttribute("ZETA", -5);
    ASSERT_EQ(item.GetAttributes().GetCount(), 3);
    // The XML declaration and its line feed are 39 characters long, and the rest is the element.
    // The float is written as 0.1, without the digits that a conversion to double would add.
    EXPECT_EQ(Write(item, true).substr(39), "<item Alpha=\"0.1\" mid=\"0.1\" zeta=\"-5\"/>\n");
    EXPECT_TRUE(item.HasAttribute("MID"));
    EXPECT_EQ(item.RemoveAttribute("mid"), 1);
    EXPECT_FALSE(item.FindAttribute("mid"));
    EXPECT_EQ(item.GetAttribute("mid", "none"), "none");
}

TEST(XMLItem, KeepsSiblingsLinkedWhenTheyMove)
{
    OxXMLItem root("root");
    for (const char* name : {"a", "b", "c", "b", "d"})
        root.AppendSubItem(name);
    // AddSubItem returns the first child of that name if there is one, whereas AppendSubItem
    // always makes another, as the two b show.
    EXPECT_EQ(&root.AddSubItem("B"), root.GetChildren()[1]);
    root.Adopt(&root.GetRequiredSubItem("d"), 0);
    EXPECT_EQ(ListNames(root), "d,a,b,c,b,");
    root.RemoveSubItems("b");
    EXPECT_EQ(ListNames(root), "d,a,c,");
    // Adopting takes the element out of its former parent, so it never has two.
    root.GetRequiredSubItem("c").Adopt(&root.GetRequiredSubItem("a"));
    EXPECT_EQ(ListNames(root), "d,c,");
    EXPECT_EQ(root.GetRequiredSubItem("c").GetRequiredSubItem("a").GetDepth(), 2);
    root.GetRequiredSubItem("d").Delete();
    // With d deleted, c is first and must not point back to it.
    EXPECT_EQ(root.GetChildren()[0]->GetPrevious(), nullptr);
}

TEST(XMLItem, WalkGoesOnBehindRemovedElements)
{
    OxXMLItem root;
    // Removing an element takes its children along, so x, y and z are never visited. The walk goes
    // on with the next sibling, or with d after the a inside c. The root itself isn't visited.
    Load(root, "<r><a><x/><y/></a><b/><a/><c><a><z/></a><d/></c></r>");
    OxXMLTreeIterator walk(root);
    std::string visited;
    while (OxXMLItem* item = walk.Next()) {
        visited += Text(item->GetName());
        if (item->GetName() == "a")
            walk.RemoveCurrent();
    }
    EXPECT_EQ(visited, "abacad");
    EXPECT_EQ(ListNames(root), "b,c,");
}

TEST(XMLItem, MergeConsumesItsPartners)
{
    OxXMLItem root, source;
    Load(root, "<r><a v=\"1\"/><a v=\"1\"/><b/></r>");
    Load(source, "<r w=\"2\"><a v=\"2\"/><b/><c><d/></c></r>");
    root.RandomMerge(source, true);
    // Elements that found a partner are gone from the source. There is no c in root, so that one
    // stays.
    EXPECT_EQ(ListNames(source), "c,");
    EXPECT_EQ(ListNames(root).substr(0, 6), "a,a,b,");
}

TEST(XMLDocument, WritesBothLayouts)
{
    OxXMLItem root("settings");
    root.SetAttribute("Enabled", 1);
    root.AddSubItem("LFO");
    root.AddSubItem("Name").SetText("A & B");
    EXPECT_EQ(Write(root, false), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
                                  "<settings Enabled=\"1\">\n"
                                  "\t<LFO/>\n"
                                  "\t<Name>\n"
                                  "\t\tA &amp; B\n"
                                  "\t</Name>\n"
                                  "</settings>\n");
    EXPECT_EQ(Write(root, true), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
                                 "<settings Enabled=\"1\"><LFO/>\n"
                                 "<Name>A &amp; B</Name>\n"
                                 "</settings>\n");
    // An element without a name can be added, but not written.
    root.AddSubItem("");
    OxMemoryStream stream;
    EXPECT_THROW(root.WriteDocument(stream), OxException);
}

TEST(XMLDocument, WrapsLongTextsAtSpaces)
{
    OxXMLItem root("t");
    std::string word(61, 'w');
    root.SetText(OxString::FromUTF8((word + " x " + word).c_str()));
    std::string document = Write(root, false);
    // The line break takes the place of the space before x. Loading turns it into a single space
    // again, so wrapping doesn't alter the text.
    EXPECT_NE(document.find("\t" + word + "\n\tx " + word + "\n"), std::string::npos);
    OxXMLItem loaded;
    Load(loaded, document);
    EXPECT_EQ(loaded.GetText(), root.GetText());
}

TEST(XMLDocument, GivesBackEveryValue)
{
    OxXMLItem root("root"), loaded;
    // Holds what a careless writer would lose: outer and double spaces, both quotes, a line feed
    // and a tab. The literal &amp; must come back as five characters and not as one.
    OxString value = OxString::FromUTF8("  <&>\"'\n\ttwo  spaces &amp; \xC3\xA9 \xF0\x9F\x98\x80 ");
    root.SetAttribute("value", value);
    OxXMLItem* item = &root;
    for (int i = 0; i < 40; i++)
        item = &item->AddSubItem("deeper");
    for (bool compact : {false, true}) {
        ASSERT_TRUE(Load(loaded, Write(root, compact)));
        EXPECT_EQ(loaded.GetAttribute("value"), value);
        EXPECT_EQ(Write(loaded, compact), Write(root, compact));
    }
    OxMemoryStream packed;
    root.SaveCompressed(packed);
    packed.Seek(0, OxStream::FromStart);
    // Empties the tree, so that a load which did nothing couldn't pass.
    loaded.Clear();
    ASSERT_TRUE(loaded.LoadCompressed(packed));
    EXPECT_EQ(Write(loaded, true), Write(root, true));
}

// Half a character, or one that the codec writes as a bare quote, would end a value too early or too late.
TEST(XMLDocument, LeavesOutWhatCantBeWritten)
{
    // Half a pair at the end, half a pair at the start, a pair that is written as the byte 0x22,
    // and two first halves in a row.
    const char16_t* names[] = {u"a\xD83D",
                               (u"\xDE00"
                                u"a"),
                               u"a\xDBFF\xDE22", u"a\xD83D\xD83D"};
    for (const char16_t* name : names) {
        OxXMLItem root("root"), loaded;
        root.SetAttribute("name", name);
        // Follows "name" in the sorted order, so a value that ended in the wrong place would
        // damage this one.
        root.SetAttribute("next", "b");
        ASSERT_TRUE(Load(loaded, Write(root, false)));
        EXPECT_EQ(loaded.GetAttribute("name"), "a");
        EXPECT_EQ(loaded.GetAttribute("next"), "b");
    }
}

TEST(XMLDocument, WritesNoMoreNestingThanItReads)
{
    OxXMLItem root("a"), loaded;
    OxXMLItem* item = &root;
    // Starts at 1 because the root is a level, too. The tree is then exactly as deep as allowed,
    // and the element added below is one too many.
    for (int i = 1; i < OxXMLItem::MaxNesting; i++)
        item = &item->AppendSubItem("a");
    for (bool compact : {false, true})
        EXPECT_TRUE(Load(loaded, Write(root, compact)));
    item->AppendSubItem("a");
    for (bool compact : {false, true})
        EXPECT_THROW(Write(root, compact), OxException);
}

TEST(XMLParser, AcceptsWhatPeopleWrite)
{
    // Runs of white space shrink to one space, and texts around a child are joined in front of it.
    // Unknown entities stay as plain text. A line feed in an attribute is dropped unless it is
    // written as &#10;. Attributes that differ only in case both stay, unlike with SetAttribute.
    const struct {
        const char *document, *result;
    } cases[] = {
        {"<a>  hello \n\n  world </a>", "<a>hello world</a>"},
        {"<a>x<b/>y</a>", "<a>x y<b/>"},
        {"<a v=\"1&AMP;2&#10;3&copy;&amp\"/>", "<a v=\"1&amp;2&#10;3&amp;copy;&amp;\"/>"},
        {"<a v=\"one\ntwo\"/>", "<a v=\"onetwo\"/>"},
        {"<?xml encoding='utf-8'?>\n<a v=x w='\"y\" &lt; z'/>", "<a v=\"x\" w=\"&quot;y&quot; &lt; z\"/>"},
        {"<a z=1 B=2 m=3 b=4/>", "<a b=\"4\" B=\"2\" m=\"3\" z=\"1\"/>"},
        {"<!DOCTYPE a><!-- no > element --> <a><![CDATA[ <raw>&amp; ]]></a>", "<a>&lt;raw&gt;&amp;amp;</a>"},
        {"<><= <a/><b/>", "<a/>"},
        {"<a><b>", "<a><b/>"}, // the end is missing
        {"<?xml encoding=\"ISO-8859-2\"?>\n<a v=\"\xB1\"/>", "<a v=\"\xC4\x85\"/>"},
    };
    for (auto& example : cases) {
        OxXMLItem item;
        ASSERT_TRUE(Load(item, example.document)) << example.document;
        // Only as much as the expected text is compared, so the results above may leave out the
        // closing tags.
        EXPECT_EQ(Write(item, true).substr(39, std::strlen(example.result)), example.result);
    }
}

TEST(XMLParser, NamesWhatIsWrong)
{
    std::string deep;
    // Far more levels than allowed. The reader has to stop by its own limit, before the depth can
    // exhaust the stack.
    for (int i = 0; i < 100000; i++)
        deep += "<a>";
    const struct {
        std::string document, error;
    } cases[] = {
        {"", "no markup"},
        {"<?xml version=\"1.0\"?>", "The XML does not contain any elements."},
        {"text <a/>", "Text outside of any element."},
        {"<a></b>", "Invalid file contents. Invalid closing element name."},
        {"<a></a b>", "Invalid file contents. Invalid closing element syntax."},
        {"<a v", "Invalid file contents. Invalid character found where attribute expected."},
        {"<a v=\"x", "Invalid file contents. No ending delimiter found."},
        {"<a / b>", "Invalid file contents. Invalid element finishing sequence."},
        {"<a =>", "Invalid file contents. Special character found where attribute expected."},
        {"<", "Invalid file contents. No element name found."},
        {"<?xml encoding=\"none\"?><a/>", "No codec found for encoding none."},
        {deep, "Invalid file contents. Elements are nested too deeply."},
    };
    for (auto& example : cases)
        EXPECT_EQ(GetError(example.document), example.error) << example.document.substr(0, 50);
}

TEST(XMLItem, PayloadsKeepTheirBytes)
{
    std::string bytes(8192, 'x'); // fills the reader's blocks exactly
    bytes[5] = 0;
    OxXMLItem item("data");
    for (bool compressed : {false, true})
        for (int length : {0, 3, 8192}) {
            OxMemoryStream read;
            // Bytes that are already there must survive. The payload goes in at the position,
            // which stays in front of it, ready for reading.
            read.WriteZeros(2);
            item.SetPayload(bytes.data(), length, compressed);
            item.GetPayload(read, compressed);
            EXPECT_EQ(read.GetPosition(), 2);
            EXPECT_EQ(std::string(read.GetBuffer().GetChars() + 2, read.GetSize() - 2),
                      bytes.substr(0, length));
            std::string block(length, ' ');
            item.GetPayload(block.data(), length, compressed);
            EXPECT_EQ(block, bytes.substr(0, length));
        }
    char block[4] = "...";
    // Without compression a payload is hexadecimal text, so this is "AB". Three bytes are asked
    // for and two exist, so the last one keeps its dot.
    item.SetText("4142");
    item.GetPayload(block, 3, false);
    EXPECT_STREQ(block, "AB.");
    item.SetPayload("x", 1, true);
    // Unlike plain payloads, a compressed one that is too short throws.
    EXPECT_THROW(item.GetPayload(block, 3, true), OxException);
}

TEST(StoreContext, LeavesOutDefaults)
{
    OxStoreContext saving("state");
    int count = 7;
    double gain = 0.25;
    OxString name = "n";
    uint8_t flags[3] = {1, 0, 2};
    // Storing a default must also remove an older value, or loading would bring back the 3.
    saving.GetRoot().SetAttribute("count", 3);
    saving.Store("count", count, 7);
    saving.GetSubContext("sub").Store("gain", gain, 0.5);
    saving.Store("name", name, "");
    // Flags are numbered from 1 here and default to true, so only the second is written, as Item2.
    // The 2 counts as true.
    saving.StoreFlagBlock(flags, 3, "Item", 1, true);
    EXPECT_EQ(Write(saving.GetRoot(), true).substr(39),
              "<state Item2=\"0\" name=\"n\"><sub gain=\"0.25\"/>\n</state>\n");

    OxStoreContext loading;
    loading.GetRoot().CopyFrom(saving.GetRoot());
    // Values that differ from what loading should give, so a variable left untouched is noticed.
    count = 0, gain = 0, name = "", flags[0] = flags[1] = flags[2] = 9;
    loading.Store("count", count, 7);
    loading.GetSubContext("sub").Store("gain", gain, 0.5);
    loading.Store("name", name, "");
    loading.StoreFlagBlock(flags, 3, "Item", 1, true);
    EXPECT_EQ(count, 7);
    EXPECT_EQ(gain, 0.25);
    EXPECT_EQ(name, "n");
    // Packs the flags into bits, where 1, 0, 1 gives 4 + 0 + 1. The stored 2 comes back as 1,
    // since only true or false is kept.
    EXPECT_EQ(flags[0] << 2 | flags[1] << 1 | flags[2], 5);
    // A part that was never saved gives the defaults and doesn't fail.
    loading.GetSubContext("missing").Store("gain", gain, 0.5);
    EXPECT_EQ(gain, 0.5);
}
