#include "study/data/filter_condition.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <optional>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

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

double NumberIn(const std::string& value) {
  double number;
  int wrong = 0;
  if (!TryStrToFloat(value, number)) number = Val(value, wrong);
  if (wrong && value.empty()) throw Exception("Choose or type a value first.");
  if (wrong) throw Exception("\"" + value + "\" is no number.");
  return number;
}

// The condition language knows no exponents. A long number keeps the digits that it was written with.
std::string Digits(std::string_view written, double number) {
  if (const std::string_view digits = LongDigits(written); !digits.empty()) return std::string(digits);
  char text[400];
  return {text, std::to_chars(text, text + sizeof text, number, std::chars_format::fixed).ptr};
}

std::string DateTerm(const std::string& value) {
  TDateTime date;
  if (!TryStrToDate(value, date))
    throw Exception("\"" + value + "\" is no date. Write it as " + DateToStr(Date()) + ".");
  return "CTOD(\"" + FormatDateTime("mm\"/\"dd\"/\"yyyy", date) + "\")";
}

bool IsTrue(const std::string& value) {
  std::string word = AnsiUpperCase(Trimmed(value));
  std::erase(word, '.');
  for (const char* yes : {"T", "TRUE", "Y", "YES", "1"})
    if (word == yes) return true;
  for (const char* no : {"F", "FALSE", "N", "NO", "0"})
    if (word == no) return false;
  throw Exception(word.empty() ? "Choose or type a value first." : "\"" + value + "\" is neither True nor False.");
}

// A comparison, and what keeps cases without a value from passing it: the table reads a blank
// number as 0, a blank date as the first of all, and a blank logical value as False.
class Term {
 public:
  explicit Term(std::string comparison) : text_(std::move(comparison)) {}
  void Unless(bool may_pass, const std::string& missing) {
    if (!may_pass) return;
    text_ += " AND !" + missing;
    several_ = true;
  }
  std::string Text() const { return several_ ? "(" + text_ + ")" : text_; }

 private:
  std::string text_;
  bool several_ = false;
};

struct MissingRange {
  double low, high;
  std::string ends;
  std::string Test(const std::string& number) const { return "BETWEEN(" + number + "," + ends + ")"; }
};

std::optional<MissingRange> RangeOf(const TVariableInfo& info) {
  int no_low = 0, no_high = 0;
  MissingRange range{Val(info.RangeLow, no_low), Val(info.RangeHigh, no_high), ""};
  range.ends = Digits(info.RangeLow, range.low) + "," + Digits(info.RangeHigh, range.high);
  const bool declared = (info.Flags & TVariableInfo::kMissingRange) && no_low == 0 && no_high == 0;
  return declared ? std::optional(range) : std::nullopt;
}

std::string CompareNumbers(const std::string& variable, const std::string& sign, const std::string& written,
                           const TVariableInfo* info) {
  const double value = NumberIn(written);
  const auto holds = [&](double number) {
    if (sign == "<") return number < value;
    if (sign == ">") return number > value;
    if (sign == "<=") return number <= value;
    if (sign == ">=") return number >= value;
    return (number == value) == (sign == "=");
  };
  Term term(variable + sign + Digits(written, value));
  term.Unless(holds(0), "ISBLANK(" + variable + ")");
  if (!info || sign == "=") return term.Text();  // who names a missing code wants to see its cases
  int wrong = 0;
  if (const double code = Val(info->MissingCode, wrong); wrong == 0)
    term.Unless(holds(code), "(" + variable + "=" + Digits(info->MissingCode, code) + ")");
  if (const auto range = RangeOf(*info))
    term.Unless(holds(range->low) || holds(range->high), range->Test(variable));
  return term.Text();
}

std::string PlainText(const std::string& variable) { return "PLAIN(" + variable + ")"; }

std::string Containing(const std::string& variable, const std::string& value) {
  return Quoted(SearchForm(value)) + " $ UPPER(LOWER(" + PlainText(variable) + "))";
}

std::string CompareTexts(const std::string& variable, bool memo, const std::string& sign, const std::string& value,
                         const TVariableInfo* info) {
  const std::string text = memo ? PlainText(variable) : variable;
  const auto compared = [memo](const std::string& with) { return Quoted(memo ? PlainSpelling(with) : with); };
  if (sign == "=") return TextTerm(text, sign, compared(value));
  Term term(sign == "contains" ? Containing(variable, value) : TextTerm(text, sign, compared(value)));
  const bool blank = Trimmed(value).empty();
  term.Unless(sign == "<>" ? !blank : blank || sign == "<" || sign == "<=", "EMPTY(" + text + ")");
  if (info && info->MissingCode != value)
    term.Unless(!info->MissingCode.empty(), "(" + text + "==" + compared(info->MissingCode) + ")");
  if (const auto range = info ? RangeOf(*info) : std::nullopt)  // VAL of "Bonn" is 0, of "99 days" 99
    term.Unless(true, "(ISNUMBER(" + text + ") AND " + range->Test("VAL(" + text + ")") + ")");
  return term.Text();
}

