#pragma once

#include "gui/Content.h"
#include "gui/Orientation.h"

// Where labels and grid lines stand on an axis.
struct OxAxisMarks {
    struct Label {
        OxContentDataRef content;
        double value;    // 0..1 on the whole axis
        double position; // pixels
        OxRectangle rectangle;
    };
    struct Line {
        double position, value;
    };

    OxList<Label> labels; // by position; those that the view leaves out as well
    OxList<Line> minorLines;
};

// Labelled marks along an axis from 0 to 1. Lays out as many labels as fit; a vertical axis runs upwards.
class OxAxisRenderer : public OxObject {
public:
    void Clear() { marks.Clear(); }
    void AddMark(double value, const OxContentDataRef& label); // by rising value
    void AddMark(double value, const OxString& label);

    // For a view of the axis, with a gap of some pixels between labels
    OxAxisMarks Render(OxDrawer& drawer, const OxRectangle& strip, OxOrientation orientation, int gap,
                       double viewStart = 0, double viewEnd = 1) const;

    // Labels that don't fit become minor grid lines, or when all fit, the finer values of the marks. Without
    // it the owner divides what lies between labels.
    bool hasMinorLines = false;

protected:
    struct Mark {
        OxContentDataRef label;
        double value;
        OxList<double> finerValues; // up to the next mark
    };
    OxList<Mark> marks;
};

// Levels up to a largest one in dB; positions are square roots of amplitudes, as of meters.
class OxAxisRendererVolumedB : public OxAxisRenderer {
public:
    explicit OxAxisRendererVolumedB(int maximum = 0);
};

// Numbers of dB
class OxAxisRendererVolumedBValues : public OxAxisRenderer {
public:
    OxAxisRendererVolumedBValues(double minimum, double maximum, int step, bool withUnit);
    void SetValues(double minimum, double maximum, int step, bool withUnit);
};

// Frequencies from 20 Hz to 20 kHz within a range of their log10
class OxAxisRendererFrequencyLog : public OxAxisRenderer {
public:
    OxAxisRendererFrequencyLog(double minimumLog, double maximumLog);
};

class OxAxisRendererIntegers : public OxAxisRenderer {
public:
    OxAxisRendererIntegers(int from, int to, int step, const char* unit = "")
    {
        SetRange(from, to, step, unit);
    }
    void SetRange(int from, int to, int step, const char* unit = "");
};

// Wide ranges have fewer marks, so that the label of 0% finds room in the middle of -100% to 100%.
class OxAxisRendererPercents : public OxAxisRendererIntegers {
public:
    OxAxisRendererPercents(int from, int to) : OxAxisRendererIntegers(from, to, GetStep(from, to), "%") {}
    void SetRange(int from, int to) { OxAxisRendererIntegers::SetRange(from, to, GetStep(from, to), "%"); }

private:
    static int GetStep(int from, int to) { return to - from > 100 ? 50 : 20; }
};
