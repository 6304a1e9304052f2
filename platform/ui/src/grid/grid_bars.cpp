#include <algorithm>

#include "platform/ui/forms.h"
#include "platform/ui/grids.h"
#include "platform/ui/src/core/host_widget.h"

// Scroll bars in a look of their own, and the room below the rows.
namespace quillbox {
namespace {

QString StyleSheet(const TScrollBarLook& look) {
  if (look.style == TScrollBarLook::Style::Usual && look.color == clNone) return {};
  const QColor ground = ToQColor(look.color == clNone ? clBtnFace : look.color);
  const bool outlined = look.style != TScrollBarLook::Style::Flat;
  return QStringLiteral(
             "QScrollBar { background: %1; border: none; }"
             "QScrollBar::handle { background: %2; border: 1px solid %3; min-width: 16px; min-height: 16px; }"
             "QScrollBar::add-line, QScrollBar::sub-line { width: 0; height: 0; }"
             "QScrollBar::add-page, QScrollBar::sub-page { background: none; }")
      .arg(ground.name(), ToQColor(outlined ? clBtnFace : clBtnShadow).name(), ToQColor(clBtnShadow).name());
}

}  // namespace

int TCustomGrid::BarSize() const { return bar_look_.size > 0 ? bar_look_.size : SystemMetrics::scroll_bar_width; }

TRect TCustomGrid::ClientRect() const {
  TRect rect = TCustomControl::ClientRect();
  const int wider = BarSize() - SystemMetrics::scroll_bar_width;
  if (wider == 0) return rect;
  const auto shown = [this](bool vertical) { return GetScrollBar(vertical) != ScrollInfo{}; };
  if (shown(true)) rect.right = std::max(0, rect.right - wider);
  if (shown(false)) rect.bottom = std::max(0, rect.bottom - wider);
  return rect;
}

void TCustomGrid::SetScrollBarLook(const TScrollBarLook& look) {
  bar_look_ = look;
  DressScrollBars();
  UpdateScrollBars();
  Realign();
  Invalidate();
}

void TCustomGrid::DressScrollBars() {
  if (!HandleAllocated()) return;
  static_cast<CustomHost*>(ControlAccess::Widget(*this))->SetBarLook(BarSize(), StyleSheet(bar_look_));
}

void TCustomGrid::SetBottomRoom(int height) {
  bottom_room_ = height;
  UpdateScrollBars();
}

}  // namespace quillbox
