#include "platform/base/properties.h"
#include "platform/ui/captions.h"
#include "platform/ui/forms.h"
#include "platform/ui/src/core/host_widget.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// Accelerators are found through the form, so the toolkit must not watch for them too.
void SetCaptionOf(QAbstractButton& button, const std::string& caption) {
  button.setText(ToQString(caption));
  button.setShortcut(QKeySequence());
}

// Null without a window, and for a button that draws itself.
QPushButton* PushButtonOf(const TButton& button) { return qobject_cast<QPushButton*>(ToWidget(button.Native())); }

int CaptionWidth(const TControl& control) {
  return control.Font().Metrics().Width(WithoutAccelerator(control.GetText()));
}

}  // namespace

// ---- Push button ----

const ClassInfo& TButton::Info() {
  static const ClassInfo info = ClassTable<TButton>("TButton", TWinControl::Info())
                                    .Property("Default", &TButton::GetDefault, &TButton::SetDefault, false);
  return info;
}
const ClassInfo& TButton::Class() const { return Info(); }

TButton::TButton(TComponent* owner, const std::string& caption) : TWinControl(owner) {
  text_ = caption;
  control_style_ = csDoubleClicks;
  SetTabStop(true);
}

NativeWidget* TButton::CreateNative(NativeWidget* parent) {
  // PaintWindow draws over the button.
  class Button : public Wrapped<QPushButton> {
   public:
    using Wrapped::Wrapped;

   protected:
    void paintEvent(QPaintEvent* event) override {
      QPushButton::paintEvent(event);
      if (!control) return;
      QPainter painter(this);
      const auto canvas = MakePainterCanvas(painter, nullptr, 96, 96, false);
      Guarded([&] { static_cast<TButton*>(control)->PaintWindow(*canvas); });
    }
  };
  auto* button = new Button(*this, ToWidget(parent));
  button->setAutoDefault(false);
  button->setDefault(active_);
  if (!glyph_.Empty()) button->setIcon(ToQIcon(glyph_));
  SetCaptionOf(*button, text_);
  QObject::connect(button, &QPushButton::clicked, button, [button] {
    Guarded([button] {
      if (button->control) button->control->Click();
    });
  });
  return ToNative(button);
}

void TButton::CMTextChanged() {
  if (QPushButton* button = PushButtonOf(*this)) SetCaptionOf(*button, text_);
  TWinControl::CMTextChanged();
}

void TButton::SetStepping(bool on) {
  control_style_ = on ? control_style_ & ~csDoubleClicks : control_style_ | csDoubleClicks;
}

void TButton::SetDefault(bool on) {
  default_ = on;
  CMFocusChanged(Screen().ActiveControl());
  Invalidate();
}

void TButton::SetGlyph(const TBitmap& glyph) {
  glyph_ = glyph;
  if (QPushButton* button = PushButtonOf(*this)) button->setIcon(ToQIcon(glyph_));
  SizeChangedByContent();
}

TSize TButton::PreferredSize() {
  const int icon = glyph_.Empty() ? 0 : glyph_.GetWidth() + (text_.empty() ? 0 : 6);
  const int width = CaptionWidth(*this) + icon + 24;
  return {text_.empty() ? width : std::max(width, 76), std::max(ControlHeight(Font()), glyph_.GetHeight() + 8)};
}

void TButton::Click() {
  const auto life = Life();
  TForm* form = ParentForm();
  if (form && ModalResult != mrNone) form->SetModalResult(ModalResult);
  if (!life.expired()) TWinControl::Click();
}

// Enter presses the button that has the focus, or the default one while no button has it.
void TButton::CMFocusChanged(TWinControl* now) {
  active_ = dynamic_cast<TButton*>(now) ? now == this : default_;
  if (QPushButton* button = PushButtonOf(*this)) button->setDefault(active_);
}

bool TButton::CMDialogKey(int key, TShiftState shift) {
  const bool cancels = key == vkEscape && Cancel;
  if (!(cancels || (key == vkReturn && active_)) || !shift.NoKeys() || !CanFocus()) return false;
  Click();
  return true;
}

bool TButton::CMDialogChar(char character) {
  if (!IsAccelerator(character, text_) || !CanFocus()) return false;
  Click();
  return true;
}

NativeWidget* TCustomButton::CreateNative(NativeWidget* parent) {
  return ToNative(new HostWidget(*this, ToWidget(parent), {}, true));
}

TCanvas& TCustomButton::Canvas() { return ControlAccess::CanvasOf(*this); }

// ---- Check box ----

TCheckBox::TCheckBox(TComponent* owner, const std::string& caption) : TWinControl(owner) {
  text_ = caption;
  control_style_ = csDoubleClicks;
  SetTabStop(true);
}

namespace {

Qt::CheckState ToQt(TCheckBoxState state) {
  return state == cbChecked ? Qt::Checked : state == cbGrayed ? Qt::PartiallyChecked : Qt::Unchecked;
}

}  // namespace

