#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/expression/expression.h"

namespace quillbox {

using ExprArguments = std::vector<ExprNodePtr>;

// One function of the expression language. `arguments` has a letter for each:
// S string, N numeric, D date, L logical, ? any, = of the kind of the first of these.
// A bar stands before those that may be left out, "..." at the end repeats the last.
struct ExprFunction {
  std::string_view name;
  std::string_view arguments;
  TAdsFieldType result;  // 0: of the kind of the "=" arguments
  ExprValue (*eval)(EvalContext& context, const ExprArguments& arguments);
};

const ExprFunction* FindExprFunction(std::string_view name);
// What PLAIN() makes of a stored text; without it the text itself.
void SetPlainTextReader(std::function<std::string(std::string_view stored)> reader);
std::string_view PlainText(EvalContext& context, std::string_view stored);
bool ContainsWords(std::string_view text, std::string_view words);

}  // namespace quillbox