// Visits the words outside of quotes, each with its place and the number of brackets around it.
void VisitWords(const std::string& condition,
                const std::function<void(std::string_view word, size_t place, int depth)>& visit) {
  const auto in_word = [](char c) { return IsCharAlpha(c) || IsDigit(c) || c == '_'; };
  int depth = 0;
  for (size_t i = 0; i < condition.size(); ++i) {
    const char c = condition[i];
    if (c == '"' || c == '\'' || c == '[') {
      i = std::min(condition.find(c == '[' ? ']' : c, i + 1), condition.size() - 1);
    } else if (in_word(c)) {
      const size_t start = i;
      while (i + 1 < condition.size() && in_word(condition[i + 1])) ++i;
      visit(std::string_view(condition).substr(start, i + 1 - start), start, depth);
    } else {
      depth += (c == '(') - (c == ')');
    }
  }
}

// Headings of a worksheet may hold signs of the language: "Age (years", "Don't know". Then nobody knows what the
// signs enclose, and any OR is taken for one: a pair of brackets too many changes nothing.
bool HoldsOr(std::string condition) {
  const auto count = [&](char c) { return std::count(condition.begin(), condition.end(), c); };
  if (count('\'') > 0 || count('[') > 0 || count('(') != count(')'))
    for (const char sign : {'"', '\'', '[', '(', ')'}) std::replace(condition.begin(), condition.end(), sign, ' ');
  bool found = false;
  VisitWords(condition, [&](std::string_view word, size_t, int depth) {
    found = found || (depth == 0 && SameText(word, "OR"));
  });
  return found;
}

}  // namespace

std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::string& value, const TVariableInfo* info) {
  if (variable[0] != '_' && std::none_of(variable.begin(), variable.end(), IsCharAlpha))
    throw Exception(
        "A condition would read the name \"" + variable +
        "\" as a number. Give the variable a name with a letter in the program that made the data file.");
  const std::string sign = comparison == "contains" ? "=" : comparison;
  switch (kind) {
    case TAdsFieldKind::Logical: {
      const bool wanted = IsTrue(value) == (sign != "<>");
      Term term(variable + (wanted ? "=.T." : "=.F."));
      term.Unless(!wanted, "ISBLANK(" + variable + ")");
      return term.Text();
    }
    case TAdsFieldKind::Date:
    case TAdsFieldKind::CompactDate: {
      Term term(variable + sign + DateTerm(value));
      term.Unless(sign[0] == '<', "EMPTY(" + variable + ")");
      TDateTime missing;
      if (info && sign != "=" && TryStrToDate(info->MissingCode, missing))
        term.Unless(true, "(" + variable + "=" + DateTerm(info->MissingCode) + ")");
      return term.Text();
    }
    case TAdsFieldKind::Memo: return CompareTexts(variable, true, comparison, value, info);
    case TAdsFieldKind::String:
    case TAdsFieldKind::VarChar: return CompareTexts(variable, false, comparison, value, info);
    default: return CompareNumbers(variable, sign, value, info);
  }
}

std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::vector<std::string>& values, const TVariableInfo* info) {
  const bool of_all = comparison == "<>" || comparison == "<" || comparison == ">";
  std::string terms;
  for (const std::string& value : values)
    terms += (terms.empty() ? ""
              : of_all      ? " AND "
                            : " OR ") +
             ConditionTerm(variable, kind, comparison, value, info);
  return values.size() > 1 ? "(" + terms + ")" : terms;
}

std::vector<std::string> VariablesIn(const std::string& condition) {
  std::vector<std::string> variables;
  VisitWords(condition, [&](std::string_view word, size_t place, int) {
    const std::string_view rest = std::string_view(condition).substr(place + word.size());
    const bool in_points = place > 0 && condition[place - 1] == '.' && rest.starts_with('.');  // .T.
    const bool names_other = TrimmedLeft(rest).starts_with('(') || rest.starts_with("->");
    if (IsDigit(word[0]) || in_points || names_other) return;
    if (SameText(word, "AND") || SameText(word, "OR") || SameText(word, "NOT")) return;
    variables.emplace_back(word);
  });
  return variables;
}

std::string AsOnePart(const std::string& condition) {
  return HoldsOr(condition) ? "(" + condition + ")" : condition;
}

std::string JoinTerm(const std::string& condition, const std::string& joint, const std::string& term) {
  if (condition.empty()) return term;
  return (joint == "AND" ? AsOnePart(condition) : condition) + " " + joint + " " + term;
}

}  // namespace quillbox::study
