#pragma once

#include <array>
#include <string>
#include <vector>

#include "analysis/crosstab/table.h"
#include "platform/base/errors.h"

namespace quillbox {

// The table has no axis; the message says what is missing.
QUILLBOX_ERROR(ENoCorrespondence, Exception);

struct Correspondence {
  static constexpr int kMostAxes = 3;
  using Coordinates = std::array<double, kMostAxes>;  // 0 on an axis that does not exist

  int AxisCount() const { return static_cast<int>(eigenvalues.size()); }

  std::vector<double> eigenvalues;  // the principal inertias, largest first
  double total_inertia = 0;         // of all axes, not only these
  // Standard coordinates. An axis points to the side of its farthest group.
  std::vector<Coordinates> keywords, groups;
  std::vector<double> keyword_totals;
  bool has_empty_items = false;  // rows or columns of zeros take no part and stand at the origin
};

// The keywords by what they contribute to the inertia of the axes, the largest first.
std::vector<int> KeywordsByContribution(const Correspondence& result);

inline constexpr char kEmptyRowNotice[] = "ALL VALUES IN ROW I ARE 0: PLS. REMOVE";

// Raises ENoCorrespondence, or EAbort when it is stopped.
Correspondence CorrespondenceRun(const CrosstabMatrix& table, TProgress& progress);

std::vector<std::string> CorrespondenceReport(const Correspondence& result,
                                              const std::vector<std::string>& keywords,
                                              const std::vector<std::string>& groups);

}  // namespace quillbox
