#include "analysis_windows/tree/dendrogram_view.h"

#include <algorithm>

#include "platform/ui/forms.h"

namespace quillbox::clustering {

namespace {

DrawnPicture PictureOf(const std::shared_ptr<const Dendrogram>& dendrogram, int width) {
  const DendrogramLayout layout(*dendrogram, width);
  DrawnPicture picture;
  picture.title = "Dendrogram";
  picture.size = layout.size;
  picture.draw = [dendrogram, layout](TCanvas& canvas, const TRect& part) {
    DrawDendrogramTree(canvas, *dendrogram, layout, part);
  };
  picture.first_cut = {0, layout.row_height / 2};
  picture.cut_step = {1, layout.row_height};
  picture.in_width = [dendrogram](int other_width) { return PictureOf(dendrogram, other_width); };
  return picture;
}

}  // namespace

TDendrogramView::TDendrogramView(TComponent* owner) : TCustomControl(owner) {
  control_style_ |= csGrows;
  SetTabStop(true);
  SetColor(clWhite);
}

void TDendrogramView::SetDendrogram(Dendrogram dendrogram) {
  const int top_row = dendrogram.tree.merges == dendrogram_.tree.merges ? offset_.y / layout_.row_height : 0;
  dendrogram_ = std::move(dendrogram);
  Arrange();
  ScrollTo({offset_.x, top_row * layout_.row_height});
}

DrawnPicture TDendrogramView::Picture() const {
  return PictureOf(std::make_shared<const Dendrogram>(dendrogram_), layout_.size.cx);
}

void TDendrogramView::Arrange() {
  // A scroll bar that comes or goes changes the width.
  constexpr int kMostRounds = 3;
  for (int round = 0; round < kMostRounds; ++round) {
    const TRect before = ClientRect();
    layout_ = DendrogramLayout(dendrogram_, before.Width());
    ShowScrollBars();
    if (ClientRect() == before) break;
  }
  Invalidate();
}

void TDendrogramView::ShowScrollBars() {
  offset_.x = std::clamp(offset_.x, 0, std::max(0, layout_.size.cx - ClientWidth()));
  offset_.y = std::clamp(offset_.y, 0, std::max(0, layout_.size.cy - ClientHeight()));
  SetScrollBar(true, {0, layout_.size.cy, ClientHeight(), layout_.row_height, offset_.y});
  SetScrollBar(false, {0, layout_.size.cx, ClientWidth(), layout_.row_height, offset_.x});
}

void TDendrogramView::ScrollTo(TPoint offset) {
  offset_ = offset;
  ShowScrollBars();
  Invalidate();
}

void TDendrogramView::Paint() {
  TCanvas& canvas = Canvas();
  canvas.Brush().SetColor(clWhite);
  canvas.FillRect(ClientRect());
  const SavedCanvas saved(canvas);
  const TPoint origin = canvas.GetOrigin() - offset_;
  canvas.SetOrigin(origin.x, origin.y);
  DrawDendrogramTree(canvas, dendrogram_, layout_, ClientRect().Offset(offset_.x, offset_.y));
}

void TDendrogramView::WMSize() {
  TCustomControl::WMSize();
  Arrange();
}

void TDendrogramView::Scroll(TScrollCode code, int thumb, bool vertical) {
  TPoint offset = offset_;
  int& position = vertical ? offset.y : offset.x;
  const int page = (vertical ? ClientHeight() : ClientWidth()) - layout_.row_height;
  switch (code) {
    case TScrollCode::LineUp: position -= layout_.row_height; break;
    case TScrollCode::LineDown: position += layout_.row_height; break;
    case TScrollCode::PageUp: position -= page; break;
    case TScrollCode::PageDown: position += page; break;
    case TScrollCode::Top: position = 0; break;
    case TScrollCode::Bottom: position = vertical ? layout_.size.cy : layout_.size.cx; break;
    case TScrollCode::ThumbPosition:
    case TScrollCode::ThumbTrack: position = thumb; break;
    case TScrollCode::EndScroll: return;
  }
  ScrollTo(offset);
}

void TDendrogramView::WMMouseWheel(TWheelMessage& m) {
  constexpr int kNotch = 120;
  const int pixels = m.delta * SystemMetrics::wheel_lines * layout_.row_height / kNotch;
  ScrollTo(offset_ - (m.shift.shift ? TPoint{pixels, 0} : TPoint{0, pixels}));
  m.handled = true;
}

void TDendrogramView::KeyDown(int& key, TShiftState shift) {
  TCustomControl::KeyDown(key, shift);
  switch (key) {
    case vkUp: Scroll(TScrollCode::LineUp, 0, true); break;
    case vkDown: Scroll(TScrollCode::LineDown, 0, true); break;
    case vkLeft: Scroll(TScrollCode::LineUp, 0, false); break;
    case vkRight: Scroll(TScrollCode::LineDown, 0, false); break;
    case vkPageUp: Scroll(TScrollCode::PageUp, 0, true); break;
    case vkPageDown: Scroll(TScrollCode::PageDown, 0, true); break;
    case vkHome: Scroll(TScrollCode::Top, 0, true); break;
    case vkEnd: Scroll(TScrollCode::Bottom, 0, true); break;
    default: return;
  }
  key = 0;
}

}  // namespace quillbox::clustering
