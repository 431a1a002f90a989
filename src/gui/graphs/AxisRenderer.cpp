/*
 * Places the labels and minor lines of an axis. Derived classes fill the marks with values from 0
 * to 1 along the whole axis, and Render maps the visible part of them to pixels and leaves out
 * labels that would collide. Marks must be added in rising order, because Render looks for the
 * ends in the first and last one and works from the end back to the start.
 */
#include "gui/graphs/AxisRenderer.h"

#include "core/Format.h"
#include "core/Rounding.h"

#include <cmath>

void OxAxisRenderer::AddMark(double value, const OxContentDataRef& label)
{
    marks.Add({label, value, {}});
}

void OxAxisRenderer::AddMark(double value, const OxString& label)
{
    AddMark(value, OxContentDataRef::FromLabel(label));
}

OxAxisMarks OxAxisRenderer::Render(OxDrawer& drawer, const OxRectangle& strip, OxOrientation orientation,
                                   int gap, double viewStart, double viewEnd) const
{
    OxAxisMarks result;
    bool vertical = orientation == OxOrientation::Vertical;
    int length = vertical ? strip.y2 - strip.y1 : strip.x2 - strip.x1;
    // An empty view would make getPlace divide by zero.
    if (marks.IsEmpty() || length <= 0 || viewEnd <= viewStart)
        return result;

    // Along the axis, from its start
    auto getPlace = [&](double value) { return (value - viewStart) / (viewEnd - viewStart) * length; };
    // Vertical axes start at the bottom, so places are subtracted from y2.
    auto toStrip = [&](double place) { return vertical ? strip.y2 - place : strip.x1 + place; };
    auto addLabel = [&](const Mark& mark, int first, int last) {
        OxRectangle rectangle = vertical ? OxRectangle{strip.x1, strip.y2 - last, strip.x2, strip.y2 - first}
                                         : OxRectangle{strip.x1 + first, strip.y1, strip.x1 + last, strip.y2};
        result.labels.Add({mark.label, mark.value, toStrip(getPlace(mark.value)), rectangle});
    };
    auto measure = [&](const Mark& mark) {
        int width, height;
        mark.label->Measure(drawer, width, height);
        return vertical ? height : width;
    };

    // The labels of both ends end there, and always have their room; the others stand around their marks.
    int count = marks.GetCount(), begin = 0, end = count;
    // The free room between labels already placed, in 64 bits so that gaps can be added and
    // subtracted without overflow.
    int64_t lowest = INT64_MIN, highest = INT64_MAX;
    int firstPlace = 0, firstSize = 0;
    if (count > 1 && marks[0].value == 0) {
        firstPlace = (int)getPlace(0);
        firstSize = measure(marks[0]);
        lowest = (int64_t)firstPlace + firstSize + gap;
        begin = 1;
    }
    // With a length of 200, the whole axis in view, a size of 20 and a gap of 4, this label takes
    // 181 to 200 and the next must end by 176.
    if (marks[count - 1].value == 1) {
        int last = (int)getPlace(1), size = measure(marks[count - 1]);
        addLabel(marks[count - 1], last - size + 1, last);
        highest = (int64_t)last - size - gap;
        end = count - 1;
    }
    // Each label that fits lowers the limit for those before it, so of two that collide the higher
    // value stays. One of size 21 around 100 takes 90 to 110 and leaves room up to 85.
    for (int i = end - 1; i >= begin; i--) {
        const Mark& mark = marks[i];
        int size = measure(mark);
        int first = (int)getPlace(mark.value) - size / 2, last = first + size - 1;
        if (first >= lowest && last <= highest) {
            addLabel(mark, first, last);
            highest = (int64_t)first - gap - 1;
        } else if (hasMinorLines && mark.value >= viewStart && mark.value <= viewEnd) {
            // A mark in view that has no room for its label still gets a line.
            result.minorLines.Add({toStrip(getPlace(mark.value)), mark.value});
        }
    }
    // Added last, as the labels were gathered from the end; the loop below then turns them into
    // rising order.
    if (begin == 1)
        addLabel(marks[0], firstPlace, firstPlace + firstSize - 1);
    for (int i = 0, j = result.labels.GetCount() - 1; i < j; i++, j--)
        result.labels.Swap(i, j);

    // Finer lines appear just when no mark had to become a minor line itself.
    if (hasMinorLines && result.minorLines.IsEmpty())
        for (const Mark& mark : marks)
            for (double value : mark.finerValues)
                result.minorLines.Add({toStrip(getPlace(value)), value});
    return result;
}

