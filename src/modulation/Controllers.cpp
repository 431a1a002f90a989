/*
 * Passes MIDI events on to the records that listen to them and lets those move plug-in parameters.
 * The controller records and the note records each have a switch for the whole list, which is
 * tested before the records are. Records reach their parameter by an index, which
 * ResolveParameters renews from the stored identifiers. ApplyNote leaves the number of held notes
 * and the last followed note behind for ApplyPitchBend.
 */
#include "modulation/Controllers.h"

#include "core/Format.h"
#include "modulation/MultiParameter.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

// Events

void OxControllers::ApplyMIDIControllers(int channel, int controller, double value)
{
    if (!ControllersEnabled)
        return;
    for (const OxController& record : Controllers)
        if (record.Listens(channel, controller))
            record.Apply(value, plugin);
}

void OxControllers::ApplyVelocity(int channel, double velocity, bool noteOn)
{
    if (!ControllersEnabled)
        return;
    // A note-off reaches just the NoteVelocity records, a note-on those and the NoteOnVelocity
    // ones.
    for (const OxController& record : Controllers)
        if (record.Listens(channel, OxController::NoteVelocity) ||
            (noteOn && record.Listens(channel, OxController::NoteOnVelocity)))
            record.Apply(velocity, plugin);
}

void OxControllers::ApplyNote(int channel, int note, bool noteOn, double bend)
{
    if (!NoteControllersEnabled)
        return;
    // Counts the notes of all channels. A note-off whose note-on came while the list was off would
    // lead to -1; the count stays at 0 instead.
    heldNotes = std::max(heldNotes + (noteOn ? 1 : -1), 0);
    for (const OxNoteController& record : NoteControllers) {
        if (!record.Listens(channel))
            continue;
        record.ApplyNote(note, noteOn, bend, plugin);
        if (noteOn && record.FollowsPitch())
            lastNote = note;
    }
}

void OxControllers::ApplyPitchBend(int channel, double bend)
{
    if (!NoteControllersEnabled || heldNotes <= 0)
        return;
    for (const OxNoteController& record : NoteControllers)
        if (record.Listens(channel) && record.FollowsPitch())
            plugin.SetParameter(record.ParameterIndex, record.NoteToValue(lastNote, bend), false);
}

// Documents hold the records that are enabled.

template <class Record>
static void StoreControllerList(const OxStoreContext& context, OxAudioPlugin& plugin, const OxString& prefix,
                                Record (&records)[OxControllers::Count])
{
    OxXMLItem& item = context.GetItem();
    for (int i = 0; i < OxControllers::Count; i++) {
        Record& record = records[i];
        OxString name = prefix + OxString::FromInt64(i);
        if (context.IsSaving()) {
            // Old elements go first, so that a record disabled since the last save leaves none
            // behind and an enabled one isn't there twice.
            item.RemoveSubItems(name);
            if (record.Enabled.Switch.Value)
                record.Store({true, item.AppendSubItem(name)}, plugin);
        } else if (OxXMLItem* element = item.FindSubItem(name)) {
            record.Store({false, *element}, plugin);
        } else {
            // The other fields keep their values; the switch alone shows that the document has no
            // such record.
            record.Enabled.Switch.Value = false;
        }
    }
}

void OxControllers::StoreControllers(const OxStoreContext& context)
{
    OxGuard([&] {
        StoreControllerList(context.GetSubContext("Controllers"), plugin, "Controller", Controllers);
        StoreControllerList(context.GetSubContext("NoteControllers"), plugin, "NoteController",
                            NoteControllers);
    });
}

void OxControllers::ResolveParameters()
{
    for (OxController& record : Controllers)
        record.ParameterIndex = plugin.FindParameterIndexCompatible(record.ParameterName);
    for (OxNoteController& record : NoteControllers)
        record.ParameterIndex = plugin.FindParameterIndexCompatible(record.ParameterName);
}

// Assignment

int OxControllers::AssignFreeController(const OxString& parameter)
{
    // While the whole list is off, single records may still be switched on. They would start to
    // act as soon as the list is on, so they are switched off first, which also makes sure that a
    // free one is found.
    if (!ControllersEnabled)
        for (OxController& record : Controllers)
            record.Enabled.Switch.Value = false;
    ControllersEnabled = true;

    for (int i = 0; i < Count; i++) {
        // A record that already has this parameter keeps its channel, source and range.
        if (Controllers[i].ParameterName.EqualsNoCase(parameter)) {
            Controllers[i].Enabled.Switch.Value = true; // it may only have been prepared
            return i;
        }
    }
    for (int i = 0; i < Count; i++) {
        OxController& record = Controllers[i];
        if (record.Enabled.Switch.Value)
            continue;
        record.AssignParameter(parameter, plugin);
        record.Channel = 0;
        record.Controller = 1;
        record.Invert.Switch.Value = false;
        record.Enabled.Switch.Value = true;
        return i;
    }
    throw OxException(OxTranslate("Sorry, all controllers are already in use."));
}

void OxControllers::AssignMultiParameterControllers(const OxMultiParameter* multiParameters)
{
    constexpr int FirstController = 20;
    if (!Controllers[0].Enabled.Switch.Value)
        Controllers[0].AssignParameter(multiParameters[0].GetParameterID(), plugin);
    // Named multi parameters take the records from 1 on, with controllers from 21 on. An unnamed
    // one takes no record: names at 0 and 2 alone lead to records 1 and 2 with controllers 21 and
    // 22. A record that is enabled stays as it is but still uses up its place and number.
    int next = 1;
    for (int i = 0; i < OxMultiParameter::Count; i++) {
        if (multiParameters[i].Name.IsEmpty())
            continue;
        OxController& record = Controllers[next];
        if (!record.Enabled.Switch.Value) {
            record.AssignParameter(multiParameters[i].GetParameterID(), plugin);
            record.Controller = FirstController + next;
        }
        next++;
    }
}
