#pragma once

struct OxChannelMode {
    enum Index { LeftRight, Left, Right, Mid, Side, MidSide, LeftRightNegative, Surround, Count };

    const char* name;
    const char* alternativeName;
    const char* shortName;
    const char* description;
    int inputs, outputs;
    bool transformsPair;
};

extern const OxChannelMode OxChannelModes[OxChannelMode::Count];
