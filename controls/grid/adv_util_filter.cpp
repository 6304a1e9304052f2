#include <algorithm>

#include "controls/grid/adv_util.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

// Whether the text of a cell meets a condition of the row filter.
namespace quillbox {
namespace {

constexpr std::string_view kOperators = "&;^|";
constexpr size_t kComparedLength = 255;

std::string WithoutBlanksAtOperators(std::string_view condition) {
  std::string result;
  for (size_t i = 0; i < condition.size(); ++i) {
    if (condition[i] != ' ') {
      result += condition[i];
      continue;
    }
    const size_t next = condition.find_first_not_of(' ', i);
    const bool at_end = next == condition.npos || kOperators.find(condition[next]) != kOperators.npos;
    const bool at_start = result.empty() || kOperators.find(result.back()) != kOperators.npos;
    if (!at_end && !at_start) result += ' ';
  }
  return result;
}

int Compare(std::string_view a, std::string_view b) {
  double x = 0, y = 0;
  const auto sign = [&] { return x < y ? -1 : x > y ? 1 : 0; };
  if (TryStrToFloat(a, x) && TryStrToFloat(b, y)) return sign();
  if (ParseLocaleDate(a, x) && ParseLocaleDate(b, y)) return sign();
  return a.substr(0, kComparedLength).compare(b.substr(0, kComparedLength));
}

// ">5", ">= 5": whether the value lies on that side of the operand.
bool Beyond(std::string_view pattern, char relation, std::string_view value) {
  size_t start = pattern.find(relation);
  if (start == pattern.npos) return false;
  const bool or_equal = ++start < pattern.size() && pattern[start] == '=';
  start = std::min(pattern.find_first_not_of(' ', start + or_equal), pattern.size());
  const std::string_view operand = pattern.substr(start, pattern.find_first_of(" &|", start) - start);
  const int order = Compare(value, operand);
  return order == 0 ? or_equal : (order > 0) == (relation == '>');
}

}  // namespace

bool MatchPattern(std::string_view pattern, std::string_view value) {
  if (Beyond(pattern, '>', value) || Beyond(pattern, '<', value)) return true;
  if (pattern.find('!') == pattern.npos) return MatchesWildcards(pattern, value);
  std::string plain(pattern);
  std::erase(plain, '!');
  return !MatchesWildcards(plain, value);
}

bool MatchFilter(std::string_view condition, std::string_view value, bool case_sensitive) {
  std::string terms = WithoutBlanksAtOperators(condition);
  std::string text;
  if (!case_sensitive) {
    terms = AnsiUpperCase(terms);
    text = AnsiUpperCase(value);
    value = text;
  }
  bool result = false;
  char joined_by = '|';
  for (size_t start = 0; start <= terms.size();) {
    const size_t end = std::min(terms.find_first_of(kOperators, start), terms.size());
    const bool term = MatchPattern(std::string_view(terms).substr(start, end - start), value);
    result = joined_by == '&' ? result && term : result || term;
    joined_by = end < terms.size() ? terms[end] : '|';
    start = end + 1;
  }
  return result;
}

}  // namespace quillbox
