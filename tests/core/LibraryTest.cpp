/*
 * Tests the parts that a plug-in library rests on: resource packages, the one module object of the
 * process, and shared libraries that are loaded and unloaded. Packages are built by hand, damaged
 * byte by byte or made by the real packer, then read through OxResourceArchive. The library tests
 * follow a fixed order from initialization to shutdown, and the last one compares threads, open
 * files and heap use before and after many visits.
 */
#include "core/Library.h"

#include "core/DynamicLibrary.h"
#include "core/File.h"
#include "core/Thread.h"
#include "support/TemporaryFolder.h"
#include "support/Variable.h"

#include <gtest/gtest.h>

#include <dlfcn.h>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <thread>
#include <vector>

namespace {

OxString Text(OxStream& stream)
{
    return stream.ReadAllAsText(false);
}

// A snapshot of what the process holds at this moment. Two of them, taken before and after some
// work, show whether it has left anything behind.
struct Counts {
    long threads, files;
    size_t memory;
    Counts()
    {
        using Folder = std::filesystem::directory_iterator;
        threads = std::distance(Folder("/proc/self/task"), Folder());
        // The iterator itself has the folder open while it counts, which adds the same one to each
        // snapshot and cancels out in a comparison.
        files = std::distance(Folder("/proc/self/fd"), Folder());
        memory = mallinfo2().uordblks;
    }
};

// A package by hand, since saving always compresses the index.
std::string MakePackage(const std::string& index, const std::string& data)
{
    // Three 32-bit words in the machine's byte order come first, the last two being the sizes of
    // index and data. The index follows directly, then the data, and offsets in the index count
    // from the start of the data.
    uint32_t header[] = {0, (uint32_t)index.size(), (uint32_t)data.size()};
    return std::string((char*)header, sizeof header) + index + data;
}

// Meant for six bytes of data. "Logo" covers bytes 0 to 3 and "eq" bytes 4 and 5. The second
// "logo" differs from the first only in case, "outside" would need a seventh byte, and "negative"
// starts before the data.
constexpr char Index[] = R"(<p><resources>
    <resource id="Logo" offset="0" size="4"/>
    <style id="external"/>
    <resourceEq id="eq" offset="4" size="2"/>
    <resource id="logo" offset="4" size="2"/>
    <resource id="outside" offset="5" size="2"/>
    <resource id="negative" offset="-1" size="2"/>
</resources></p>)";

} // namespace

TEST(ResourceArchive, LoadsAndSavesPackages)
{
    std::string package = MakePackage(Index, "abcdef");
    OxMemoryStream stream;
    stream.SetData(package.data(), (int)package.size());
    // Declared after the package and its stream, so the archives are destroyed before the memory
    // that one of them is loaded from.
    OxResourceArchive archive, copy;
    archive.LoadPackageFromMemory(stream);
    OxMemoryStream saved;
    archive.SavePackage(saved);
    // Writing has left the position at the end, so loading must start with a rewind.
    saved.Seek(0, OxStream::FromStart);
    copy.LoadPackageFromStream(saved);
    for (OxResourceArchive* loaded : {&archive, &copy}) {
        EXPECT_EQ(loaded->GetResourceCount(), 3);
        // Names are compared without regard to case, and the first of two equal names wins: the
        // later "logo" would give "ef".
        EXPECT_EQ(Text(loaded->GetResource("LOGO").GetStream()), "abcd");
        EXPECT_EQ(Text(loaded->GetResource("logo").GetStream()), "abcd"); // once more from the start
        EXPECT_EQ(Text(loaded->GetResource("eq").GetContents()), "ef");
        EXPECT_FALSE(loaded->HasResource("external"));
    }
    try {
        archive.GetResource("nothing");
        FAIL();
    } catch (const OxException& error) {
        EXPECT_EQ(error.message, "Cannot find requested resource (nothing).");
    }
}

TEST(ResourceArchive, InflatesCompressedEntries)
{
    OxMemoryStream data;
    OxZLibStream deflater(&data, true);
    deflater.Write("hello", 5);
    // The compressed data is complete only after this call, so its size mustn't be taken earlier.
    deflater.Finish();
    std::string index = R"(<p><resources><resource id="a" compressed="1" offset="0" size=")" +
                        std::to_string(data.GetSize()) + "\"/></resources></p>";
    std::string package = MakePackage(index, std::string(data.GetBuffer().GetChars(), data.GetSize()));
    OxMemoryStream stream;
    stream.SetData(package.data(), (int)package.size());
    OxResourceArchive archive;
    archive.LoadPackageFromMemory(stream);
    // The second round shows that reading an entry doesn't use it up: it is inflated from its
    // start again.
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(Text(archive.GetResource("a").GetContents()), "hello");
    // A compressed entry is available through GetContents only. GetStream refuses it instead of
    // handing out the packed bytes.
    EXPECT_THROW(archive.GetResource("a").GetStream(), OxException);
}

TEST(ResourceArchive, SurvivesDamage)
{
    std::string package = MakePackage(Index, "abcdef");
    for (size_t i = 0; i < package.size(); i++)
        for (int change : {0xFF, 1, -1}) {
            std::string damaged = change < 0 ? package.substr(0, i) : package;
            if (change > 0)
                damaged[i] = (char)(damaged[i] ^ change);
            for (bool copies : {false, true}) {
                OxMemoryStream stream;
                stream.SetData(damaged.data(), (int)damaged.size());
                OxResourceArchive archive;
                // Damage may go unnoticed or raise an OxException, and both are fine. A crash or
                // an exception of another type ends the test.
                try {
                    copies ? archive.LoadPackageFromStream(stream) : archive.LoadPackageFromMemory(stream);
                    Text(archive.GetResource("logo").GetStream());
                } catch (const OxException&) {
                }
            }
        }
}

