#include "study/data/filter_condition.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/dates.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox::study {
namespace {

// No string of the condition language can hold its own quote.
std::string Quoted(const std::string& text) {
  std::string result = "\"";
  for (const char c : text) {
    if (c == '"')
      result += "\"+'\"'+\"";
    else
      result += c;
  }
  return result + '"';
}

// Only "==" compares whole texts; for the other signs a text equals its beginning.
std::string TextTerm(const std::string& variable, const std::string& sign, const std::string& value) {
  const std::string equal = variable + "==" + value;
  if (sign == "=") return equal;
  if (sign == "<>") return "!(" + equal + ")";
  if (sign == "<=") return "(" + equal + " OR " + variable + "<" + value + ")";
  if (sign == ">") return "(" + variable + ">=" + value + " AND !(" + equal + "))";
  return variable + sign + value;
}

std::string NumberTerm(const std::string& value) {
  double number;
  int wrong = 0;
  if (!TryStrToFloat(value, number)) number = Val(value, wrong);
  if (wrong && value.empty()) throw Exception("Choose or type a value first.");
  if (wrong) throw Exception("\"" + value + "\" is no number.");
  std::string text = FloatToStr(number);
  std::replace(text.begin(), text.end(), Formats().decimal_separator, '.');
  return text;
}

std::string DateTerm(const std::string& value) {
  TDateTime date;
  if (!TryStrToDate(value, date))
    throw Exception("\"" + value + "\" is no date. Write it as " + DateToStr(Date()) + ".");
  return "CTOD(\"" + FormatDateTime("mm\"/\"dd\"/\"yyyy", date) + "\")";
}

}  // namespace

std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::string& value) {
  // A text compares whole; what it contains is found in any letter case.
  const std::string sign = comparison;
  switch (kind) {
    case TAdsFieldKind::Logical: {
      const std::string first = AnsiUpperCase(value).substr(0, 1);
      const bool yes = first == "T" || first == "Y" || first == "1";
      return variable + (sign == "<>" ? "<>" : "=") + (yes ? ".T." : ".F.");
    }
    case TAdsFieldKind::Date:
    case TAdsFieldKind::CompactDate: return variable + (sign == "contains" ? "=" : sign) + DateTerm(value);
    case TAdsFieldKind::String:
    case TAdsFieldKind::Memo:
    case TAdsFieldKind::VarChar:
      if (sign == "contains") return Quoted(AnsiUpperCase(value)) + " $ UPPER(" + variable + ")";
      return TextTerm(variable, sign, Quoted(value));
    default: return variable + (sign == "contains" ? "=" : sign) + NumberTerm(value);
  }
}

}  // namespace quillbox::study
