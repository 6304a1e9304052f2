#include <algorithm>
#include <utility>

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

// Surfaces: panels, the splitter between two of them, shapes and pictures.
namespace quillbox {

// ---- Panel ----
TPanel::TPanel(TComponent* owner, const std::string& caption) : TCustomControl(owner) { text_ = caption; }

int TPanel::Edge() const { return (BevelInner != esNone) + (BevelOuter != esNone) + BorderWidth; }

TSize TPanel::PreferredSize() {
  TSize size = TCustomControl::PreferredSize();
  if (ControlCount() == 0 && !text_.empty()) {
    const FontMetrics& metrics = Font().Metrics();
    size = {std::max(size.cx, metrics.Width(text_) + 8), std::max(size.cy, metrics.height + 4)};
  }
  return {size.cx + 2 * Edge(), size.cy + 2 * Edge()};
}

TSize TPanel::MinimumSize() {
  const TSize size = TCustomControl::MinimumSize();
  return ControlCount() == 0 ? size : TSize{size.cx + 2 * Edge(), size.cy + 2 * Edge()};
}

void TPanel::AlignControls(TRect& rect) {
  rect = rect.Inflated(-Edge(), -Edge());
  TCustomControl::AlignControls(rect);
}

void TPanel::Paint() {
  TCanvas& canvas = Canvas();
  TRect rect = ClientRect();
  canvas.DrawEdge(rect, BevelInner, BevelOuter, ebRect, true);
  if (text_.empty()) return;
  rect = rect.Inflated(-BorderWidth - 2, -BorderWidth);
  if (!IsEnabledWithParents()) canvas.Font().SetColor(clGrayText);
  const unsigned across = Alignment == taCenter ? dtCenter : Alignment == taRightJustify ? dtRight : dtLeft;
  canvas.DrawText(text_, rect, across | dtVCenter | dtSingleLine | dtEndEllipsis);
}

// ---- Splitter ----
TSplitter::TSplitter(TComponent* owner) : TCustomControl(owner) { SetAlign(alLeft); }

TSize TSplitter::PreferredSize() { return {6, 6}; }
TCursor TSplitter::CursorAt(TPoint) { return Upright() ? crHSplit : crVSplit; }

// The control on the side to which the splitter is aligned, next to it.
TControl* TSplitter::Neighbour() const {
  if (!GetParent()) return nullptr;
  const TRect& here = BoundsRect();
  for (int i = 0; i < GetParent()->ControlCount(); ++i) {
    TControl* control = GetParent()->Controls(i);
    const TRect& r = control->BoundsRect();
    if (control == this || !control->GetVisible() || control->GetAlign() != GetAlign()) continue;
    if ((GetAlign() == alLeft && r.right == here.left) || (GetAlign() == alRight && r.left == here.right) ||
        (GetAlign() == alTop && r.bottom == here.top) || (GetAlign() == alBottom && r.top == here.bottom)) {
      return control;
    }
  }
  return nullptr;
}

void TSplitter::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  TCustomControl::MouseDown(button, shift, x, y);
  const TControl* neighbour = Neighbour();
  if (button != mbLeft || !neighbour) return;
  dragging_ = true;
  start_ = ClientToScreen({x, y});
  start_size_ = Upright() ? neighbour->GetWidth() : neighbour->GetHeight();
}

void TSplitter::MouseMove(TShiftState shift, int x, int y) {
  TCustomControl::MouseMove(shift, x, y);
  TControl* neighbour = dragging_ ? Neighbour() : nullptr;
  if (!neighbour) return;
  const TPoint moved = ClientToScreen({x, y}) - start_;
  const int way = Upright() ? moved.x : moved.y;
  const int grown = GetAlign() == alLeft || GetAlign() == alTop ? way : -way;
  const int room = Upright() ? GetParent()->ClientWidth() : GetParent()->ClientHeight();
  const int thickness = Upright() ? GetWidth() : GetHeight();
  const int size = std::clamp(start_size_ + grown, MinSize, std::max(MinSize, room - MinSize - thickness));
  if (Upright())
    neighbour->SetWidth(size);
  else
    neighbour->SetHeight(size);
}

void TSplitter::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const bool moved = std::exchange(dragging_, false);
  const auto life = Life();
  TCustomControl::MouseUp(button, shift, x, y);
  if (moved && !life.expired() && OnMoved) OnMoved(this);
}

void TSplitter::Paint() {
  TCanvas& canvas = Canvas();
  const TPoint middle{GetWidth() / 2, GetHeight() / 2};
  canvas.Brush().SetColor(clBtnShadow);
  for (const int step : {-8, -4, 0, 4, 8}) {
    const int x = middle.x - 1 + (Upright() ? 0 : step), y = middle.y - 1 + (Upright() ? step : 0);
    canvas.FillRect(TRect::Sized(x, y, 2, 2));
  }
}

// ---- Shape ----
TShape::TShape(TComponent* owner) : TGraphicControl(owner) {
  const auto changed = [this](TObject*) { Invalidate(); };
  Pen.OnChange = changed;
  Brush.OnChange = changed;
}

void TShape::Paint() {
  Canvas().Pen().Assign(Pen);
  Canvas().Brush().Assign(Brush);
  Canvas().Rectangle(ClientRect());
}

// ---- Picture ----
TImage::TImage(TComponent* owner) : TGraphicControl(owner) {
  picture_.OnChange = [this](TObject*) {
    Invalidate();
    SizeChangedByContent();
  };
}

TSize TImage::PreferredSize() {
  return picture_.Empty() ? TGraphicControl::PreferredSize() : TSize{picture_.GetWidth(), picture_.GetHeight()};
}

void TImage::Paint() {
  if (picture_.Empty()) return;
  const int width = Stretch ? GetWidth() : picture_.GetWidth(),
            height = Stretch ? GetHeight() : picture_.GetHeight();
  Canvas().StretchDraw(TRect::Sized(0, 0, width, height), *picture_.GetGraphic());
}

}  // namespace quillbox
