/*
 * Turns a note length and the host's tempo into the increment and phase of an oscillator.
 * Initialize replaces the built-in descriptors with those of an owner, Update condenses length and
 * note type into Rate, and ComputeRateAndPhase works from Rate, so a changed length or type has no
 * effect before Update. The two variants differ in how they number the choices: two separate
 * lists, or one list with four types per length.
 */
#include "plugin/midi/AudioPluginHostSync.h"

#include "core/Format.h"
#include "plugin/midi/MIDIProcessor.h"

#include <algorithm>
#include <iterator>

namespace {
// The second table calls every length by the next shorter one.
const char* const LengthNames[] = {"128",   "64",    "32",    "16",     "8",      "4",      "2",      "1",
                                   "1 / 2", "1 / 4", "1 / 8", "1 / 16", "1 / 32", "1 / 64", "1 / 128"};
// Only the labels differ: index 9 reads 1 / 4 above and 1 / 8 here, yet GetRate gives 4 for both.
const char* const ShiftedLengthNames[] = {"64",     "32",     "16",     "8",       "4",
                                          "2",      "1",      "1 / 2",  "1 / 4",   "1 / 8",
                                          "1 / 16", "1 / 32", "1 / 64", "1 / 128", "1 / 256"};
const char* const TypeNames[] = {"Straight", "Triplets", "Dotted", "Tuplets"};

// The order of the four must match Order in OxAudioPluginHostSyncSimple::Update.
#define LENGTH(name) name, name " tuplets", name " dotted", name " triplets"
const char* const CombinedNames[] = {
    LENGTH("128"),   LENGTH("64"),     LENGTH("32"),     LENGTH("16"),     LENGTH("8"),
    LENGTH("4"),     LENGTH("2"),      LENGTH("1"),      LENGTH("1 / 2"),  LENGTH("1 / 4"),
    LENGTH("1 / 8"), LENGTH("1 / 16"), LENGTH("1 / 32"), LENGTH("1 / 64"), LENGTH("1 / 128"),
};
#undef LENGTH

constexpr int Quarter = 9, WholeNote = 7; // lengths
constexpr double DefaultPhase = 0.25;
} // namespace

OxAudioPluginHostSyncBase::OxAudioPluginHostSyncBase()
{
    ownPhase.Float.Value = DefaultPhase;
}

void OxAudioPluginHostSyncBase::Initialize(OxParameterInfo& group, OxParameterInfo& length,
                                           OxParameterInfo& phase, const char* const* lengthNames,
                                           int lengthCount, int defaultLength, const OxString& suffix)
{
    Group = &group;
    Length = &length;
    Phase = &phase;
    group.InitGroup(
        OxTranslate("Synchronization"),
        OxTranslate("<name>Synchronization panel</name> contains parameters for to-host synchronization."),
        false, "sync" + suffix, &Enabled);
    std::fill_n(group.Columns, 3, 3);
    length.InitEnum(OxTranslate("Length"), "synclength__" + suffix,
                    OxTranslate("<name>Length</name> defines note length, therefore speed."), lengthNames,
                    lengthCount, defaultLength);
    phase.InitFloat(OxTranslate("Phase"), "syncphase" + suffix,
                    OxTranslate("<name>Phase</name> defines phase offset of the to-host synchronization."), 0,
                    1, DefaultPhase, OxString(), &OxUnits::Degrees);
    phase.Set(OxParameterInfo::Interpolated);
}

void OxAudioPluginHostSyncBase::ComputeRateAndPhase(const OxMIDIState& host, double& phase, double& increment,
                                                    double sampleRate) const
{
    // Both results keep the values that the caller put in when synchronization is off or the tempo
    // is negative.
    if (!Enabled || host.Tempo < 0)
        return;
    // Tempo counts quarter notes per minute, so dividing by 240 gives whole notes per second. At
    // tempo 120, 48000 Hz and a Rate of 4, the increment is 1 / 24000, which is one cycle every
    // half second.
    increment = host.Tempo / (sampleRate * 240) * Rate;
    // Without a position the increment is already set, so the oscillator can run on from its own
    // phase at the right speed.
    if (host.Position < 0)
        return;
    // Position is in quarter notes, hence the 0.25. A phase of 0.25, position 2.5 and Rate 4 add
    // up to 2.75, which leaves 0.75.
    double position = GetPhase() + host.Position * Rate * 0.25;
    phase = position - std::floor(position);
}

OxAudioPluginHostSync::OxAudioPluginHostSync()
{
    Length->Enumeration.Value = Quarter;
}

void OxAudioPluginHostSync::Initialize(OxParameterInfo& group, OxParameterInfo& length, OxParameterInfo& type,
                                       OxParameterInfo& phase, const OxString& suffix, bool shiftedNames)
{
    OxAudioPluginHostSyncBase::Initialize(
        group, length, phase, shiftedNames ? ShiftedLengthNames : LengthNames, LengthCount, Quarter, suffix);
    Type = &type;
    type.InitEnum(OxTranslate("Type"), "synctype" + suffix,
                  OxTranslate("<name>Type</name> defines note type, such as straight notes or triplets."),
                  TypeNames, NoteTypeCount, Straight);
}

void OxAudioPluginHostSync::Update()
{
    Rate = GetRate(Length->Enumeration.Value) * TypeFactors[Type->Enumeration.Value];
}

void OxAudioPluginHostSync::Store(const OxStoreContext& context)
{
    context.Store("Enabled", Enabled, false);
    // Saved relative to the whole note, so a quarter is 9 - 7 = 2, and the 0 passed for loading
    // stands for the whole note.
    int octave = Length->Enumeration.Value - WholeNote;
    if (context.IsSaving())
        context.GetItem().SetAttribute("Length", octave);
    else
        context.Store("Length", octave, 0);
    context.Store("Type", Type->Enumeration.Value, Straight);
    context.Store("Phase", Phase->Float.Value, DefaultPhase);
    if (context.IsSaving())
        return;
    // Clamping before the addition keeps a huge number from overflowing: 100 becomes 7 and then
    // index 14, the last length. The type is limited as well because Update uses it as an array
    // index.
    Length->Enumeration.Value = std::clamp(octave, -WholeNote, LengthCount - 1 - WholeNote) + WholeNote;
    Type->Enumeration.Value = std::clamp<int>(Type->Enumeration.Value, Straight, Tuplets);
    Update();
}

OxAudioPluginHostSyncSimple::OxAudioPluginHostSyncSimple()
{
    Length->Enumeration.Value = Quarter * NoteTypeCount;
}

void OxAudioPluginHostSyncSimple::Initialize(OxParameterInfo& group, OxParameterInfo& length,
                                             OxParameterInfo& phase, const OxString& suffix)
{
    OxAudioPluginHostSyncBase::Initialize(group, length, phase, CombinedNames, (int)std::size(CombinedNames),
                                          Quarter * NoteTypeCount, suffix);
}

void OxAudioPluginHostSyncSimple::Update()
{
    constexpr NoteType Order[] = {Straight, Tuplets, Dotted, Triplets}; // of the list
    int value = Length->Enumeration.Value;
    // Value 39 is length 9 and place 3, which Order maps to triplets: 4 * 1.5 = 6 cycles per whole
    // note. Taken directly as a NoteType, place 3 would mean Tuplets.
    Rate = GetRate(value / NoteTypeCount) * TypeFactors[Order[value % NoteTypeCount]];
}
