#pragma once

#include <string>
#include <vector>

#include "engine/case_filter.h"
#include "study/data/variable_info.h"
#include "tableaccess/extended_data_set.h"

namespace quillbox::study {

// One comparison of a variable with a value that the user typed, as a condition of the
// table engine: AGE>=30. `comparison` is =, <>, <, >, <=, >= or contains. No case passes whose value is
// missing, unless she asks for just that one. Raises when the value is not of the variable's kind.
std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::string& value, const TVariableInfo* info = nullptr);

// The same for several values that have one label.
std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::vector<std::string>& values, const TVariableInfo* info = nullptr);

// The condition with one more term. It is read as it was built, from the first term to the last, but for an OR
// between comparisons of one variable: that leaves alone what stands before them.
std::string JoinTerm(const std::string& condition, const std::string& joint, const std::string& term);

// The names in a condition that are neither functions nor words of its language.
std::vector<std::string> VariablesIn(const std::string& condition);

// Nothing but one value of this variable, as ConditionTerm writes it: PARTY=="Democrat".
bool IsOneValue(const std::string& condition, const std::string& variable);

// "AGE>30 AND NOT(FOOD)"; empty when all cases pass.
std::string FilterText(const CaseFilter& filter);

// In brackets when an OR would part it.
std::string AsOnePart(const std::string& condition);

// The record filter that an index condition stands for: without "!DELETED()" and the
// brackets around the rest.
std::string FilterFromCondition(const std::string& condition);

}  // namespace quillbox::study
