/*
 * Keeps a bound index between 0 and count - 1, with MoveTo as the one place that writes it and
 * tells whether it ended up different.
 */
#include "values/ValueIndex.h"

#include "core/Rounding.h"

#include <algorithm>

OxValueIndex::OxValueIndex(const OxValueBinding<int>& newBinding, int count)
    : binding(newBinding), count(count)
{
    MoveTo(binding.Get());
    defaultIndex = binding.Get();
}

void OxValueIndex::Load(OxXMLItem& item)
{
    OxValue::Load(item);
    Clamp();
}

void OxValueIndex::Clamp()
{
    int index = binding.Get();
    if (index < 0 || index >= count)
        MoveTo(index);
}

bool OxValueIndex::Step(int steps, int)
{
    // The sum is taken in 64 bits so that a large number of steps can't overflow. The upper bound
    // may be count itself, because MoveTo cuts it to count - 1.
    return MoveTo((int)std::clamp<int64_t>((int64_t)binding.Get() + steps, 0, count));
}

bool OxValueIndex::MoveTo(int index)
{
    int before = binding.Get();
    binding.Set(std::max(std::min(index, count - 1), 0));
    return binding.Get() != before;
}

int OxValueIndex::GetIndexAt(double position) const
{
    return OxSaturate<int>(position * (count - 1) + 0.5);
}
