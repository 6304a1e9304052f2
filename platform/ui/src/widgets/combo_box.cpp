#include "platform/ui/list_bars.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// Gives the list to the popup item by item, as it is drawn.
class ItemsModel : public QAbstractListModel {
 public:
  explicit ItemsModel(const TStringList& items) : items_(items) {}
  int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : count_; }
  QVariant data(const QModelIndex& index, int role) const override {
    if (role != Qt::DisplayRole && role != Qt::EditRole) return {};
    return index.row() < items_.GetCount() ? ToQString(items_.Text(index.row())) : QString();
  }
  // Typed letters find an item also where it is set in by blanks, as numbers are.
  QModelIndexList match(const QModelIndex& start, int role, const QVariant& value, int hits,
                        Qt::MatchFlags flags) const override {
    if (!flags.testFlag(Qt::MatchStartsWith)) return QAbstractListModel::match(start, role, value, hits, flags);
    for (int step = 0; step < count_; ++step) {
      const QModelIndex item = index((start.row() + step) % count_);
      if (data(item, role).toString().trimmed().startsWith(value.toString(), Qt::CaseInsensitive)) return {item};
    }
    return {};
  }
  void Refresh() {
    beginResetModel();
    count_ = items_.GetCount();
    endResetModel();
  }

 private:
  const TStringList& items_;
  int count_ = 0;
};

class OwnerDrawnBar : public QScrollBar {
 public:
  OwnerDrawnBar(Qt::Orientation orientation, TCustomComboBox& combo) : QScrollBar(orientation), combo_(&combo) {}

 protected:
  void paintEvent(QPaintEvent* event) override {
    bool drawn = false;
    if (auto* owner = dynamic_cast<TListBarPainter*>(combo_.Get())) {
      QPainter painter(this);
      const auto canvas = MakePainterCanvas(painter, nullptr, 96, 96, false);
      const TListBarPainter::Bar bar{
          {minimum(), maximum() + pageStep(), pageStep(), singleStep(), sliderPosition()},
          orientation() == Qt::Vertical,
          isSliderDown()};
      Guarded([&] { drawn = owner->DrawListBar(*canvas, FromQRect(rect()), bar); });
    }
    if (!drawn) QScrollBar::paintEvent(event);
  }

 private:
  TRef<TCustomComboBox> combo_;
};

// Tells the events of the box what happens over its text, which has the mouse there.
class TextWatcher : public QObject {
 public:
  TextWatcher(TCustomComboBox& combo, QWidget& text) : QObject(&text), combo_(&combo) {}
  bool eventFilter(QObject*, QEvent* event) override {
    const auto* mouse = dynamic_cast<const QMouseEvent*>(event);
    bool drags = false;
    if (mouse && combo_) Guarded([&] { drags = Tell(*mouse); });
    return drags || !combo_;
  }

 private:
  bool Tell(const QMouseEvent& e) {
    const bool left = e.button() == Qt::LeftButton;
    if (e.type() == QEvent::MouseButtonPress && left && combo_->DragMode == dmAutomatic) combo_->BeginDrag(false);
    if (e.type() == QEvent::MouseButtonRelease && left) ControlAccess::DragEnded(true);
    if (e.type() == QEvent::MouseButtonDblClick && left && combo_->OnDblClick) combo_->OnDblClick(combo_.Get());
    if (e.type() != QEvent::MouseMove) return false;
    if (ControlAccess::DragMoved()) return true;
    const TPoint p = combo_->ScreenToClient(FromQPoint(e.globalPosition().toPoint()));
    if (combo_->OnMouseMove) combo_->OnMouseMove(combo_.Get(), ToShiftState(e.modifiers(), e.buttons()), p.x, p.y);
    return false;
  }
  TRef<TCustomComboBox> combo_;
};

}  // namespace

struct TCustomComboBox::State {
  explicit State(TCustomComboBox& combo) : combo(combo), model(*new ItemsModel(combo.items_)) {}
  ~State() { model.deleteLater(); }
  class Box;
  class Delegate;
  Box* Widget() const;
  void Sync();

  TCustomComboBox& combo;
  ItemsModel& model;
  bool stale = true;  // the widget has not seen the items as they are
  std::string text;   // of the edit part
  int chars = 14;
};

