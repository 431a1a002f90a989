/*
 * Lists texts and channel counts by channel mode, so the rows must keep the order of the
 * OxChannelMode values.
 */
#include "plugin/ChannelMode.h"

// A missing row would still compile and leave null texts at the end. Modes with one input have two
// outputs all the same.
const OxChannelModeInfo OxChannelModes[OxChannelMode::Count] = {
    {"Left + Right", "Left + Right", "L+R", "Default setting for stereo (or mono) processing.", 2, 2, false},
    {"Left", "Left", "L", "Processes the left channel only.", 1, 2, false},
    {"Right", "Right", "R", "Processes the right channel only.", 1, 2, false},
    {"Mono", "Mid", "M", "Processes what both channels have in common; the rest passes.", 1, 2, true},
    {"Stereo", "Side", "S", "Processes the difference of the channels; the rest passes.", 1, 2, true},
    {"Mono + Stereo", "Mid + Side", "M+S", "Processes both, each by itself.", 2, 2, true},
    {"Left + Right (neg)", "Left + Right (neg)", "L+R-",
     "Processes both channels, but inverts the right one.", 2, 2, true},
    {"Surround", "Surround", "7.1", "Surround processing of up to 8 channels.", 8, 8, false},
};
