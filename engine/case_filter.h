#pragma once

#include <string>

namespace quillbox {

// Restricts every pass to some of the cases: by a condition on the fields, and by
// what the texts say.
struct CaseFilter {
  enum Boolean { Or, And, Not };

  bool FilterActive = false;
  std::string FilterExpression;                  // may be empty
  std::string FilterCategory1, FilterCategory2;  // categories of the dictionary; empty for none
  Boolean CodeBoolean = Or;                      // how the two are combined
  bool DoNotContains = false;                    // "Does not contain"

  // "NOT(FOOD AND DRINK)"; empty without a category.
  std::string Description() const;
  // The condition on the fields: "(AGE>30) AND !DELETED()".
  std::string Condition() const;
  bool ByContent() const { return !FilterCategory1.empty(); }
  bool ReadsTexts() const;  // and not only the values of the fields

  friend bool operator==(const CaseFilter&, const CaseFilter&) = default;
};

}  // namespace quillbox
