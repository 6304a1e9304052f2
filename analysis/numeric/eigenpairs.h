#pragma once

#include <functional>
#include <vector>

#include "analysis/numeric/fixed_matrix.h"
#include "platform/base/progress.h"

// Eigenvalues and eigenvectors of symmetric matrices.
namespace quillbox {

struct Eigenpair {
  double value;
  TFixedVector vector;  // of length 1
};

struct Tridiagonal {
  TFixedVector diagonal;
  TFixedVector beside;  // [i] joins i and i + 1; the last is 0
  TFixedMatrix basis;   // its rows: the vectors in which the original matrix has this form
};

Tridiagonal HouseholderReduce(TFixedMatrix symmetric);

// All pairs in ascending order, by the QL algorithm with implicit shifts. Raises EMathError when
// an eigenvalue does not settle.
std::vector<Eigenpair> Tqli(Tridiagonal matrix);

// The `count` largest pairs, in descending order, of a matrix with eigenvalues from 0 to 1 that
// is known by its product with a vector (Lanczos). Raises EAbort when it is stopped.
using MatrixProduct = std::function<TFixedVector(const TFixedVector&)>;
std::vector<Eigenpair> LargestEigenpairs(const MatrixProduct& product, int order, int count, TProgress& progress);

}  // namespace quillbox
