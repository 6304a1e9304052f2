#include "platform/base/ansi.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/widgets/edit_menu.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

QString Unfolded(std::string_view text) {
  QString s = ToQString(text);
  s.replace(QStringLiteral("\r\n"), QStringLiteral("\n"));
  s.replace(QLatin1Char('\r'), QLatin1Char('\n'));
  return s;
}

class MemoWidget : public Wrapped<QPlainTextEdit> {
 public:
  using Wrapped<QPlainTextEdit>::Wrapped;
  void NativeContextMenu(QPoint screen) override { ShowEditMenu(*memo(), screen); }

 protected:
  // The mouse belongs to the inner widget.
  bool viewportEvent(QEvent* event) override {
    return ControlAccess::Dispatch(*this, *viewport(), *event,
                                   [this](QEvent& e) { return QPlainTextEdit::viewportEvent(&e); });
  }
  // Text of no width is not wrapped and needs no scroll bar; laid out anew, it would hide and show the bar forever.
  void resizeEvent(QResizeEvent* event) override {
    const int width = event->size().width();
    QResizeEvent same_width(event->size(), {width, event->oldSize().height()});
    QPlainTextEdit::resizeEvent(width <= 0 ? &same_width : event);
  }
  void keyPressEvent(QKeyEvent* event) override {
    if (!control || !EditKey(*memo(), *event)) QPlainTextEdit::keyPressEvent(event);
  }

 private:
  TMemo* memo() const { return static_cast<TMemo*>(control); }
};

MemoWidget* WidgetOf(const TMemo& memo) { return static_cast<MemoWidget*>(ControlAccess::Widget(memo)); }

}  // namespace

// The text lives in a document that exists without a window. Places count bytes with
// CR LF as two, as in GetText().
struct TMemo::State {
  explicit State(TMemo& memo) : memo(memo), document(*new QTextDocument), lines(*this) {
    document.setDocumentLayout(new QPlainTextDocumentLayout(&document));
    QObject::connect(&document, &QTextDocument::contentsChange, &watcher, [this] { text_known = false; });
  }
  ~State() {
    // A handler may end the memo while the document still reports the change.
    if (QWidget* widget = WidgetOf(memo))
      document.setParent(widget);
    else
      document.deleteLater();
  }

  const std::string& Text() {
    if (!text_known) {
      text = FromQString(document.toPlainText());
      std::string folded;
      folded.reserve(text.size() + document.blockCount());
      for (const char c : text) {
        if (c == '\n') folded += '\r';
        folded += c;
      }
      text = std::move(folded);
      text_known = true;
    }
    return text;
  }

  int ToPlace(int in_document) const { return in_document + document.findBlock(in_document).blockNumber(); }

  int ToDocument(int place) const {
    int low = 0, high = document.blockCount() - 1;  // the last block that starts at or before `place`
    while (low < high) {
      const int middle = (low + high + 1) / 2;
      if (document.findBlockByNumber(middle).position() + middle <= place)
        low = middle;
      else
        high = middle - 1;
    }
    const QTextBlock block = document.findBlockByNumber(low);
    const int inside = std::max(0, place - low - block.position());
    return block.position() + std::min(inside, block.length() - 1);
  }

  QTextCursor Cursor() const { return WidgetOf(memo) ? WidgetOf(memo)->textCursor() : cursor; }
  void SetCursor(const QTextCursor& to) {
    cursor = to;
    if (WidgetOf(memo)) WidgetOf(memo)->setTextCursor(to);
  }

  void Replace(int from, int to, const QString& with) {  // places in the document
    QTextCursor c(&document);
    c.setPosition(from);
    c.setPosition(to, QTextCursor::KeepAnchor);
    ++quiet;
    c.insertText(with);
    --quiet;
    text_known = false;
    if (quiet == 0) memo.Change();
  }

