#pragma once

// Memory of one second-order section on one channel. It stays whole when the coefficients change.
struct OxIIRState {
    void Release()
    {
        for (double& value : history)
            value = 0;
    }

    // Sections that run through blocks keep x[n-2], y[n-2], x[n-1], y[n-1] here;
    // transposed ones keep their second value in the first place and their first in the third;
    // moving ones band-pass, low-pass, input, damping and tangent.
    double history[5] = {};
};

template <int N>
struct IirStageBank {
    OxIIRState& operator[](int index) { return states[index]; }
    void ReleaseStates()
    {
        for (OxIIRState& state : states)
            state.Release();
    }

    OxIIRState states[N];
};
