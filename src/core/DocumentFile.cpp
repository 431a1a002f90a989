#include "core/DocumentFile.h"

#include "core/File.h"
#include "core/Format.h"
#include "core/MLTokenizer.h"
#include "core/StdFileStream.h"
#include "core/XMLParser.h"

#include <algorithm>

namespace {

// What follows the root: neither another document nor the tail of a longer one.
class EndParser : public OxMLParser {
protected:
    bool OnElement(const OxString&, OxList<OxAttribute*>&, bool) override { OnMore(); }
    bool OnText(const OxString& text) override
    {
        if (!text.GetTrimmed().IsEmpty())
            OnMore();
        return false;
    }

private:
    [[noreturn]] static void OnMore() { OxThrowInvalidFile("There is more behind the end."); }
};

void RemoveOpenElement(OxXMLItem* open, const char* name)
{
    while (open && !open->GetName().EqualsNoCase(name))
        open = open->GetParent();
    if (open && open->GetParent())
        open->Delete();
}

} // namespace

OxByteBufferRef OxDocumentFile::Read(const OxString& path)
{
    OxStdFileStream file(path, OxStdFileStream::ForReading);
    OxByteBufferRef contents((int)std::min<int64_t>(file.GetSize(), INT32_MAX));
    file.ReadExact(contents.GetWritableData(), contents.GetSize());
    return contents;
}

void OxDocumentFile::Parse(const OxByteBufferRef& contents, OxXMLItem& root, const char* whole)
{
    OxString name = root.GetName();
    root.Clear();
    root.SetName(name);
    OxMemoryStream stream;
    stream.SetBuffer(contents);
    OxTextReader reader(stream, "utf-8");
    OxMLTokenizer tokenizer(reader);
    OxXMLParser parser(root);
    try {
        parser.Parse(tokenizer);
        if (parser.GetOpenElement())
            OxThrowInvalidFile("The end is missing.");
        EndParser().Parse(tokenizer);
    } catch (const OxException&) {
        RemoveOpenElement(parser.GetOpenElement(), whole);
        throw;
    }
}

OxString OxDocumentFile::KeepAside(const OxString& name, const OxByteBufferRef& contents,
                                   const OxString& extension)
{
    OxString copy = name + extension;
    for (int i = 2; OxFile::Exists(copy); i++) {
        if (Read(copy) == contents)
            return copy;
        copy = name + OxString::FromInt64(i) + extension;
    }
    OxMemoryStream stream;
    stream.SetBuffer(contents);
    OxStdFileStream::Save(copy, stream);
    return copy;
}
