#include "platform/ui/src/core/host_widget.h"

#include <cmath>

namespace quillbox {
namespace {

// At a broken ratio its last lines may lie beyond what is painted, and still be seen.
QImage MakeImage(QSize size, qreal ratio, const QColor& ground) {
  QImage image(QSize(std::max(1, static_cast<int>(std::ceil(size.width() * ratio))),
                     std::max(1, static_cast<int>(std::ceil(size.height() * ratio)))),
               QImage::Format_ARGB32_Premultiplied);
  image.setDevicePixelRatio(ratio);
  image.fill(ground);
  return image;
}

constexpr int kBlinkTime = 500;

}  // namespace

// ---- Holders of other controls ----

HostWidget::HostWidget(TWinControl& control, QWidget* parent, Qt::WindowFlags flags, bool paints)
    : QWidget(parent, flags), NativeLink(control), paints_(paints) {
  setFocusPolicy(Qt::NoFocus);
  setMouseTracking(true);
}

bool HostWidget::event(QEvent* event) {
  return ControlAccess::Dispatch(*this, *this, *event, [this](QEvent& e) {
    // The toolkit has nothing of its own to do with input here.
    if (!e.isInputEvent() || !isEnabled()) return QWidget::event(&e);
    e.ignore();
    return true;
  });
}

void HostWidget::paintEvent(QPaintEvent* event) {
  if (!control) return;
  const bool transparent = ControlAccess::Style(*control) & csTransparent;
  if (transparent && !paints_ && !ControlAccess::HasGraphicChildren(*control)) return;  // what lies behind shows
  Guarded([&] {
    const QRect area = event->rect();
    QImage image = MakeImage(area.size(), devicePixelRatioF(), Qt::transparent);
    {
      QPainter painter(&image);
      const auto canvas = MakePainterCanvas(painter, &image, 96, 96, false);
      const QPoint origin = ClientOffset() - area.topLeft();
      canvas->SetOrigin(origin.x(), origin.y());
      canvas->IntersectClipRect(FromQRect(area.translated(-ClientOffset())));
      ControlAccess::PaintAll(*control, *canvas);
    }
    QPainter(this).drawImage(area.topLeft(), image);
  });
}

// ---- Controls that draw themselves ----

CustomHost::CustomHost(TCustomControl& control, QWidget* parent) : HostWidget(control, parent) {
  setAttribute(Qt::WA_OpaquePaintEvent);
  setAttribute(Qt::WA_InputMethodEnabled);
}

void CustomHost::SetBorder(int width) {
  border_ = width;
  PlaceBars();
  update();
}

void CustomHost::SetFrameColor(const QColor& color) {
  if (std::exchange(frame_color_, color) != color) update();
}

void CustomHost::PaintStale() {
  const QSize size(custom()->ClientWidth(), custom()->ClientHeight());
  const qreal ratio = devicePixelRatioF();
  QRect part = stale_.boundingRect().translated(-ClientOffset()) & QRect(QPoint(), size);
  if (image_.deviceIndependentSize().toSize() != size || image_.devicePixelRatio() != ratio) {
    image_ = MakeImage(size, ratio, ToQColor(control->GetColor()));
    part = QRect(QPoint(), size);
  }
  stale_ = {};
  if (part.isEmpty()) return;
  try {
    QPainter painter(&image_);
    const auto canvas = MakePainterCanvas(painter, &image_, 96, 96, false);
    canvas->IntersectClipRect(FromQRect(part));
    ControlAccess::PaintAll(*control, *canvas);
    failed_ = false;
  } catch (const std::exception& error) {
    // A box shown from here would uncover the control and call the fault again.
    if (std::exchange(failed_, true)) return;
    Application().Post(control, [message = std::string(error.what())] { throw Exception(message); });
  }
}

void CustomHost::paintEvent(QPaintEvent* event) {
  if (!control) return;
  Guarded([&] {
    PaintStale();
    QPainter painter(this);
    painter.drawImage(QPoint(border_, border_), image_);
    {
      const auto canvas = MakePainterCanvas(painter, nullptr, 96, 96, false);
      canvas->SetOrigin(border_, border_);
      canvas->IntersectClipRect(custom()->ClientRect());
      canvas->FixClip();
      canvas->Font().Assign(control->Font());
      custom()->PaintOverlay(*canvas);
    }
    painter.resetTransform();
    painter.setClipping(false);
    painter.setRenderHint(QPainter::Antialiasing, false);
    if (caret_on_ && !caret_.isEmpty()) {
      painter.setCompositionMode(QPainter::RasterOp_SourceXorDestination);
      painter.fillRect(caret_.translated(border_, border_), Qt::white);
      painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
    }
    if (bars_[0] && bars_[1] && bars_[0]->isVisible() && bars_[1]->isVisible())
      painter.fillRect(bars_[1]->x(), bars_[0]->y(), bars_[1]->width(), bars_[0]->height(), palette().window());
    if (border_) {
      // Filled, not drawn: a line would lie between the pixels of a fine screen.
      const QColor resting = frame_color_.isValid() ? frame_color_ : palette().color(QPalette::Mid);
      const QColor color = custom()->Focused() ? palette().color(QPalette::Highlight) : resting;
      painter.fillRect(0, 0, width(), border_, color);
      painter.fillRect(0, height() - border_, width(), border_, color);
      painter.fillRect(0, 0, border_, height(), color);
      painter.fillRect(width() - border_, 0, border_, height(), color);
    }
  });
}

// It may have been smaller when it was last invalidated.
void CustomHost::resizeEvent(QResizeEvent*) {
  Invalidated(rect());
  PlaceBars();
}

void CustomHost::ScrollContents(const QRect& area, int dx, int dy) {
  const QRect whole(QPoint(), image_.deviceIndependentSize().toSize());
  const QRect region = area & whole;
  const bool fits =
      !image_.isNull() && stale_.isEmpty() && image_.devicePixelRatio() == std::floor(image_.devicePixelRatio());
  if (!fits || std::abs(dx) >= region.width() || std::abs(dy) >= region.height()) {
    Invalidated(area.translated(ClientOffset()));
    update(area.translated(ClientOffset()));
    return;
  }
  const QRect source = region & region.translated(-dx, -dy);
  const int ratio = static_cast<int>(image_.devicePixelRatio());
  const int row_bytes = source.width() * ratio * 4;
  const auto line = [&](int y) { return image_.scanLine(y) + source.x() * ratio * 4; };
  const int first = source.y() * ratio, last = (source.y() + source.height()) * ratio - 1;
  for (int i = first; i <= last; ++i) {
    const int y = dy > 0 ? first + last - i : i;  // never over what is still to be moved
    std::memmove(line(y + dy * ratio) + dx * ratio * 4, line(y), row_bytes);
  }
  stale_ += (QRegion(region) - QRegion(source.translated(dx, dy))).translated(ClientOffset());
  update(region.translated(ClientOffset()));
}

// ---- Scroll bars: the control decides where it stands; the bar only asks ----

void CustomHost::SetScrollBar(bool vertical, const TCustomControl::ScrollInfo& info, bool visible) {
  QScrollBar*& bar = bars_[vertical];
  if (!visible && !bar) return;
  if (!bar) {
    bar = new QScrollBar(vertical ? Qt::Vertical : Qt::Horizontal, this);
    bar->hide();  // one that is made on a hidden page counts as shown, and would never be placed
    bar->setFocusPolicy(Qt::NoFocus);
    bar->setCursor(Qt::ArrowCursor);
    if (!bar_style_.isEmpty()) bar->setStyleSheet(bar_style_);
    connect(bar, &QAbstractSlider::actionTriggered, this,
            [this, vertical](int action) { Scrolled(vertical, action); });
    connect(bar, &QAbstractSlider::sliderReleased, this, [this, vertical] {
      const int position = bars_[vertical]->sliderPosition();
      QPointer<CustomHost> alive(this);
      Send(vertical, TScrollCode::ThumbPosition, position);
      if (alive && control) Send(vertical, TScrollCode::EndScroll, position);
      if (alive && control) bars_[vertical]->setValue(custom()->GetScrollBar(vertical).position);
    });
  }
  const QSignalBlocker quiet(bar);
  if (!bar->isSliderDown()) {
    bar->setRange(info.min, std::max(info.min, info.max - info.page));
    bar->setPageStep(std::max(1, info.page));
    bar->setSingleStep(std::max(1, info.line));
    bar->setValue(info.position);
  }
  if (visible == bar->isHidden()) {
    bar->setVisible(visible);
    PlaceBars();
  }
}

void CustomHost::SetBarLook(int size, const QString& style_sheet) {
  bar_size_ = size;
  bar_style_ = style_sheet;
  for (QScrollBar* bar : bars_) {
    if (bar && bar->styleSheet() != style_sheet) bar->setStyleSheet(style_sheet);
  }
  PlaceBars();
}

void CustomHost::PlaceBars() {
  const int size = bar_size_;
  const QRect inside = rect().adjusted(border_, border_, -border_, -border_);
  const int right = bars_[1] && !bars_[1]->isHidden() ? size : 0;
  const int bottom = bars_[0] && !bars_[0]->isHidden() ? size : 0;
  if (right) bars_[1]->setGeometry(inside.right() + 1 - size, inside.top(), size, inside.height() - bottom);
  if (bottom) bars_[0]->setGeometry(inside.left(), inside.bottom() + 1 - size, inside.width() - right, size);
}

void CustomHost::Scrolled(bool vertical, int action) {
  QScrollBar* bar = bars_[vertical];
  TScrollCode code;
  switch (action) {
    case QAbstractSlider::SliderSingleStepAdd: code = TScrollCode::LineDown; break;
    case QAbstractSlider::SliderSingleStepSub: code = TScrollCode::LineUp; break;
    case QAbstractSlider::SliderPageStepAdd: code = TScrollCode::PageDown; break;
    case QAbstractSlider::SliderPageStepSub: code = TScrollCode::PageUp; break;
    case QAbstractSlider::SliderToMinimum: code = TScrollCode::Top; break;
    case QAbstractSlider::SliderToMaximum: code = TScrollCode::Bottom; break;
    case QAbstractSlider::SliderMove: code = TScrollCode::ThumbTrack; break;
    default: return;
  }
  QPointer<CustomHost> alive(this);
  Send(vertical, code, bar->sliderPosition());
  if (alive && control && !bar->isSliderDown()) bar->setSliderPosition(custom()->GetScrollBar(vertical).position);
}

void CustomHost::Send(bool vertical, TScrollCode code, int position) {
  if (!control) return;
  Guarded([&] {
    TScrollMessage m{code, position};
    vertical ? control->WMVScroll(m) : control->WMHScroll(m);
  });
}

// ---- Timers and caret ----

void CustomHost::StartNumbered(int id, int milliseconds) {
  StopNumbered(id);
  timers_[startTimer(milliseconds)] = id;
}

void CustomHost::StopNumbered(int id) {
  for (auto it = timers_.begin(); it != timers_.end(); ++it) {
    if (it->second != id) continue;
    killTimer(it->first);
    timers_.erase(it);
    return;
  }
}

void CustomHost::timerEvent(QTimerEvent* event) {
  if (event->timerId() == blink_timer_) {
    caret_on_ = !caret_on_;
    update(caret_.translated(border_, border_));
    return;
  }
  const auto it = timers_.find(event->timerId());
  if (it != timers_.end() && control) Guarded([&] { custom()->WMTimer(it->second); });
}

void CustomHost::SetCaret(const QRect& client_rect) {
  update(caret_.translated(border_, border_));
  caret_ = client_rect;
  if (blink_timer_) killTimer(blink_timer_);
  const bool blinks = hasFocus() && !caret_.isEmpty();
  blink_timer_ = blinks ? startTimer(kBlinkTime) : 0;
  caret_on_ = blinks;
  update(caret_.translated(border_, border_));
}

QVariant CustomHost::inputMethodQuery(Qt::InputMethodQuery query) const {
  if (query == Qt::ImCursorRectangle) return caret_.translated(border_, border_);
  return HostWidget::inputMethodQuery(query);
}

void CustomHost::focusInEvent(QFocusEvent* event) {
  SetCaret(caret_);
  if (border_) update();
  // It is neither entered nor left when its window comes or goes, but may show its selection otherwise.
  if (control && event->reason() == Qt::ActiveWindowFocusReason) control->Invalidate();
}

void CustomHost::focusOutEvent(QFocusEvent* event) { CustomHost::focusInEvent(event); }

}  // namespace quillbox
