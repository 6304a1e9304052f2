#pragma once

#include <cmath>

#include "analysis/numeric/large_arrays.h"

// A configuration is a T2dMatrix with a row for each point and a column for each of its
// two or three dimensions.
namespace quillbox::scaling {

// What a map's distances should be.
inline double Dissimilarity(float similarity) { return std::abs(1.0 - similarity); }

struct MapPoint {
  double x = 0, y = 0, z = 0;
};

// A point (from 1), turned clockwise in the x-y plane.
MapPoint TurnedPoint(const T2dMatrix& configuration, int point, int degrees);
double MaxRadius(const T2dMatrix& configuration);                  // from the origin, in the x-y plane
double LargestRange(const T2dMatrix& configuration, int degrees);  // along an axis, after the turn
void CentreOnMidrange(T2dMatrix& configuration);
// Three dimensions: turns the points, then (x, y, z) becomes (y, z, x).
void FlipAxes(T2dMatrix& configuration, int degrees);

}  // namespace quillbox::scaling
