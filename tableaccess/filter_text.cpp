#include "tableaccess/filter_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/data/dataset/field_defs.h"

namespace quillbox {
namespace {

// The place of the parenthesis that closes the one at `open`; npos without one.
size_t MatchingParenthesis(std::string_view text, size_t open) {
  int depth = 0;
  for (size_t i = open; i < text.size(); ++i) {
    switch (text[i]) {
      case '(': ++depth; break;
      case ')':
        if (--depth == 0) return i;
        break;
      case '"':
      case '\'':
      case '[':
        i = text.find(text[i] == '[' ? ']' : text[i], i + 1);
        if (i == std::string_view::npos) return i;
        break;
      default: break;
    }
  }
  return std::string_view::npos;
}

}  // namespace

FilterText PrepareFilterText(std::string_view filter) {
  constexpr std::string_view kContains = "CONTAINS";
  FilterText result;
  char quote = 0;  // the one that opened the string we are in
  size_t opened = 0;
  for (size_t i = 0; i < filter.size(); ++i) {
    const char c = filter[i];
    if (!quote && SameText(filter.substr(i, kContains.size()), kContains)) {
      const size_t open = filter.find_first_not_of(' ', i + kContains.size());
      if (open != std::string_view::npos && filter[open] == '(') {
        const size_t close = MatchingParenthesis(filter, open);
        const size_t end = close == std::string_view::npos ? open : close;
        result.text += filter.substr(i, end - i + 1);
        i = end;
        continue;
      }
    }
    if (c == '"' || c == '\'') {
      if (!quote)
        quote = c, opened = i;
      else if (quote == c)
        quote = 0;
    } else if (quote && c == '*' && i + 1 < filter.size() && filter[i + 1] == quote &&
               filter.substr(opened + 1, i - opened - 1).find_first_not_of('*') != std::string_view::npos) {
      result.exact = false;
      continue;
    }
    result.text += c;
  }
  return result;
}

std::optional<std::string> KeyFieldsMatchIndex(std::string_view index_fields, std::string_view key_fields) {
  std::vector<std::string_view> places;
  ForEachFieldName(index_fields, [&](std::string_view name) { places.push_back(name); });
  std::vector<bool> used(places.size());
  bool all_found = true;
  ForEachFieldName(key_fields, [&](std::string_view name) {
    const auto place = std::find_if(places.begin(), places.end(), [&](auto own) { return SameText(own, name); });
    if (place == places.end())
      all_found = false;
    else
      used[place - places.begin()] = true;
  });
  const size_t count = std::count(used.begin(), used.end(), true);
  if (!all_found || count == 0 || !std::all_of(used.begin(), used.begin() + count, [](bool u) { return u; })) {
    return std::nullopt;
  }
  return UpperCase(places[count - 1]);
}

namespace {

std::string Quoted(std::string_view text) {
  std::string result = "\"";
  for (char c : text) {
    if (c == '"')
      result += "\" + Chr(34) + \"";
    else
      result += c;
  }
  return result + '"';
}

std::string PlainNumber(double value) {
  char buffer[400];
  const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr;
  return {buffer, end};
}

// Day 0 is day 0 of FieldData. The engine reads the parts in the order of its own
// date format; years always get their century.
std::string DateText(std::int64_t day) {
  std::string format;
  AdsGetDateFormat(format);
  format = LowerCase(format);
  const size_t year = format.find_first_of("cy");
  const size_t end = format.find_first_not_of("cy", year);
  format.replace(year, end == std::string::npos ? end : end - year, "yyyy");
  return FormatDateTime(format, static_cast<double>(day - kDayOffset));
}

std::string TimeText(double milliseconds) { return FormatDateTime("hh:nn:ss", milliseconds / kMillisecondsPerDay); }

}  // namespace

std::string FieldCondition(const TACEFieldDef& def, const FieldData* data, bool exact, bool case_insensitive) {
  if (!data) return "(empty(" + def.name + "))";
  const std::string compared = "(" + def.name + "=";
  switch (DeclaredType(def)) {
    case ftString: {
      std::string name = def.name;
      std::string text(data->text);
      if (exact && text.size() < static_cast<size_t>(def.length)) text.resize(def.length, ' ');
      std::string value = Quoted(text);
      if (case_insensitive) {
        name = "UPPER(" + name + ")";
        value = "UPPER(" + value + ")";
      }
      if (!exact) name = "LEFT(" + name + "," + IntToStr(static_cast<int>(text.size())) + ")";
      return "(" + name + "==" + value + ")";
    }
    case ftBoolean: return compared + (data->integer ? ".TRUE.)" : ".FALSE.)");
    case ftDate: return compared + "ctod(\"" + DateText(data->integer) + "\"))";
    case ftTime: return compared + "ctot(\"" + TimeText(static_cast<double>(data->integer)) + "\"))";
    case ftDateTime: {
      const double day = std::floor(data->real / kMillisecondsPerDay);
      return compared + "ctots(\"" + DateText(static_cast<std::int64_t>(day)) + " " +
             TimeText(data->real - day * kMillisecondsPerDay) + "\"))";
    }
    case ftFloat:
    case ftCurrency: return compared + PlainNumber(data->real) + ")";
    default: return compared + IntToStr(data->integer) + ")";
  }
}

}  // namespace quillbox
