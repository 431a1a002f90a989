/*
 * Wraps settings and the user's note into one XML tree, a preset beside an author element, and
 * hands it to OxSendPreset under a file name with the current time.
 */
#include "presets/PresetSubmission.h"

#include "core/DateTime.h"

static void SetUnlessEmpty(OxXMLItem& item, const char* name, const OxString& value)
{
    if (!value.IsEmpty())
        item.SetAttribute(name, value);
}

void OxSubmitPreset(const OxXMLItem& settings, const OxPresetNote& note, const OxString& address)
{
    OxXMLItem root("TESTINGPRESET");
    OxXMLItem& preset = root.AppendSubItem("preset");
    preset.CopyFrom(settings);
    // Both names are set after the copy, which would otherwise bring those of the settings.
    preset.SetName("preset");
    preset.SetAttribute("name", "TEST " + note.name);
    OxXMLItem& author = root.AppendSubItem("AUTHOR");
    SetUnlessEmpty(author, "Name", note.name);
    SetUnlessEmpty(author, "Email", note.email);
    SetUnlessEmpty(author, "WWW", note.website);
    author.SetText(note.notes);
    OxSendPreset(note, root, address, "ZARVEX (PRESET)", OxComputeFormCheckValue(),
                 "Zarvexpresets" + OxDateTime::Now().ToString() + ".xml");
}
