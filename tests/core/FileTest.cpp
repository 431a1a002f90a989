/*
 * Checks path arithmetic and then, on real files, listing, deleting, renaming, running programs
 * and finding system folders, with the clipboard at the end. The FileTest fixture gives each test
 * a temporary folder under two forms: folder is the std::string for the standard library, while
 * Root and At give the OxString for OxFile. Tests prepare cases such as links and odd names with
 * the standard library, and look at the result through List or the file system itself.
 */
#include "core/File.h"

#include "core/Clipboard.h"
#include "core/DirectoryReader.h"
#include "core/DynamicLibrary.h"
#include "support/TemporaryFolder.h"
#include "support/Variable.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sys/wait.h>

namespace {

class FileTest : public testing::Test {
protected:
    OxString At(const char* name) const { return Root + "/" + name; }
    void Write(const char* name) const { std::ofstream(folder + "/" + name) << name; }

    const TemporaryFolder temporary;
    // Members are initialised in the order of declaration, so this has to stand between temporary,
    // which it refers to, and Root, which is made from it.
    const std::string& folder = temporary.path;
    OxString Root = OxFile::NormalizePath(OxString::FromUTF8(folder.c_str()));
};

OxString List(const OxString& path, bool recurse, bool withDirectories = true)
{
    OxDirectoryListing listing;
    // The equal basePath makes the results relative to path. Without one they come out as full
    // paths, as the listing by file type shows.
    listing.path = listing.basePath = path;
    listing.recurse = recurse;
    listing.withDirectories = withDirectories;
    OxFile::ListDirectory(listing);
    return listing.result.Join(" ");
}

} // namespace

TEST(Path, TextOperations)
{
    // A ".." removes the folder before it, is kept where a relative path has none left ("../" and
    // "../x" give "../../x"), and is dropped above the root ("/a" and "../../../x" give "/x").
    // Relative paths are found without regard to case, so "/a/B" seen from "/a/b" is empty. A dot
    // in a folder's name is no extension: "/a.b/c" becomes "/a.b/c.krf".
    struct {
        OxString result;
        const char* expected;
    } cases[] = {
        {OxFile::NormalizePath("E:\\Data\\x\\"), "E:/Data/x"},
        {OxFile::NormalizePath("/a/b/"), "/a/b"},
        {OxFile::NormalizePath("/"), "/"},
        {OxFile::NormalizePath(""), ""},
        {OxFile::CombinePath("E:/a/b", "../c"), "E:/a/c"},
        {OxFile::CombinePath("E:/a/b/", "/c"), "E:/a/b/c"},
        {OxFile::CombinePath("E:/a/b", ""), "E:/a/b"},
        {OxFile::CombinePath("", "b"), "b"},
        {OxFile::CombinePath("../", "../x"), "../../x"},
        {OxFile::CombinePath("/a", "../../../x"), "/x"},
        {OxFile::CombinePath("/a/b", ".."), "/a/"},
        {OxFile::ResolvePath("/dir/page", "other"), "/dir/other"},
        {OxFile::ResolvePath("/page", "other"), "/other"},
        {OxFile::ResolvePath("page", "other"), "other"},
        {OxFile::GetRelativePath("E:/a/b/c", "E:/a/d"), "../b/c"},
        {OxFile::GetRelativePath("F:/x", "E:/a"), "F:/x"},
        {OxFile::GetRelativePath("/a/B", "/a/b"), ""},
        {OxFile::GetFileNamePart("/a.b/c"), "c"},
        {OxFile::GetNameWithoutExtension("/a/b.c.txt"), "b.c"},
        {OxFile::ChangeExtension("/a.b/c", "krf"), "/a.b/c.krf"},
        {OxFile::ChangeExtension("/a/b.so", "krf"), "/a/b.krf"},
    };
    for (auto& [result, expected] : cases)
        EXPECT_EQ(result, expected) << expected << " but " << result.ToUTF8().GetChars();
    // A path that starts neither at a root nor at a drive is completed with the current directory.
    EXPECT_EQ(OxFile::NormalizePath("sub\\file"),
              OxFile::CombinePath(OxFile::GetCurrentDirectory(), "sub/file"));
}

