#pragma once

// Mixes the effect with the dry sound while it is bypassed and when it comes back. It returns from silence,
// hears its input softly, and is only heard when the sound has come through.
class OxBypassFade {
public:
    void Restart() { isFresh = true; } // nothing was heard before the next block

    // For every block in this order. True when the effect starts anew.
    bool Begin(bool isBypassed, int effectLatency);
    bool IsRunning() const { return position != Away; } // the effect
    bool IsMixing() const { return IsRunning() && (step < 0 || position < Length); }
    void FadeIn(float* input, int count) const;
    void Mix(float* wet, const float* dry, int count) const;
    void Finish(int count);

private:
    static constexpr int Length = 512; // samples of each fade
    static constexpr int Away = -0x40000000;

    static float GetShare(int place);

    bool isFresh = true;
    int latency = 0;
    int position = Away; // place in the fade to the effect; negative while it isn't heard yet
    int step = 1;        // -1 while it goes
};
