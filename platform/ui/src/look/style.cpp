#include "platform/ui/src/look/style.h"

#include <algorithm>

#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

struct PainterState {
  explicit PainterState(QPainter& p) : painter(p) { painter.save(); }
  ~PainterState() { painter.restore(); }
  QPainter& painter;
};

void DrawIndicator(const QStyleOption& option, QPainter& painter, bool round) {
  const PainterState saved(painter);
  const QPalette& palette = option.palette;
  const bool enabled = option.state & QStyle::State_Enabled;
  const bool pressed = option.state & QStyle::State_Sunken;
  const bool hot = enabled && (option.state & QStyle::State_MouseOver);
  const bool mixed = option.state & QStyle::State_NoChange;
  const bool set = mixed || (option.state & QStyle::State_On);

  QColor line = enabled ? palette.color(QPalette::Dark) : palette.color(QPalette::Mid);
  QColor ground = enabled ? palette.color(QPalette::Base) : palette.color(QPalette::Window);
  if (set)
    line = ground = enabled ? palette.color(QPalette::Highlight) : palette.color(QPalette::Mid);
  else if (hot)
    line = palette.color(QPalette::Highlight);
  if (set && (option.state & QStyle::State_Selected)) line = palette.color(QPalette::HighlightedText);
  if (pressed) ground = set ? ground.darker(120) : palette.color(QPalette::Midlight);

  const double side = std::min(option.rect.width(), option.rect.height());
  QRectF box(0, 0, side, side);
  box.moveCenter(QRectF(option.rect).center());
  box.moveTopLeft(QPointF(std::floor(box.left()), std::floor(box.top())));
  const double unit = side / 14;
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(QPen(line, 1));
  painter.setBrush(ground);
  box.adjust(0.5, 0.5, -0.5, -0.5);
  if (round)
    painter.drawEllipse(box);
  else
    painter.drawRoundedRect(box, 2 * unit, 2 * unit);
  if (!set) return;

  const auto at = [&](double x, double y) { return box.topLeft() + QPointF(x, y) * unit; };
  painter.setBrush(Qt::white);
  if (round) {
    painter.setPen(Qt::NoPen);
    painter.drawEllipse(box.center(), 2.5 * unit, 2.5 * unit);
    return;
  }
  painter.setPen(QPen(Qt::white, 1.7 * unit, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.setBrush(Qt::NoBrush);
  if (mixed)
    painter.drawLine(at(3.5, 6.5), at(9.5, 6.5));
  else
    painter.drawPolyline(QPolygonF{at(3.2, 6.8), at(5.6, 9.2), at(10, 4.2)});
}

}  // namespace

void DrawChevron(QPainter& painter, const QRect& rect, int quarter_turns, const QColor& color) {
  const PainterState saved(painter);
  const double size = std::min({rect.width() / 2.0, rect.height() / 2.0, 8.0});
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(QRectF(rect).center());
  painter.rotate(90 * quarter_turns);
  painter.setPen(QPen(color, 1.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.setBrush(Qt::NoBrush);
  painter.drawPolyline(QPolygonF{{-size / 2, -size / 4}, {0, size / 4}, {size / 2, -size / 4}});
}

Style::Style() : QProxyStyle(QStyleFactory::create("Fusion")) {}

void Style::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                          const QWidget* widget) const {
  switch (element) {
    case PE_IndicatorCheckBox:
    case PE_IndicatorItemViewItemCheck: return DrawIndicator(*option, *painter, false);
    case PE_IndicatorRadioButton: return DrawIndicator(*option, *painter, true);
    case PE_PanelButtonCommand: return DrawButton(*option, *painter);
    case PE_FrameDefaultButton: return;
    case PE_FrameFocusRect:
      // Buttons tell it by their border, lists by the selected line.
      if (qobject_cast<const QPushButton*>(widget) || qobject_cast<const QAbstractItemView*>(widget)) return;
      return DrawFocusOutline(*option, *painter);
    case PE_PanelLineEdit:
      // Without a frame of its own it stands in something that has drawn the ground.
      if (const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option); frame && frame->lineWidth > 0)
        return DrawEntryFrame(*option, *painter);
      if (!widget || !qobject_cast<const QLineEdit*>(widget) ||
          qobject_cast<const QAbstractSpinBox*>(widget->parentWidget()) ||
          qobject_cast<const QComboBox*>(widget->parentWidget()))
        return;
      painter->fillRect(option->rect, option->palette.base());
      return;
    case PE_FrameLineEdit: return;
    case PE_Frame:
      if (!qobject_cast<const QAbstractScrollArea*>(widget) || widget->window()->windowType() == Qt::Popup) break;
      return DrawEntryFrame(*option, *painter);
    case PE_FrameTabBarBase: return;
    default: break;
  }
  QProxyStyle::drawPrimitive(element, option, painter, widget);
}

void Style::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                        const QWidget* widget) const {
  const auto* tab = qstyleoption_cast<const QStyleOptionTab*>(option);
  if (element == CE_TabBarTabShape && tab && tab->shape == QTabBar::RoundedNorth) return DrawTab(*tab, *painter);
  QProxyStyle::drawControl(element, option, painter, widget);
}

QRect Style::subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const {
  const QRect rect = QProxyStyle::subElementRect(element, option, widget);
  const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
  return element == SE_LineEditContents && frame && frame->lineWidth > 0 ? rect.adjusted(2, 0, -2, 0) : rect;
}

