#include "wordproc/ui/ruler/scale.h"

#include <cmath>

#include "platform/base/numbers.h"

namespace quillbox::wp {
namespace {

constexpr int kQuarters = 4;
constexpr int kTabReach = 4;
constexpr int kNumberGap = 3;  // pixels on each side

// Each from the origin, so that rounding does not add up: the tenth centimetre is where the text has it.
int PlaceOf(const RulerScale& scale, double units) {
  return scale.origin + static_cast<int>(std::lround(units * scale.unit));
}

int FirstUnit(const RulerScale& scale) {
  return static_cast<int>(std::floor((scale.left - scale.origin) / scale.unit));
}

// Of a small scale only every second unit has room for its number.
int UnitsPerNumber(const RulerScale& scale) { return scale.unit < scale.number_width + 2 * kNumberGap ? 2 : 1; }

bool TouchesNumber(const RulerScale& scale, double units) {
  if (scale.number_width == 0) return false;
  const double away = std::abs(std::remainder(units, UnitsPerNumber(scale))) * scale.unit;
  return away < scale.number_width / 2.0 + 1;
}

}  // namespace

void DrawTicks(TCanvas& canvas, const RulerScale& scale) {
  if (scale.unit < 1) return;
  for (int quarter = FirstUnit(scale) * kQuarters;; ++quarter) {
    const double units = static_cast<double>(quarter) / kQuarters;
    const int x = PlaceOf(scale, units);
    if (x >= scale.right) return;
    const bool whole = quarter % kQuarters == 0;
    if (x <= scale.left || TouchesNumber(scale, units)) continue;
    if (whole && scale.numbered && scale.number_width == 0) continue;
    const int reach = whole ? 3 : quarter % 2 == 0 ? 2 : 1;
    canvas.MoveTo(x, scale.middle - reach);
    canvas.LineTo(x, scale.middle + reach);
  }
}

void DrawNumbers(TCanvas& canvas, const RulerScale& scale) {
  if (scale.unit < 1) return;
  canvas.Brush().SetStyle(bsClear);
  const int top = scale.middle - canvas.TextHeight("0") / 2;
  for (int number = FirstUnit(scale); PlaceOf(scale, number) < scale.right; ++number) {
    if (number % UnitsPerNumber(scale) != 0) continue;
    const std::string text = IntToStr(std::abs(number));
    const int width = canvas.TextWidth(text);
    const int left = PlaceOf(scale, number) - width / 2;
    if (left > scale.left && left + width < scale.right) canvas.TextOut(left, top, text);
  }
}

void DrawTabMark(TCanvas& canvas, TPoint foot, TabKind kind, TColor color) {
  const bool centred = kind == TabKind::Center || kind == TabKind::Decimal;
  const int to_left = centred || kind == TabKind::Right ? kTabReach : 0;
  const int to_right = kind != TabKind::Right ? kTabReach : 0;
  canvas.Brush().SetColor(color);
  canvas.FillRect({foot.x - 1, foot.y - kTabReach - 1, foot.x + 1, foot.y + 1});
  canvas.FillRect({foot.x - 1 - to_left, foot.y - 1, foot.x + 1 + to_right, foot.y + 1});
  if (kind == TabKind::Decimal) canvas.FillRect(TRect::Sized(foot.x + 2, foot.y - kTabReach - 1, 2, 2));
}

}  // namespace quillbox::wp
