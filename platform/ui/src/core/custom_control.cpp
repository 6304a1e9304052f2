#include "platform/base/properties.h"
#include "platform/ui/forms.h"
#include "platform/ui/src/core/host_widget.h"

namespace quillbox {
namespace {

CustomHost* HostOf(const TCustomControl& control) {
  return static_cast<CustomHost*>(ControlAccess::Widget(control));
}

}  // namespace

const ClassInfo& TCustomControl::Info() {
  static const ClassInfo info =
      ClassTable<TCustomControl>("TCustomControl", TWinControl::Info())
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &TCustomControl::GetBorderStyle,
                       &TCustomControl::SetBorderStyle, bsNone);
  return info;
}
const ClassInfo& TCustomControl::Class() const { return Info(); }

TCustomControl::TCustomControl(TComponent* owner) : TWinControl(owner) {}

TCanvas& TCustomControl::Canvas() { return ControlAccess::CanvasOf(*this); }

void TCustomControl::PaintWindow(TCanvas& canvas) { Paint(); }

NativeWidget* TCustomControl::CreateNative(NativeWidget* parent) {
  auto* host = new CustomHost(*this, ToWidget(parent));
  host->SetBorder(border_style_ == bsSingle ? SystemMetrics::border : 0);
  for (const bool vertical : {false, true})
    host->SetScrollBar(vertical, scroll_[vertical], scroll_visible_[vertical]);
  return ToNative(host);
}

void TCustomControl::SetBorderStyle(TBorderStyle style) {
  if (style == border_style_) return;
  border_style_ = style;
  if (!HandleAllocated()) return;
  HostOf(*this)->SetBorder(style == bsSingle ? SystemMetrics::border : 0);
  Realign();
  Resize();
  Invalidate();
}

TRect TCustomControl::ClientRect() const {
  const int borders = ControlAccess::Borders(*this);
  const int bar = SystemMetrics::scroll_bar_width;
  return {0, 0, std::max(0, GetWidth() - borders - (scroll_visible_[1] ? bar : 0)),
          std::max(0, GetHeight() - borders - (scroll_visible_[0] ? bar : 0))};
}

void TCustomControl::SetScrollBar(bool vertical, const ScrollInfo& info) {
  const bool visible = info.max - info.min > info.page;
  const bool toggled = visible != scroll_visible_[vertical];
  if (!toggled && info == scroll_[vertical]) return;
  scroll_[vertical] = info;
  scroll_visible_[vertical] = visible;
  if (HandleAllocated()) HostOf(*this)->SetScrollBar(vertical, info, visible);
  if (toggled) {
    Invalidate();
    if (ControlCount() > 0) Realign();
  }
}

TCustomControl::ScrollInfo TCustomControl::GetScrollBar(bool vertical) const { return scroll_[vertical]; }

void TCustomControl::HideScrollBar(bool vertical) { SetScrollBar(vertical, {}); }

void TCustomControl::ScrollContents(const TRect& area, int dx, int dy) {
  if (HandleAllocated()) HostOf(*this)->ScrollContents(ToQRect(area), dx, dy);
}

void TCustomControl::InvalidateOverlay() {
  if (QWidget* widget = ControlAccess::Widget(*this)) widget->update();
}

void TCustomControl::SetTimer(int id, int milliseconds) {
  HandleNeeded();
  HostOf(*this)->StartNumbered(id, milliseconds);
}

void TCustomControl::KillTimer(int id) {
  if (HandleAllocated()) HostOf(*this)->StopNumbered(id);
}

void TCustomControl::SetCaret(const TRect& rect) {
  if (HandleAllocated()) HostOf(*this)->SetCaret(ToQRect(rect));
}

void TCustomControl::HideCaret() { SetCaret({}); }

}  // namespace quillbox
