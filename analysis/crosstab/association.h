#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "analysis/crosstab/groups.h"
#include "analysis/crosstab/levels.h"
#include "analysis/crosstab/options.h"
#include "analysis/numeric/number_fields.h"

namespace quillbox {

// A statistic with the probability of one tail; MissingValue for what cannot be computed.
struct Association {
  double statistic = MissingValue;
  double probability = MissingValue;
};

// From the row of a keyword: its frequencies in the groups, which add up to `total` or
// less. The probability has one degree of freedom less than there are groups.
Association ChiSquare(std::span<const double> observed, std::span<const GroupValue> groups, double case_count,
                      double total);
Association LikelihoodRatio(std::span<const double> observed, std::span<const GroupValue> groups, double case_count,
                            double total);

// The statistics from StudentsF on: between the value of the grouping variable (x) and
// a keyword's value (y) over all cases, for one keyword after the other.
class CaseAssociation {
 public:
  CaseAssociation(Statistic statistic, const CaseGroups& groups);
  Association Compute(std::span<const CaseValue> values);  // cases with a y other than 0

 private:
  Association OneWayF(std::span<const CaseValue> values);
  Association PearsonR(std::span<const CaseValue> values) const;
  Association SpearmansRho(std::span<const CaseValue> values);
  Association PairStatistic(std::span<const CaseValue> values);

  const Statistic statistic_;
  const CaseGroups& groups_;
  const std::int64_t n_;
  Levels levels_;
  std::int64_t ties_x_ = 0;  // pairs of cases with the same x
  double sum_tx_ = 0;
  std::vector<double> x_;  // of each group: its value or rank, less the mean
  double sxx_ = 0;
  std::vector<double> sums_;  // of each group
};

}  // namespace quillbox
