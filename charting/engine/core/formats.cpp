#include "charting/engine/core/formats.h"

#include <cmath>
#include <unordered_set>

#include "charting/engine/core/texts.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"

namespace quillbox::chart {
namespace {

constexpr double kSecond = 1.0 / 86400;

std::string SwapSeparators(std::string text, char thousands, char decimal, char new_thousands, char new_decimal) {
  bool quoted = false;
  for (char& c : text) {
    if (c == '"') quoted = !quoted;
    if (quoted) continue;
    if (c == decimal)
      c = new_decimal;
    else if (c == thousands)
      c = new_thousands;
  }
  return text;
}

constexpr char kPlotHandName[] = "crPlotHand";

}  // namespace

std::string LocalizeNumberText(const std::string& stored) {
  return SwapSeparators(stored, ',', '.', Formats().thousand_separator, Formats().decimal_separator);
}

std::string DelocalizeNumberText(const std::string& shown) {
  return SwapSeparators(shown, Formats().thousand_separator, Formats().decimal_separator, ',', '.');
}

std::string ValueText(const std::string& format, double value) {
  constexpr double kLongestPlain = 1e15;
  if (!std::isfinite(value)) return {};
  if (std::abs(value) >= kLongestPlain) return FormatFloat("0.###E+0", value);
  return FormatFloat(format.empty() ? PlotConst::kDefaultValueFormat : format, value == 0 ? 0 : value);
}

bool IsValidDate(double value) {
  constexpr double kFirstDay = -693000, kLastDay = 2958000;  // within the years 1 to 9999
  return value > kFirstDay && value < kLastDay;
}

std::string DateText(const std::string& format, double value) {
  return IsValidDate(value) ? FormatDateTime(format, value) : ValueText({}, value);
}

const std::array<double, kDateTimeStepCount>& DateTimeSteps() {
  static constexpr std::array<double, kDateTimeStepCount> kSteps = {kSecond / 1000,
                                                                    kSecond,
                                                                    5 * kSecond,
                                                                    10 * kSecond,
                                                                    15 * kSecond,
                                                                    30 * kSecond,
                                                                    60 * kSecond,
                                                                    300 * kSecond,
                                                                    600 * kSecond,
                                                                    900 * kSecond,
                                                                    1800 * kSecond,
                                                                    1.0 / 24,
                                                                    1.0 / 12,
                                                                    0.25,
                                                                    0.5,
                                                                    1,
                                                                    2,
                                                                    3,
                                                                    7,
                                                                    15,
                                                                    30,
                                                                    60,
                                                                    90,
                                                                    120,
                                                                    182,
                                                                    365};
  return kSteps;
}

int FindDateTimeStep(double days) {
  const auto& steps = DateTimeSteps();
  for (int i = 0; i < kDateTimeStepCount; ++i)
    if (std::abs(days - steps[i]) < steps[0]) return i;
  return kDateTimeStepCount;
}

std::string DefaultDateTimeFormatForRange(double days) {
  return days > 1 ? Formats().short_date_format : Formats().short_time_format;
}

std::vector<std::string> ChartCursorNames() {
  std::vector<std::string> names = CursorNames();
  names.emplace_back(kPlotHandName);
  return names;
}

bool IdentToChartCursor(const std::string& ident, TCursor& cursor) {
  if (!SameText(ident, kPlotHandName)) return IdentToCursor(ident, cursor);
  cursor = crPlotHand;
  return true;
}

bool ChartCursorToIdent(TCursor cursor, std::string& ident) {
  const std::string name = cursor == crPlotHand ? kPlotHandName : CursorToString(cursor);
  if (!name.starts_with("cr")) return false;
  ident = name;
  return true;
}

std::string MakeUniqueComponentName(const TComponent* owner, const std::string& base) {
  std::unordered_set<std::string> taken;
  for (int i = 0; owner && i < owner->ComponentCount(); ++i)
    taken.insert(LowerCase(owner->Components(i)->GetName()));
  int number = 1;
  while (taken.count(LowerCase(base) + std::to_string(number)) > 0) ++number;
  return base + std::to_string(number);
}

}  // namespace quillbox::chart
