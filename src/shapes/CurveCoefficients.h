#pragma once

#include <cmath>

// Polynomial in the distance from X0. (In x itself it would lose all digits far from 0, where envelopes
// in samples lie.)
template <int Degree>
struct OxPolynomial {
    double Evaluate(double x) const
    {
        double u = x - X0, sum = a[Degree];
        for (int i = Degree - 1; i >= 0; i--)
            sum = sum * u + a[i];
        return sum;
    }

    double GetSlope(double x) const
    {
        double u = x - X0, sum = Degree * a[Degree];
        for (int i = Degree - 1; i > 0; i--)
            sum = sum * u + i * a[i];
        return sum;
    }

    double X0 = 0;
    double a[Degree + 1] = {};
};

struct OxQuadraticCoefficients : OxPolynomial<2> {
    void SetCurvature(double x0, double y0, double x1, double y1, double c);
};

struct OxCubicCoefficients : OxPolynomial<3> {
    void SetHermite(double x0, double y0, double slope0, double x1, double y1, double slope1)
    {
        double width = x1 - x0, slope = (y1 - y0) / width;
        X0 = x0;
        a[0] = y0;
        a[1] = slope0;
        a[2] = (3 * slope - 2 * slope0 - slope1) / width;
        a[3] = (slope0 + slope1 - 2 * slope) / (width * width);
    }
};

struct OxQuarticCoefficients : OxPolynomial<4> {
    void SetCurvature(double x0, double y0, double x1, double y1, double c);
    void SetNormalized(double x0, double y0, double x1, double y1); // `a` holds a polynomial over 0..1 before
};

// Quadratic Bezier curve as a function of x.
struct OxBezierCoefficients {
    void SetCurve(double x0, double y0, double xControl, double yControl, double x1, double y1);

    double Evaluate(double x) const
    {
        // The root of G t^2 + 2 B t = u, in the form that holds for a G of 0 as well.
        double u = x - X0, root = B * B + G * u;
        double t = u / (B + std::sqrt(root > 0 ? root : 0) + 1e-300);
        return (b2 * t + b1) * t + b0;
    }

    double X0 = 0, G = 0, B = 0;
    double b2 = 0, b1 = 0, b0 = 0; // y by the curve's parameter
};
