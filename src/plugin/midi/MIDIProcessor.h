#pragma once

#include "core/BorrowedPointer.h"
#include "core/List.h"
#include "core/Relaxed.h"

struct OxMIDINote {
    int Offset = 0;      // sample within the block
    double Position = 0; // quarter notes
    int8_t Channel = 0, Note = 0;
    double Velocity = 0;
    bool NoteOn = false;
    int NoteCount = 0;        // holds of this note, after the event
    int ChannelNoteCount = 0; // holds of all notes of the channel
    bool Sustain = false;
};

// Node of the tree down which MIDI events go.
class OxMIDIProcessorBase {
public:
    OxMIDIProcessorBase() = default;
    OxMIDIProcessorBase(const OxMIDIProcessorBase&) = delete;
    virtual ~OxMIDIProcessorBase() = default;

    virtual void ProcessNote(const OxMIDINote& note);
    virtual void ProcessAllNotesOff(int offset, double position);
    virtual void ProcessMonoMode(int offset, double position, int channel);
    virtual void ProcessAftertouch(int offset, double position, int channel, int note,
                                   double value); // -1: all
    virtual void ProcessProgramChange(int offset, double position, int channel, int program);
    virtual void ProcessVolume(int offset, double position, int channel, double value);
    virtual void ProcessPan(int offset, double position, int channel, double value);
    virtual void ProcessPitchBend(int offset, double position, int channel, double value);
    virtual bool ProcessMIDIController(int offset, double position, int channel, int controller,
                                       double value);

    double Volume = 0.5;  // 0..1
    double Pan = 0;       // -1..1
    double PitchBend = 0; // -1..1
    OxList<OxBorrowed<OxMIDIProcessorBase>> Children;
    uint32_t ChannelMask = 0xFFFFFFFF; // channels that it listens to as a child
    const bool* EnabledFlag = nullptr; // switch of a child; null: always enabled
};

// What the host says of its transport, and the notes that are held.
class OxMIDIState {
public:
    static constexpr int Channels = 17; // 16 of MIDI and one for notes made by callers
    static constexpr int Notes = 128;

    double Tempo = 120;
    double Position = -1; // quarter notes at the block's start
    double BarStart = -1;
    int TimeSignatureNumerator = 4, TimeSignatureDenominator = 4;
    OxRelaxed<double> SampleRate = 44100; // of the processing, upsampling included; loading may change it
    double LoopStart = -1, LoopEnd = -1;
    bool Sustain = false;
    OxRelaxed<bool> PlaysNote = false; // which moves parameters now
    int DeferredNoteOffs[Channels][Notes] = {};
    int NoteCounts[Channels][Notes] = {};
    int ChannelNoteCounts[Channels] = {};
};

// Decodes MIDI messages and keeps the books of held notes.
class OxMIDIProcessor : public OxMIDIProcessorBase, public OxMIDIState {
public:
    void ProcessAllNotesOff(int offset, double position) override;
    bool ProcessMIDIController(int offset, double position, int channel, int controller,
                               double value) override;

    bool ProcessMIDIEvent(int offset, const uint8_t* message); // three bytes
    void SendNote(int offset, int channel, int note, double velocity, bool noteOn);
    virtual void SendMIDIEvent(int offset, const uint8_t* message); // four bytes

    void ProcessNotePerform(OxMIDINote& note); // counts it first
    void ForgetNotes();                        // nobody ends those that are held

private:
    void ReleaseNote(int offset, double position, int channel, int note);
    void ReleaseDeferredNotes(int offset, double position);
};
