#include "platform/base/numbers.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// Its value() is that from before the typing, which comes back when she leaves no number.
class SpinWidget : public Wrapped<QSpinBox> {
 public:
  SpinWidget(TSpinEdit& box, QWidget* parent) : Wrapped(box, parent) { setKeyboardTracking(false); }
  QLineEdit* Line() const { return lineEdit(); }
  int TypedValue() const { return hasAcceptableInput() ? valueFromText(text()) : value(); }

 protected:
  // Behind a menu or another window the typing waits, and no key is held any more.
  void focusOutEvent(QFocusEvent* event) override {
    const bool waits = event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason;
    if (!waits) return QSpinBox::focusOutEvent(event);
    QKeyEvent release(QEvent::KeyRelease, Qt::Key_unknown, Qt::NoModifier);
    keyReleaseEvent(&release);
    Line()->event(event);
  }
  int valueFromText(const QString& text) const override {
    return text.isEmpty() ? minimum() : QSpinBox::valueFromText(text);
  }
  QValidator::State validate(QString& text, int& position) const override {
    if (text.isEmpty() && control && box().EmptyIsLeast) return QValidator::Acceptable;
    const QValidator::State state = QSpinBox::validate(text, position);
    return state == QValidator::Acceptable && control && !box().Allows(valueFromText(text))
               ? QValidator::Intermediate
               : state;
  }
  StepEnabled stepEnabled() const override {
    if (!control) return StepNone;
    StepEnabled steps;
    if (box().Wrap || box().GetValue() < maximum()) steps |= StepUpEnabled;
    if (box().Wrap || box().GetValue() > minimum()) steps |= StepDownEnabled;
    return steps;
  }
  void stepBy(int steps) override {
    if (!control) return;
    interpretText();  // before the toolkit shows its value again
    setSingleStep(box().Increment);
    setWrapping(box().Wrap);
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
  widget->setValue(value_);
  ControlAccess::WatchInner(*this, *widget->Line());
  const auto changed = [this, widget] {
    if (!widget->control || widget->signalsBlocked()) return;
    Guarded([&] { Allows(widget->TypedValue()) ? Take(widget->TypedValue()) : Show(value_); });
  };
  QObject::connect(widget, &QSpinBox::valueChanged, widget, changed);
  QObject::connect(widget->Line(), &QLineEdit::textChanged, widget, changed);
  return ToNative(widget);
}

void TSpinEdit::Take(int value) {
  if (value == value_) return;
  value_ = value;
  if (OnChange && !Loading()) OnChange(this);
}

void TSpinEdit::SetValue(int value) {
  if (min_ != max_) value = std::clamp(value, min_, max_);
  if (value == value_) return;  // what she is typing stays
  Show(value);
  Take(value);
}

void TSpinEdit::Show(int value) {
  if (!HandleAllocated()) return;
  auto* widget = static_cast<QSpinBox*>(ToWidget(Native()));
  const QSignalBlocker quiet(widget);
  widget->setValue(value);
}

// A number is typed anew rather than lengthened. A click places the caret afterwards.
void TSpinEdit::DoEnter() {
  static_cast<QSpinBox*>(ToWidget(Native()))->selectAll();
  TWinControl::DoEnter();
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
  SetValue(value_);
}

std::string TSpinEdit::GetText() const {
  return HandleAllocated() ? FromQString(static_cast<QSpinBox*>(ToWidget(Native()))->text()) : IntToStr(value_);
}

void TSpinEdit::SetText(const std::string& text) { SetValue(static_cast<int>(StrToIntDef(text, value_))); }

TSize TSpinEdit::PreferredSize() {
  const int longest = min_ == max_ ? 6 : static_cast<int>(std::max(IntToStr(min_).size(), IntToStr(max_).size()));
  return {std::max(longest, 3) * Font().Metrics().Width("0") + 38, ControlHeight(Font())};
}

}  // namespace quillbox
