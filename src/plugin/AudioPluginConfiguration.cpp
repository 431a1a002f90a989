/*
 * Keeps plug-in options as attributes of two XML documents, one in the module's data folder and
 * one in the user data folder that the wider family of plug-ins shares. A question parses the
 * document afresh and falls back to a default when that throws. An answer goes through one routine
 * that locks, reads, changes and saves, so attributes written meanwhile by another instance
 * survive. Setters are not guarded: their exceptions reach the caller.
 */
#include "core/DocumentFile.h"
#include "core/File.h"
#include "core/Format.h"
#include "core/Library.h"
#include "core/StoreContext.h"
#include "core/TokenReader.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"
#include "platform/File.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

namespace {
// A small document that is read for each question and written for each answer, so that all instances agree.
struct Configuration {
    explicit Configuration(const OxString& path)
    {
        // A missing file is no error: contents stays empty. Reading happens outside the try block,
        // so a file that exists but can't be read throws out of the constructor, and
        // ChangeConfiguration then never gets to overwrite it.
        if (OxFile::Exists(path))
            contents = OxDocumentFile::Read(path);
        try {
            OxDocumentFile::Parse(contents, root, "DefaultSettings");
        } catch (const OxException&) { // users edit it by hand; what is readable counts
            isDamaged = true;
        }
        // Whatever the root was called in the file, it is saved under this name.
        root.SetName("Configuration");
    }

    OxXMLItem root;
    OxByteBufferRef contents;
    bool isDamaged = false;
};

OxString GetPluginPath() // of this plug-in's own
{
    OxModule* module = OxGetModule();
    // Getters turn this into their default, while setters pass it on before any file is touched.
    if (!module)
        throw OxException("There is no module.");
    return OxFile::CombinePath(module->GetModuleDataPath(), "GlobalConfiguration.xml");
}

OxString GetFamilyPath()
{
    return OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), "OxPluginConfiguration.xml");
}

// The change must work on the root it is given, which is read under the lock. A tree read earlier
// could undo what another instance has stored since.
template <class Change>
void ChangeConfiguration(OxString (*getPath)(), Change change)
{
    OxString path = getPath(), copy;
    // On the first write the folder may not exist yet, and saving needs it.
    OxFile::CreatePath(OxFile::GetDirectory(path));
    {
        platform::FileLock lock(path.ToUTF8().GetChars());
        Configuration configuration(path);
        // The copy has to be made before the save below replaces the damaged text with what could
        // be parsed.
        if (configuration.isDamaged)
            copy = OxDocumentFile::KeepAside(path + ".bak", configuration.contents);
        change(configuration.root);
        configuration.root.SaveToFile(path, "utf-8");
    }
    // Thrown after the save and with the lock released. A caller that sees this exception must not
    // take the change for lost.
    if (!copy.IsEmpty())
        OxThrow(OxException::InvalidData,
                "The change has been stored, but \"{0}\" was damaged. Look into \"{1}\" for what is missing "
                "there now.",
                path, copy);
}

// The default is also the text for a missing attribute, so "absent" and "failed" give the same
// answer. Any number but 0 means on: "2" is true.
bool ReadSwitch(OxString (*getPath)(), const char* key, bool defaultValue)
{
    return OxGuard(defaultValue, [&] {
        return Configuration(getPath()).root.GetAttribute(key, defaultValue ? "1" : "0").ToInt32() != 0;
    });
}

void WriteSwitch(OxString (*getPath)(), const char* key, bool on)
{
    // Stored as 1 or 0, because ReadSwitch parses an integer.
    ChangeConfiguration(getPath, [&](OxXMLItem& root) { root.SetAttribute(key, int(on)); });
}
} // namespace

int OxAudioPlugin::GetEditorMode() const
{
    return OxGuard(defaultEditorMode, [this] {
        Configuration configuration(GetPluginPath());
        if (!configuration.root.HasAttribute("EditorMode"))
            return defaultEditorMode;
        return (int)OxEditorMode::Parse(configuration.root.GetAttribute("EditorMode"));
    });
}

void OxAudioPlugin::SetEditorMode(int mode)
{
    ChangeConfiguration(GetPluginPath, [&](OxXMLItem& root) {
        // The mode is stored by its identifier, not its number, and GetEditorMode parses that text
        // back.
        root.SetAttribute("EditorMode", OxEnumIdentifierFromIndex<OxEditorMode>(mode));
    });
}

void OxAudioPlugin::GetDefaultEditorSize(int& width, int& height) const
{
    // Set before anything can throw: 0, 0 tells ApplyDefaultEditorSize that no usable size is
    // stored, and it passes its variables in uninitialized.
    width = height = 0;
    OxGuard([&] {
        OxString size = Configuration(GetPluginPath()).root.GetAttribute("DefaultSize" + name);
        // Both "800,600" and "800;600" are accepted. The numbers are read into locals first, so a
        // pattern that matches only half leaves the results at 0.
        for (const char* pattern : {"{0},{1}", "{0};{1}"}) {
            int w = 0, h = 0;
            OxTokenReader reader(pattern, size);
            reader.ReadInt32(w).ReadInt32(h);
            if (reader.GetTokenCount() != 2 || w <= 0 || h <= 0)
                continue;
            constexpr int ScreenMargin = 31;
            width = w;
            height = h;
            if (OxWindows::Get()) {
                OxRectangle screen = OxGetWorkArea(editor);
                // A stored 1200 on a work area 1024 wide becomes 1024 - 31 = 993.
                width = std::min(width, screen.GetWidth() - ScreenMargin);
                height = std::min(height, screen.GetHeight() - ScreenMargin);
            }
            return;
        }
    });
}