class TCustomComboBox::State::Box : public Wrapped<QComboBox> {
 public:
  Box(TCustomComboBox& combo, QWidget* parent) : Wrapped<QComboBox>(combo, parent) {}

  bool DrawItem(QPainter& painter, int index, const QStyleOptionViewItem& option) {
    bool drawn = false;
    if (!control) return drawn;
    const auto canvas = MakePainterCanvas(painter, nullptr, 96, 96, false);
    canvas->Font().Assign(control->Font());
    Guarded([&] {
      const bool selected = option.state & QStyle::State_Selected;
      drawn = combo()->DrawItem(*canvas, index, FromQRect(option.rect), selected);
    });
    return drawn;
  }
  int ItemHeight() const { return control ? combo()->ItemHeight() : 0; }

  int ListExtent() const { return control ? combo()->list_extent_ : 0; }

  bool eventFilter(QObject* part, QEvent* event) override {
    if (dynamic_cast<QKeyEvent*>(event) && PassedKey(*static_cast<QKeyEvent*>(event))) return true;
    TKeyMessage key;
    TMouseMessage mouse;
    TControlEvent seen;
    if (event->type() == QEvent::KeyPress) {
      key.key = ToKeyCode(*static_cast<QKeyEvent*>(event));
      seen = {.kind = EventKind::KeyDown, .key = &key};
    } else if (const auto* pointer = dynamic_cast<QMouseEvent*>(event)) {
      mouse.x = pointer->position().toPoint().x();
      mouse.y = pointer->position().toPoint().y();
      mouse.shift = ToShiftState(pointer->modifiers(), pointer->buttons());
      seen = {.kind = pointer->isBeginEvent() ? EventKind::MouseDown
                      : pointer->isEndEvent() ? EventKind::MouseUp
                                              : EventKind::MouseMove,
              .mouse = &mouse};
    } else {
      return false;
    }
    if (control) Guarded([&] { combo()->ListEvent(seen); });
    return seen.handled;
  }

  void showPopup() override {
    if (!control) return;
    Guarded([this] { combo()->DropDown(); });
    if (!control) return;
    combo()->state_->Sync();
    setMaxVisibleItems(std::max(1, combo()->GetDropDownCount()));
    view()->setMinimumWidth(std::max(0, combo()->dropped_width_));
    const bool sideways = ListExtent() > 0;
    view()->setHorizontalScrollBarPolicy(sideways ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
    view()->doItemsLayout();
    const QPointer<QLineEdit> edit = lineEdit();
    const int start = edit ? edit->selectionStart() : -1, length = edit ? edit->selectionLength() : 0;
    QComboBox::showPopup();
    if (edit && start >= 0) edit->setSelection(start, length);  // the list took the focus
    known_row_ = view()->currentIndex().row();
  }
  void hidePopup() override {
    const bool open = view()->isVisible();
    QComboBox::hidePopup();
    // The pointer has left the box over its list, which nobody tells the box.
    if (open && !rect().contains(mapFromGlobal(QCursor::pos()))) setAttribute(Qt::WA_UnderMouse, false);
    if (open && control) Guarded([this] { combo()->CloseUp(); });
  }

 protected:
  void paintEvent(QPaintEvent* event) override {
    if (control) combo()->state_->Sync();
    QComboBox::paintEvent(event);
    if (!control) return;
    QPainter painter(this);
    const auto canvas = MakePainterCanvas(painter, nullptr, 96, 96, false);
    canvas->Font().Assign(control->Font());
    Guarded([&] { combo()->PaintWindow(*canvas); });
  }
  void keyPressEvent(QKeyEvent* event) override {
    if (control) combo()->state_->Sync();
    QComboBox::keyPressEvent(event);
  }
  void wheelEvent(QWheelEvent* event) override {
    if (control) combo()->state_->Sync();
    QComboBox::wheelEvent(event);
  }

 private:
  TCustomComboBox* combo() const { return static_cast<TCustomComboBox*>(control); }

  bool PassedKey(QKeyEvent& event) {
    const int key = ToKeyCode(event);
    const bool control_keys = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    const bool sign = !event.text().isEmpty() && event.text()[0].isPrint() && !control_keys;
    const bool writes = sign || key == vkBack || key == vkDelete;
    if (!control || !combo()->PassesListKey(key, writes)) return false;
    if (event.type() == QEvent::ShortcutOverride) {  // or the list would take the key right now
      event.accept();
      return true;
    }
    const QPointer<QComboBox> alive(this);
    const int row = view()->currentIndex().row();
    if (std::exchange(known_row_, row) != row && !writes && key != vkEscape && row >= 0) {
      setCurrentIndex(row);
      Q_EMIT activated(row);
    }
    if (alive) QCoreApplication::sendEvent(isEditable() ? static_cast<QWidget*>(lineEdit()) : this, &event);
    return true;
  }

  int known_row_ = -1;  // of the open list: one that the user has left since is her choice
};

class TCustomComboBox::State::Delegate : public QStyledItemDelegate {
 public:
  explicit Delegate(Box& box) : QStyledItemDelegate(&box), box_(box) {}
  void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override {
    if (!box_.DrawItem(*painter, index.row(), option)) QStyledItemDelegate::paint(painter, option, index);
  }
  QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
    const int height = box_.ItemHeight();
    return {std::max(QStyledItemDelegate::sizeHint(option, index).width(), box_.ListExtent()),
            height > 0 ? height : option.fontMetrics.height() + 5};
  }

