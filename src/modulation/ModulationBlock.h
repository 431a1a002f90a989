#pragma once

class OxMIDIState;

// What modulation works with. Targets move at the start of cells, which the ends of the host's blocks may
// cut: at the start of a cell its position is set from all that was heard before, then every piece is
// listened to. So the result doesn't depend on the blocks that the host sends.
struct OxModulationBlock {
    const OxMIDIState& Host; // tempo and position at the start of this piece
    float* const* Inputs;    // 8 main and 8 side-chain channels; all of them exist
    int ChannelCount;        // main channels, and as many of the side-chain
    int Length;              // samples of this piece
    bool StartsCell;
    int CellLength;
};