void OxAudioPlugin::WriteDefaultEditorSize(int width, int height)
{
    ChangeConfiguration(GetPluginPath, [&](OxXMLItem& root) {
        // The key contains the name, so differently named plug-ins that use the same document keep
        // separate sizes. The format is the first one that GetDefaultEditorSize tries.
        root.SetAttribute("DefaultSize" + name, OxFormat("{0},{1}").Arg(width).Arg(height).GetString());
    });
}

void OxAudioPlugin::ResetDefaultEditorSize()
{
    // Without the attribute, GetDefaultEditorSize gives 0, 0 and the editor returns to its
    // built-in default size.
    ChangeConfiguration(GetPluginPath, [&](OxXMLItem& root) { root.RemoveAttribute("DefaultSize" + name); });
}

void OxAudioPlugin::SetDefaultSettingsToCurrent()
{
    OxStoreContext context("Settings");
    // The settings are gathered before the document is opened, so the lock is held briefly and a
    // failure here leaves the file as it was.
    Store(context);
    ChangeConfiguration(GetPluginPath, [&](OxXMLItem& root) {
        OxXMLItem& settings = root.AddSubItem("DefaultSettings");
        settings.CopyFrom(context.GetRoot());
        // Set after the copy, which may bring the name of the context's root along.
        // LoadDefaultSettings searches for this name.
        settings.SetName("DefaultSettings");
    });
}

bool OxAudioPlugin::LoadDefaultSettings()
{
    return OxGuard(false, [this] {
        Configuration configuration(GetPluginPath());
        const OxXMLItem* settings = configuration.root.FindSubItem("DefaultSettings");
        if (!settings)
            return false;
        OxStoreContext context;
        // The root is filled before Store runs, the reverse of SetDefaultSettingsToCurrent, which
        // takes the root afterwards. False means that nothing is stored or that something threw,
        // so the caller has to use other settings.
        context.GetRoot().CopyFrom(*settings);
        Store(context);
        return true;
    });
}

bool OxAudioPlugin::GetAutomationCompatibilityMode()
{
    return ReadSwitch(GetPluginPath, "AutomationCompatibilityMode", true);
}

void OxAudioPlugin::SetAutomationCompatibilityMode(bool on)
{
    WriteSwitch(GetPluginPath, "AutomationCompatibilityMode", on);
}

bool OxAudioPlugin::IsSurroundActivated()
{
    return ReadSwitch(GetFamilyPath, "Surround", false);
}

void OxAudioPlugin::SetSurroundActivated(bool on)
{
    WriteSwitch(GetFamilyPath, "Surround", on);
}

bool OxAudioPlugin::GetConfirmationEnabled()
{
    return ReadSwitch(GetFamilyPath, "ConfirmationEnabled", true);
}

void OxAudioPlugin::SetConfirmationEnabled(bool on)
{
    WriteSwitch(GetFamilyPath, "ConfirmationEnabled", on);
}

void OxAudioPlugin::LoadTabletMode()
{
    // Needs an existing window system, which CreateEditor makes sure of first. The present mode
    // serves as default, so it stays unless the document says otherwise.
    OxWindows& windows = *OxWindows::Get();
    windows.SetTabletMode(ReadSwitch(GetFamilyPath, "TabletMode", windows.IsTabletMode()));
}

void OxAudioPlugin::SetTabletMode(bool on)
{
    // Takes effect before it is stored. If storing throws, the new mode still holds for this
    // session.
    OxWindows::Get()->SetTabletMode(on);
    WriteSwitch(GetFamilyPath, "TabletMode", on);
}

OxString OxAudioPlugin::GetServerAddress(const OxString& page)
{
    return OxGuard(OxString(), [&] {
        OxString server = Configuration(GetFamilyPath()).root.GetAttribute("Server");
        // Without a server the page is not appended, so callers can test for an empty address. No
        // separator is inserted between the two: one of them has to bring it.
        return server.IsEmpty() ? server : server + page;
    });
}

OxString OxAudioPlugin::GetSupportMail()
{
    return OxGuard(OxString(),
                   [] { return Configuration(GetFamilyPath()).root.GetAttribute("SupportMail"); });
}

OxString OxAudioPlugin::GetPresetExchangeAddress()
{
    // Off until switched on. The result is also empty when it is on but no server is configured.
    if (!ReadSwitch(GetFamilyPath, "OnlinePresetExchange", false))
        return OxString();
    return GetServerAddress(PresetExchangePage);
}

void OxAudioPlugin::SetPresetExchangeEnabled(bool on)
{
    WriteSwitch(GetFamilyPath, "OnlinePresetExchange", on);
}