TEST_F(FileTest, ListsFoldersWithoutFollowingLinks)
{
    OxFile::CreatePath(At("b/inner/deep"));
    // Creating a path that exists already is no error.
    OxFile::CreatePath(At("b/inner/deep"));
    Write("b/inner/x.TXT");
    Write("a.txt");
    Write("C.dat");
    Write(".hidden");
    // The link leads back to the folder above it, so following it would go round in circles. It is
    // listed as b/loop and not entered.
    std::filesystem::create_directory_symlink(folder, folder + "/b/loop");
    // Sorting ignores case, which puts C.dat after b.
    EXPECT_EQ(List(Root, false), ".hidden a.txt b C.dat");
    EXPECT_EQ(List(Root, true), ".hidden a.txt b b/inner b/inner/deep b/inner/x.TXT b/loop C.dat");

    OxFileTypeList types;
    types.Add(new OxFileType);
    // Given in lower case, it admits x.TXT as well.
    types[0]->extensions.Add("txt");
    OxDirectoryListing listing;
    listing.path = Root;
    listing.recurse = true;
    listing.fileTypes = &types;
    OxFile::ListDirectory(listing);
    EXPECT_EQ(listing.result.Join(" "), At("a.txt") + " " + At("b/inner/x.TXT"));

    EXPECT_THROW(OxDirectoryReader(At("nothing"), true, true), OxException);
    // An empty path has the root as its single entry.
    EXPECT_EQ(List("", false), "/");
}

TEST_F(FileTest, DeletesATreeButNothingBehindItsLinks)
{
    Write("kept");
    OxFile::CreatePath(At("t/u"));
    Write("t/u/file");
    // Removing a file takes rights to its folder and not to the file, so one without permissions
    // must go too.
    std::filesystem::permissions(folder + "/t/u/file", std::filesystem::perms::none);
    std::filesystem::create_directory_symlink(folder, folder + "/t/u/link");
    // With true the contents go but t itself stays. The link inside leads to the folder that holds
    // kept, so kept would vanish if it were followed.
    OxFile::DeleteDirectoryTree(At("t"), true);
    EXPECT_EQ(List(Root, true), "kept t");
    std::filesystem::create_directory_symlink(folder, folder + "/way");
    // Here the path itself is a link to the whole test folder, and just the link may go.
    OxFile::DeleteDirectoryTree(At("way"));
    OxFile::DeleteDirectoryTree(At("t"));
    EXPECT_EQ(List(Root, true), "kept");
    for (const char* everything : {"", "/", "\\"})
        EXPECT_THROW(OxFile::DeleteDirectoryTree(everything), OxException);
}

TEST_F(FileTest, KeepsAwayFromNamesThatAreNoUTF8)
{
    // 0xFC can't stand in UTF-8, and 0xC0 0xAF is an overlong form, which UTF-8 forbids. The
    // listing leaves such names out.
    for (const char* name : {"Kick", "Kick\xFC", "\xFC", "\xC0\xAF"})
        std::filesystem::create_directories(folder + "/t/" + name);
    EXPECT_EQ(List(Root, true), "t t/Kick");
    // A tree that holds such names makes the deletion throw, and the folder whose name merely
    // begins like Kick must still be there.
    EXPECT_THROW(OxFile::DeleteDirectoryTree(At("t")), OxException);
    EXPECT_TRUE(std::filesystem::exists(folder + "/t/Kick\xFC"));
}

TEST_F(FileTest, RenamesButNeverOverAnotherFile)
{
    Write("a");
    Write("b");
    OxFile::Rename(At("a"), At("\xE4")); // only the accent differs
    EXPECT_FALSE(OxFile::Exists(At("a")));
    OxFile::Rename(At("\xE4"), At("A\xE4"));
    EXPECT_TRUE(std::filesystem::exists(folder + "/A\u00E4"));
    // Caught by hand because the message is compared too, and it has to name both paths and the
    // reason.
    try {
        OxFile::Rename(At("b"), At("A\xE4"));
        FAIL();
    } catch (const OxException& error) {
        EXPECT_EQ(error.message,
                  "Could not rename file \"" + At("b") + "\" to \"" + At("A\xE4") + "\". File exists");
    }
}

