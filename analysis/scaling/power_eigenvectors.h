#pragma once

#include <functional>
#include <span>

#include "analysis/numeric/large_arrays.h"
#include "platform/base/progress.h"

namespace quillbox::scaling {

// A symmetric matrix, known by what it does to a vector: so it need not be stored.
struct SymmetricOperator {
  int size = 0;
  std::function<void(std::span<const double> x, std::span<double> product)> multiply;
};

enum class EigenError { None, NoMatrix, BadTolerance, BadIterationLimit, BadCount, IterationLimit, Stopped };

// The `count` eigenvalues of greatest magnitude into values 1..count, and their vectors,
// each with 1 as its greatest component, into the columns of `vectors`: power iteration
// with Aitken's acceleration. A pair that reaches the iteration limit is kept as far as it
// came; after a stop the later ones are left as they were.
EigenError PowerEigenvectors(const SymmetricOperator& matrix, T2dMatrix& vectors, THugeDoubleArray& values,
                             double tolerance, int max_iterations, int count, TProgress& progress);

}  // namespace quillbox::scaling
