/*
 * Builds factory presets from a text source. The words of the command line choose the job and the
 * kind of preset, and that kind brings its root element's name and the PresetEditor method that
 * stores it. Lines of the source go one by one into a single PresetEditor, whose plug-in holds the
 * settings of the preset at hand until they are stored in an XML tree. The finished tree is
 * written to the target or compared with it. All of this runs inside an EmptyHome, which must
 * exist before the first editor is made.
 */
#include "PresetEditor.h"
#include "core/Library.h"
#include "host/Files.h"
#include "hosts/PluginState.h"

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <sstream>

namespace {

// Thrown as an error when the words fit no form, so it goes to stderr and the exit code is 1.
constexpr char Usage[] = R"(Makes the factory presets.

    make_presets SOURCE PRESETS.xml          write them
    make_presets --check SOURCE PRESETS.xml  fail unless they are what would be written
    make_presets --modulators …              the same for the presets of modulators
    make_presets --filters …                 of single filters
    make_presets --shapes …                  and of the shapes of oscillators
    make_presets --list                      show those in the plug-in
    make_presets --state NAME FILE           save one of them as the plug-in's state, for hosts

The source has a line [Folder/Name] before the lines of each preset.
)";

// What the presets belong to
struct Owner {
    const char *option, *rootName;
    void (PresetEditor::*store)(OxXMLItem& preset);
};
// The entry with the empty option has to stay first: Run starts from it when no option names
// another kind.
const Owner owners[] = {
    {"", "Zarvexpresets", &PresetEditor::Store},
    {"--modulators", "OxModulatorpresets", &PresetEditor::StoreModulator},
    {"--filters", "ZarvexFilterpresets", &PresetEditor::StoreFilter},
    {"--shapes", "OxSignalGeneratorpresets", &PresetEditor::StoreShape},
};

