#include <algorithm>
#include <array>

#include "controls/grid/adv_util.h"
#include "platform/base/ansi.h"
#include "platform/base/delimited_text.h"
#include "platform/base/numbers.h"

// Numbers, dates and cell references that stand in texts.
namespace quillbox {
namespace {

bool ReadInt(std::string_view text, int& value) {
  std::int64_t wide = 0;
  if (!TryStrToInt(text, wide) || wide != static_cast<int>(wide)) return false;
  value = static_cast<int>(wide);
  return true;
}

// Three whole numbers around two separators.
bool ReadParts(std::string_view text, char separator, std::array<int, 3>& parts) {
  const size_t first = text.find(separator);
  if (first == text.npos) return false;
  const size_t second = text.find(separator, first + 1);
  if (second == text.npos) return false;
  return ReadInt(text.substr(0, first), parts[0]) &&
         ReadInt(text.substr(first + 1, second - first - 1), parts[1]) &&
         ReadInt(text.substr(second + 1), parts[2]);
}

TDateTime ParseDate(std::string_view text, bool day_first) {
  for (const char separator : {'/', '.', '-'}) {
    if (text.find(separator) == text.npos) continue;
    std::array<int, 3> parts;
    if (!ReadParts(text, separator, parts)) return 0;
    const int year = parts[2] + (parts[2] > 25 ? 1900 : 2000);
    return day_first ? EncodeDate(year, parts[1], parts[0]) : EncodeDate(year, parts[0], parts[1]);
  }
  return 0;
}

}  // namespace

int LimitValue(int value, int min, int max) {
  if (min == max) return value;
  if (min > 0 && value < min) return min;
  if (max > 0 && value > max) return max;
  return value;
}

NumberType NumberTypeOf(std::string_view text) {
  if (text.empty()) return NumberType::Other;
  const char thousand = Formats().thousand_separator, decimal = Formats().decimal_separator;
  int minus = 0, points = 0;
  size_t last_separator = text.npos;
  bool whole = true;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (IsDigit(c)) continue;
    if (c == '-') {
      if (++minus > 1) return NumberType::Other;
    } else if (c == thousand) {
      if (i == 0 || (last_separator != text.npos && i - last_separator < 3)) return NumberType::Other;
      last_separator = i;
      whole = false;
    } else if (c == decimal) {
      if (++points > 1) return NumberType::Other;
      whole = false;
    } else {
      return NumberType::Other;
    }
  }
  return whole ? NumberType::Integer : NumberType::Float;
}

void KeepTextFromComputing(std::string& text) {
  const std::string_view number = std::string_view(text).substr(0, text.size() - text.ends_with('%'));
  if (NumberTypeOf(number) == NumberType::Other) KeepFromComputing(text);
}

bool ThousandsGrouped(std::string_view number) {
  const char thousand = Formats().thousand_separator;
  size_t start = number.find_first_of("0123456789");
  for (size_t at = number.find(thousand); at != number.npos; at = number.find(thousand, start)) {
    if (start > at || at - start > 3) return false;
    start = at + 1;
    const size_t end = std::min(number.find_first_not_of("0123456789", start), number.size());
    if (end - start != 3) return false;
  }
  return true;
}

std::string ExtractNumberText(std::string_view text) {
  if (text.empty()) return {};
  const char thousand = Formats().thousand_separator, decimal = Formats().decimal_separator;
  bool negative = text.front() == '(' && text.back() == ')';
  while (text.size() >= 2 && !IsDigit(text[0]) && text[0] != thousand && text[0] != decimal) {
    if (text[0] == '-') negative = true;
    text.remove_prefix(1);
  }
  std::string number;
  for (const char c : text) {
    if (c == thousand) continue;
    if (c == decimal)
      number += '.';
    else if (IsDigit(c) || c == '-' || c == '.')
      number += c;
    else
      break;
  }
  return negative ? '-' + number : number;
}

bool ParseCellRef(std::string_view text, TPoint& cell) {
  if (text.size() <= 3 || (text[0] != 'R' && text[0] != 'r')) return false;
  const size_t column = text.find_first_of("Cc");
  int row = 0, col = 0;
  if (column == text.npos || !ReadInt(text.substr(1, column - 1), row) || !ReadInt(text.substr(column + 1), col)) {
    return false;
  }
  cell = {col, row};
  return true;
}

TDateTime ParseDateMDY(std::string_view text) { return ParseDate(text, false); }
TDateTime ParseDateDMY(std::string_view text) { return ParseDate(text, true); }

bool ParseLocaleDate(std::string_view text, TDateTime& date) {
  std::array<int, 3> parts;
  if (!ReadParts(text, Formats().date_separator, parts)) return false;
  const std::string order = UpperCase(Formats().short_date_format);
  const size_t d = order.find('D'), m = order.find('M'), y = order.find('Y');
  const auto part = [&](size_t place, size_t a, size_t b) { return parts[(a < place) + (b < place)]; };
  const int day = part(d, m, y), month = part(m, d, y), year = part(y, d, m);
  return day < 32 && month <= 12 && TryEncodeDate(year, month, day, date);
}

TDateTime NextDateInSeries(int years, int months, int days, double step, TDateTime current) {
  if (years == 0 && months == 0 && days != 0) return current + days;
  if (years != 0 && months == 0 && days == 0) return IncMonth(current, 12 * years);
  if (years == 0 && months != 0 && days == 0) return IncMonth(current, months);
  return current + step;
}

}  // namespace quillbox
