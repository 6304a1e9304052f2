#pragma once

#include <string>
#include <vector>

#include "analysis/discriminant/cases.h"
#include "analysis/numeric/fixed_matrix.h"
#include "platform/base/progress.h"

namespace quillbox {

// What the analysis needs of the cases. Rows and columns are the predictors that can be used.
struct GroupMoments {
  int PredictorCount() const { return static_cast<int>(predictors.size()); }
  int GroupCount() const { return static_cast<int>(group_sizes.size()); }

  std::vector<int> group_sizes;  // in cases
  int case_count = 0;
  std::vector<std::string> predictors;
  std::vector<int> predictor_of_keyword;  // -1: not chosen, or left out
  std::vector<std::string> constant;      // left out: no variance within the groups
  std::vector<std::string> redundant;     // left out: a combination of those before it

  TFixedMatrix means;  // a row for each group
  TFixedVector grand_means;
  TFixedMatrix within, total;  // sums of squares and cross-products of the deviations
  TFixedMatrix within_factor;  // lower triangular; times its transpose it is `within`
};

// `chosen` are places among the keywords of `data`, ascending. Raises ECannotClassify when the
// groups will not do or no predictor is left, and EAbort when it is stopped.
GroupMoments ComputeMoments(const DiscriminantCases& data, const std::vector<int>& chosen, TProgress& progress);

// Called for case `done` of `count` in a pass that takes the gauge from `from` to `to`.
void ReportCase(TProgress& progress, size_t done, size_t count, double from, double to);

}  // namespace quillbox
