#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quillbox {

// The choices of the crosstab, each in the order of its list on the page.
enum class Tabulate { KeywordFrequency, CaseOccurrence };

// What the columns are. A further variable and the text variables come after the
// first two in the list, see page_rules.h.
enum class CrossWith { OtherKeywords, CasesNumber, Variable, TextVariables };

enum class Statistic {
  None,
  ChiSquare,
  LikelihoodRatio,
  StudentsF,
  TauA,
  TauB,
  TauC,
  SomersD,
  SomersDxy,
  SomersDyx,
  Gamma,
  SpearmansRho,
  PearsonsR,
};

// They put the values of the variable in order, and names have none.
inline bool NeedsNumbers(Statistic statistic) { return statistic > Statistic::StudentsF; }

enum class Agreement {
  None,
  PctAgreement,
  CohensKappa,
  ScottsPi,
  FreeNominal,
  KrippendorffsR,
  KrippendorffsRBar,
  FreeOrdinal,
  IntraclassR,
};

enum class Display { Count, RowPercent, ColumnPercent, TotalPercent, WordPercent, CasePercent, CategoryPercent };

struct CrosstabOptions {
  Tabulate tabulate = Tabulate::KeywordFrequency;
  CrossWith with = CrossWith::Variable;
  int variable = 0;  // which further variable, from 0
  Statistic statistic = Statistic::None;
  Agreement agreement = Agreement::None;  // with the text variables as columns only
  bool relative = false;                  // a keyword's frequency is divided by the words of the case
  bool two_tails = false;
  int decimals = 1;  // of percentages
  // Headings: a value's label, and the names of the text variables.
  std::function<std::string(const std::string& value)> value_label;
  std::vector<std::string> text_variable_names;
};

}  // namespace quillbox
