#include "platform/base/numbers.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

class SpinWidget : public Wrapped<QSpinBox> {
 public:
  using Wrapped<QSpinBox>::Wrapped;
  QLineEdit* Line() const { return lineEdit(); }
  mutable bool blank = false;  // it stays so when the focus leaves

 protected:
  // A number is typed anew rather than lengthened. A click places the caret afterwards.
  void focusInEvent(QFocusEvent* event) override {
    QSpinBox::focusInEvent(event);
    if (event->reason() == Qt::OtherFocusReason) selectAll();
  }
  // Nothing typed counts as the smallest value and may stay so.
  QValidator::State validate(QString& text, int& position) const override {
    blank = text.isEmpty();
    return text.isEmpty() ? QValidator::Acceptable : QSpinBox::validate(text, position);
  }
  int valueFromText(const QString& text) const override {
    return text.isEmpty() ? minimum() : QSpinBox::valueFromText(text);
  }
  QString textFromValue(int value) const override { return blank ? QString() : QSpinBox::textFromValue(value); }
  StepEnabled stepEnabled() const override {
    return control && (box().Wrap || blank) ? StepUpEnabled | StepDownEnabled : QSpinBox::stepEnabled();
  }
  void stepBy(int steps) override {
    if (!control) return;
    setSingleStep(box().Increment);
    setWrapping(box().Wrap);
    if (std::exchange(blank, false))
      Line()->setText(textFromValue(value()));
    else
      QSpinBox::stepBy(steps);
  }

 private:
  TSpinEdit& box() const { return *static_cast<TSpinEdit*>(control); }
};

}  // namespace

TSpinEdit::TSpinEdit(TComponent* owner, int min, int max, int value)
    : TWinControl(owner), min_(min), max_(max), value_(value) {
  SetTabStop(true);
  SetColor(clWindow);
  control_style_ |= csClickFocus;
  if (min_ != max_) value_ = std::clamp(value_, min_, max_);
}

NativeWidget* TSpinEdit::CreateNative(NativeWidget* parent) {
  auto* widget = new SpinWidget(*this, ToWidget(parent));
  const bool limits = min_ != max_;
  widget->setRange(limits ? min_ : INT_MIN, limits ? max_ : INT_MAX);
  widget->blank = empty_;
  widget->setValue(value_);
  if (empty_) widget->Line()->clear();
  ControlAccess::WatchInner(*this, *widget->Line());
  const auto changed = [this, widget] {
    if (widget->control && !widget->signalsBlocked()) Guarded([&] { Take(widget->value(), widget->blank); });
  };
  QObject::connect(widget, &QSpinBox::valueChanged, widget, changed);
  QObject::connect(widget->Line(), &QLineEdit::textChanged, widget, changed);
  return ToNative(widget);
}

void TSpinEdit::Take(int value, bool empty) {
  if (empty) value = min_;
  if (value == value_ && empty == empty_) return;
  value_ = value;
  empty_ = empty;
  if (OnChange && !Loading()) OnChange(this);
}

void TSpinEdit::ShowValue(int value, bool empty) {
  if (!HandleAllocated()) return;
  auto* widget = static_cast<SpinWidget*>(ToWidget(Native()));
  const QSignalBlocker quiet(widget);
  widget->blank = empty;
  widget->setValue(value);
}

void TSpinEdit::SetValue(int value) {
  if (min_ != max_) value = std::clamp(value, min_, max_);
  if (value == value_ && !empty_) return;
  ShowValue(value, false);
  Take(value, false);
}

void TSpinEdit::Clear() {
  ShowValue(min_, true);
  Take(min_, true);
}

void TSpinEdit::SetRange(int min, int max) {
  min_ = min;
  max_ = max;
  if (HandleAllocated()) {
    auto* widget = static_cast<QSpinBox*>(ToWidget(Native()));
    const QSignalBlocker quiet(widget);
    const bool limits = min_ != max_;
    widget->setRange(limits ? min_ : INT_MIN, limits ? max_ : INT_MAX);
  }
  empty_ ? Clear() : SetValue(value_);
}

std::string TSpinEdit::GetText() const {
  if (empty_) return {};
  return HandleAllocated() ? FromQString(static_cast<QSpinBox*>(ToWidget(Native()))->text()) : IntToStr(value_);
}

void TSpinEdit::SetText(const std::string& text) {
  text.empty() ? Clear() : SetValue(static_cast<int>(StrToIntDef(text, min_)));
}

TSize TSpinEdit::PreferredSize() {
  const int longest = min_ == max_ ? 6 : static_cast<int>(std::max(IntToStr(min_).size(), IntToStr(max_).size()));
  return {std::max(longest, 3) * Font().Metrics().Width("0") + 38, ControlHeight(Font())};
}

}  // namespace quillbox