 private:
  Box& box_;
};

TCustomComboBox::State::Box* TCustomComboBox::State::Widget() const {
  return static_cast<Box*>(ControlAccess::Widget(combo));
}

void TCustomComboBox::State::Sync() {
  Box* box = Widget();
  if (!box || !stale) return;
  stale = false;
  const QSignalBlocker quiet(box);
  model.Refresh();
  box->setCurrentIndex(combo.item_index_);
  if (box->isEditable()) box->lineEdit()->setText(ToQString(text));
}

TCustomComboBox::TCustomComboBox(TComponent* owner, TComboBoxStyle style)
    : TWinControl(owner), state_(std::make_unique<State>(*this)), style_(style), items_(*this) {
  SetTabStop(true);
  SetColor(clWindow);
  control_style_ = csDoubleClicks | csClickFocus;
}

TCustomComboBox::~TCustomComboBox() {
  State::Box* box = state_->Widget();
  if (!box) return;
  box->control = nullptr;  // what it does from here on concerns nobody
  box->blockSignals(true);
  box->setModel(new QStandardItemModel(box));
}

NativeWidget* TCustomComboBox::CreateNative(NativeWidget* parent) {
  auto* box = new State::Box(*this, ToWidget(parent));
  box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
  auto* list = new QListView(box);
  list->setUniformItemSizes(true);  // 200,000 items are not measured one by one
  list->setTextElideMode(Qt::ElideRight);
  if (dynamic_cast<TListBarPainter*>(this)) {
    list->setHorizontalScrollBar(new OwnerDrawnBar(Qt::Horizontal, *this));
    list->setVerticalScrollBar(new OwnerDrawnBar(Qt::Vertical, *this));
  }
  box->setView(list);
  list->installEventFilter(box);
  list->viewport()->installEventFilter(box);
  box->setModel(&state_->model);
  box->setItemDelegate(new State::Delegate(*box));
  box->setEditable(style_ != csDropDownList);
  if (box->isEditable()) {
    box->setCompleter(nullptr);
    box->setInsertPolicy(QComboBox::NoInsert);
    box->lineEdit()->installEventFilter(new TextWatcher(*this, *box->lineEdit()));
    ControlAccess::WatchInner(*this, *box->lineEdit());
  }
  state_->stale = true;
  QObject::connect(box, &QComboBox::activated, box, [this, box](int index) {
    if (box != state_->Widget()) return;  // one that was replaced, and shares the items until it is gone
    item_index_ = index;
    if (index >= 0 && index < items_.GetCount()) state_->text = items_.Text(index);
    const auto life = Life();
    Guarded([&] {
      Click();
      if (!life.expired() && OnSelect) OnSelect(this);
      if (!life.expired()) Change();
    });
  });
  QObject::connect(box, &QComboBox::editTextChanged, box, [this, box](const QString& typed) {
    if (box != state_->Widget()) return;
    const std::string text = FromQString(typed);
    if (text == state_->text) return;
    state_->text = text;
    item_index_ = items_.IndexOf(text);
    Guarded([this] { Change(); });
  });
  return ToNative(box);
}

