#include "platform/data/engine/expression/expression_functions.h"

#include <algorithm>
#include <cmath>

#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_dates.h"

namespace quillbox {

namespace {

using Args = ExprArguments;

std::function<std::string(std::string_view)> g_plain_text;

ExprValue Truth(bool value) { return {value ? 1.0 : 0.0, {}}; }
ExprValue Number(double value) { return {value, {}}; }
std::string_view Text(EvalContext& c, const Args& a, std::size_t i) { return a[i]->Eval(c).text; }
double Value(EvalContext& c, const Args& a, std::size_t i) { return a[i]->Eval(c).number; }

// A length or place that a text of `size` can have.
std::size_t Bounded(double value, std::size_t size) {
  return value >= 1 ? static_cast<std::size_t>(std::min(value, static_cast<double>(size))) : 0;
}

ExprValue Folded(EvalContext& c, std::string_view text, const unsigned char* table) {
  char* const place = c.arena.Take(text.size());
  for (std::size_t i = 0; i < text.size(); ++i)
    place[i] = static_cast<char>(table[static_cast<unsigned char>(text[i])]);
  return {0, {place, text.size()}};
}

ExprValue Empty(EvalContext& c, const Args& a) {
  const ExprValue value = a[0]->Eval(c);
  const bool text = a[0]->Kind() == kAdsString || a[0]->Kind() == kAdsRaw;
  return Truth(text ? value.text.find_first_not_of(std::string_view(" \0\t\r\n", 5)) == std::string_view::npos
                    : value.number == 0);
}

ExprValue Str(EvalContext& c, const Args& a) {
  const double value = Value(c, a, 0);
  const double length = a.size() > 1 ? Value(c, a, 1) : 10, decimals = a.size() > 2 ? Value(c, a, 2) : 0;
  const std::size_t width = Bounded(length, 100);
  const std::string digits = NumberText(value, static_cast<int>(Bounded(decimals, 18)));
  if (digits.size() > width) return {0, c.arena.Keep(std::string(width, '*'))};
  return {0, c.arena.Keep(std::string(width - digits.size(), ' ') + digits)};
}

ExprValue Substr(EvalContext& c, const Args& a) {
  const std::string_view text = Text(c, a, 0);
  const std::size_t from = Bounded(Value(c, a, 1), text.size() + 1);
  if (from == 0) return {};
  const std::string_view rest = text.substr(from - 1);
  return {0, a.size() > 2 ? rest.substr(0, Bounded(Value(c, a, 2), rest.size())) : rest};
}

ExprValue Round(EvalContext& c, const Args& a) {
  const double places = std::clamp(Value(c, a, 1), -15.0, 15.0), scale = std::pow(10.0, std::trunc(places));
  return Number(std::round(Value(c, a, 0) * scale) / scale);
}

template <int kSign>
ExprValue Extreme(EvalContext& c, const Args& a) {
  ExprValue best = a[0]->Eval(c);
  for (std::size_t i = 1; i < a.size(); ++i) {
    const ExprValue next = a[i]->Eval(c);
    if (CompareValues(a[0]->Kind(), next, best, true) * kSign > 0) best = next;
  }
  return best;
}

ExprValue Between(EvalContext& c, const Args& a) {
  const ExprValue value = a[0]->Eval(c);
  return Truth(CompareValues(a[0]->Kind(), value, a[1]->Eval(c), true) >= 0 &&
               CompareValues(a[0]->Kind(), value, a[2]->Eval(c), c.exact) <= 0);
}

ExprValue InList(EvalContext& c, const Args& a) {
  const ExprValue value = a[0]->Eval(c);
  for (std::size_t i = 1; i < a.size(); ++i)
    if (CompareValues(a[0]->Kind(), value, a[i]->Eval(c), c.exact) == 0) return Truth(true);
  return Truth(false);
}

template <int kPart>
ExprValue DatePart(EvalContext& c, const Args& a) {
  int parts[3] = {};
  SplitJulian(Value(c, a, 0), parts[0], parts[1], parts[2]);
  return Number(parts[kPart]);
}

ExprValue TimeStamp(EvalContext& c, const Args& a) {
  const std::string_view text = TrimmedLeft(Text(c, a, 0));
  const std::size_t blank = text.find(' ');
  const double day = EngineDatePicture().Parse(text.substr(0, blank));
  const double time = blank == std::string_view::npos ? 0 : ParseTimeOfDay(text.substr(blank));
  return Number(day == 0 ? 0 : day * kMsPerDay + time);
}

constexpr ExprFunction kFunctions[] = {
    {"ABS", "N", kAdsNumeric, [](EvalContext& c, const Args& a) { return Number(std::abs(Value(c, a, 0))); }},
    {"ALLTRIM", "S", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, Trimmed(Text(c, a, 0))};
     }},
    {"AT", "SS", kAdsNumeric,
     [](EvalContext& c, const Args& a) {
       const std::string_view part = Text(c, a, 0);
       const std::size_t place = part.empty() ? std::string_view::npos : Text(c, a, 1).find(part);
       return Number(place == std::string_view::npos ? 0 : static_cast<double>(place + 1));
     }},
    {"BETWEEN", "===", kAdsLogical, Between},
    {"CHR", "N", kAdsString,
     [](EvalContext& c, const Args& a) {
       const char letter = static_cast<char>(static_cast<int>(std::clamp(Value(c, a, 0), 0.0, 255.0)));
       return ExprValue{0, c.arena.Keep({&letter, 1})};
     }},
    {"CONTAINS", "SS", kAdsLogical,
     [](EvalContext& c, const Args& a) { return Truth(ContainsWords(Text(c, a, 0), Text(c, a, 1))); }},
    {"CTOD", "S", kAdsDate,
     [](EvalContext& c, const Args& a) { return Number(EngineDatePicture().Parse(Text(c, a, 0))); }},
    {"CTOT", "S", kAdsTime, [](EvalContext& c, const Args& a) { return Number(ParseTimeOfDay(Text(c, a, 0))); }},
    {"CTOTS", "S", kAdsTimeStamp, TimeStamp},
    {"DATE", "", kAdsDate, [](EvalContext&, const Args&) { return Number(Date() + kJulianOfDayZero); }},
    {"DAY", "D", kAdsNumeric, DatePart<2>},
    {"DELETED", "", kAdsLogical, [](EvalContext& c, const Args&) { return Truth(c.record[0] == '*'); }},
    {"DTOC", "D", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, c.arena.Keep(EngineDatePicture().Format(Value(c, a, 0)))};
     }},
    {"DTOS", "D", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, c.arena.Keep(YmdFromJulian(Value(c, a, 0)))};
     }},
    {"EMPTY", "?", kAdsLogical, Empty},
    {"IIF", "L==", TAdsFieldType{},
     [](EvalContext& c, const Args& a) { return a[Value(c, a, 0) != 0 ? 1 : 2]->Eval(c); }},
    {"INLIST", "==...", kAdsLogical, InList},
    {"INT", "N", kAdsNumeric, [](EvalContext& c, const Args& a) { return Number(std::trunc(Value(c, a, 0))); }},
    {"ISBLANK", "?", kAdsLogical, [](EvalContext& c, const Args& a) { return Truth(a[0]->IsBlank(c)); }},
    {"ISNUMBER", "S", kAdsLogical,
     [](EvalContext& c, const Args& a) {
       const std::string_view text = Trimmed(Text(c, a, 0));
       int wrong = 0;
       double number;
       Val(text, wrong);
       return Truth(wrong == 0 || TryStrToFloat(text, number));
     }},
    {"LEFT", "SN", kAdsString,
     [](EvalContext& c, const Args& a) {
       const std::string_view text = Text(c, a, 0);
       return ExprValue{0, text.substr(0, Bounded(Value(c, a, 1), text.size()))};
     }},
    {"LEN", "S", kAdsNumeric,
     [](EvalContext& c, const Args& a) { return Number(static_cast<double>(Text(c, a, 0).size())); }},
    {"LOWER", "S", kAdsString,
     [](EvalContext& c, const Args& a) { return Folded(c, Text(c, a, 0), g_ansi.lower); }},
    {"LTRIM", "S", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, TrimmedLeft(Text(c, a, 0))};
     }},
    {"MAX", "==...", TAdsFieldType{}, Extreme<1>},
    {"MIN", "==...", TAdsFieldType{}, Extreme<-1>},
    {"MISSING", "?", kAdsLogical, [](EvalContext& c, const Args& a) { return Truth(a[0]->IsMissing(c)); }},
    {"MONTH", "D", kAdsNumeric, DatePart<1>},
    {"PLAIN", "S", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, PlainText(c, Text(c, a, 0))};
     }},
    {"RECNO", "", kAdsNumeric, [](EvalContext& c, const Args&) { return Number(c.number); }},
    {"RIGHT", "SN", kAdsString,
     [](EvalContext& c, const Args& a) {
       const std::string_view text = Text(c, a, 0);
       return ExprValue{0, text.substr(text.size() - Bounded(Value(c, a, 1), text.size()))};
     }},
    {"ROUND", "NN", kAdsNumeric, Round},
    {"RTRIM", "S", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, TrimmedRight(Text(c, a, 0))};
     }},
    {"STR", "N|NN", kAdsString, Str},
    {"SUBSTR", "SN|N", kAdsString, Substr},
    {"TRIM", "S", kAdsString,
     [](EvalContext& c, const Args& a) {
       return ExprValue{0, TrimmedRight(Text(c, a, 0))};
     }},
    {"UPPER", "S", kAdsString,
     [](EvalContext& c, const Args& a) { return Folded(c, Text(c, a, 0), g_ansi.upper); }},
    {"VAL", "S", kAdsNumeric, [](EvalContext& c, const Args& a) { return Number(ParseNumber(Text(c, a, 0))); }},
    {"YEAR", "D", kAdsNumeric, DatePart<0>},
};

