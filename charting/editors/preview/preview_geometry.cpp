#include "charting/editors/preview/preview_geometry.h"

#include <cstdlib>

#include "platform/base/numbers.h"

namespace quillbox::chart {
namespace {

int Tenths(int length, int count) { return static_cast<int>(Round(length * count / 10.0L)); }
int Percent(int part, int whole) { return whole > 0 ? MulDiv(part, 100, whole) : 0; }

}  // namespace

TRect PaperRectIn(TSize client, TSize page) {
  if (std::int64_t{client.cx} * page.cy > std::int64_t{client.cy} * page.cx) {
    const int height = client.cy - Tenths(client.cy, 2);
    const int width = MulDiv(height, page.cx, page.cy);
    return TRect::Sized((client.cx - width) / 2, Tenths(client.cy, 1), width, height);
  }
  const int width = client.cx - Tenths(client.cx, 2);
  const int height = page.cx == 0 ? client.cy : MulDiv(width, page.cy, page.cx);
  return TRect::Sized(Tenths(client.cx, 1), (client.cy - height) / 2, width, height);
}

TRect AreaWithin(const TRect& paper, const TRect& margins) {
  return {paper.left + MulDiv(margins.left, paper.Width(), 100),
          paper.top + MulDiv(margins.top, paper.Height(), 100),
          paper.right - MulDiv(margins.right, paper.Width(), 100),
          paper.bottom - MulDiv(margins.bottom, paper.Height(), 100)};
}

TRect MarginsOf(const TRect& paper, const TRect& area) {
  return {Percent(area.left - paper.left, paper.Width()), Percent(area.top - paper.top, paper.Height()),
          Percent(paper.right - area.right, paper.Width()), Percent(paper.bottom - area.bottom, paper.Height())};
}

TPreviewPart PreviewPartAt(const TRect& area, TPoint p) {
  const auto near = [](int a, int b) { return std::abs(a - b) < 5; };
  const bool left = near(p.x, area.left), right = near(p.x, area.right);
  const bool top = near(p.y, area.top), bottom = near(p.y, area.bottom);
  if (left && (top || bottom)) return top ? TPreviewPart::TopLeft : TPreviewPart::BottomLeft;
  if (right && (top || bottom)) return top ? TPreviewPart::TopRight : TPreviewPart::BottomRight;
  if (left || right) return left ? TPreviewPart::Left : TPreviewPart::Right;
  if (top || bottom) return top ? TPreviewPart::Top : TPreviewPart::Bottom;
  return area.Contains(p) ? TPreviewPart::Inside : TPreviewPart::None;
}

TRect WithEdgeDragged(const TRect& paper, const TRect& area, TPreviewPart part, TPoint to) {
  using enum TPreviewPart;
  TRect dragged = area;
  if (part == Left || part == TopLeft || part == BottomLeft) dragged.left = to.x;
  if (part == Right || part == TopRight || part == BottomRight) dragged.right = to.x;
  if (part == Top || part == TopLeft || part == TopRight) dragged.top = to.y;
  if (part == Bottom || part == BottomLeft || part == BottomRight) dragged.bottom = to.y;
  return !dragged.Empty() && dragged.Intersected(paper) == dragged ? dragged : area;
}

TRect WithAreaMoved(const TRect& paper, const TRect& area, const TRect& at_press, TPoint offset) {
  const TRect moved = at_press.Offset(offset.x, offset.y).Intersected(paper);
  return !moved.Empty() && paper.Contains(moved.TopLeft()) && paper.Contains(moved.BottomRight()) ? moved : area;
}

}  // namespace quillbox::chart