  // The lines as a list; an empty memo has none.
  class Lines : public TStrings {
   public:
    explicit Lines(State& state) : s(state) {}
    int GetCount() const override { return s.document.isEmpty() ? 0 : s.document.blockCount(); }
    std::string Get(int index) const override { return FromQString(Block(index).text()); }
    void Put(int index, const std::string& text) override {
      const QTextBlock b = Block(index);
      s.Replace(b.position(), b.position() + b.length() - 1, Unfolded(text));
    }
    int Add(const std::string& text) override {
      Insert(GetCount(), text);
      return GetCount() - 1;
    }
    void Insert(int index, const std::string& text) override {
      const int count = GetCount();
      if (index < 0 || index > count) IndexError(index);
      const QString line = Unfolded(text);
      const int end = s.document.characterCount() - 1;
      if (count == 0)
        s.Replace(0, end, line.isEmpty() ? QStringLiteral("\n") : line);
      else if (index == count)
        s.Replace(end, end, QLatin1Char('\n') + line);
      else
        s.Replace(Block(index).position(), Block(index).position(), line + QLatin1Char('\n'));
    }
    void Delete(int index) override {
      const QTextBlock b = Block(index);
      const int begin = b.position(), end = b.position() + b.length();
      const int last = s.document.characterCount() - 1;
      if (end <= last)
        s.Replace(begin, end, QString());
      else
        s.Replace(std::max(0, begin - 1), last, QString());
    }
    void Clear() override { s.memo.SetText(""); }
    std::string GetTextStr() const override { return s.Text(); }
    void SetTextStr(std::string_view text) override { s.memo.SetText(std::string(text)); }

   protected:
    void SetUpdateState(bool updating) override {
      if (updating) {
        ++s.quiet;
        s.before_update = s.Text();
        s.document.setUndoRedoEnabled(false);
        if (QWidget* widget = WidgetOf(s.memo)) widget->setUpdatesEnabled(false);
        return;
      }
      --s.quiet;
      s.document.setUndoRedoEnabled(true);
      if (QWidget* widget = WidgetOf(s.memo)) widget->setUpdatesEnabled(true);
      if (s.before_update != s.Text()) s.memo.Change();
    }

   private:
    QTextBlock Block(int index) const {
      if (index < 0 || index >= GetCount()) IndexError(index);
      return s.document.findBlockByNumber(index);
    }
    State& s;
  };

  TMemo& memo;
  QTextDocument& document;
  QObject watcher;  // ends the connections
  QTextCursor cursor{&document};
  std::string text;
  bool text_known = true;
  int quiet = 0;
  std::string before_update;
  Lines lines;
  bool read_only = false;
  bool word_wrap = true;
  int max_length = 0;
};

TMemo::TMemo(TComponent* owner) : TCustomEdit(owner), state_(std::make_unique<State>(*this)) {
  control_style_ |= csGrows;
}

TMemo::~TMemo() = default;

