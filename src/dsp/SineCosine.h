#pragma once

// The sines and cosines of many angles from 0 to pi, to the last bit those of std::sin and std::cos.
void OxSineCosine(const double* angles, int count, double* sines, double* cosines);
