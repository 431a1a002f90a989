/*
 * Turns the ends and bend of a segment into factors that are cheap to evaluate. The polynomials
 * divide by the width, so their ends must differ in x.
 */
#include "shapes/CurveCoefficients.h"

void OxQuadraticCoefficients::SetCurvature(double x0, double y0, double x1, double y1, double c)
{
    double width = x1 - x0, height = y1 - y0;
    X0 = x0;
    a[0] = y0;
    a[1] = (1 - c) * height / width;
    a[2] = c * height / (width * width);
}

void OxQuarticCoefficients::SetCurvature(double x0, double y0, double x1, double y1, double c)
{
    bool mirrored = c <= 0; // the curve of -c, turned by half a turn
    a[0] = 0;
    // For c = -1 the factors are 4, -6, 4, -1, which is 1 - (1 - t)^4.
    a[1] = mirrored ? 1 - 3 * c : 1 - c;
    a[2] = mirrored ? 6 * c : 0;
    a[3] = mirrored ? -4 * c : 0;
    a[4] = c;
    SetNormalized(x0, y0, x1, y1);
}

void OxQuarticCoefficients::SetNormalized(double x0, double y0, double x1, double y1)
{
    double scale = y1 - y0;
    X0 = x0;
    for (double& coefficient : a) {
        // Factor i is multiplied by height / width^i, which maps 0..1 to the segment.
        coefficient *= scale;
        scale /= x1 - x0;
    }
    a[0] += y0;
}

void OxBezierCoefficients::SetCurve(double x0, double y0, double xControl, double yControl, double x1,
                                    double y1)
{
    X0 = x0;
    B = xControl - x0;
    G = x0 - 2 * xControl + x1;
    b2 = y0 - 2 * yControl + y1;
    b1 = 2 * (yControl - y0);
    b0 = y0;
}
