// Buttons, fields, lists that open and tabs: soft borders one pixel wide, the
// program's colour for what has the focus.
#include "platform/ui/src/look/style.h"

namespace quillbox {
namespace {

constexpr double kRadius = 3;

QColor Mixed(const QColor& a, const QColor& b, double share_of_b) {
  const auto mix = [&](int x, int y) { return static_cast<int>(x + (y - x) * share_of_b); };
  return {mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue())};
}

void Box(QPainter& painter, const QRect& rect, const QColor& line, const QColor& ground) {
  painter.save();
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(QPen(line, 1));
  painter.setBrush(ground);
  painter.drawRoundedRect(QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5), kRadius, kRadius);
  painter.restore();
}

QColor LineOf(const QStyleOption& option) {
  const QPalette& p = option.palette;
  if (!(option.state & QStyle::State_Enabled)) return Mixed(p.color(QPalette::Mid), p.color(QPalette::Window), 0.4);
  if (option.state & QStyle::State_HasFocus) return p.color(QPalette::Highlight);
  if (option.state & QStyle::State_MouseOver) return p.color(QPalette::Dark);
  return Mixed(p.color(QPalette::Mid), p.color(QPalette::Dark), 0.25);
}

void DrawField(const QStyleOption& option, QPainter& painter, bool writable) {
  Box(painter, option.rect, LineOf(option),
      writable ? option.palette.color(QPalette::Base) : option.palette.color(QPalette::Window));
}

// The part that opens or steps: lit when it is touched.
void DrawStep(const QStyleOptionComplex& option, QPainter& painter, const QRect& rect, QStyle::SubControl part,
              bool possible, int quarter_turns) {
  const QPalette& p = option.palette;
  const bool touched = possible && (option.activeSubControls & part) &&
                       (option.state & (QStyle::State_Sunken | QStyle::State_MouseOver));
  if (touched)
    painter.fillRect(rect, p.color(option.state & QStyle::State_Sunken ? QPalette::Mid : QPalette::Midlight));
  DrawChevron(painter, rect, quarter_turns, p.color(possible ? QPalette::Shadow : QPalette::Mid));
}

}  // namespace

void DrawButton(const QStyleOption& option, QPainter& painter) {
  const QPalette& p = option.palette;
  const auto* button = qstyleoption_cast<const QStyleOptionButton*>(&option);
  const bool enabled = option.state & QStyle::State_Enabled;
  const bool main = enabled && button && (button->features & QStyleOptionButton::DefaultButton);
  QColor ground = p.color(QPalette::Button);
  if (option.state & (QStyle::State_Sunken | QStyle::State_On))
    ground = p.color(QPalette::Midlight);
  else if (enabled && (option.state & QStyle::State_MouseOver))
    ground = Mixed(ground, p.color(QPalette::Highlight), 0.08);
  Box(painter, option.rect, main ? p.color(QPalette::Highlight) : LineOf(option), ground);
  if (enabled && (option.state & QStyle::State_HasFocus) &&
      (option.state & QStyle::State_KeyboardFocusChange || main))
    Box(painter, option.rect.adjusted(1, 1, -1, -1), Mixed(ground, p.color(QPalette::Highlight), 0.45),
        Qt::transparent);
}

void DrawEntryFrame(const QStyleOption& option, QPainter& painter) {
  const bool read_only = option.state & QStyle::State_ReadOnly;
  DrawField(option, painter, (option.state & QStyle::State_Enabled) && !read_only);
}

void DrawFocusOutline(const QStyleOption& option, QPainter& painter) {
  QColor line = option.palette.color(QPalette::Highlight);
  line.setAlpha(130);
  Box(painter, option.rect, line, Qt::transparent);
}

void DrawComboBox(const QStyleOptionComboBox& combo, QPainter& painter, const QStyle& style,
                  const QWidget* widget) {
  if (combo.frame) {
    if (combo.editable)
      DrawField(combo, painter, combo.state & QStyle::State_Enabled);
    else {
      QStyleOption field = combo;
      if (combo.state & QStyle::State_On) field.state |= QStyle::State_HasFocus;  // while its list is open
      DrawField(field, painter, combo.state & QStyle::State_Enabled);
    }
  }
  const QRect arrow = style.subControlRect(QStyle::CC_ComboBox, &combo, QStyle::SC_ComboBoxArrow, widget);
  DrawChevron(painter, arrow, 0,
              combo.palette.color(combo.state & QStyle::State_Enabled ? QPalette::Shadow : QPalette::Mid));
}

void DrawSpinBox(const QStyleOptionSpinBox& spin, QPainter& painter, const QStyle& style, const QWidget* widget) {
  if (spin.frame) DrawField(spin, painter, spin.state & QStyle::State_Enabled);
  if (spin.buttonSymbols == QAbstractSpinBox::NoButtons) return;
  for (const auto part : {QStyle::SC_SpinBoxUp, QStyle::SC_SpinBoxDown}) {
    const bool up = part == QStyle::SC_SpinBoxUp;
    const bool possible =
        (spin.state & QStyle::State_Enabled) &&
        (spin.stepEnabled & (up ? QAbstractSpinBox::StepUpEnabled : QAbstractSpinBox::StepDownEnabled));
    DrawStep(spin, painter, style.subControlRect(QStyle::CC_SpinBox, &spin, part, widget), part, possible,
             up ? 2 : 0);
  }
}

// The tab in front is part of its page.
void DrawTab(const QStyleOptionTab& tab, QPainter& painter) {
  const QPalette& p = tab.palette;
  const bool front = tab.state & QStyle::State_Selected;
  const QColor line = Mixed(p.color(QPalette::Mid), p.color(QPalette::Dark), 0.25);
  const QRect r = tab.rect.adjusted(
      0, front ? 0 : 2,
      tab.position == QStyleOptionTab::End || tab.position == QStyleOptionTab::OnlyOneTab ? -1 : 0, 0);
  painter.save();
  if (front) {
    painter.fillRect(r, p.color(QPalette::Window));
    painter.setPen(line);
    painter.drawLine(r.topLeft(), r.bottomLeft());
    painter.drawLine(r.topRight(), r.bottomRight());
    painter.fillRect(QRect(r.left(), r.top(), r.width(), 2), p.color(QPalette::Highlight));
  } else {
    const bool hot = (tab.state & QStyle::State_MouseOver) && (tab.state & QStyle::State_Enabled);
    painter.fillRect(
        r.adjusted(0, 0, 0, -1),
        hot ? Mixed(p.color(QPalette::Window), p.color(QPalette::Highlight), 0.1) : p.color(QPalette::Midlight));
    painter.setPen(line);
    painter.drawLine(r.topLeft(), r.topRight());
    painter.drawLine(r.topRight(), r.bottomRight());
    if (tab.position == QStyleOptionTab::Beginning) painter.drawLine(r.topLeft(), r.bottomLeft());
    painter.drawLine(r.bottomLeft(), r.bottomRight());
  }
  painter.restore();
}

}  // namespace quillbox
