#include "controls/grid/feedback/pointers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/ui/graphics.h"
#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

constexpr TCursor kRowSelect = 8010, kColumnSelect = 8011, kSelectAll = 8012;
constexpr TCursor kPan[3][3] = {{8006, 8004, 8005}, {8002, 8000, 8003}, {8008, 8001, 8007}};  // as on a compass
constexpr int kSize = 32, kMiddle = kSize / 2, kReach = 9;

// Black with a white edge, so that it is seen on any ground. The corners are counted from the middle.
void Define(TCursor cursor, std::vector<TPoint> corners, TPoint hot_spot) {
  TBitmap picture(kSize, kSize);
  for (int y = 0; y < kSize; ++y) std::fill_n(picture.ScanLine(y), kSize, 0u);
  const TPoint middle{kMiddle, kMiddle};
  for (TPoint& corner : corners) corner = corner + middle;
  picture.Canvas().Pen().SetColor(clWhite);
  picture.Canvas().Brush().SetColor(clBlack);
  picture.Canvas().Polygon(corners);
  DefineCursor(cursor, picture, hot_spot + middle);
}

std::vector<TPoint> Arrow(TPoint direction) {
  std::vector<TPoint> corners = {{kReach, 0}, {1, 7}, {1, 3}, {-kReach, 3}, {-kReach, -3}, {1, -3}, {1, -7}};
  const double angle = std::atan2(direction.y, direction.x), cos = std::cos(angle), sin = std::sin(angle);
  for (TPoint& p : corners) {
    p = {static_cast<int>(std::lround(p.x * cos - p.y * sin)),
         static_cast<int>(std::lround(p.x * sin + p.y * cos))};
  }
  return corners;
}

void DefineAll() {
  Define(kRowSelect, Arrow({1, 0}), {kReach, 0});
  Define(kColumnSelect, Arrow({0, 1}), {0, kReach});
  Define(
      kSelectAll,
      {{-3, -8}, {3, -8}, {3, -3}, {8, -3}, {8, 3}, {3, 3}, {3, 8}, {-3, 8}, {-3, 3}, {-8, 3}, {-8, -3}, {-3, -3}},
      {});
  for (int y = -1; y <= 1; ++y) {
    for (int x = -1; x <= 1; ++x) {
      if (x == 0 && y == 0)
        DefineCursor(kPan[1][1], crSizeAll);
      else
        Define(kPan[y + 1][x + 1], Arrow({x, y}), {});
    }
  }
}

TCursor Defined(TCursor cursor) {
  [[maybe_unused]] static const bool once = (DefineAll(), true);
  return cursor;
}

}  // namespace

TCursor ColumnSelectCursor() { return Defined(kColumnSelect); }
TCursor RowSelectCursor() { return Defined(kRowSelect); }
TCursor SelectAllCursor() { return Defined(kSelectAll); }
TCursor PanCursor(TPoint direction) { return Defined(kPan[direction.y + 1][direction.x + 1]); }

}  // namespace quillbox
