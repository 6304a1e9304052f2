#pragma once

#include <string>
#include <vector>

#include "analysis/crosstab/options.h"
#include "analysis/crosstab/statistics.h"

namespace quillbox {

// The choices on the crosstab page, as places in their lists, and what follows from
// them. The page keeps one of these, changes a choice, calls what belongs to the change
// and shows lists and controls as they are answered here.
struct CrosstabChoices {
  // Of the last count.
  std::vector<std::string> other_variables;  // names of the further variables
  std::vector<std::string> text_variables;   // names
  int keyword_count = 0;

  int tabulate = 0;
  int with = 0;
  int display = 0;
  int sort = 0;
  int statistic = 0;
  int agreement = 0;
  bool relative = false;
  bool two_tails = false;
  int decimals = 1;

  // ---- Lists ----
  static std::vector<std::string> TabulateItems();
  std::vector<std::string> WithItems() const;
  std::vector<std::string> DisplayItems() const;
  std::vector<std::string> SortItems() const;
  static std::vector<std::string> StatisticItems();
  static std::vector<std::string> AgreementItems();

  // ---- After a change: choices that their lists no longer offer return to the first ----
  void TabulateChanged();
  void WithChanged();
  void StatisticChanged();  // or the agreement

  // ---- What is seen ----
  bool ShowsStatistic() const;  // the list, with its label
  bool ShowsAgreement() const;
  bool ShowsTails() const;          // 1 tail or 2 tails
  bool ShowsFrequencyKind() const;  // absolute or relative

  // ---- What can be used ----
  bool CanChart() const;  // row chart and heat map
  bool CanPlotCorrespondence(int column_count) const;
  bool CanClassify() const;

  // ---- What is computed ----
  CrosstabOptions Options() const;
  Display DisplayKind() const;
  CrosstabOrder Order() const;

 private:
  bool WithTextVariables() const;
  bool WithVariable() const { return with > 1 && !WithTextVariables(); }
  bool ByCase() const { return tabulate == static_cast<int>(Tabulate::CaseOccurrence); }
};

}  // namespace quillbox