int Style::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
  switch (metric) {
    case PM_TabBarTabVSpace: return 11;
    case PM_TabBarTabHSpace: return 26;
    case PM_TabBarTabShiftVertical:
    case PM_TabBarTabShiftHorizontal:
    case PM_TabBarTabOverlap:
    case PM_TabBarBaseOverlap:
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical: return 0;
    default: return QProxyStyle::pixelMetric(metric, option, widget);
  }
}

// The toolkit's own dialogs carry the same line pictures as the program's windows.
QIcon Style::standardIcon(StandardPixmap picture, const QStyleOption* option, const QWidget* widget) const {
  struct Picture {
    StandardPixmap picture;
    const char* glyph;
    TColor color;
    int size;
  };
  constexpr TColor kBlue = RGB(0x2F, 0x6F, 0xB5), kAmber = RGB(0xC2, 0x7C, 0x0E), kRed = RGB(0xC0, 0x39, 0x2B);
  static constexpr Picture kPictures[] = {
      {SP_MessageBoxInformation, "info", kBlue, 32},
      {SP_MessageBoxQuestion, "help", kBlue, 32},
      {SP_MessageBoxWarning, "warning", kAmber, 32},
      {SP_MessageBoxCritical, "error", kRed, 32},
      {SP_DirIcon, "folder", kAmber, 16},
      {SP_DirClosedIcon, "folder", kAmber, 16},
      {SP_DirOpenIcon, "open", kAmber, 16},
      {SP_DirHomeIcon, "home", clBtnText, 16},
      {SP_FileIcon, "new", clBtnText, 16},
      {SP_ComputerIcon, "computer", clBtnText, 16},
      {SP_DesktopIcon, "computer", clBtnText, 16},
      {SP_DriveHDIcon, "computer", clBtnText, 16},
      {SP_ArrowBack, "left", clBtnText, 16},
      {SP_ArrowLeft, "left", clBtnText, 16},
      {SP_ArrowForward, "right", clBtnText, 16},
      {SP_ArrowRight, "right", clBtnText, 16},
      {SP_FileDialogToParent, "up", clBtnText, 16},
      {SP_FileDialogNewFolder, "newfolder", clBtnText, 16},
      {SP_FileDialogListView, "list", clBtnText, 16},
      {SP_FileDialogDetailedView, "table", clBtnText, 16},
      {SP_LineEditClearButton, "close", clBtnText, 16},
  };
  for (const Picture& own : kPictures) {
    if (own.picture == picture) return ToQIcon(NamedGlyph(own.glyph, own.size, own.color));
  }
  return QProxyStyle::standardIcon(picture, option, widget);
}

int Style::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                     QStyleHintReturn* data) const {
  switch (hint) {
    case SH_ComboBox_Popup: return 0;  // lists open below their box, with a scroll bar
    case SH_DialogButtonBox_ButtonsHaveIcons: return 0;
    default: return QProxyStyle::styleHint(hint, option, widget, data);
  }
}

void Style::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                               const QWidget* widget) const {
  if (const auto* combo = qstyleoption_cast<const QStyleOptionComboBox*>(option); combo && control == CC_ComboBox)
    return DrawComboBox(*combo, *painter, *this, widget);
  if (const auto* spin = qstyleoption_cast<const QStyleOptionSpinBox*>(option); spin && control == CC_SpinBox)
    return DrawSpinBox(*spin, *painter, *this, widget);
  if (control == CC_Slider && (option->state & State_HasFocus)) DrawFocusOutline(*option, *painter);
  const auto* bar = qstyleoption_cast<const QStyleOptionSlider*>(option);
  if (control != CC_ScrollBar || !bar) return QProxyStyle::drawComplexControl(control, option, painter, widget);

  const PainterState saved(*painter);
  const QPalette& palette = bar->palette;
  const bool upright = bar->orientation == Qt::Vertical;
  const auto part = [&](SubControl sub) { return subControlRect(CC_ScrollBar, bar, sub, widget); };
  const auto touched = [&](SubControl sub) {
    return (bar->state & State_Enabled) && (bar->activeSubControls & sub) &&
           (bar->state & (State_MouseOver | State_Sunken));
  };
  painter->fillRect(bar->rect, palette.color(QPalette::Window));
  for (const SubControl arrow : {SC_ScrollBarSubLine, SC_ScrollBarAddLine}) {
    const int turns = arrow == SC_ScrollBarSubLine ? (upright ? 2 : 1) : (upright ? 0 : 3);
    if (touched(arrow)) painter->fillRect(part(arrow), palette.color(QPalette::Midlight));
    DrawChevron(*painter, part(arrow).adjusted(1, 1, -1, -1), turns,
                palette.color(touched(arrow) ? QPalette::Text : QPalette::Dark));
  }
  if (bar->maximum <= bar->minimum) return;
  const QRectF slider = QRectF(part(SC_ScrollBarSlider))
                            .adjusted(upright ? 4 : 1, upright ? 1 : 4, upright ? -4 : -1, upright ? -1 : -4);
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(Qt::NoPen);
  painter->setBrush(palette.color(touched(SC_ScrollBarSlider) ? QPalette::Dark : QPalette::Mid));
  const double radius = std::min(slider.width(), slider.height()) / 2;
  painter->drawRoundedRect(slider, radius, radius);
}

}  // namespace quillbox
