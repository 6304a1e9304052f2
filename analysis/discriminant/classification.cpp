#include "analysis/discriminant/classification.h"

namespace quillbox {
namespace {

// `scores` are the logarithms of the posterior probabilities, but for a term that all groups share.
// Measured from the largest they cannot all underflow, however far out the case lies.
ClassifiedCase MostProbable(const TFixedVector& scores, int actual) {
  int first = 0, second = -1;
  for (int g = 1; g < std::ssize(scores); ++g) {
    if (scores[g] > scores[first]) {
      second = first;
      first = g;
    } else if (second < 0 || scores[g] > scores[second]) {
      second = g;
    }
  }
  double sum = 0;
  for (const double score : scores) sum += std::exp(score - scores[first]);
  return {actual, first, second, 1 / sum, std::exp(scores[second] - scores[first]) / sum};
}

}  // namespace

ClassificationCoefficients ClassificationFunctions(const GroupMoments& moments,
                                                   const DiscriminantFunctions& functions) {
  const TFixedMatrix by_group = MatMultiply(moments.means, functions.inverse_covariance);
  ClassificationCoefficients coefficients{{}, MatTranspose(by_group)};
  for (int g = 0; g < moments.GroupCount(); ++g)
    coefficients.constants.push_back(-0.5 * DotProduct(by_group.Row(g), moments.means.Row(g)));
  return coefficients;
}

void ApplyLinearFunctions(std::span<const DiscriminantCases::Share> shares, const GroupMoments& moments,
                          const TFixedVector& constants, const TFixedMatrix& weights, TFixedVector& values) {
  values = constants;
  for (const DiscriminantCases::Share& share : shares)
    if (const int predictor = moments.predictor_of_keyword[share.keyword]; predictor >= 0)
      AddMultiple(values, share.value, weights.Row(predictor));
}

// The squared distance of a case from a group's mean has a term that is the same for all groups.
// Without it, what is left is the group's classification function.
Classification ClassifyCases(const DiscriminantCases& data, const GroupMoments& moments,
                             const ClassificationCoefficients& coefficients, Priors priors, TProgress& progress) {
  const int totals = moments.GroupCount();
  TFixedVector constants = coefficients.constants;
  if (priors == Priors::AsData)
    for (int g = 0; g < moments.GroupCount(); ++g)
      constants[g] += std::log(static_cast<double>(moments.group_sizes[g]) / moments.case_count);

  Classification result;
  result.table.assign(totals + 1, std::vector<int>(totals + 1));
  result.cases.reserve(data.cases.size());
  TFixedVector scores;
  for (const DiscriminantCases::Case& c : data.cases) {
    ReportCase(progress, result.cases.size(), data.cases.size(), 50, 80);
    ApplyLinearFunctions(data.SharesOf(c), moments, constants, coefficients.weights, scores);
    const ClassifiedCase classified = MostProbable(scores, c.group);
    result.cases.push_back(classified);
    result.correct += classified.predicted == classified.actual;
    for (const int row : {classified.actual, totals})
      for (const int col : {classified.predicted, totals}) ++result.table[row][col];
  }
  return result;
}

}  // namespace quillbox