NativeWidget* TCheckBox::CreateNative(NativeWidget* parent) {
  // The control decides what a click makes of it, so that AllowGrayed may change at any time.
  struct Box : Wrapped<QCheckBox> {
    using Wrapped<QCheckBox>::Wrapped;
    void nextCheckState() override {
      Guarded([this] {
        if (control) static_cast<TCheckBox*>(control)->Toggle();
      });
    }
  };
  auto* box = new Box(*this, ToWidget(parent));
  SetCaptionOf(*box, text_);
  box->setCheckState(ToQt(state_));
  return ToNative(box);
}

void TCheckBox::CMTextChanged() {
  if (HandleAllocated()) SetCaptionOf(*static_cast<QCheckBox*>(ToWidget(Native())), text_);
  TWinControl::CMTextChanged();
}

void TCheckBox::Toggle() {
  if (state_ == cbUnchecked)
    SetState(AllowGrayed ? cbGrayed : cbChecked);
  else
    SetState(state_ == cbGrayed ? cbChecked : cbUnchecked);
}

void TCheckBox::SetState(TCheckBoxState state) {
  if (state == state_) return;
  state_ = state;
  if (HandleAllocated()) static_cast<QCheckBox*>(ToWidget(Native()))->setCheckState(ToQt(state));
  if (!Loading()) Click();
}

TSize TCheckBox::PreferredSize() {
  return {CaptionWidth(*this) + (text_.empty() ? 16 : 24), std::max(Font().Metrics().height + 4, 18)};
}

bool TCheckBox::CMDialogChar(char character) {
  if (!IsAccelerator(character, text_) || !CanFocus()) return false;
  const auto life = Life();
  SetFocus();
  if (!life.expired() && Focused()) Toggle();
  return true;
}

// ---- Radio button ----

TRadioButton::TRadioButton(TComponent* owner, const std::string& caption) : TWinControl(owner) {
  text_ = caption;
  control_style_ = csDoubleClicks;
  SetTabStop(true);
}

NativeWidget* TRadioButton::CreateNative(NativeWidget* parent) {
  struct Radio : Wrapped<QRadioButton> {
    using Wrapped<QRadioButton>::Wrapped;
    void nextCheckState() override {
      Guarded([this] {
        if (control) static_cast<TRadioButton*>(control)->SetChecked(true);
      });
    }
  };
  auto* radio = new Radio(*this, ToWidget(parent));
  radio->setAutoExclusive(false);  // the control looks after its siblings
  SetCaptionOf(*radio, text_);
  radio->setChecked(checked_);
  return ToNative(radio);
}

void TRadioButton::CMTextChanged() {
  if (HandleAllocated()) SetCaptionOf(*static_cast<QRadioButton*>(ToWidget(Native())), text_);
  TWinControl::CMTextChanged();
}

void TRadioButton::SetChecked(bool on) {
  if (on == checked_) return;
  checked_ = on;
  SetTabStop(on);  // the Tab key goes to the one that is on
  if (HandleAllocated()) static_cast<QRadioButton*>(ToWidget(Native()))->setChecked(on);
  if (!on || !GetParent()) return;
  for (int i = 0; i < GetParent()->ControlCount(); ++i)
    if (auto* other = dynamic_cast<TRadioButton*>(GetParent()->Controls(i)); other && other != this) {
      other->SetChecked(false);
      other->SetTabStop(false);
    }
  if (!Loading()) Click();
}

TSize TRadioButton::PreferredSize() {
  return {CaptionWidth(*this) + (text_.empty() ? 16 : 24), std::max(Font().Metrics().height + 4, 18)};
}

// An arrow key moves the focus and the choice together.
void TRadioButton::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TWinControl::KeyDown(key, shift);
  if (life.expired() || key < vkLeft || key > vkDown || !GetParent()) return;
  std::vector<TRadioButton*> group;
  for (TControl* child : ControlAccess::InOrder(*GetParent()))
    if (auto* radio = dynamic_cast<TRadioButton*>(child); radio && radio->CanFocus()) group.push_back(radio);
  const auto at = std::find(group.begin(), group.end(), this) - group.begin();
  const auto count = static_cast<std::ptrdiff_t>(group.size());
  const bool forward = key == vkRight || key == vkDown;
  key = 0;
  if (count < 2) return;
  TRadioButton* next = group[(at + (forward ? 1 : count - 1)) % count];
  const auto next_life = next->Life();
  next->SetFocus();
  if (!next_life.expired() && next->Focused()) next->SetChecked(true);
}

bool TRadioButton::CMDialogChar(char character) {
  if (!IsAccelerator(character, text_) || !CanFocus()) return false;
  const auto life = Life();
  SetFocus();
  if (!life.expired() && Focused()) SetChecked(true);
  return true;
}

}  // namespace quillbox
