#pragma once

#include <map>

#include "platform/ui/src/control_access.h"

namespace quillbox {

// The widget behind controls that draw themselves or only hold others. It paints
// the control's ground and its graphic children into an image and shows that.
class HostWidget : public QWidget, public NativeLink {
 public:
  // `paints`: the control draws something of its own although its ground is transparent.
  HostWidget(TWinControl& control, QWidget* parent, Qt::WindowFlags flags = {}, bool paints = false);

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;

 private:
  bool paints_;
};

// The widget behind TCustomControl. What the control has painted is kept, so that
// uncovering it or changing the overlay costs one copy. Has the border, the scroll
// bars, numbered timers and the caret.
class CustomHost : public HostWidget {
 public:
  CustomHost(TCustomControl& control, QWidget* parent);
  QPoint ClientOffset() const override { return {border_, border_}; }
  void Invalidated(const QRect& area) override { stale_ += area; }
  void SetBorder(int width);
  void SetScrollBar(bool vertical, const TCustomControl::ScrollInfo& info, bool visible);
  void SetFrameColor(const QColor& color);  // invalid: the usual one
  void SetBarLook(int size, const QString& style_sheet);
  void ScrollContents(const QRect& area, int dx, int dy);
  void StartNumbered(int id, int milliseconds);
  void StopNumbered(int id);
  void SetCaret(const QRect& client_rect);  // empty: none
  QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

 protected:
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void timerEvent(QTimerEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  TCustomControl* custom() const { return static_cast<TCustomControl*>(control); }
  void PaintStale();
  void PlaceBars();
  void Scrolled(bool vertical, int action);
  void Send(bool vertical, TScrollCode code, int position);

  int border_ = 0;
  QColor frame_color_;
  QImage image_;  // the client area
  QRegion stale_;
  bool failed_ = false;  // painting raised; told once
  QScrollBar* bars_[2] = {nullptr, nullptr};
  int bar_size_ = SystemMetrics::scroll_bar_width;
  QString bar_style_;
  std::map<int, int> timers_;  // the toolkit's number -> ours
  QRect caret_;
  int blink_timer_ = 0;
  bool caret_on_ = false;
};

}  // namespace quillbox
