#include "platform/base/numbers.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

class SpinWidget : public Wrapped<QSpinBox> {
 public:
  using Wrapped<QSpinBox>::Wrapped;
  QLineEdit* Line() const { return lineEdit(); }

 protected:
  // Nothing typed counts as the smallest value and may stay so.
  QValidator::State validate(QString& text, int& position) const override {
    return text.isEmpty() ? QValidator::Acceptable : QSpinBox::validate(text, position);
  }
  int valueFromText(const QString& text) const override {
    return text.isEmpty() ? minimum() : QSpinBox::valueFromText(text);
  }
  void stepBy(int steps) override {
    setSingleStep(static_cast<TSpinEdit*>(control)->Increment);
    QSpinBox::stepBy(steps);
  }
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
  widget->setValue(value_);
  ControlAccess::WatchInner(*this, *widget->Line());
  QObject::connect(widget, &QSpinBox::valueChanged, widget, [this](int value) {
    if (value == value_) return;
    value_ = value;
    Guarded([this] {
      if (OnChange) OnChange(this);
    });
  });
  return ToNative(widget);
}

void TSpinEdit::SetValue(int value) {
  if (min_ != max_) value = std::clamp(value, min_, max_);
  if (value == value_) return;
  value_ = value;
  if (HandleAllocated()) static_cast<QSpinBox*>(ToWidget(Native()))->setValue(value);
  if (OnChange && !Loading()) OnChange(this);
}

void TSpinEdit::SetRange(int min, int max) {
  min_ = min;
  max_ = max;
  SetValue(value_);
  if (!HandleAllocated()) return;
  const bool limits = min_ != max_;
  static_cast<QSpinBox*>(ToWidget(Native()))->setRange(limits ? min_ : INT_MIN, limits ? max_ : INT_MAX);
}

std::string TSpinEdit::GetText() const {
  return HandleAllocated() ? FromQString(static_cast<QSpinBox*>(ToWidget(Native()))->text()) : IntToStr(value_);
}

void TSpinEdit::SetText(const std::string& text) { SetValue(static_cast<int>(StrToIntDef(text, min_))); }

TSize TSpinEdit::PreferredSize() {
  const int longest = min_ == max_ ? 6 : static_cast<int>(std::max(IntToStr(min_).size(), IntToStr(max_).size()));
  return {std::max(longest, 3) * Font().Metrics().Width("0") + 38, ControlHeight(Font())};
}

}  // namespace quillbox