TEST_F(FileTest, RunsProgramsInTheirFolderAndLeavesOurs)
{
    OxString before = OxFile::GetCurrentDirectory();
    OxStringList arguments;
    arguments.Add("-c");
    // sh takes the argument after the script as $0, which is Root here. The status is 3 if the
    // program runs in that folder, and 1 from test if not.
    arguments.Add("test \"$PWD\" = \"$0\" && exit 3");
    arguments.Add(Root);
    EXPECT_EQ(OxFile::Execute("sh", &arguments, Root, true), 3);
    EXPECT_EQ(OxFile::GetCurrentDirectory(), before);

    arguments[1] = "echo > done";
    // Without the last argument Execute doesn't wait for the script and returns a positive number
    // instead of its status. The loop therefore looks for the file up to 1000 times, 10 ms apart,
    // or about 10 seconds.
    EXPECT_GT(OxFile::Execute("sh", &arguments, Root), 0);
    for (int i = 0; i < 1000 && !OxFile::Exists(At("done")); i++)
        usleep(10000);
    EXPECT_TRUE(OxFile::Exists(At("done")));
    // waitpid would give 0 for a child that still runs and its id for one that has ended; -1 means
    // there is none.
    EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1); // no process of ours is left to collect

    Variable path("PATH", folder.c_str()); // without an opener
    EXPECT_THROW(OxFile::Execute(At("done")), OxException);
    EXPECT_THROW(OxFile::ExecuteWWW("example.invalid"), OxException);
}

TEST_F(FileTest, DataFoldersFollowTheEnvironment)
{
    Variable home("HOME", folder.c_str()), data("XDG_DATA_HOME", folder.c_str());
    Variable configuration("XDG_CONFIG_HOME", nullptr);
    EXPECT_EQ(OxFile::GetSystemPath(OxFile::UserData), At("Korvanta"));
    // The XDG rules accept absolute paths alone, so this one is ignored and the default below HOME
    // applies.
    setenv("XDG_DATA_HOME", "relative", 1);
    EXPECT_EQ(OxFile::GetSystemPath(OxFile::UserData), At(".local/share/Korvanta"));
    // Relies on the constants from Data to Temp being consecutive.
    for (int kind = OxFile::Data; kind <= OxFile::Temp; kind++)
        EXPECT_EQ(OxFile::GetSystemPath(kind)[0], '/');

    OxFile::CreatePath(At(".config"));
    // The file names a folder for documents but none for the desktop. So $HOME is expanded in the
    // first, and the second falls back to Desktop below HOME.
    std::ofstream(folder + "/.config/user-dirs.dirs") << "#\nXDG_DOCUMENTS_DIR=\"$HOME/Dokumente\"\n";
    EXPECT_EQ(OxFile::GetSystemPath(OxFile::UserDocuments), At("Dokumente"));
    EXPECT_EQ(OxFile::GetSystemPath(OxFile::UserDesktop), At("Desktop"));
}

TEST(Clipboard, KeepsTextsAndNamedFormats)
{
    int format = OxRegisterClipboardFormat("EqBand");
    EXPECT_EQ(OxRegisterClipboardFormat("EqBand"), format);
    EXPECT_NE(OxRegisterClipboardFormat("Other"), format);

    OxClipboard::PutText("h\xE9");
    EXPECT_EQ(OxClipboard::GetText(), "h\xE9");
    // Replaces the text put before, which is why GetText throws at the end. The leading zero byte
    // shows that the length counts and not a terminator.
    OxClipboard::PutData(format, OxByteBufferRef::Copy("\0\1\2", 3));
    OxClipboard::PutData(OxClipboard::Text, OxByteBufferRef()); // leaves it as it is
    OxByteBufferRef data;
    OxClipboard::GetData(format, data);
    EXPECT_EQ(std::string(data.GetChars(), data.GetSize()), std::string("\0\1\2", 3));
    try {
        OxClipboard::GetText();
        FAIL();
    } catch (const OxException& error) {
        EXPECT_EQ(error.message, "No data present in clipboard. ");
    }
}
