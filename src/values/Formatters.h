#pragma once

#include "core/String.h"

// Display texts of physical quantities.

inline constexpr double OxNote60Frequency = 523.2511306011972; // C5 in Hz, 440 * 2^0.25

OxString FormatPercent(double fraction);
OxString FormatVolumeDB(double gain); // linear gain
OxString FormatDB(double gain);       // the same without the unit
OxString FormatFrequency(double frequency);
OxString FormatFrequencyLog(double exponent); // log10 of the frequency
OxString FormatFrequencyWithSeparator(double frequency, const OxString& separator);
OxString FormatFrequencyLogWithSeparator(double exponent, const OxString& separator);
OxString FormatFrequencyAsNote(double frequency); // "A4 (+3 cents)"; empty without a frequency
OxString FormatNote(int note);                    // MIDI note number; 60 is "C5"
OxString FormatPan(double pan);                   // -1 left, 1 right
OxString FormatDegrees(double turn);              // fraction of a full turn
OxString FormatTimeMS(double seconds);
OxString FormatSignalGeneratorShape(double shape); // position between two shapes

// Labels of the axes of graphs.
OxString GraphAxisPercentText(double value);
OxString GraphAxisDBText(double value);
OxString GraphAxisFrequencyLogText(double value);
