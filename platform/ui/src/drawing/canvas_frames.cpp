#include "platform/ui/buttons.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/look/style.h"

// Borders, and controls drawn in the style of the program's real ones.
namespace quillbox {

void TCanvas::Frame3D(TRect& rect, TColor top, TColor bottom, int width) {
  TBrush old;
  old.Assign(brush_);
  for (int i = 0; i < width && !rect.Empty(); ++i) {
    brush_.SetColor(top);
    FillRect({rect.left, rect.top, rect.right, rect.top + 1});
    FillRect({rect.left, rect.top, rect.left + 1, rect.bottom});
    brush_.SetColor(bottom);
    FillRect({rect.left, rect.bottom - 1, rect.right, rect.bottom});
    FillRect({rect.right - 1, rect.top, rect.right, rect.bottom});
    rect = rect.Inflated(-1, -1);
  }
  brush_.Assign(old);
}

void TCanvas::DrawEdge(TRect& rect, TEdgeStyle inner, TEdgeStyle outer, unsigned sides, bool adjust) {
  TBrush old;
  old.Assign(brush_);
  TRect r = rect;
  const auto ring = [&](TColor top_left, TColor bottom_right) {
    brush_.SetColor(top_left);
    if (sides & ebLeft) FillRect({r.left, r.top, r.left + 1, r.bottom});
    if (sides & ebTop) FillRect({r.left, r.top, r.right, r.top + 1});
    brush_.SetColor(bottom_right);
    if (sides & ebRight) FillRect({r.right - 1, r.top, r.right, r.bottom});
    if (sides & ebBottom) FillRect({r.left, r.bottom - 1, r.right, r.bottom});
    if (sides & ebLeft) ++r.left;
    if (sides & ebTop) ++r.top;
    if (sides & ebRight) --r.right;
    if (sides & ebBottom) --r.bottom;
  };
  if (outer == esRaised) ring(cl3DLight, cl3DDkShadow);
  if (outer == esLowered) ring(clBtnShadow, clBtnHighlight);
  if (inner == esRaised) ring(clBtnHighlight, clBtnShadow);
  if (inner == esLowered) ring(cl3DDkShadow, cl3DLight);
  if (adjust) rect = r;
  brush_.Assign(old);
}

namespace {

// On paper: black lines, no shades.
void DrawPaperMark(QPainter& painter, const QRect& r, bool round, unsigned state) {
  const double line = std::max(1.0, r.width() / 16.0);
  painter.save();
  painter.setPen(QPen(Qt::black, line, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.setBrush(Qt::white);
  const QRectF box = QRectF(r).adjusted(line, line, -line, -line);
  if (round)
    painter.drawEllipse(box);
  else
    painter.drawRect(box);
  if (state & fcChecked) {
    if (round) {
      painter.setBrush(Qt::black);
      painter.drawEllipse(box.center(), box.width() / 5, box.height() / 5);
    } else {
      const auto at = [&](double x, double y) {
        return QPointF(box.left() + x * box.width(), box.top() + y * box.height());
      };
      painter.setPen(QPen(Qt::black, 2 * line, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
      painter.drawPolyline(QPolygonF{at(0.22, 0.52), at(0.42, 0.74), at(0.78, 0.28)});
    }
  }
  painter.restore();
}

}  // namespace

void PainterCanvas::DrawFrameControl(const TRect& rect, TFrameControl control, unsigned state) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  const bool mark = control == TFrameControl::CheckBox || control == TFrameControl::RadioButton;
  if (printer_ && mark) return DrawPaperMark(painter_, r, control == TFrameControl::RadioButton, state);

  QStyle& style = *QApplication::style();
  QStyleOptionButton option;
  option.rect = r;
  option.palette = QGuiApplication::palette();
  if (state & fcInactive) option.palette.setCurrentColorGroup(QPalette::Disabled);
  option.state = state & fcInactive ? QStyle::State_None : QStyle::State_Enabled | QStyle::State_Active;
  option.state |= state & fcPushed ? QStyle::State_Sunken : QStyle::State_Raised;
  if (state & fcHot) option.state |= QStyle::State_MouseOver;
  // On a selected line a mark of the same colour needs a light border.
  if (mark && GetPixel(rect.left, rect.top) == ColorToRGB(clHighlight)) option.state |= QStyle::State_Selected;
  if (state & fcFlat) option.features = QStyleOptionButton::Flat;
  if (state & fcDefault) option.features |= QStyleOptionButton::DefaultButton;
  if (state & fcFocused) option.state |= QStyle::State_HasFocus | QStyle::State_KeyboardFocusChange;
  const QColor arrow = ToQColor(state & fcInactive ? clGrayText : clBtnText);

  painter_.save();
  switch (control) {
    case TFrameControl::CheckBox:
    case TFrameControl::RadioButton:
      option.state |= state & fcMixed     ? QStyle::State_NoChange
                      : state & fcChecked ? QStyle::State_On
                                          : QStyle::State_Off;
      style.drawPrimitive(
          control == TFrameControl::CheckBox ? QStyle::PE_IndicatorCheckBox : QStyle::PE_IndicatorRadioButton,
          &option, &painter_);
      break;
    case TFrameControl::SizeGrip: {
      QStyleOptionSizeGrip grip;
      grip.rect = r;
      grip.palette = option.palette;
      grip.corner = Qt::BottomRightCorner;
      style.drawControl(QStyle::CE_SizeGrip, &grip, &painter_);
      break;
    }
    default:
      if (!(state & fcFlat) || (state & (fcPushed | fcHot))) {
        style.drawPrimitive(QStyle::PE_PanelButtonCommand, &option, &painter_);
      }
      if (control == TFrameControl::ScrollUp) DrawChevron(painter_, r, 2, arrow);
      if (control == TFrameControl::ScrollDown || control == TFrameControl::ComboArrow)
        DrawChevron(painter_, r, 0, arrow);
      if (control == TFrameControl::ScrollLeft) DrawChevron(painter_, r, 1, arrow);
      if (control == TFrameControl::ScrollRight) DrawChevron(painter_, r, 3, arrow);
  }
  painter_.restore();
}

}  // namespace quillbox
