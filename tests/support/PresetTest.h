/*
 * Gives preset tests a manager with simple settings and a data folder of their own. Tests write
 * the preset file or let the manager store Gain into it, then look at the result through Read or
 * List, which go to the disk and not to the manager. The switches in Gain make storing or loading
 * fail in a chosen way.
 */
#pragma once

#include "core/File.h"
#include "core/Random.h"
#include "presets/PresetManager.h"
#include "support/TemporaryFolder.h"
#include "support/Text.h"
#include "support/Variable.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

// Settings are one number, which is stored unless it is 0, and a child element.
struct Gain {
    bool StorePresetElement(OxXMLItem& preset, int presetCount, OxControl* parent, bool keepName)
    {
        // Naming comes first, so a user who cancels leaves before the failure below and before a
        // value is written.
        if (named && !OxAskNewPresetName(preset, presetCount, parent, keepName))
            return false;
        if (fails)
            throw OxException("failed");
        if (value)
            preset.SetAttribute("value", value);
        return true;
    }
    bool LoadPresetElement(OxXMLItem& preset, OxControl*)
    {
        // A copy, so that tests can look at the preset after the manager is done with it.
        loaded.CopyFrom(preset);
        value = preset.GetAttribute("value").ToInt32();
        // Only tests that set the manager follow the index of the current preset.
        if (manager)
            manager->StoreCurrentPresetIndex({false, preset});
        return accepts;
    }

    int value = 0;
    bool named = true, fails = false, accepts = true;
    OxXMLItem loaded;
    OxPresetManagerBase* manager = nullptr;
};

// A user's data folder that goes with the test, and a manager whose file lies in it.
class PresetTest : public testing::Test {
protected:
    PresetTest()
    {
        file = base + "/Korvanta/Testpresets.xml";
        manager.Bind(&gain, "Test");
    }
    ~PresetTest() override
    {
        // A test may have taken away the right to write. Without it the folder couldn't be emptied
        // when the members go. If it was never created, the error is dropped.
        std::filesystem::permissions(base + "/Korvanta", std::filesystem::perms::owner_all,
                                     std::filesystem::perm_options::add, ignored);
    }

    void Write(const std::string& contents) { Write(file, contents); }
    static void Write(const std::string& path, const std::string& contents)
    {
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        std::ofstream(path) << contents;
    }
    // A missing file reads as an empty text.
    static std::string Read(const std::string& path)
    {
        std::stringstream contents;
        contents << std::ifstream(path).rdbuf();
        return contents.str();
    }
    // The names in their order, with the values that the presets hold.
    std::string List()
    {
        OxXMLItem root;
        OxPresetDocument::LoadFile(root, OxString::FromUTF8(file.c_str()));
        OxPresetList presets;
        CollectPresetElements(root, presets);
        std::string list;
        for (OxXMLItem* preset : presets) {
            OxXMLItem settings;
            ExpandPresetElement(*preset, settings);
            list += Text(preset->GetAttribute("name")) + Text(settings.GetAttribute("value")) + " ";
        }
        return list;
    }

    // Works on a document loaded afresh. It owns the element that is passed on, so it has to
    // outlive the call. The index must be one of an existing preset.
    bool ReplacePreset(int index)
    {
        OxPresetDocument document = manager.GetDocument();
        document.Load();
        OxPresetList presets;
        CollectPresetElements(document.GetRoot(), presets);
        return manager.ReplacePreset(*presets[index], nullptr);
    }

    // The order counts: base refers into the folder, and the variable has to point there before
    // the manager is made. In reverse, the manager goes first and the folder last.
    const TemporaryFolder temporary;
    const std::string& base = temporary.path;
    const Variable data{"XDG_DATA_HOME", base.c_str()};
    std::string file;
    std::error_code ignored;
    Gain gain;
    OxPresetManagerT<Gain> manager;
};
