/*
 * Holds the fixed properties of the filter types, the conversion between Q and the position that a
 * band stores, and the starting layout of the bands. The queries and type names come from one
 * table, indexed by type without a check, so a caller must pass a type that has a row in it.
 */
#include "dsp/equalizer/EqualizerBase.h"

#include "core/Format.h"
#include "dsp/Filter.h"

#include <algorithm>
#include <cmath>

using namespace OxAudioFilters;

namespace {
struct TypeProperties {
    const char* name;
    int slope; // dB per octave
    bool gain, order, q, newRow;
};

constexpr TypeProperties Types[] = {
    {"Peak", 0, true, false, true, true},        {"Low-shelf", 0, true, false, true, true},
    {"High-shelf", 0, true, false, true, false}, {"Low-pass", 12, false, true, true, true},
    {"High-pass", 12, false, true, true, false}, {"Low-pass", 6, false, true, false, true},
    {"High-pass", 6, false, true, false, false}, {"Band-pass", 0, false, false, true, true},
    {"Notch", 0, false, false, true, false},     {"All-pass", 12, false, true, true, true},
    {"All-pass", 6, false, true, false, false},
};
} // namespace

double OxEqualizerBase::GetQ(double position)
{
    return 20 - 19.95 * std::sqrt(std::sqrt(position));
}

// Inverse of GetQ; the factor is 1 / 19.95. Q 0.7071 gives a root of 0.9671 and a position of
// 0.8746. Rounding at Q 0.05 could go past 1, hence the limit.
double OxEqualizerBase::GetQPosition(double q)
{
    double root = (20 - std::clamp(q, 0.05, 20.0)) * 0.050125313283208024;
    return std::min(root * root * root * root, 1.0);
}

bool OxEqualizerBase::HasGain(int type)
{
    return Types[type].gain;
}

bool OxEqualizerBase::HasOrder(int type)
{
    return Types[type].order;
}

bool OxEqualizerBase::HasQ(int type)
{
    return Types[type].q;
}

bool OxEqualizerBase::StartsTypeRow(int type)
{
    return Types[type].newRow;
}

OxString OxEqualizerBase::FormatFilterTypeName(int type, int slopeFactor, const OxString& separator)
{
    const TypeProperties& properties = Types[type];
    // Types without a slope go by name alone; a slope of 12 with a factor of 3 reads 36 dB/oct.
    if (!properties.slope)
        return properties.name;
    return OxFormat("{0}{2}({1} dB/oct)")
        .Arg(properties.name)
        .Arg(properties.slope * slopeFactor)
        .Arg(separator);
}

OxEqualizerBase::OxValueQ::OxValueQ(BandPoint& band) : OxValueNumber(&band.q, 0, 1)
{
    defaultValue = DefaultQ;
}

OxString OxEqualizerBase::OxValueQ::FormatNumber(double position) const
{
    return OxFormat("{0;.2}").Arg(GetQ(position));
}

bool OxEqualizerBase::OxValueQ::ReadNumber(const OxString& text, double& position) const
{
    double q;
    if (!OxValueNumber::ReadNumber(text, q))
        return false;
    position = GetQPosition(q);
    return true;
}

// Applying the change is left to the caller: the constructor runs this too, at a time when the
// pure virtual Update can't be called.
void OxEqualizerBase::ResetBands()
{
    for (int i = 0; i < BandCount; i++) {
        bands[i] = BandPoint();
        // Splits the three decades into seven equal parts, so that no band starts on an end: the
        // first is near 54 Hz and bands[3] near 1036 Hz.
        bands[i].x = MinX + (MaxX - MinX) * (i + 1) / (BandCount + 1);
    }
    bands[3].enabled = true;
    bands[0].type = LowShelf;
    bands[BandCount - 1].type = HighShelf;
}
