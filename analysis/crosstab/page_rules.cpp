#include "analysis/crosstab/page_rules.h"

namespace quillbox {
namespace {

constexpr int kCount = 0;
constexpr int kTotalPercent = 3;

void ReturnWhenGone(int& choice, const std::vector<std::string>& items) {
  if (choice >= static_cast<int>(items.size())) choice = 0;
}

}  // namespace

std::vector<std::string> CrosstabChoices::TabulateItems() { return {"Keyword frequency", "Case occurrence"}; }

std::vector<std::string> CrosstabChoices::WithItems() const {
  std::vector<std::string> items = {"<other keywords>", "<cases number>"};
  items.insert(items.end(), other_variables.begin(), other_variables.end());
  if (text_variables.size() > 1) items.emplace_back("<variables>");
  return items;
}

std::vector<std::string> CrosstabChoices::DisplayItems() const {
  std::vector<std::string> items = {"Count", "Row percent", "Column percent", "Total percent"};
  items.emplace_back(ByCase() ? "Percent of cases" : "Percent of total words");
  if (ByCase() && with > 1 && !other_variables.empty()) items.emplace_back("Category percent");
  return items;
}

std::vector<std::string> CrosstabChoices::SortItems() const {
  std::vector<std::string> items = {"Keyword", "Keyword frequency", "Case occurrence", "Dictionary order"};
  const bool association = ShowsStatistic() && statistic > 0;
  if (association || (ShowsAgreement() && agreement > 0)) items.emplace_back("Statistics");
  if (association) items.emplace_back("Probability");
  return items;
}

std::vector<std::string> CrosstabChoices::StatisticItems() {
  return {"None",      "Chi-square",  "Likelihood ratio", "Student's F", "Tau-a",          "Tau-b",      "Tau-c",
          "Somers' D", "Somers' Dxy", "Somers' Dyx",      "Gamma",       "Spearman's Rho", "Pearson's R"};
}

std::vector<std::string> CrosstabChoices::AgreementItems() {
  return {"None",           "Pct Agreement",    "Cohen's Kappa",        "Scott's Pi",
          "Free (nominal)", "Krippendorff's R", "Krippendorff's r-bar", "Free (ordinal)",
          "Intraclass r"};
}

void CrosstabChoices::TabulateChanged() {
  if (!ByCase() && display > kTotalPercent) display = kCount;
  ReturnWhenGone(display, DisplayItems());
}

void CrosstabChoices::WithChanged() {
  if (with < 2 && display > kTotalPercent) display = kCount;
  ReturnWhenGone(display, DisplayItems());
  ReturnWhenGone(sort, SortItems());
}

void CrosstabChoices::StatisticChanged() { ReturnWhenGone(sort, SortItems()); }

bool CrosstabChoices::WithTextVariables() const {
  return text_variables.size() > 1 && with == static_cast<int>(other_variables.size()) + 2;
}

bool CrosstabChoices::ShowsStatistic() const { return WithVariable(); }
bool CrosstabChoices::ShowsAgreement() const { return WithTextVariables(); }

bool CrosstabChoices::ShowsTails() const {
  return ShowsStatistic() && statistic > static_cast<int>(Statistic::StudentsF);
}

bool CrosstabChoices::ShowsFrequencyKind() const {
  return ShowsStatistic() && statistic >= static_cast<int>(Statistic::StudentsF) && !ByCase();
}

bool CrosstabChoices::CanChart() const { return with > 1; }

bool CrosstabChoices::CanPlotCorrespondence(int column_count) const {
  return CanChart() && keyword_count < 5000 && column_count < 4999;  // the grid has a heading for each way
}

bool CrosstabChoices::CanClassify() const { return WithVariable() && keyword_count < 200; }

CrosstabOptions CrosstabChoices::Options() const {
  CrosstabOptions options;
  options.tabulate = static_cast<Tabulate>(tabulate);
  if (with < 2)
    options.with = static_cast<CrossWith>(with);
  else
    options.with = WithTextVariables() ? CrossWith::TextVariables : CrossWith::Variable;
  options.variable = WithVariable() ? with - 2 : 0;
  if (ShowsStatistic()) options.statistic = static_cast<Statistic>(statistic);
  if (ShowsAgreement()) options.agreement = static_cast<Agreement>(agreement);
  options.relative = ShowsFrequencyKind() && relative;
  options.two_tails = ShowsTails() && two_tails;
  options.decimals = decimals;
  options.text_variable_names = text_variables;
  return options;
}

Display CrosstabChoices::DisplayKind() const {
  if (display <= kTotalPercent) return static_cast<Display>(display);
  if (!ByCase()) return Display::WordPercent;
  return display == kTotalPercent + 1 ? Display::CasePercent : Display::CategoryPercent;
}

CrosstabOrder CrosstabChoices::Order() const { return static_cast<CrosstabOrder>(sort); }

}  // namespace quillbox
