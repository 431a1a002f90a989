#pragma once

#include "core/String.h"

// Texts of physical quantities. Each Parse reads what its Format writes, and what users type: with or without
// the unit, and with "k" for thousands. It gives NaN when there is no such value in the text.

inline constexpr double OxNote60Frequency = 523.2511306011972; // C5 in Hz, 440 * 2^0.25

OxString FormatPercent(double fraction);
OxString FormatVolumeDB(double gain);     // linear gain
OxString FormatVolumeSqrt(double root);   // of the gain
OxString FormatSummedPower(double power); // of two channels, as the level of each
OxString FormatDB(double gain);           // the same without the unit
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

double ParseNumber(const OxString& text);
double ParsePercent(const OxString& text);
double ParseVolumeDB(const OxString& text);
double ParseVolumeSqrt(const OxString& text);
double ParseSummedPower(const OxString& text);
double ParseFrequency(const OxString& text); // above 0
double ParseFrequencyLog(const OxString& text);
double ParseNote(const OxString& text); // or its number
double ParsePan(const OxString& text);
double ParseDegrees(const OxString& text);
double ParseTimeMS(const OxString& text); // "1.5 s" as well
double ParseSignalGeneratorShape(const OxString& text);
double ParseSwitch(const OxString& text); // "On" and "Off", or a number

// Labels of the axes of graphs.
OxString GraphAxisPercentText(double value);
OxString GraphAxisDBText(double value);
OxString GraphAxisFrequencyLogText(double value);
