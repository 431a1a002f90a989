/*
 * Maps a flat index to a point and one of its four attributes, point after point. Locate turns the
 * index into access to the number itself together with its scale, and Set01 writes through that
 * after it has checked the point's flags. An index whose point doesn't exist gets an empty result
 * from Locate, and Set01 then refuses the change.
 */
#include "plugin/parameters/ParameterEnvelope.h"

#include "core/Format.h"
#include "gui/Control.h"
#include "values/Formatters.h"

#include <algorithm>

OxString ParameterEnvelope::GetParameterName(int index)
{
    constexpr const char* Patterns[] = {"Point {0} X", "Point {0} Y", "Point {0} curvature",
                                        "Point {0} smoothness"};
    // Index 6 has 6 % 4 = 2 and 6 / 4 + 1 = 2, which gives "Point 2 curvature".
    return OxFormat(Patterns[index % AttributeCount]).Arg(index / AttributeCount + 1).GetString();
}

// Only the editor tells of edits: envelopes have no event of their own.
void ParameterEnvelope::ConnectEditor()
{
    ParameterSpecialMainBase::ConnectEditor();
    if (!editorSlot || !*editorSlot)
        return;
    OxOnNotify& edited = (*editorSlot)->OnNotify;
    // Removed first, so that connecting again doesn't leave the handler attached twice.
    edited.RemoveHandlersOf(this);
    edited.AddHandler<ParameterEnvelope>(this, &ParameterEnvelope::OnEdit);
}

OxParameterNumber ParameterEnvelope::Locate(int index)
{
    if (index / AttributeCount >= object.Points.GetCount())
        return {};
    OxEnvelopePoint& point = object.Points[index / AttributeCount];
    switch (index % AttributeCount) {
    case X:
        // Copied at each call, as the limits of the envelope may differ from those of the last
        // one.
        xScale.Low = object.MinX;
        xScale.High = object.MaxX;
        return {xScale, point.x};
    case Y:
        yScale.Low = object.MinY;
        yScale.High = object.MaxY;
        return {yScale, point.y};
    case Curvature:
        return {OxParameterScale::Bipolar, point.c};
    }
    return {OxParameterScale::Share, point.SmoothX1};
}

bool ParameterEnvelope::Set01(int index, double position)
{
    OxParameterNumber number = Locate(index);
    if (!number)
        return false;
    int pointIndex = index / AttributeCount, attribute = index % AttributeCount;
    OxEnvelopePoint& point = object.Points[pointIndex];
    if (point.Has(OxEnvelopePoint::Locked) || (attribute == X && point.Has(OxEnvelopePoint::EndPoint)) ||
        (attribute == Y && point.Has(OxEnvelopePoint::FixedY)))
        return false;
    number.Set01(position);
    // Only a new x can upset the order of the points. Smoothness was written to SmoothX1 alone, so
    // the other side has to follow.
    if (attribute == X)
        KeepOrder(pointIndex);
    else if (attribute == Smoothness)
        point.SmoothX2 = point.SmoothX1;
    return true;
}

void ParameterEnvelope::KeepOrder(int index)
{
    // Keeps neighbours from sharing an x: between points at 0.2 and 0.5, a request for 0.7 ends
    // just below 0.5.
    constexpr double Gap = 1e-10;
    OxList<OxEnvelopePoint>& points = object.Points;
    double& x = points[index].x;
    if (index > 0)
        x = std::max(x, points[index - 1].x + Gap);
    if (index + 1 < points.GetCount())
        x = std::min(x, points[index + 1].x - Gap);
    object.ClampPoints();
}

// Positions read as a share of the range, whatever that is.
OxString ParameterEnvelope::GetParameterValueNameFrom01(int index, double position)
{
    // For a point that doesn't exist, the base class supplies the text.
    bool isPosition = Locate(index) && index % AttributeCount <= Y;
    return isPosition ? FormatPercent(position)
                      : ParameterSpecialMainBase::GetParameterValueNameFrom01(index, position);
}

double ParameterEnvelope::ParseParameterValueName(int index, const OxString& text)
{
    return index % AttributeCount <= Y ? ParsePercent(text)
                                       : ParameterSpecialMainBase::ParseParameterValueName(index, text);
}
