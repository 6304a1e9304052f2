#include "platform/base/ansi.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/src/widgets/edit_menu.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// ---- What edits and memos have in common ----

TCustomEdit::TCustomEdit(TComponent* owner) : TWinControl(owner) {
  SetTabStop(true);
  SetColor(clWindow);
  control_style_ |= csClickFocus;
}

void TCustomEdit::Change() {
  if (OnChange) OnChange(this);
}

void TCustomEdit::CopyToClipboard() {
  if (GetSelLength() > 0) Clipboard().SetText(GetSelText());
}

void TCustomEdit::CutToClipboard() {
  if (GetReadOnly() || GetSelLength() == 0) return;
  CopyToClipboard();
  SetSelText("");
}

void TCustomEdit::PasteFromClipboard() {
  if (!GetReadOnly() && Clipboard().HasText()) SetSelText(Clipboard().GetText());
}

void TCustomEdit::WMClear() {
  if (!GetReadOnly() && GetSelLength() > 0) SetSelText("");
}

bool EditKey(TCustomEdit& edit, const QKeyEvent& event) {
  if (event.matches(QKeySequence::Copy))
    edit.CopyToClipboard();
  else if (event.matches(QKeySequence::Cut))
    edit.CutToClipboard();
  else if (event.matches(QKeySequence::Paste))
    edit.PasteFromClipboard();
  else
    return false;
  return true;
}

void ShowEditMenu(TCustomEdit& edit, QPoint screen) {
  const bool writable = !edit.GetReadOnly(), selected = edit.GetSelLength() > 0;
  QMenu menu;
  const auto add = [&](const char* text, bool enabled, auto call) {
    QAction* action = menu.addAction(QString::fromLatin1(text));
    action->setEnabled(enabled);
    QObject::connect(action, &QAction::triggered, [&edit, call, life = edit.Life()] {
      if (!life.expired()) Guarded([&] { call(edit); });
    });
  };
  add("&Undo", writable, [](TCustomEdit& e) { e.Undo(); });
  menu.addSeparator();
  add("Cu&t", writable && selected, [](TCustomEdit& e) { e.CutToClipboard(); });
  add("&Copy", selected, [](TCustomEdit& e) { e.CopyToClipboard(); });
  add("&Paste", writable && Clipboard().HasText(), [](TCustomEdit& e) { e.PasteFromClipboard(); });
  add("&Delete", writable && selected, [](TCustomEdit& e) { e.SetSelText(""); });
  menu.addSeparator();
  add("Select &all", true, [](TCustomEdit& e) { e.SelectAll(); });
  menu.exec(screen);
}

// ---- One line ----

struct TEdit::State {
  std::string text;
  int sel_start = 0, sel_length = 0;  // until there is a widget
  bool read_only = false;
  int max_length = 0;
  TEditCharCase char_case = ecNormal;
  char password = 0;
  TAlignment alignment = taLeftJustify;
  std::string placeholder;
  int chars = 12;
  TBorderStyle border = bsSingle;
  int margin = 0;

  std::string Cased(const std::string& s) const {
    return char_case == ecUpperCase ? AnsiUpperCase(s) : char_case == ecLowerCase ? AnsiLowerCase(s) : s;
  }
};

namespace {

constexpr int kNoLimit = std::numeric_limits<int>::max();  // the toolkit's own would cut a pasted list

class EditWidget : public Wrapped<QLineEdit> {
 public:
  using Wrapped<QLineEdit>::Wrapped;
  void NativeContextMenu(QPoint screen) override { ShowEditMenu(*static_cast<TEdit*>(control), screen); }

 protected:
  void keyPressEvent(QKeyEvent* event) override {
    if (!control || echoMode() != QLineEdit::Normal || !EditKey(*static_cast<TEdit*>(control), *event))
      QLineEdit::keyPressEvent(event);
  }
};

EditWidget* WidgetOf(const TEdit& edit) { return static_cast<EditWidget*>(ControlAccess::Widget(edit)); }

Qt::Alignment ToQt(TAlignment alignment) {
  return Qt::AlignVCenter | (alignment == taCenter         ? Qt::AlignHCenter
                             : alignment == taRightJustify ? Qt::AlignRight
                                                           : Qt::AlignLeft);
}

}  // namespace

TEdit::TEdit(TComponent* owner, const std::string& text) : TCustomEdit(owner), state_(std::make_unique<State>()) {
  state_->text = text;
}

TEdit::~TEdit() = default;

NativeWidget* TEdit::CreateNative(NativeWidget* parent) {
  auto* widget = new EditWidget(*this, ToWidget(parent));
  const State& s = *state_;
  widget->setText(ToQString(s.text));
  widget->setReadOnly(s.read_only);
  widget->setMaxLength(s.max_length > 0 ? s.max_length : kNoLimit);
  widget->setEchoMode(s.password ? QLineEdit::Password : QLineEdit::Normal);
  widget->setAlignment(ToQt(s.alignment));
  widget->setPlaceholderText(ToQString(s.placeholder));
  widget->setFrame(s.border == bsSingle);
  widget->setTextMargins(0, 0, s.margin, 0);
  if (s.sel_length > 0)
    widget->setSelection(s.sel_start, s.sel_length);
  else
    widget->setCursorPosition(s.sel_start);
  QObject::connect(widget, &QLineEdit::textChanged, widget, [this, widget](const QString& typed) {
    // What the code page lacks and the wrong letter case are put right in view.
    const std::string text = state_->Cased(FromQString(typed));
    if (const QString shown = ToQString(text); shown != typed) {
      const QSignalBlocker quiet(widget);
      const int cursor = widget->cursorPosition();
      widget->selectAll();
      widget->insert(shown);
      widget->setCursorPosition(cursor);
    }
    if (text == state_->text) return;
    state_->text = text;
    Guarded([this] { Change(); });
  });
  return ToNative(widget);
}

