/*
 * Replaces the jump of a marked parameter by small steps through a block. Marks arrive from any
 * thread as atomic bits; Begin collects them, puts each group back to its previous value and works
 * out the step, Advance moves on after a sub-block, and Finish lands on the target. Accept takes
 * marked values as they are.
 */
#include "plugin/ParameterInterpolation.h"

#include "plugin/AutomationAdapter.h"

#include <cmath>

void OxParameterInterpolation::Rebuild(const OxList<OxAutomationAdapter*>& groups, int parameterCount)
{
    entries.Reset();
    positions.Reset();
    positions.Resize(parameterCount, -1);
    for (OxAutomationAdapter* group : groups) {
        for (int i = 0; i < group->parameterCount; i++) {
            if (!group->IsParameterInterpolated(i))
                continue;
            positions[group->firstIndex + i] = entries.GetCount();
            entries.Add({group, i});
        }
    }
    gliding.Reset();
    gliding.EnsureCapacity(entries.GetCount());
    // Rounded up to whole words: 33 entries need two.
    changed.Reset();
    changed.Resize((entries.GetCount() + 31) / 32);
    Restart();
}

void OxParameterInterpolation::MarkChanged(int parameter)
{
    if (parameter < 0 || parameter >= positions.GetCount() || positions[parameter] < 0)
        return;
    int position = positions[parameter];
    // The bit comes before the flag. The other way round, a reader could clear the flag, miss the
    // bit and leave it lying until another change.
    std::atomic_ref(changed[position / 32]).fetch_or(1u << (position & 31));
    anyChanged = true;
}

void OxParameterInterpolation::ReadAll()
{
    // With the present values as starting points and the marks dropped, loaded settings don't
    // glide.
    for (Entry& entry : entries)
        entry.previous = entry.group->GetParameter(entry.index);
    for (uint32_t& bits : changed)
        std::atomic_ref(bits).store(0);
}

bool OxParameterInterpolation::IsChanged(int position) const
{
    uint32_t& bits = const_cast<uint32_t&>(changed[position / 32]);
    return std::atomic_ref(bits).load() >> (position & 31) & 1;
}

template <class Visit>
void OxParameterInterpolation::TakeChanged(Visit visit)
{
    if (!anyChanged.exchange(false))
        return;
    // Each pass removes the lowest set bit. Bit 3 of word 1 is position 35.
    for (int word = 0; word < changed.GetCount(); word++)
        for (uint32_t bits = std::atomic_ref(changed[word]).exchange(0); bits; bits &= bits - 1)
            visit(word * 32 + std::countr_zero(bits));
}

void OxParameterInterpolation::Accept()
{
    TakeChanged([this](int position) {
        Entry& entry = entries[position];
        entry.previous = entry.group->GetParameter(entry.index);
    });
}

bool OxParameterInterpolation::Begin(int frames)
{
    gliding.Reset();
    if (restarted.exchange(false))
        ReadAll();
    TakeChanged([&](int position) {
        Entry& entry = entries[position];
        entry.target = entry.group->GetParameter(entry.index);
        // Written as a negation so that NaN lands here too and is never turned into a step.
        if (!(std::fabs(entry.target - entry.previous) > 1e-5)) {
            entry.previous = entry.target;
            return;
        }
        entry.current = entry.previous;
        // From 0.2 to 0.6 in 512 frames, a sub-block of 128 adds 0.1.
        entry.step = (entry.target - entry.previous) / frames;
        entry.group->SetParameterInterpolating(entry.index, true);
        // The group holds the target already. Move compares with `shown`, so without this it would
        // refuse to go back to the previous value.
        entry.shown = entry.target;
        Move(position, entry.previous);
        gliding.Add(position);
    });
    return !gliding.IsEmpty();
}

void OxParameterInterpolation::Advance(int frames)
{
    for (int position : gliding) {
        Entry& entry = entries[position];
        entry.current += frames * entry.step;
        Move(position, entry.current);
    }
}

void OxParameterInterpolation::Finish()
{
    for (int position : gliding) {
        Entry& entry = entries[position];
        // The exact target is written, so rounding errors of the steps don't add up from block to
        // block.
        entry.previous = entry.target;
        entry.group->SetParameterInterpolating(entry.index, false);
        Move(position, entry.target);
    }
    gliding.Reset();
}

// A newer value stays. Editors change some objects directly, and mark the parameter only afterwards.
void OxParameterInterpolation::Move(int position, double value)
{
    Entry& entry = entries[position];
    if (IsChanged(position) || entry.group->GetParameter(entry.index) != entry.shown)
        return;
    // The group may store something slightly different, so the value is read back for the next
    // comparison.
    entry.group->SetParameter(entry.index, value, true);
    entry.shown = entry.group->GetParameter(entry.index);
}
