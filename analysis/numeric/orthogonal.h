#pragma once

#include <span>
#include <vector>

#include "analysis/numeric/fixed_matrix.h"

// The two steps that decompositions of matrices are made of.
namespace quillbox {

// The Householder reflection that leaves of a vector only its element `first`, and touches
// none of those before it.
class Reflection {
 public:
  Reflection(std::span<const double> vector, int first);
  double Remainder() const { return remainder_; }  // what becomes of that element

  void ApplyToRows(TFixedMatrix& matrix, int first_row) const;     // matrix x reflection
  void ApplyToColumns(TFixedMatrix& matrix, int first_col) const;  // reflection x matrix

  // The last x ... x the first. Each must begin further on than the one before it.
  static TFixedMatrix Product(const std::vector<Reflection>& reflections, int order);

 private:
  int first_;
  TFixedVector normal_;  // from `first_` on
  double factor_ = 0;    // 2 / its squared length
  double remainder_ = 0;
};

// The rotation that turns the point (x, y) onto the x axis.
struct PlaneRotation {
  PlaneRotation(double x, double y);
  void Apply(double& a, double& b) const {
    const double turned = cos * a + sin * b;
    b = cos * b - sin * a;
    a = turned;
  }
  void ApplyToRows(TFixedMatrix& matrix, int a, int b) const;

  double length, cos = 1, sin = 0;
};

}  // namespace quillbox
