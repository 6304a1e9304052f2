#include "controls/grid/feedback/drag_marks.h"

#include <algorithm>

#include "platform/base/properties.h"
#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

constexpr TPoint kArrows[4][7] = {{{5, 0}, {10, 5}, {7, 5}, {7, 9}, {3, 9}, {3, 5}, {0, 5}},
                                  {{3, 0}, {7, 0}, {7, 4}, {9, 4}, {5, 8}, {1, 4}, {3, 4}},
                                  {{0, 3}, {0, 7}, {4, 7}, {4, 10}, {8, 5}, {4, 0}, {4, 3}},
                                  {{0, 5}, {4, 10}, {4, 7}, {8, 7}, {8, 3}, {4, 3}, {4, 0}}};

std::vector<TRect> PixelsOf(std::span<const TPoint> polygon, int size) {
  TBitmap shape(size, size);
  TCanvas& canvas = shape.Canvas();
  canvas.Brush().SetColor(clWhite);
  canvas.FillRect({0, 0, size, size});
  canvas.Brush().SetColor(clBlack);
  canvas.Polygon(polygon, true);
  std::vector<TRect> pixels;
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      if (canvas.GetPixel(x, y) != clWhite) pixels.push_back(TRect::Sized(x, y, 1, 1));
    }
  }
  return pixels;
}

}  // namespace

TArrowWindow::TArrowWindow(TWinControl* grid, Direction direction) : TCustomControl(grid) {
  Hide();
  SetColor(clLime);
  SetRegion(PixelsOf(kArrows[static_cast<int>(direction)], kSize));
  SetParent(grid);
}

void TArrowWindow::ShowAt(TPoint middle) {
  SetBounds(std::max(0, middle.x - kSize / 2), std::max(0, middle.y - kSize / 2), kSize, kSize);
  Show();
  BringToFront();
}

const ClassInfo& TPopupButton::Info() {
  static const ClassInfo info =
      ClassTable<TPopupButton>("TPopupButton", TCustomControl::Info())
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &TPopupButton::GetBorderStyle,
                       &TPopupButton::SetBorderStyle, bsSingle)
          .Field("Flat", &TPopupButton::Flat, false);
  return info;
}
const ClassInfo& TPopupButton::Class() const { return Info(); }

TPopupButton::TPopupButton(TComponent* owner) : TCustomControl(owner) {
  SetColor(clBtnFace);
  SetBorderStyle(bsSingle);
}

void TPopupButton::Paint() {
  TRect rect = ClientRect();
  if (!Flat) Canvas().Frame3D(rect, clWhite, clGray, 1);
  Canvas().DrawText(GetCaption(), rect, dtSingleLine | dtCenter | dtVCenter | dtEndEllipsis | dtNoPrefix);
}

void DragMarks::ShowHeading(const std::string& caption, const TRect& rect) {
  if (!heading_) heading_ = new TPopupButton(&grid_);
  heading_->SetCaption(caption);
  heading_->SetBounds(rect.left, rect.top, rect.Width(), rect.Height());
  heading_->SetParent(&grid_);
  heading_->Show();
}

TArrowWindow& DragMarks::Arrow(TArrowWindow::Direction direction) {
  TRef<TArrowWindow>& arrow = arrows_[static_cast<int>(direction)];
  if (!arrow) arrow = new TArrowWindow(&grid_, direction);
  return *arrow;
}

void DragMarks::ShowArrows(TPoint from, TPoint to) {
  using Direction = TArrowWindow::Direction;
  constexpr int kHalf = TArrowWindow::kSize / 2;
  const bool upright = from.x == to.x;
  const TPoint outwards = upright ? TPoint{0, kHalf} : TPoint{kHalf, 0};
  Arrow(upright ? Direction::Down : Direction::Right).ShowAt(from - outwards);
  Arrow(upright ? Direction::Up : Direction::Left).ShowAt(to + outwards);
}

void DragMarks::HideArrows() {
  for (const TRef<TArrowWindow>& arrow : arrows_) {
    if (arrow) arrow->Hide();
  }
}

void DragMarks::Hide() {
  HideArrows();
  if (heading_) heading_->Hide();
}

}  // namespace quillbox
