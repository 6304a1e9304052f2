#pragma once

#include "platform/ui/src/qt_all.h"

namespace quillbox {

// The toolkit's plain style with flat check marks and scroll bars of our own. What
// the canvas draws as parts of controls comes from here too.
class Style : public QProxyStyle {
 public:
  Style();
  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override;
  void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                          const QWidget* widget) const override;
  QRect subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const override;
  int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* data) const override;
  QIcon standardIcon(StandardPixmap picture, const QStyleOption* option, const QWidget* widget) const override;
};

// style_entries.cpp
void DrawButton(const QStyleOption& option, QPainter& painter);
void DrawEntryFrame(const QStyleOption& option, QPainter& painter);
void DrawFocusOutline(const QStyleOption& option, QPainter& painter);
void DrawComboBox(const QStyleOptionComboBox& combo, QPainter& painter, const QStyle& style, const QWidget* widget);
void DrawSpinBox(const QStyleOptionSpinBox& spin, QPainter& painter, const QStyle& style, const QWidget* widget);
void DrawTab(const QStyleOptionTab& tab, QPainter& painter);

// An arrow head that points down, turned clockwise by quarters.
void DrawChevron(QPainter& painter, const QRect& rect, int quarter_turns, const QColor& color);

}  // namespace quillbox
