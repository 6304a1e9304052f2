#include "controls/memo/view/memo_mouse.h"

#include <utility>

#include "controls/memo/editing/text_walks.h"
#include "controls/memo/keyword_memo.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/forms.h"

namespace quillbox::memo {
namespace {

constexpr int kSlack = 3;        // pixels above the window that do not scroll yet
constexpr int kDragReach = 23;   // dragged text that is further out has left the memo
constexpr int kMarginSlack = 2;  // pixels left of the text that still belong to it

// The further out the pointer is, the faster the text scrolls.
int ScrollPause(TPoint beyond) {
  constexpr int kPauses[] = {400, 400, 300, 200, 130, 78, 48, 30, 10};
  const int speed = std::abs(beyond.y != 0 ? beyond.y : beyond.x) / 3;
  return beyond == TPoint{} ? 0 : kPauses[std::min<size_t>(speed, std::size(kPauses) - 1)];
}

}  // namespace

MemoMouse::MemoMouse(TKeywordMemo& memo) : memo_(memo) {}
MemoMouse::~MemoMouse() = default;

// ---- What lies under the pointer ----

int MemoMouse::LineAt(int y) const {
  const int line = memo_.View().TopLine() + memo_.YToLine(std::clamp(y, 0, std::max(0, memo_.ClientHeight() - 1)));
  memo_.Layout().ThroughLine(line);
  return line;
}

int MemoMouse::OffsetAt(TPoint at) const {
  const int line = LineAt(at.y);
  return line < memo_.LineCount() ? memo_.View().PositionAt(at.x, line, false).offset : memo_.TextLength();
}

std::optional<int> MemoMouse::CharacterUnder(TPoint at) const {
  const int number = LineAt(at.y);
  if (number >= memo_.LineCount()) return std::nullopt;
  const PlacedLine line = memo_.View().Placed(number);
  if (at.x < line.X(line.Start()) || at.x >= line.X(line.End())) return std::nullopt;
  return memo_.Store().LineStart(number) - line.Start() + line.ColumnUnder(at.x);
}

const DynFormatEntry* MemoMouse::SpanUnder(TPoint at) const {
  const std::optional<int> offset = CharacterUnder(at);
  if (!offset) return nullptr;
  const TextPlace place = memo_.Store().PlaceOf(*offset);
  const DynFormatEntry& entry = memo_.Store().Paragraph(place.paragraph).EntryAt(place.column);
  return entry.Formats() ? &entry : nullptr;
}

bool MemoMouse::InMargin(TPoint at) const {
  return !memo_.Editor().Has(pmoNoLineSelection) && at.x < memo_.View().Room().left - kMarginSlack;
}

bool MemoMouse::OverMovableText(TPoint at) const {
  const MemoEditor& editor = memo_.Editor();
  if (editor.Block || editor.Has(pmoNoDragnDrop) || memo_.GetReadOnly() || memo_.GetDisplayOnly()) return false;
  const std::optional<int> offset = CharacterUnder(at);
  return offset && *offset >= editor.From() && *offset < editor.To();
}

bool MemoMouse::DropsOutside(TPoint at) const { return !memo_.ClientRect().Contains(at) && Beyond(at) == TPoint{}; }

// How far the pointer is out on the side to which the text is to scroll.
TPoint MemoMouse::Beyond(TPoint at) const {
  const auto out = [](int value, int low, int high) {
    return value < low ? value - low : std::max(0, value - high);
  };
  TPoint beyond{out(at.x, 0, memo_.ClientWidth()), out(at.y, -kSlack, memo_.ClientHeight())};
  if (!DragsText()) return beyond;
  if (std::abs(beyond.x) > kDragReach || std::abs(beyond.y) > kDragReach) return {};
  if (std::abs(beyond.x) > kSlack) beyond.y = 0;
  return beyond;
}

TCursor MemoMouse::CursorAt(TPoint at) const {
  if (DragsText()) return DropsOutside(at) ? crNoDrop : shift_.ctrl ? crDragCopy : crDrag;
  if (mode_ == Mode::Lines || (mode_ == Mode::Idle && InMargin(at))) return crRightArrow;
  if (mode_ != Mode::Idle) return memo_.GetCursor();
  if (OverMovableText(at)) return crArrow;
  const DynFormatEntry* span = SpanUnder(at);
  return span && span->cursor != 0 ? span->cursor : memo_.GetCursor();
}

// ---- Selecting ----

void MemoMouse::Press(TShiftState shift, TPoint at) {
  MemoEditor& editor = memo_.Editor();
  at_ = at;
  shift_ = shift;
  pressed_offset_ = OffsetAt(at);
  pressed_line_ = LineAt(at.y);
  if (memo_.GetDisplayOnly()) return;
  if (shift.double_click) {
    mode_ = Mode::Words;
  } else if (!shift.shift && OverMovableText(at)) {
    mode_ = Mode::DraggingText;
  } else if (InMargin(at)) {
    mode_ = Mode::Lines;
    SelectLines(pressed_line_);
  } else {
    mode_ = Mode::Characters;
    const bool block = shift.alt && editor.Has(pmoBlockSelection) && !memo_.GetWordWrap();
    const int anchor = editor.Anchor();
    SelectTo(anchor, at, block ? std::optional(0) : std::nullopt);
    const int virtual_space = editor.VirtualSpace;
    editor.Select(shift.shift ? anchor : editor.Caret(), editor.Caret());
    editor.VirtualSpace = virtual_space;
    if (block) editor.Block = ColumnBlock{editor.CaretVisualColumn(), editor.CaretVisualColumn()};
  }
  memo_.View().Refresh();
}

void MemoMouse::SelectTo(int anchor, TPoint at, std::optional<int> block_column) {
  MemoEditor& editor = memo_.Editor();
  const int line = LineAt(at.y);
  MemoView::Position to{memo_.TextLength()};
  if (line < memo_.LineCount() || block_column)
    to = memo_.View().PositionAt(at.x, line, block_column || editor.Has(pmoKeepColumnPos));
  editor.Select(anchor, to.offset);
  editor.VirtualSpace = to.virtual_space;
  if (block_column) editor.Block = ColumnBlock{*block_column, editor.CaretVisualColumn()};
}

void MemoMouse::SelectLines(int line) {
  const MemoText& text = memo_.Store();
  const auto behind = [&](int each) {
    return each + 1 < text.LineCount() ? text.LineStart(each + 1) : text.Length();
  };
  if (line <= pressed_line_)
    memo_.Editor().Select(behind(pressed_line_), text.LineStart(line));
  else
    memo_.Editor().Select(text.LineStart(pressed_line_), behind(line));
}

void MemoMouse::DoubleClick() {
  if (memo_.GetDisplayOnly()) return;
  pressed_offset_ = memo_.Editor().Caret();
  SelectWords(pressed_offset_);
  memo_.View().Refresh();
}

void MemoMouse::SelectWords(int offset) {
  const MemoText& text = memo_.Store();
  const SeparatorSet& separators = memo_.Marks().Separators;
  const int from = WordStart(text, std::min(offset, pressed_offset_), separators);
  const int last_word = WordStart(text, std::max(offset, pressed_offset_), separators);
  const bool large = memo_.Editor().Has(pmoLargeWordSelect) && text.CharAt(last_word) != '\r';
  const int to = large ? NextWordStart(text, last_word, separators) : WordEnd(text, last_word, separators);
  offset < pressed_offset_ ? memo_.Editor().Select(to, from) : memo_.Editor().Select(from, to);
}

void MemoMouse::Move(TShiftState shift, TPoint at) {
  if (mode_ == Mode::Idle) return;
  at_ = at;
  shift_ = shift;
  if (!shift.left) mode_ = Mode::Idle;  // the release went elsewhere
  const int pause = mode_ == Mode::Idle ? 0 : ScrollPause(Beyond(at));
  if (std::exchange(scroll_pause_, pause) != pause) memo_.SetScrollPause(pause);
  Follow();
}

void MemoMouse::Follow() {
  MemoEditor& editor = memo_.Editor();
  memo_.View().DropCaret.reset();
  if (mode_ == Mode::Characters)
    SelectTo(editor.Anchor(), at_, editor.Block ? std::optional(editor.Block->anchor_column) : std::nullopt);
  if (mode_ == Mode::Words) SelectWords(OffsetAt(at_));
  if (mode_ == Mode::Lines) SelectLines(LineAt(at_.y));
  if (DragsText() && !DropsOutside(at_)) memo_.View().DropCaret = OffsetAt(at_);
  memo_.View().Refresh();
}

void MemoMouse::ScrollOn() {
  const TPoint beyond = Beyond(at_);
  if (beyond.y != 0)
    memo_.View().ScrollVertically({beyond.y < 0 ? TScrollCode::LineUp : TScrollCode::LineDown});
  else if (beyond.x != 0)
    memo_.View().ScrollHorizontally({beyond.x < 0 ? TScrollCode::LineUp : TScrollCode::LineDown});
  Follow();
}

void MemoMouse::ShiftChanged(TShiftState shift) {
  shift_ = shift;
  if (DragsText()) memo_.SetCursor(memo_.GetCursor());  // the pointer's picture is asked for again
}

// ---- Letting go ----

void MemoMouse::Release(TShiftState shift, TPoint at) {
  const bool drops = DragsText() && !DropsOutside(at);
  const Mode mode = std::exchange(mode_, Mode::Idle);
  if (std::exchange(scroll_pause_, 0) != 0) memo_.SetScrollPause(0);
  memo_.View().DropCaret.reset();
  if (drops) Drop(shift, at);
  const bool clicked = mode != Mode::Words && mode != Mode::DraggingText && OffsetAt(at) == pressed_offset_;
  if (clicked && ClickSpan(mbLeft, at)) return;
  if (!memo_.GetDisplayOnly()) memo_.ScrollInView();
}

void MemoMouse::Drop(TShiftState shift, TPoint at) {
  MemoEditor& editor = memo_.Editor();
  const int offset = OffsetAt(at);
  if (offset < editor.From() || offset > editor.To()) return memo_.DropSelection(offset, shift.ctrl);
  const bool stays = offset == editor.Caret();
  editor.MoveTo(offset);
  if (stays) memo_.Fire(memo_.OnSelMove);  // otherwise the caret's move tells
}

bool MemoMouse::ClickSpan(TMouseButton button, TPoint at) {
  const DynFormatEntry* span = SpanUnder(at);
  if (!span || span->context == 0) return false;
  const int context = span->context, offset = *CharacterUnder(at);
  MemoText& text = memo_.Store();
  TMemoNavigator start(text, offset + 1), stop(text, offset);
  if (!start.PrevEntry(0)) start.SetOffset(0);
  // Its end may lie in a paragraph that nobody has looked at yet.
  if (!stop.NextEntry(text.ParagraphEnd(stop.ParIndex()))) {
    memo_.Layout().All();
    if (!stop.NextEntry(text.Length())) stop.SetOffset(text.Length());
  }
  const int from = start.GetOffset(), to = stop.GetOffset();
  const auto kind = button == mbLeft ? MemoNotice::Kind::LeftClickOnSpan : MemoNotice::Kind::RightClickOnSpan;
  const MemoNotice notice{kind, context, text.Range(from, to)};
  memo_.Notify(notice);
  if (TMemoHighlighter* highlighter = memo_.GetHighlighter()) highlighter->MemoNotified(memo_, notice);
  if (memo_.OnContext) memo_.OnContext(&memo_, context, from, to);
  return true;
}

TPopupMenu& MemoMouse::Menu() {
  if (menu_) return *menu_;
  menu_ = std::make_unique<TPopupMenu>(nullptr);
  const auto add = [this](const char* caption, void (TKeywordMemo::*command)()) {
    return menu_->Add(caption, [this, command](TObject*) { (memo_.*command)(); });
  };
  TMenuItem* undo = add("&Undo", &TKeywordMemo::Undo);
  TMenuItem* redo = add("&Redo", &TKeywordMemo::Redo);
  menu_->AddLine();
  TMenuItem* cut = add("Cu&t", &TKeywordMemo::CutToClipboard);
  TMenuItem* copy = add("&Copy", &TKeywordMemo::CopyToClipboard);
  TMenuItem* paste = add("&Paste", &TKeywordMemo::PasteFromClipboard);
  menu_->AddLine();
  add("&Select all", &TKeywordMemo::SelectAll);
  menu_->OnPopup = [=, this](TObject*) {
    const bool writable = !memo_.GetReadOnly() && !memo_.GetDisplayOnly();
    undo->Enabled = writable && memo_.CanUndo();
    redo->Enabled = writable && memo_.CanRedo();
    copy->Enabled = memo_.Editor().HasSelection();
    cut->Enabled = writable && copy->Enabled;
    paste->Enabled = writable && Clipboard().HasText();
  };
  return *menu_;
}

}  // namespace quillbox::memo