std::string TEdit::GetText() const { return state_->text; }

void TEdit::SetText(const std::string& value) {
  const std::string text = state_->Cased(value);
  if (text == state_->text) return;
  state_->text = text;
  state_->sel_start = state_->sel_length = 0;
  if (HandleAllocated()) {
    const QSignalBlocker quiet(WidgetOf(*this));
    WidgetOf(*this)->setText(ToQString(text));
    WidgetOf(*this)->setCursorPosition(0);
  }
  const auto life = Life();
  if (!Loading()) Change();
  if (!life.expired()) CMTextChanged();
}

int TEdit::GetSelStart() const {
  if (!HandleAllocated()) return state_->sel_start;
  const QLineEdit* widget = WidgetOf(*this);
  return widget->hasSelectedText() ? widget->selectionStart() : widget->cursorPosition();
}

int TEdit::GetSelLength() const {
  return HandleAllocated() ? WidgetOf(*this)->selectionLength() : state_->sel_length;
}

void TEdit::Select(int start, int length) {
  const int size = static_cast<int>(state_->text.size());
  start = std::clamp(start, 0, size);
  length = std::clamp(length, 0, size - start);
  state_->sel_start = start;
  state_->sel_length = length;
  if (!HandleAllocated()) return;
  if (length > 0)
    WidgetOf(*this)->setSelection(start, length);
  else {
    WidgetOf(*this)->deselect();
    WidgetOf(*this)->setCursorPosition(start);
  }
}

std::string TEdit::GetSelText() const { return state_->text.substr(GetSelStart(), GetSelLength()); }

void TEdit::SetSelText(const std::string& text) {
  if (HandleAllocated()) {
    WidgetOf(*this)->insert(ToQString(text));
    return;
  }
  std::string whole = state_->text;
  const int start = state_->sel_start;
  whole.replace(start, state_->sel_length, text);
  SetText(whole);
  Select(start + static_cast<int>(text.size()), 0);
}

void TEdit::SelectAll() { Select(0, static_cast<int>(state_->text.size())); }

void TEdit::Undo() {
  if (HandleAllocated()) WidgetOf(*this)->undo();
}

bool TEdit::GetReadOnly() const { return state_->read_only; }

void TEdit::SetReadOnly(bool on) {
  state_->read_only = on;
  if (HandleAllocated()) WidgetOf(*this)->setReadOnly(on);
}

void TEdit::SetMaxLength(int length) {
  state_->max_length = length;
  if (HandleAllocated()) WidgetOf(*this)->setMaxLength(length > 0 ? length : kNoLimit);
}

// Measured from the caret: the toolkit does not tell how far the text has scrolled.
TPoint TEdit::PointOfPlace(int place) {
  HandleNeeded();
  const QLineEdit& widget = *WidgetOf(*this);
  const QFontMetrics metrics = widget.fontMetrics();
  const auto offset = [&](int count) {
    return metrics.horizontalAdvance(widget.displayText(), std::max(0, count));
  };
  const QRect caret = widget.inputMethodQuery(Qt::ImCursorRectangle).toRect();
  return {caret.center().x() + 1 + offset(place) - offset(widget.cursorPosition()),
          (GetHeight() - metrics.height()) / 2};
}

int TEdit::PlaceAt(TPoint point) {
  HandleNeeded();
  return WidgetOf(*this)->cursorPositionAt(ToQPoint(point));
}

void TEdit::SetCharCase(TEditCharCase char_case) {
  state_->char_case = char_case;
  SetText(state_->text);
}

void TEdit::SetPasswordChar(char c) {
  state_->password = c;
  if (HandleAllocated()) WidgetOf(*this)->setEchoMode(c ? QLineEdit::Password : QLineEdit::Normal);
}

void TEdit::SetAlignment(TAlignment alignment) {
  state_->alignment = alignment;
  if (HandleAllocated()) WidgetOf(*this)->setAlignment(ToQt(alignment));
}

void TEdit::SetPlaceholder(const std::string& text) {
  state_->placeholder = text;
  if (HandleAllocated()) WidgetOf(*this)->setPlaceholderText(ToQString(text));
}

void TEdit::SetWidthInChars(int chars) {
  state_->chars = chars;
  SizeChangedByContent();
}

void TEdit::SetBorderStyle(TBorderStyle style) {
  state_->border = style;
  if (HandleAllocated()) WidgetOf(*this)->setFrame(style == bsSingle);
}

void TEdit::SetTextMargin(int right) {
  state_->margin = right;
  if (HandleAllocated()) WidgetOf(*this)->setTextMargins(0, 0, right, 0);
}

TSize TEdit::PreferredSize() {
  return {state_->chars * Font().Metrics().average_width + 14, ControlHeight(Font())};
}

}  // namespace quillbox