NativeWidget* TMemo::CreateNative(NativeWidget* parent) {
  auto* widget = new MemoWidget(*this, ToWidget(parent));
  widget->setDocument(&state_->document);
  widget->setReadOnly(state_->read_only);
  widget->setLineWrapMode(state_->word_wrap ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
  widget->setTextCursor(state_->cursor);
  QObject::connect(widget, &QPlainTextEdit::textChanged, &state_->watcher, [this] {
    if (state_->quiet == 0) Guarded([this] { Change(); });
  });
  return ToNative(widget);
}

TStrings& TMemo::Lines() { return state_->lines; }

std::string TMemo::GetText() const { return state_->Text(); }

void TMemo::SetText(const std::string& text) {
  const QString value = Unfolded(text);
  if (value == state_->document.toPlainText()) return;
  ++state_->quiet;
  state_->document.setPlainText(value);
  --state_->quiet;
  state_->text_known = false;
  state_->SetCursor(QTextCursor(&state_->document));
  if (state_->quiet == 0 && !Loading()) Change();
}

int TMemo::GetSelStart() const { return state_->ToPlace(state_->Cursor().selectionStart()); }

int TMemo::GetSelLength() const {
  const QTextCursor c = state_->Cursor();
  return state_->ToPlace(c.selectionEnd()) - state_->ToPlace(c.selectionStart());
}

void TMemo::Select(int start, int length) {
  QTextCursor c(&state_->document);
  c.setPosition(state_->ToDocument(start));
  if (length > 0) c.setPosition(state_->ToDocument(start + length), QTextCursor::KeepAnchor);
  state_->SetCursor(c);
}

std::string TMemo::GetSelText() const { return state_->Text().substr(GetSelStart(), GetSelLength()); }

void TMemo::SetSelText(const std::string& text) {
  QTextCursor c = state_->Cursor();
  ++state_->quiet;
  c.insertText(Unfolded(text));
  state_->SetCursor(c);
  --state_->quiet;
  Change();
}

void TMemo::SelectAll() {
  QTextCursor c(&state_->document);
  c.select(QTextCursor::Document);
  state_->SetCursor(c);
}

void TMemo::Undo() { state_->document.undo(); }

bool TMemo::GetReadOnly() const { return state_->read_only; }

void TMemo::SetReadOnly(bool on) {
  state_->read_only = on;
  if (HandleAllocated()) WidgetOf(*this)->setReadOnly(on);
}

void TMemo::SetMaxLength(int length) { state_->max_length = length; }

int TMemo::LineCount() const { return state_->document.blockCount(); }
std::string TMemo::LineText(int line) const { return FromQString(state_->document.findBlockByNumber(line).text()); }

int TMemo::LineStart(int line) const {
  if (line < 0 || line >= LineCount()) return -1;
  return state_->ToPlace(state_->document.findBlockByNumber(line).position());
}

int TMemo::LineFromPlace(int place) const {
  return state_->document.findBlock(state_->ToDocument(place)).blockNumber();
}

// The scroll bar counts the lines as they are wrapped.
int TMemo::FirstVisibleLine() const {
  if (!HandleAllocated()) return 0;
  return std::max(
      0, state_->document.findBlockByLineNumber(WidgetOf(*this)->verticalScrollBar()->value()).blockNumber());
}

void TMemo::ScrollLines(int lines) {
  if (!HandleAllocated()) return;
  const auto line = std::clamp<std::int64_t>(std::int64_t{FirstVisibleLine()} + lines, 0, LineCount() - 1);
  WidgetOf(*this)->verticalScrollBar()->setValue(
      state_->document.findBlockByNumber(static_cast<int>(line)).firstLineNumber());
}

void TMemo::ScrollCaretIntoView() {
  if (HandleAllocated()) WidgetOf(*this)->ensureCursorVisible();
}

TPoint TMemo::PointOfPlace(int place) {
  HandleNeeded();
  QTextCursor cursor(&state_->document);
  cursor.setPosition(state_->ToDocument(place));
  return FromQPoint(WidgetOf(*this)->cursorRect(cursor).topLeft() + WidgetOf(*this)->viewport()->pos());
}

int TMemo::PlaceAt(TPoint point) {
  HandleNeeded();
  const MemoWidget& widget = *WidgetOf(*this);
  return state_->ToPlace(widget.cursorForPosition(ToQPoint(point) - widget.viewport()->pos()).position());
}

void TMemo::KeyPress(char& key) {
  const auto life = Life();
  TCustomEdit::KeyPress(key);
  if (life.expired() || state_->max_length <= 0 || static_cast<unsigned char>(key) < 32) return;
  if (static_cast<int>(state_->Text().size()) - GetSelLength() >= state_->max_length) key = 0;
}

void TMemo::SetWordWrap(bool on) {
  state_->word_wrap = on;
  if (HandleAllocated())
    WidgetOf(*this)->setLineWrapMode(on ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
}

TSize TMemo::PreferredSize() { return {40 * Font().Metrics().average_width, 5 * Font().Metrics().height + 10}; }

bool TMemo::CMWantSpecialKey(int key) { return key == vkReturn && !state_->read_only; }

}  // namespace quillbox