// A home without settings of the user's, which the plug-in would start from.
class EmptyHome {
public:
    EmptyHome()
    {
        // An array and not a literal, because mkdtemp writes the folder's real name over the X's.
        char pattern[] = "/tmp/presetsXXXXXX";
        folder = mkdtemp(pattern);
        for (const char* variable : {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME"})
            setenv(variable, folder.c_str(), 1);
        // Comes after the variables are set, so that whatever the library looks up through them is
        // already in the empty folder.
        OxLibraryInitializeOnce();
    }
    ~EmptyHome()
    {
        OxLibraryDLLDeinitialize();
        std::filesystem::remove_all(folder);
    }

private:
    std::filesystem::path folder;
};

OxXMLItem& AddPreset(OxXMLItem& root, const std::string& path)
{
    OxXMLItem* folder = &root;
    size_t slash = path.find('/');
    // The name is split at the first slash, so "Bass/Deep/Low" becomes the preset "Deep/Low" in
    // the folder "Bass". Without a slash the preset goes directly under the root.
    if (slash != std::string::npos) {
        OxString name = OxString::FromUTF8(path.data(), (int)slash);
        // An existing folder is used again, so presets of one folder needn't stand together in the
        // source.
        folder = root.FindSubItemWithAttribute("Directory", "Name", name);
        if (!folder) {
            folder = &root.AppendSubItem("Directory");
            folder->SetAttribute("Name", name);
        }
    }
    OxXMLItem& preset = folder->AppendSubItem("preset");
    // Without a slash, npos + 1 wraps round to 0 and the whole path is the name.
    preset.SetAttribute("name", OxString::FromUTF8(path.c_str() + (slash + 1)));
    preset.SetAttribute("ExchangeIndex", 0); // not the user's own, so it isn't sent to others
    return preset;
}

void MakePresets(const std::vector<uint8_t>& source, OxXMLItem& root, const Owner& owner)
{
    PresetEditor editor;
    OxXMLItem* preset = nullptr;
    int number = 0;
    // Does nothing before the first header, when there is no preset yet.
    auto store = [&] {
        if (preset)
            (editor.*owner.store)(*preset);
    };
    std::istringstream lines(std::string(source.begin(), source.end()));
    for (std::string line; std::getline(lines, line);) {
        // Counted before lines are skipped, so that the number in an error is that of the line in
        // the source.
        number++;
        if (line.empty() || line[0] == '#')
            continue;
        try {
            size_t equals = line.find(" = ");
            if (line.front() == '[' && line.back() == ']') {
                // The previous preset is complete when the next header comes. It must be stored
                // before Start, which resets the plug-in.
                store();
                preset = &AddPreset(root, line.substr(1, line.size() - 2));
                editor.Start();
            } else if (!preset || equals == std::string::npos) {
                throw std::runtime_error("This is neither [Folder/Name] nor \"parameter = value\".");
            } else {
                // The first " = " divides the line, so a value may contain another one.
                editor.Set(line.substr(0, equals), line.substr(equals + 3));
            }
        } catch (const std::exception& error) {
            throw std::runtime_error("Line " + std::to_string(number) + ": " + error.what());
        }
    }
    // No header follows the last preset, so it is stored here.
    store();
}

void WritePresets(const std::string& source, const std::string& target, bool check, const Owner& owner)
{
    OxXMLItem root(owner.rootName);
    MakePresets(ReadFile(source), root, owner);
    OxMemoryStream document;
    // The document is complete in memory before the target is touched: an error in the source
    // leaves the old file as it was.
    root.WriteDocument(document);
    const uint8_t* data = document.GetBuffer().GetData();
    std::vector<uint8_t> text(data, data + document.GetSize());
    if (!check)
        return WriteFile(target, text);
    // Compares bytes, so even a difference in spacing counts as out of date.
    if (ReadFile(target) != text)
        throw std::runtime_error(target + " is out of date. Renew it:\n    make_presets " + owner.option +
                                 (*owner.option ? " " : "") + source + " " + target);
}

void ListPresets()
{
    PresetEditor editor;
    for (const OxXMLItem* preset : editor.GetPlugin().GetPresetElements())
        std::printf("%s\n", preset->GetAttribute("name").ToUTF8().GetChars());
}

void WriteState(const std::string& name, const std::string& path)
{
    PresetEditor editor;
    for (OxXMLItem* preset : editor.GetPlugin().GetPresetElements()) {
        // Case is ignored, and the first preset that matches is taken.
        if (!preset->GetAttribute("name").EqualsNoCase(OxString::FromUTF8(name.c_str())))
            continue;
        editor.GetPlugin().LoadPresetElement(*preset, nullptr);
        OxByteBufferRef state = OxSavePluginState(editor.GetPlugin());
        return WriteFile(path, {state.GetData(), state.GetData() + state.GetSize()});
    }
    throw std::runtime_error("There is no preset \"" + name + "\".");
}

void Run(int count, char** words)
{
    auto is = [&](const char* option, int length) {
        // The length includes the program's name. It is tested first, so words[1] isn't read when
        // there is none.
        return count == length && !std::strcmp(words[1], option);
    };
    const Owner* owner = owners;
    for (const Owner& other : owners)
        if (count > 1 && !std::strcmp(words[1], other.option))
            owner = &other;
    if (*owner->option) {
        // Steps over the option, so the forms below look the same for each kind: "--filters
        // --check A B" goes from 5 words to 4, and words[1] is then "--check".
        words++;
        count--;
    }
    if (is("--check", 4))
        WritePresets(words[2], words[3], true, *owner);
    else if (is("--state", 4))
        WriteState(words[2], words[3]);
    else if (is("--list", 2))
        ListPresets();
    else if (count == 3 && words[1][0] != '-')
        WritePresets(words[1], words[2], false, *owner);
    else
        throw std::runtime_error(Usage);
}

} // namespace

int main(int count, char** words)
{
    // Stands outside the try block, so the library is still running when the messages below are
    // converted, and editors made in Run are gone before it ends.
    EmptyHome home;
    try {
        Run(count, words);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    } catch (const OxException& error) {
        std::fprintf(stderr, "%s\n", error.message.ToUTF8().GetChars());
    }
    return 1;
}
