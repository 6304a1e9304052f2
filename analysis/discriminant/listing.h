#pragma once

#include <string>
#include <vector>

#include "analysis/discriminant/classification.h"

namespace quillbox {

struct DiscriminantOptions {
  std::vector<int> predictors;  // places among the keywords of the cases, ascending
  Priors priors = Priors::Equal;
  // The parts of the listing.
  bool classification_table = true;
  bool univariate_tests = false;
  bool within_covariance = false;
  bool total_covariance = false;
  bool raw_coefficients = false;
  bool standardized_coefficients = false;
  bool correlations = false;
  bool cases = false;
  bool classification_coefficients = true;
};

struct DiscriminantListing {
  std::vector<std::string> lines;
  double percent_correct = 0;
  std::string notice;  // for a message box; usually empty
};

// A case takes a line for each function. The list of cases ends with a sentence after so many lines.
inline constexpr int kMostCaseLines = 50000;

// Raises ECannotClassify when the data allow no analysis, and EAbort when it is stopped.
DiscriminantListing RunDiscriminantAnalysis(const DiscriminantCases& data, const DiscriminantOptions& options,
                                            TProgress& progress);

}  // namespace quillbox
