#include <cmath>

#include "platform/base/numbers.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

QDateTime ToQt(TDateTime value) {
  int year, month, day, hour, minute, second, ms;
  DecodeDate(value, year, month, day);
  DecodeTime(value, hour, minute, second, ms);
  return {QDate(year, month, day), QTime(hour, minute, second, ms)};
}

TDateTime FromQt(const QDateTime& value) {
  const QDate d = value.date();
  const QTime t = value.time();
  return EncodeDate(d.year(), d.month(), d.day()) + EncodeTime(t.hour(), t.minute(), t.second(), t.msec());
}

// The user's short date, in the toolkit's letters.
QString DateFormat() {
  QString format;
  for (const char c : Formats().short_date_format) {
    if (c == '/')
      format += QLatin1Char(Formats().date_separator);
    else if (c == 'm' || c == 'M')
      format += QLatin1Char('M');
    else
      format += QChar::fromLatin1(c).toLower();
  }
  return format;
}

class PickerWidget : public Wrapped<QDateTimeEdit> {
 public:
  using Wrapped<QDateTimeEdit>::Wrapped;
  QLineEdit* Line() const { return lineEdit(); }
};

}  // namespace

TDateTimePicker::TDateTimePicker(TComponent* owner, TDateTimeKind kind)
    : TWinControl(owner), kind_(kind), value_(kind == dtkDate ? Date() : Time()) {
  SetTabStop(true);
  SetColor(clWindow);
  control_style_ |= csClickFocus;
}

NativeWidget* TDateTimePicker::CreateNative(NativeWidget* parent) {
  auto* picker = new PickerWidget(*this, ToWidget(parent));
  if (kind_ == dtkDate) {
    picker->setDisplayFormat(DateFormat());
    picker->setCalendarPopup(true);
  } else {
    picker->setDisplayFormat(QStringLiteral("HH:mm:ss"));
  }
  picker->setDateTime(ToQt(value_));
  ControlAccess::WatchInner(*this, *picker->Line());
  QObject::connect(picker, &QDateTimeEdit::dateTimeChanged, picker, [this](const QDateTime& shown) {
    const TDateTime value = FromQt(shown);
    if (value == value_) return;
    value_ = value;
    Guarded([this] {
      if (OnChange) OnChange(this);
    });
  });
  return ToNative(picker);
}

void TDateTimePicker::SetDateTime(TDateTime value) {
  value_ = value;
  if (!HandleAllocated()) return;
  auto* picker = static_cast<QDateTimeEdit*>(ToWidget(Native()));
  const QSignalBlocker quiet(picker);
  picker->setDateTime(ToQt(value));
}

TSize TDateTimePicker::PreferredSize() {
  return {Font().Metrics().Width(kind_ == dtkDate ? "00/00/0000" : "00:00:00") + 44, ControlHeight(Font())};
}

}  // namespace quillbox
