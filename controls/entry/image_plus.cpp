#include "controls/entry/image_plus.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {

const ClassInfo& TImagePlus::Info() {
  using I = TImagePlus;
  static const ClassInfo info = ClassTable<I>("TImagePlus", TCustomControl::Info())
                                    .Property("AutoFit", &I::GetAutoFit, &I::SetAutoFit, false)
                                    .Field("IncrementalDisplay", &I::IncrementalDisplay, false)
                                    .Object("Picture", &I::Picture)
                                    .Property("ScrollBar", &I::GetScrollBar, &I::SetScrollBar, false)
                                    .Property("Transparent", &I::GetTransparent, &I::SetTransparent, false)
                                    .Property("Zoom", &I::GetZoom, &I::SetZoom, std::int64_t{100});
  return info;
}
const ClassInfo& TImagePlus::Class() const { return Info(); }

TImagePlus::TImagePlus(TComponent* owner) : TCustomControl(owner) {
  control_style_ |= csGrows;
  picture_.OnChange = [this](TObject*) { PictureChanged(); };
  picture_.OnProgress = [this](TObject*, TProgressStage stage, int percent, bool redraw) {
    Progress(stage, percent, redraw);
  };
}

void TImagePlus::Progress(TProgressStage stage, int percent, bool redraw) {
  if (redraw && IncrementalDisplay) Repaint();
  if (OnProgress) OnProgress(this, stage, percent, redraw);
}

// ---- Properties ----

void TImagePlus::SetZoom(int zoom) {
  zoom = std::max(zoom, 1);
  if (zoom == zoom_) return;
  if (!Loading()) auto_fit_ = false;
  zoom_ = zoom;
  PictureChanged();
}

void TImagePlus::SetScrollBar(bool on) {
  if (on == scroll_bar_) return;
  scroll_bar_ = on;
  PictureChanged();
}

void TImagePlus::SetTransparent(bool on) {
  if (on == transparent_) return;
  transparent_ = on;
  PictureChanged();
}

void TImagePlus::SetAutoFit(bool on) {
  if (on == auto_fit_) return;
  auto_fit_ = on;
  if (on && !picture_.Empty() && !Loading()) {
    HideScrollBar(false);
    HideScrollBar(true);
    offset_ = {};
    zoom_ = std::max(1, std::min(MulDiv(ClientWidth(), 100, 1) / picture_.GetWidth(),
                                 MulDiv(ClientHeight(), 100, 1) / picture_.GetHeight()));
  }
  PictureChanged();
}

void TImagePlus::PictureChanged() {
  if (auto* bitmap = dynamic_cast<TBitmap*>(picture_.GetGraphic())) bitmap->Transparent = transparent_;
  UpdateScrollBars();
  Invalidate();
}

// ---- What is seen ----

TImagePlus::View TImagePlus::ComputeView() const {
  const int width = picture_.GetWidth(), height = picture_.GetHeight();
  const int client_width = ClientWidth(), client_height = ClientHeight();
  const TSize zoomed{MulDiv(width, zoom_, 100), MulDiv(height, zoom_, 100)};
  const TSize target{std::min(client_width, zoomed.cx), std::min(client_height, zoomed.cy)};
  // A direction that has room for everything begins at its start.
  TSize seen{width, height};
  TPoint from;
  if (zoomed.cx > client_width) {
    seen.cx = std::min(width, MulDiv(client_width, 100, zoom_));
    from.x = std::clamp(offset_.x, 0, width - seen.cx);
  }
  if (zoomed.cy > client_height) {
    seen.cy = std::min(height, MulDiv(client_height, 100, zoom_));
    from.y = std::clamp(offset_.y, 0, height - seen.cy);
  }
  return {TRect::Sized(from.x, from.y, seen.cx, seen.cy), target};
}

void TImagePlus::Paint() {
  TCanvas& canvas = Canvas();
  const View view = ComputeView();
  const TRect target = TRect::Sized(0, 0, view.target.cx, view.target.cy);
  if (const auto* bitmap = dynamic_cast<const TBitmap*>(picture_.GetGraphic())) {
    if (!target.Empty() && !view.source.Empty()) canvas.CopyRect(target, *bitmap, view.source);
  } else if (!picture_.Empty()) {
    const auto zoomed = [&](int pixels) { return MulDiv(pixels, zoom_, 100); };
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect(target);
    canvas.StretchDraw(TRect::Sized(-zoomed(view.source.left), -zoomed(view.source.top),
                                    zoomed(picture_.GetWidth()), zoomed(picture_.GetHeight())),
                       *picture_.GetGraphic());
  }
  if (OnPaint) OnPaint(this);
}

void TImagePlus::WMSize() {
  TCustomControl::WMSize();
  PictureChanged();
}

// ---- Scrolling, by pixels of the picture ----

void TImagePlus::UpdateScrollBars() {
  if (!scroll_bar_ || picture_.Empty()) {
    HideScrollBar(false);
    HideScrollBar(true);
    return;
  }
  // A bar takes room from the other direction, which may then need one as well.
  for (int round = 0; round < 3; ++round) {
    const TRect seen = ComputeView().source;
    offset_ = seen.TopLeft();
    const TRect before = ClientRect();
    TCustomControl::SetScrollBar(false, {0, picture_.GetWidth(), seen.Width(), 1, offset_.x});
    TCustomControl::SetScrollBar(true, {0, picture_.GetHeight(), seen.Height(), 1, offset_.y});
    if (ClientRect() == before) break;
  }
}

void TImagePlus::Scroll(const TScrollMessage& m, bool vertical) {
  const ScrollInfo bar = TCustomControl::GetScrollBar(vertical);
  switch (m.code) {
    case TScrollCode::LineUp: return MoveTo(bar.position - 1, vertical);
    case TScrollCode::LineDown: return MoveTo(bar.position + 1, vertical);
    case TScrollCode::PageUp: return MoveTo(bar.position - bar.page, vertical);
    case TScrollCode::PageDown: return MoveTo(bar.position + bar.page, vertical);
    case TScrollCode::Top: return MoveTo(bar.min, vertical);
    case TScrollCode::Bottom: return MoveTo(bar.max, vertical);
    case TScrollCode::ThumbPosition:
    case TScrollCode::ThumbTrack: return MoveTo(m.position, vertical);
    case TScrollCode::EndScroll: return;
  }
}

void TImagePlus::MoveTo(int position, bool vertical) {
  const ScrollInfo bar = TCustomControl::GetScrollBar(vertical);
  position = std::clamp(position, bar.min, std::max(bar.min, bar.max - bar.page));
  int& offset = vertical ? offset_.y : offset_.x;
  if (position == offset) return;
  offset = position;
  PictureChanged();
}

void TImagePlus::WMMouseWheel(TWheelMessage& m) {
  const auto life = Life();
  TCustomControl::WMMouseWheel(m);
  if (life.expired() || m.handled) return;
  const ScrollInfo bar = TCustomControl::GetScrollBar(!m.shift.shift);
  if (bar.max - bar.min <= bar.page) return;
  MoveTo(bar.position - m.delta * bar.page / 1200, !m.shift.shift);
  m.handled = true;
}

}  // namespace quillbox
