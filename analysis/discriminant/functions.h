#pragma once

#include <vector>

#include "analysis/discriminant/moments.h"

namespace quillbox {

struct DiscriminantFunction {
  double root;
  double percent;  // of the variance
  double canonical_r;
  double chi_squared;  // of this function and all after it
  int df;
  double probability;
};

// Whether the means of one predictor differ between the groups.
struct UnivariateTest {
  double wilks_lambda, f, probability;
};

struct WilksTest {
  double lambda, chi_squared;
  int df;
  double probability;  // of Rao's F
};

struct DiscriminantFunctions {
  int Count() const { return static_cast<int>(functions.size()); }

  std::vector<DiscriminantFunction> functions;
  WilksTest wilks{};
  std::vector<UnivariateTest> univariate;
  TFixedMatrix within_covariance, total_covariance;
  TFixedMatrix inverse_covariance;  // of the one within the groups
  bool inverse_converged = true;
  // A row for each predictor, a column for each function.
  TFixedMatrix raw, standardized, correlations;
  TFixedVector constants;  // of the raw coefficients
};

// Raises ECannotClassify when the groups do not differ at all.
DiscriminantFunctions ComputeFunctions(const GroupMoments& moments);

}  // namespace quillbox