OxAxisRendererVolumedB::OxAxisRendererVolumedB(int maximum)
{
    hasMinorLines = true;
    AddMark(0, OxTranslate("silence"));
    // The scale is 10 to the power of dB / 40, so 40 dB below the maximum lies at 0.1. The maximum
    // itself gets exactly 1 when the steps of 6 reach it.
    for (int level = -120; level <= maximum; level += 6)
        AddMark(std::pow(10, 0.025 * (level - maximum)), OxFormat("{0} dB").Arg(level).GetString());
}

OxAxisRendererVolumedBValues::OxAxisRendererVolumedBValues(double minimum, double maximum, int step,
                                                           bool withUnit)
{
    SetValues(minimum, maximum, step, withUnit);
}

void OxAxisRendererVolumedBValues::SetValues(double minimum, double maximum, int step, bool withUnit)
{
    Clear();
    int first = (int)OxRoundHalfUp(minimum), last = (int)OxRoundHalfUp(maximum);
    if (step < 1 || minimum >= maximum)
        return;
    // Division cuts towards zero: from -20 in steps of 6 the first mark is -18, followed by -12,
    // -6 and 0.
    if (first < 0 && last >= 0)
        first = first / step * step; // so that 0 has a mark
    // The last level is set to exactly 1, which Render tests for. A maximum of 5.6 is rounded to
    // 6, which would otherwise lie beyond the end.
    for (int level = first; level <= last; level += step)
        AddMark(level == last ? 1 : (level - minimum) / (maximum - minimum),
                OxFormat(withUnit ? "{0} dB" : "{0}").Arg(level).GetString());
}

OxAxisRendererFrequencyLog::OxAxisRendererFrequencyLog(double minimumLog, double maximumLog)
{
    constexpr struct {
        int frequency;
        const char* label;
        int parts; // up to the next one
    } Table[] = {{20, "20", 3},   {50, "50", 5},   {100, "100", 1}, {200, "200", 3},   {500, "500", 5},
                 {1000, "1k", 1}, {2000, "2k", 3}, {5000, "5k", 5}, {10000, "10k", 1}, {20000, "20k", 0}};

    hasMinorLines = true;
    auto getValue = [&](double frequency) {
        return (std::log10(frequency) - minimumLog) / (maximumLog - minimumLog);
    };
    for (const auto& row : Table) {
        constexpr double Tolerance = 1e-12;
        double value = getValue(row.frequency);
        if (value < -Tolerance || value > 1 + Tolerance)
            continue;
        // Logarithms can miss the ends by a rounding error, and Render compares with 0 and 1
        // exactly, so near values are snapped to them.
        AddMark(std::abs(value) < Tolerance ? 0 : std::abs(value - 1) < Tolerance ? 1 : value, row.label);
        // From 20 to 50 in 3 parts gives 30 and 40. The last row has 0 parts, so the row after it
        // isn't read.
        for (int i = 1; i < row.parts; i++)
            marks.GetLast().finerValues.Add(
                getValue(row.frequency + (double)i / row.parts * ((&row + 1)->frequency - row.frequency)));
    }
}

void OxAxisRendererIntegers::SetRange(int from, int to, int step, const char* unit)
{
    Clear();
    if (step < 1 || from >= to)
        return;
    // The upper end gets a mark just when the steps meet it: 0 to 10 in steps of 4 gives marks at
    // 0, 0.4 and 0.8.
    for (int number = from; number <= to; number += step)
        AddMark((double)(number - from) / (to - from), OxString::FromInt64(number) + unit);
}
