#include "platform/ui/in_cells.h"

#include "platform/ui/src/core/host_widget.h"

namespace quillbox {
namespace {

template <class Widget>
Widget& WindowOf(TWinControl& control) {
  control.HandleNeeded();
  return *static_cast<Widget*>(ControlAccess::Widget(control));
}

}  // namespace

void SetFrameColor(TCustomControl& control, TColor color) {
  WindowOf<CustomHost>(control).SetFrameColor(color == clNone ? QColor() : ToQColor(color));
}

void FitIntoCell(TMemo& memo, TAlignment alignment) {
  auto& widget = WindowOf<QPlainTextEdit>(memo);
  widget.setFrameShape(QFrame::NoFrame);
  widget.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  widget.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  widget.document()->setDocumentMargin(2);
  QTextOption option = widget.document()->defaultTextOption();
  option.setAlignment(alignment == taRightJustify ? Qt::AlignRight
                      : alignment == taCenter     ? Qt::AlignHCenter
                                                  : Qt::AlignLeft);
  widget.document()->setDefaultTextOption(option);
}

void FitIntoCell(TDateTimePicker& picker, PickerButton button) {
  auto& widget = WindowOf<QDateTimeEdit>(picker);
  widget.setFrame(false);
  widget.setCalendarPopup(button == PickerButton::Calendar);
}

void LeaveRoomAtLeft(TDateTimePicker& picker, int pixels) {
  WindowOf<QDateTimeEdit>(picker).findChild<QLineEdit*>()->setTextMargins(pixels, 0, 0, 0);
}

bool CalendarIsOpen(const TDateTimePicker& picker) {
  const QWidget* popup = QApplication::activePopupWidget();
  return popup && popup->parentWidget() == ControlAccess::Widget(picker);
}

int PlaceInEditPart(TCustomComboBox& combo, TPoint point) {
  QLineEdit* line = WindowOf<QComboBox>(combo).lineEdit();
  return line ? line->cursorPositionAt(ToQPoint(point) - line->pos()) : 0;
}

}  // namespace quillbox