TEST(ResourceArchive, ReadsWhatTheBuildPacks)
{
    TemporaryFolder temporary;
    std::string folder = temporary.path + "/";
    std::ofstream(folder + "first.txt") << "1";
    std::ofstream(folder + "a&b.xml") << "<x/>";
    // The first argument is the package to write, the others are the files to put in.
    OxStringList arguments;
    for (const char* file : {"package.krf", "first.txt", "a&b.xml"})
        arguments.Add(OxString::FromUTF8((folder + file).c_str()));
    // The packer is expected in the same folder as the running test program, whatever the current
    // folder is.
    OxString packer = OxFile::ResolvePath(
        OxString::FromUTF8(std::filesystem::read_symlink("/proc/self/exe").c_str()), "pack");
    ASSERT_EQ(OxFile::Execute(packer, &arguments, OxString(), true), 0);
    OxResourceArchive archive;
    archive.LoadPackageFromFile(arguments[0]);
    // Entries are named after their files without the extension. GetStream also shows that this
    // text file was stored uncompressed.
    EXPECT_EQ(Text(archive.GetResource("first").GetStream()), "1");
    // The ampersand has a meaning of its own in XML, so this name shows that it survives the way
    // through the index.
    EXPECT_EQ(Text(archive.GetResource("a&b").GetContents()), "<x/>");
}

TEST(Library, HasOneModuleFromTheFirstUseToTheLast)
{
    TemporaryFolder temporary;
    const std::string& folder = temporary.path;
    // Set before the module exists, so that the data path leads into the temporary folder and not
    // into the user's own.
    Variable home("XDG_DATA_HOME", folder.c_str());

    // Holds only if no earlier test in this process has left a module behind.
    EXPECT_EQ(OxGetModule(), nullptr);
    OxLibraryInitializeOnce();
    OxModule* module = OxGetModule();
    ASSERT_NE(module, nullptr);
    OxLibraryInitializeOnce();
    EXPECT_EQ(OxGetModule(), module);
    EXPECT_EQ(OxFile::GetNameWithoutExtension(module->GetFullName()), "test_core");

    OxString data = module->GetGlobalDataPath();
    EXPECT_EQ(data, OxString::FromUTF8((folder + "/Korvanta/Data").c_str()));
    OxFile::CreatePath(OxFile::CombinePath(data, "Doc"));
    // The file holds the accented letter as two bytes of UTF-8, while the loaded text is expected
    // to have the single byte E9.
    std::ofstream(folder + "/Korvanta/Data/Doc/FPresets.txt") << "\u00E9\n2";
    EXPECT_EQ(module->LoadDocumentation("FPresets"), "\xE9\n2");
    // No file of this name was written to the data folder, so the text has to come from elsewhere.
    EXPECT_TRUE(module->LoadDocumentation("FModulator").StartsWith("<name>Modulator</name>"));
    EXPECT_EQ(module->LoadDocumentation("Nothing"), "");
    OxServiceArguments arguments;
    EXPECT_EQ(module->CallService("oxregisterallplugins", arguments), 0);
    EXPECT_EQ(module->CallService("nothing", arguments), -1);

    // One call is enough although initialization was requested twice, since the second request did
    // nothing.
    OxLibraryDLLDeinitialize();
    EXPECT_EQ(OxGetModule(), nullptr);
}

TEST(Library, ComesAndGoesWithoutATrace)
{
    OxString path = OxString::FromUTF8(
        (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "guest.so").c_str());
    EXPECT_THROW(OxDynamicLibrary().GetFunction("Work"), OxException);
    auto visit = [&](bool work) {
        // Declared before the host, so the host is destroyed first, while the code of the library
        // is still loaded.
        OxDynamicLibrary library;
        library.Load(path);
        if (work)
            ((void (*)())library.GetFunction("Work"))();
        OxModule host;
        host.DLLLoaded(library);
        OxServiceArguments arguments;
        arguments.code = 21;
        EXPECT_EQ(library.CallService("double", arguments), 42);
    };
    auto visitOften = [&](int count) { // on a thread, since its end returns the freed blocks that it keeps
        std::thread([&] {
            for (int i = 0; i < count; i++)
                visit(i % 4 != 0);
        }).join();
    };
    // Warms up, so that memory which is allocated once and then kept is already part of the first
    // snapshot.
    visitOften(5);
    Counts before;
    visitOften(100);
    Counts after;
    EXPECT_EQ(after.threads, before.threads);
    EXPECT_EQ(after.files, before.files);
    // Leaves room for some noise but not for a steady leak: 40 bytes lost in each of the 100
    // visits would reach the limit.
    EXPECT_LT(after.memory, before.memory + 4000);
    // With RTLD_NOLOAD, dlopen only finds a library that is still loaded, so null proves that the
    // last visit has unloaded it.
    EXPECT_EQ(dlopen(path.ToUTF8().GetChars(), RTLD_NOW | RTLD_NOLOAD), nullptr);
}
