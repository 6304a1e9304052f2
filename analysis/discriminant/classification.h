#pragma once

#include <vector>

#include "analysis/discriminant/functions.h"

namespace quillbox {

enum class Priors { Equal, AsData };

// A linear function of the predictors for each group; without the priors, the largest one wins.
struct ClassificationCoefficients {
  TFixedVector constants;
  TFixedMatrix weights;  // a row for each predictor, a column for each group
};
ClassificationCoefficients ClassificationFunctions(const GroupMoments& moments,
                                                   const DiscriminantFunctions& functions);

struct ClassifiedCase {
  int actual, predicted, second;  // groups, from 0
  double probability, second_probability;
};

struct Classification {
  double PercentCorrect() const { return 100.0 * correct / static_cast<double>(cases.size()); }

  std::vector<ClassifiedCase> cases;
  std::vector<std::vector<int>> table;  // actual x predicted, with a last row and column of totals
  int correct = 0;
};

// Of groups that are equally probable the first is taken. Raises EAbort when it is stopped.
Classification ClassifyCases(const DiscriminantCases& data, const GroupMoments& moments,
                             const ClassificationCoefficients& coefficients, Priors priors, TProgress& progress);

// constants + the predictors of one case x weights: its scores, with the raw coefficients.
void ApplyLinearFunctions(std::span<const DiscriminantCases::Share> shares, const GroupMoments& moments,
                          const TFixedVector& constants, const TFixedMatrix& weights, TFixedVector& values);

}  // namespace quillbox
