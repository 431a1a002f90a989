#pragma once

#include "core/Rounding.h"
#include "plugin/AudioPlugin.h"

// What both interfaces make of the host's transport. Positions are in quarter notes.
struct OxHostTime {
    // Some hosts send zeros while they don't know.
    static void SetTempo(OxMIDIState& state, double tempo)
    {
        if (tempo > 0)
            state.Tempo = tempo;
    }

    static void SetTimeSignature(OxMIDIState& state, int numerator, int denominator)
    {
        if (numerator <= 0 || denominator <= 0)
            return;
        state.TimeSignatureNumerator = numerator;
        state.TimeSignatureDenominator = denominator;
    }

    // The nearest whole beat: hosts give bar starts that are slightly off.
    static void SetBarStart(OxMIDIState& state, double barStart, int denominator)
    {
        int beats = denominator >= 4 ? denominator / 4 : 1; // a quarter note
        state.BarStart = (double)OxRoundHalfUp(beats * barStart) / beats;
    }

    static void SetLoop(OxMIDIState& state, double start, double end)
    {
        bool valid = end - 1e-20 > start;
        state.LoopStart = valid ? start : -1;
        state.LoopEnd = valid ? end : -1;
    }

    // Without a position oscillators run on freely at the tempo: while nothing plays, and in hosts that don't
    // know one. The block in which the position jumps keeps the state of the one before.
    void SetPlaying(OxAudioPlugin& plugin, bool playing, bool knowsPosition)
    {
        if (!playing || !knowsPosition) {
            plugin.Position = plugin.BarStart = -1;
            return plugin.SetPlaying(false);
        }
        if (!(std::abs(plugin.Position - lastPosition) > 2))
            plugin.SetPlaying(true);
        lastPosition = plugin.Position;
    }

    double lastPosition = 0;
};
