// Packs files into one resource package:  pack PACKAGE FILE...
// A file's name without its extension is the name that it is looked up by. XML is compressed.
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <set>
#include <string>
#include <zlib.h>

// Makes text fit for an attribute in double quotes, which is why single quotes can stay. The name
// a&b becomes a&amp;b.
static std::string Escape(const std::string& text)
{
    std::string result;
    for (char letter : text)
        result += letter == '&'   ? "&amp;"
                  : letter == '"' ? "&quot;"
                  : letter == '<' ? "&lt;"
                                  : std::string(1, letter);
    return result;
}

static std::string Compress(const std::string& contents)
{
    // The bound covers the worst case, so the output always fits. The call then sets size to the
    // bytes really used, and the string is cut to that.
    uLongf size = compressBound(contents.size());
    std::string result(size, 0);
    compress2((Bytef*)result.data(), &size, (const Bytef*)contents.data(), contents.size(), 9);
    result.resize(size);
    return result;
}

int main(int count, char** arguments)
{
    if (count < 2) {
        std::cerr << "pack PACKAGE FILE...\n";
        return 2;
    }
    // Index and data grow side by side, because the index comes first in the package but is
    // complete only after the last file.
    std::string index = "<package><resources>", data;
    std::set<std::string> ids;
    for (int i = 2; i < count; i++) {
        std::filesystem::path path = arguments[i];
        std::string id = path.stem().string();
        std::ifstream file(arguments[i], std::ios::binary);
        // Folder and extension don't count, so a/knob.png and b/knob.xml clash. The name is
        // entered only if the file could be opened, which lets the message tell the two cases
        // apart.
        if (!file || !ids.insert(id).second) {
            std::cerr << arguments[i] << (file ? ": there are two of this name\n" : ": can't be read\n");
            return 1;
        }
        std::string contents(std::istreambuf_iterator<char>(file), {});
        // The comparison respects case, so a file ending in .XML is stored as it is.
        bool compressed = path.extension() == ".xml";
        if (compressed)
            contents = Compress(contents);
        // Offsets count from the start of the data, not of the package, and sizes are those
        // stored, after compression. If the first file takes 100 bytes, the second has offset 100.
        index += "<resource id=\"" + Escape(id) + "\" offset=\"" + std::to_string(data.size()) +
                 "\" size=\"" + std::to_string(contents.size()) +
                 (compressed ? "\" compressed=\"1\"/>" : "\"/>");
        data += contents;
    }
    index += "</resources></package>";

    // Twelve bytes in the machine's byte order. The index follows them, so the data begins at 12
    // plus the index's size.
    uint32_t header[] = {0, (uint32_t)index.size(), (uint32_t)data.size()};
    std::ofstream package(arguments[1], std::ios::binary);
    package.write((const char*)header, sizeof header);
    package << index << data;
    package.close();
    // Closing has written out what was buffered, so a failed write shows in the stream's state by
    // now.
    return package ? 0 : 1;
}
