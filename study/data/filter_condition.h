#pragma once

#include <string>

#include "tableaccess/extended_data_set.h"

namespace quillbox::study {

// One comparison of a variable with a value that the user typed, as a condition of the
// table engine: AGE>=30, UPPER(NAME)="X". `comparison` is =, <>, <, >, <=, >= or
// contains. Raises when the value is not of the variable's kind.
std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::string& value);

}  // namespace quillbox::study
