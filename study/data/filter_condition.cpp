#include "study/data/filter_condition.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <set>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "study/data/data_file.h"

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

// What a comparison asks of the table, which reads a blank number as 0, a blank date as the first of all, and a
// blank logical value as False.
struct Comparison {
  std::string text;
  bool blank_passes;
};

Comparison CompareNumbers(const std::string& variable, const std::string& sign, const std::string& written) {
  const double value = NumberIn(written);
  const bool zero_passes = sign == "<"    ? 0 < value
                           : sign == ">"  ? 0 > value
                           : sign == "<=" ? 0 <= value
                           : sign == ">=" ? 0 >= value
                                          : (value == 0) == (sign == "=");
  return {variable + sign + Digits(written, value), zero_passes};
}

std::string PlainText(const std::string& variable) { return "PLAIN(" + variable + ")"; }

std::string Containing(const std::string& variable, const std::string& value) {
  return Quoted(SearchForm(value)) + " $ UPPER(LOWER(" + PlainText(variable) + "))";
}

Comparison CompareTexts(const std::string& variable, bool memo, const std::string& sign, const std::string& value) {
  const bool blank = Trimmed(value).empty();
  if (sign == "contains") return {Containing(variable, value), blank};
  const std::string text = memo ? PlainText(variable) : variable;
  return {TextTerm(text, sign, Quoted(memo ? PlainSpelling(value) : value)),
          sign != "=" && (blank || sign[0] == '<')};
}

Comparison Compare(const std::string& variable, TAdsFieldKind kind, const std::string& sign,
                   const std::string& value) {
  switch (kind) {
    case TAdsFieldKind::Logical: {
      const bool wanted = IsTrue(value) == (sign != "<>");
      return {variable + (wanted ? "=.T." : "=.F."), !wanted};
    }
    case TAdsFieldKind::Date:
    case TAdsFieldKind::CompactDate: return {variable + sign + DateTerm(value), sign[0] == '<'};
    case TAdsFieldKind::Memo: return CompareTexts(variable, true, sign, value);
    case TAdsFieldKind::String:
    case TAdsFieldKind::VarChar: return CompareTexts(variable, false, sign, value);
    default: return CompareNumbers(variable, sign, value);
  }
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

// Where the comparisons begin that end the condition and ask for the same variable as the term; 0 unless an AND
// stands before them.
size_t StartOfSame(const std::string& condition, const std::string& term) {
  const auto variables = [](const std::string& part) {
    std::set<std::string> names;
    for (const std::string& name : VariablesIn(part)) names.insert(AnsiUpperCase(name));
    return names;
  };
  size_t start = 0;
  const auto same = [&](size_t end) { return variables(condition.substr(start, end - start)) == variables(term); };
  VisitWords(condition, [&](std::string_view word, size_t place, int depth) {
    const bool is_and = SameText(word, "AND");
    if (depth != 0 || (is_and ? same(place) : !SameText(word, "OR"))) return;
    start = is_and ? place + word.size() + (condition[place + word.size()] == '.') : 0;  // .AND.
  });
  return same(condition.size()) ? start : 0;
}

// "(A) OR (B)" begins and ends with brackets that do not belong together.
bool OuterBracketsMatch(const std::string& text) {
  if (text.size() < 2 || text.front() != '(' || text.back() != ')') return false;
  int depth = 0;
  char quote = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (quote) {
      if (c == quote) quote = 0;
    } else if (c == '"' || c == '\'') {
      quote = c;
    } else if (c == '(') {
      ++depth;
    } else if (c == ')' && --depth == 0) {
      return i + 1 == text.size();
    }
  }
  return false;
}

std::string WithoutOuterBrackets(const std::string& condition) {
  const std::string text(Trimmed(condition));
  return OuterBracketsMatch(text) ? std::string(Trimmed(text.substr(1, text.size() - 2))) : text;
}

// Takes the first of these endings that the text has, in any letter case, with the blanks before it.
bool CutEnding(std::string& text, std::initializer_list<std::string_view> endings) {
  for (const std::string_view ending : endings) {
    if (!UpperCase(text).ends_with(ending)) continue;
    text = Trimmed(text.substr(0, text.size() - ending.size()));
    return true;
  }
  return false;
}

// "... AND !DELETED()" in all its spellings.
std::string WithoutTestForDeleted(const std::string& condition) {
  std::string rest = condition;
  if (!CutEnding(rest, {"DELETED()"})) {
    CutEnding(rest, {")"});
    if (!CutEnding(rest, {"DELETED()"}) || !CutEnding(rest, {"("})) return condition;
  }
  if (!CutEnding(rest, {"!", ".NOT.", "NOT"})) return condition;
  return rest.empty() || CutEnding(rest, {".AND.", "AND"}) ? rest : condition;
}

}  // namespace

std::string ConditionTerm(const std::string& variable, TAdsFieldKind kind, const std::string& comparison,
                          const std::string& value, const TVariableInfo* info) {
  if (variable[0] != '_' && std::none_of(variable.begin(), variable.end(), IsCharAlpha))
    throw Exception(
        "A condition would read the name \"" + variable +
        "\" as a number. Give the variable a name with a letter in the program that made the data file.");
  const std::string sign = comparison == "contains" && !HoldsText(kind) ? "=" : comparison;
  const auto [text, blank_passes] = Compare(variable, kind, sign, value);
  // Who names a missing code wants to see its cases.
  const bool names_one = sign == "=" || (sign == "contains" && info && info->MissingCode == value);
  const bool some_are_missing =
      info && (!info->MissingCode.empty() || (info->Flags & TVariableInfo::kMissingRange));
  if (!blank_passes && (names_one || !some_are_missing)) return text;
  return "(" + text + " AND !" + (names_one ? "ISBLANK(" : "MISSING(") + variable + "))";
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

bool IsOneValue(const std::string& condition, const std::string& variable) {
  int joints = 0;
  VisitWords(condition,
             [&](std::string_view word, size_t, int) { joints += SameText(word, "AND") || SameText(word, "OR"); });
  return joints == 0 && condition.starts_with(variable + "=");
}

std::string AsOnePart(const std::string& condition) {
  return HoldsOr(condition) ? "(" + condition + ")" : condition;
}

std::string FilterText(const CaseFilter& filter) {
  if (!filter.FilterActive) return {};
  const std::string content = filter.Description();
  if (filter.FilterExpression.empty() || content.empty()) return filter.FilterExpression + content;
  const bool two = !filter.FilterCategory2.empty() && !filter.DoNotContains;
  return AsOnePart(filter.FilterExpression) + " AND " + (two ? "(" + content + ")" : content);
}

std::string JoinTerm(const std::string& condition, const std::string& joint, const std::string& term) {
  if (condition.empty()) return term;
  if (joint == "AND") return AsOnePart(condition) + " AND " + term;
  const size_t start = StartOfSame(condition, term);
  if (start == 0) return condition + " OR " + term;
  return condition.substr(0, start) + " (" + WithoutOuterBrackets(condition.substr(start)) + " OR " + term + ")";
}

std::string FilterFromCondition(const std::string& condition) {
  return WithoutOuterBrackets(WithoutTestForDeleted(std::string(Trimmed(condition))));
}

}  // namespace quillbox::study
