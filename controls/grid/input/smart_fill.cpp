#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"

// A paste into a larger selection goes on with the series that it begins.
namespace quillbox {
namespace {

// The values of a series one after the other, or none when the first two begin none.
std::function<std::string()> SeriesFrom(const std::string& a, const std::string& b,
                                        const std::string& float_format) {
  const FormatSettings& formats = Formats();
  const auto both_have = [&](char separator) {
    return a.find(separator) != std::string::npos && b.find(separator) != std::string::npos;
  };
  TDateTime first = 0, second = 0;
  if ((both_have(formats.date_separator) || both_have(formats.time_separator)) && TryStrToDateTime(a, first) &&
      TryStrToDateTime(b, second)) {
    int years[2], months[2], days[2];
    DecodeDate(first, years[0], months[0], days[0]);
    DecodeDate(second, years[1], months[1], days[1]);
    const bool dates = a.find(formats.date_separator) != std::string::npos;
    return [=, now = first]() mutable {
      const std::string text = dates ? DateToStr(now) : TimeToStr(now);
      now = NextDateInSeries(years[1] - years[0], months[1] - months[0], days[1] - days[0], second - first, now);
      return text;
    };
  }
  std::int64_t from = 0, to = 0;
  if (TryStrToInt(a, from) && TryStrToInt(b, to)) {
    return [from, step = to - from]() mutable { return IntToStr(std::exchange(from, from + step)); };
  }
  double x = 0, y = 0;
  if (TryStrToFloat(a, x) && TryStrToFloat(b, y)) {
    return [x, step = y - x, float_format]() mutable { return Format(float_format, {std::exchange(x, x + step)}); };
  }
  return {};
}

}  // namespace

void GridClipboard::SetIfEditable(int shown_col, int row, const std::string& text) {
  if (MayChange(shown_col, row)) grid_.SetDisplayCellText(shown_col, row, text);
}

void GridClipboard::FillSelection(const TGridRect& s) {
  const auto text = [&](int col, int row) { return grid_.GetCellText(grid_.RealColumn(col), row); };
  if (values_ == 1) {
    const std::string value = text(s.left, s.top);
    for (int col = s.left; col <= s.right; ++col) {
      for (int row = s.top; row <= s.bottom; ++row) SetIfEditable(col, row, value);
    }
    return;
  }
  const bool down = s.left == s.right;
  if (!down && s.top != s.bottom) return;
  const int count = down ? s.bottom - s.top + 1 : s.right - s.left + 1;
  const auto col = [&](int i) { return down ? s.left : s.left + i; };
  const auto row = [&](int i) { return down ? s.top + i : s.top; };
  const auto series = SeriesFrom(text(col(0), row(0)), text(col(1), row(1)), grid_.FloatFormat);
  for (int i = 0; i < count; ++i) {
    const std::string next = series ? series() : std::string();
    if (i < values_) continue;
    SetIfEditable(col(i), row(i), series ? next : text(col(i - values_), row(i - values_)));
  }
}

}  // namespace quillbox