// ---- The items; the chosen one stays chosen while others come and go ----

void TCustomComboBox::ComboItems::Changed() {
  combo_.ItemsChanged();
  TStringList::Changed();
}

int TCustomComboBox::ComboItems::AddObject(const std::string& text, TObject* object) {
  const int count = GetCount();
  const int index = TStringList::AddObject(text, object);
  if (GetCount() > count && index <= combo_.item_index_) ++combo_.item_index_;
  return index;
}

void TCustomComboBox::ComboItems::Insert(int index, const std::string& text) {
  TStringList::Insert(index, text);
  if (index <= combo_.item_index_) ++combo_.item_index_;
}

void TCustomComboBox::ComboItems::Clear() {
  combo_.item_index_ = -1;
  TStringList::Clear();
}

void TCustomComboBox::ComboItems::Delete(int index) {
  int& chosen = combo_.item_index_;
  TStringList::Delete(index);
  if (index == chosen)
    chosen = -1;
  else if (index < chosen)
    --chosen;
}

void TCustomComboBox::ComboItems::Sort() {
  int& chosen = combo_.item_index_;
  if (chosen < 0) return TStringList::Sort();
  const std::string text = Text(chosen);
  const TObject* object = GetObject(chosen);
  TStringList::Sort();
  for (chosen = 0; Text(chosen) != text || GetObject(chosen) != object;) ++chosen;
}

void TCustomComboBox::ItemsChanged() {
  if (item_index_ >= items_.GetCount()) item_index_ = -1;
  if (std::exchange(state_->stale, true)) return;
  if (State::Box* box = state_->Widget()) box->update();
}

int TCustomComboBox::GetItemIndex() const { return item_index_; }

void TCustomComboBox::SetItemIndex(int index) {
  if (index < 0 || index >= items_.GetCount()) index = -1;
  item_index_ = index;
  state_->text = index >= 0 ? items_.Text(index) : std::string();
  state_->stale = true;
  if (State::Box* box = state_->Widget()) box->update();
}

std::string TCustomComboBox::GetText() const {
  if (style_ == csDropDownList) return item_index_ >= 0 ? items_.Text(item_index_) : std::string();
  return state_->text;
}

void TCustomComboBox::SetText(const std::string& text) {
  const int index = items_.IndexOf(text);
  if (style_ == csDropDownList) return SetItemIndex(index);
  state_->text = text;
  item_index_ = index;
  state_->stale = true;
  if (State::Box* box = state_->Widget()) box->update();
}

void TCustomComboBox::SetStyle(TComboBoxStyle style) {
  if (style == style_) return;
  state_->text = GetText();
  style_ = style;
  RecreateWnd();
}

void TCustomComboBox::SetWidthInChars(int chars) {
  state_->chars = chars;
  SizeChangedByContent();
}

TSize TCustomComboBox::PreferredSize() {
  return {state_->chars * Font().Metrics().average_width + 32, ControlHeight(Font())};
}

bool TCustomComboBox::GetDroppedDown() const {
  const State::Box* box = state_->Widget();
  return box && box->view()->isVisible();
}

void TCustomComboBox::SetDroppedDown(bool open) {
  HandleNeeded();
  if (open)
    state_->Widget()->showPopup();
  else
    state_->Widget()->hidePopup();
}

int TCustomComboBox::GetSelStart() const {
  const State::Box* box = state_->Widget();
  if (!box || !box->isEditable()) return 0;
  const QLineEdit* line = box->lineEdit();
  return line->hasSelectedText() ? line->selectionStart() : line->cursorPosition();
}

int TCustomComboBox::GetSelLength() const {
  const State::Box* box = state_->Widget();
  return box && box->isEditable() ? box->lineEdit()->selectionLength() : 0;
}

void TCustomComboBox::Select(int start, int length) {
  state_->Sync();
  if (State::Box* box = state_->Widget(); box && box->isEditable()) box->lineEdit()->setSelection(start, length);
}

void TCustomComboBox::Change() {
  if (OnChange) OnChange(this);
}
void TCustomComboBox::DropDown() {
  if (OnDropDown) OnDropDown(this);
}
void TCustomComboBox::CloseUp() {
  if (OnCloseUp) OnCloseUp(this);
}

}  // namespace quillbox