bool InWord(char c) { return IsCharAlpha(c) || IsDigit(c); }

// One word of the search: whole, or open where an asterisk stands.
bool ContainsWord(std::string_view text, std::string_view word) {
  const bool open_start = word.starts_with('*'), open_end = word.size() > 1 && word.ends_with('*');
  word = word.substr(open_start, word.size() - open_start - open_end);
  for (std::size_t at = text.find(word); at != std::string_view::npos; at = text.find(word, at + 1)) {
    const std::size_t end = at + word.size();
    const bool starts = open_start || at == 0 || !InWord(text[at - 1]);
    const bool ends = open_end || end >= text.size() || !InWord(text[end]);
    if (starts && ends) return true;
  }
  return false;
}

}  // namespace

void SetPlainTextReader(std::function<std::string(std::string_view)> reader) { g_plain_text = std::move(reader); }

std::string_view PlainText(EvalContext& context, std::string_view stored) {
  return g_plain_text ? context.arena.Keep(g_plain_text(stored)) : stored;
}

const ExprFunction* FindExprFunction(std::string_view name) {
  for (const ExprFunction& function : kFunctions)
    if (SameText(function.name, name)) return &function;
  return nullptr;
}

// Every word must occur, in any letter case.
bool ContainsWords(std::string_view text, std::string_view words) {
  const std::string folded = AnsiUpperCase(text), wanted = AnsiUpperCase(words);
  std::string_view rest = TrimmedLeft(wanted);
  if (rest.empty()) return false;
  while (!rest.empty()) {
    const std::string_view word = rest.substr(0, rest.find(' '));
    if (!ContainsWord(folded, word)) return false;
    rest = TrimmedLeft(rest.substr(word.size()));
  }
  return true;
}

}  // namespace quillbox
