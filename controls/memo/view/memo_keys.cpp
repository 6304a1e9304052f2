#include "controls/memo/view/memo_keys.h"

#include "controls/memo/editing/text_walks.h"
#include "controls/memo/keyword_memo.h"

namespace quillbox::memo {
namespace {

// Keys that come as characters with Ctrl held.
enum : char { kCtrlC = 3, kCtrlE = 5, kCtrlV = 22, kCtrlX = 24, kLastControlCode = 30, kRubOut = 127 };
constexpr char kPageMark = 16;

class Keys {
 public:
  Keys(TKeywordMemo& memo, TShiftState shift)
      : memo_(memo), text_(memo.Store()), editor_(memo.Editor()), view_(memo.View()), shift_(shift) {}

  bool Scroll(int key);
  bool HotKey(int key);
  bool Move(int key);
  bool Edit(int key);
  void Return();
  void Type(char character);

 private:
  using Position = MemoView::Position;
  bool Writable() const { return !memo_.GetReadOnly(); }
  int Caret() const { return editor_.Caret(); }
  bool AtParagraphEnd() const { return text_.CharAt(Caret()) == '\r'; }
  Position Left() const;
  Position Right(bool block) const;
  Position Vertically(int lines, bool block);
  void Backspace(bool whole_word);
  void Delete();
  void DeleteUpTo(int offset);
  std::string IndentOf(int line) const;
  std::optional<int> EarlierIndent() const;

  TKeywordMemo& memo_;
  const MemoText& text_;
  MemoEditor& editor_;
  MemoView& view_;
  const TShiftState shift_;
  std::optional<int> desired_x_;
};

bool Keys::Scroll(int key) {
  const int top = view_.TopLine(), page = view_.VisibleLines() - 1, left = view_.HorizontalPosition();
  const auto down_to = [&](int line) {
    memo_.Layout().ThroughLine(line + page);
    view_.ScrollToLine(std::min(line, std::max(top, memo_.LineCount() - page)));
  };
  const auto sideways_to = [&](int x) {
    view_.ScrollTo(view_.VerticalPosition(), std::clamp(x, 0, view_.LastHorizontalPosition()));
  };
  switch (key) {
    case vkPageUp: view_.ScrollToLine(shift_.ctrl ? 0 : top - page); break;
    case vkPageDown: down_to(shift_.ctrl ? kWidestLine : top + page); break;
    case vkUp: view_.ScrollToLine(top - 1); break;
    case vkDown: down_to(top + 1); break;
    case vkHome: sideways_to(0); break;
    case vkEnd: sideways_to(kWidestLine); break;
    case vkLeft: sideways_to(left - view_.CharacterWidth()); break;
    case vkRight: sideways_to(left + view_.CharacterWidth()); break;
    default: return false;
  }
  return true;
}

bool Keys::HotKey(int key) {
  if (!shift_.ctrl || shift_.alt) return false;
  if (key == 'A') {
    memo_.SelectAll();
    return true;
  }
  if (!Writable() || !memo_.EnableHotKeys) return false;
  switch (key) {
    case 'B': memo_.ToggleStyle(kBoldCode); break;
    case 'I': memo_.ToggleStyle(kItalicCode); break;
    case 'U': memo_.ToggleStyle(kUnderlineCode); break;
    case 'H': memo_.ToggleStyle(kHighlightCode); break;
    case 'F': memo_.ToggleStyle(kAltFontCode); break;
    case 'P': memo_.SetSelTextBuf(std::string(kBreak) + kPageMark + std::string(kBreak)); break;
    case 'T': memo_.SetSelTextBuf("\t"); break;
    case 'Z': shift_.shift ? memo_.Redo() : memo_.Undo(); break;
    default: return false;
  }
  return true;
}

// ---- Moving ----

Keys::Position Keys::Left() const {
  if (editor_.VirtualSpace > 0) return {Caret(), editor_.VirtualSpace - 1};
  if (shift_.ctrl) return {PreviousWordStart(text_, Caret(), memo_.Marks().Separators)};
  int offset = CharacterBefore(text_, Caret(), memo_.PassOverCodes);
  if (editor_.Has(pmoDiscardTrailingSpaces) && text_.CharAt(offset) == '\r') {
    while (offset > 0 && IsBlank(text_.CharAt(offset - 1))) --offset;
  }
  return {offset};
}

Keys::Position Keys::Right(bool block) const {
  const bool stays_on_line = block || (editor_.Has(pmoKeepColumnPos) && !editor_.Has(pmoWrapCaret));
  if (AtParagraphEnd() && stays_on_line) return {Caret(), editor_.VirtualSpace + 1};
  if (shift_.ctrl) return {NextWordStart(text_, Caret(), memo_.Marks().Separators)};
  return {CharacterAfter(text_, Caret(), memo_.PassOverCodes)};
}

Keys::Position Keys::Vertically(int lines, bool block) {
  const bool forgets = !memo_.GetWordWrap() && editor_.Has(pmoPutExtraSpaces) && !editor_.Has(pmoKeepColumnPos);
  const int left = view_.HorizontalPosition();
  desired_x_ = editor_.DesiredX && !forgets ? *editor_.DesiredX : view_.CaretX() + left;
  return view_.PositionAt(*desired_x_ - left, memo_.CaretLine() + lines, block || editor_.Has(pmoKeepColumnPos));
}

bool Keys::Move(int key) {
  if (key < vkPageUp || key > vkDown) return false;
  const bool arrow = key >= vkLeft;
  std::optional<ColumnBlock> block = shift_.shift ? editor_.Block : std::nullopt;
  if (shift_.alt) {
    if (!arrow || !shift_.shift || !editor_.Has(pmoBlockSelection) || memo_.GetWordWrap()) return false;
    if (!block) block = ColumnBlock{editor_.CaretVisualColumn()};
  }
  const int anchor = block && !editor_.Block ? Caret() : editor_.Anchor();
  const int page = std::max(1, view_.VisibleLines() - 1);
  Position to;
  switch (key) {
    case vkPageUp: to = Vertically(-page, block.has_value()); break;
    case vkPageDown: to = Vertically(page, block.has_value()); break;
    case vkUp: to = Vertically(-1, block.has_value()); break;
    case vkDown: to = Vertically(1, block.has_value()); break;
    case vkHome: to.offset = shift_.ctrl ? 0 : text_.LineStart(memo_.CaretLine()); break;
    case vkEnd: to.offset = shift_.ctrl ? text_.Length() : view_.LastOffsetShownOn(memo_.CaretLine()); break;
    case vkLeft: to = Left(); break;
    default: to = Right(block.has_value()); break;
  }
  editor_.Select(shift_.shift ? anchor : to.offset, to.offset);
  editor_.VirtualSpace = to.virtual_space;
  editor_.DesiredX = desired_x_;
  if (block) editor_.Block = ColumnBlock{block->anchor_column, editor_.CaretVisualColumn()};
  // The text moves with a page key, so that the caret stays where it is in the window.
  if (key == vkPageUp || key == vkPageDown) view_.ScrollToLine(view_.TopLine() + (key == vkPageUp ? -page : page));
  memo_.ScrollInView();
  return true;
}

// ---- Changing ----

bool Keys::Edit(int key) {
  if (shift_.alt) return false;
  switch (key) {
    case vkBack:
      if (Writable()) Backspace(shift_.ctrl);
      return true;
    case vkDelete:
      if (Writable()) Delete();
      return true;
    case vkTab:
      if (shift_.ctrl) return false;
      if (Writable()) memo_.SetSelTextBuf("\t");
      return true;
    case vkInsert:
      if (shift_.shift && Writable()) memo_.PasteFromClipboard();
      if (shift_.ctrl && !shift_.shift) memo_.CopyToClipboard();
      if (!shift_.NoKeys() || !editor_.Has(pmoInsertKeyActive)) return true;
      memo_.SetOverwrite(!memo_.GetOverwrite());
      memo_.Fire(memo_.OnStyleChange);
      return true;
    default: return false;
  }
}

void Keys::DeleteUpTo(int offset) {
  const int caret = Caret(), virtual_space = editor_.VirtualSpace;
  editor_.Select(offset, caret);
  memo_.ReplaceSelection({});
  if (editor_.HasSelection()) editor_.MoveTo(caret);  // it was refused
  if (offset >= caret && editor_.Has(pmoKeepColumnPos) && AtParagraphEnd()) editor_.VirtualSpace = virtual_space;
  view_.UpdateCaret();
}

std::string Keys::IndentOf(int line) const {
  const std::string characters = memo_.GetLineText(line);
  return characters.substr(0, characters.find_first_not_of(" \t"));
}

// The length of the nearest shorter indent above, when the caret stands right behind its own.
std::optional<int> Keys::EarlierIndent() const {
  const int own = static_cast<int>(IndentOf(memo_.CaretLine()).size());
  if (!editor_.Has(pmoBackIndent) || own == 0 || own != memo_.CaretColumn()) return std::nullopt;
  for (int line = memo_.CaretLine() - 1; line >= 0; --line) {
    const int other = static_cast<int>(IndentOf(line).size());
    if (other < own && text_.LineEnd(line) > text_.LineStart(line)) return other;
  }
  return 0;
}

void Keys::Backspace(bool whole_word) {
  if (editor_.HasSelection()) return memo_.ReplaceSelection({});
  if (whole_word) return DeleteUpTo(PreviousWordStart(text_, Caret(), memo_.Marks().Separators));
  if (editor_.VirtualSpace > 0) {
    --editor_.VirtualSpace;
    return memo_.ScrollInView();
  }
  const std::optional<int> indent = EarlierIndent();
  DeleteUpTo(indent ? Caret() - memo_.CaretColumn() + *indent : CharacterBefore(text_, Caret(), true));
}

void Keys::Delete() {
  if (editor_.HasSelection()) return shift_.shift ? memo_.CutToClipboard() : memo_.ReplaceSelection({});
  if (shift_.shift) return Backspace(false);
  DeleteUpTo(shift_.ctrl ? text_.LineEnd(memo_.CaretLine()) : CharacterAfter(text_, Caret(), true));
}

void Keys::Return() {
  const int line = memo_.CaretLine();
  if (memo_.GetOverwrite() && !editor_.HasSelection()) {
    memo_.Layout().ThroughLine(line + 1);
    const bool last = line + 1 == memo_.LineCount();
    editor_.MoveTo(last ? text_.Length() : text_.LineStart(line + 1));
    return last ? memo_.ReplaceSelection(kBreak) : memo_.ScrollInView();
  }
  if (!editor_.Has(pmoAutoIndent) || editor_.HasSelection()) return memo_.ReplaceSelection(kBreak);

  int model = line;
  while (model > 0 && text_.LineEnd(model) == text_.LineStart(model)) --model;
  const std::string indent = IndentOf(model).substr(0, memo_.CaretColumn());
  if (!editor_.Has(pmoDiscardTrailingSpaces) || !AtParagraphEnd())
    return memo_.ReplaceSelection(std::string(kBreak) + indent);
  memo_.ReplaceSelection(kBreak);
  for (const char blank : indent) editor_.VirtualSpace += blank == '\t' ? memo_.GetTabStops() : 1;
  memo_.ScrollInView();
}

void Keys::Type(char character) {
  if (!editor_.HasSelection() && !AtParagraphEnd() && memo_.GetOverwrite())
    editor_.Select(CharacterAfter(text_, Caret(), true), Caret());
  if (character == ' ' && !editor_.HasSelection() && AtParagraphEnd() && editor_.Has(pmoDiscardTrailingSpaces) &&
      editor_.Has(pmoKeepColumnPos)) {
    ++editor_.VirtualSpace;
    return memo_.ScrollInView();
  }
  memo_.SetSelTextBuf({&character, 1});
}

}  // namespace

bool HandleKeyDown(TKeywordMemo& memo, int key, TShiftState shift) {
  Keys keys(memo, shift);
  if (memo.GetDisplayOnly()) return keys.Scroll(key);
  return keys.HotKey(key) || keys.Move(key) || keys.Edit(key);
}

void HandleCharacter(TKeywordMemo& memo, char character) {
  if (memo.GetDisplayOnly() || (memo.GetReadOnly() && character != kCtrlC)) return;
  switch (character) {
    case kCtrlC: return memo.CopyToClipboard();
    case kCtrlV: return memo.PasteFromClipboard();
    case kCtrlX: return memo.CutToClipboard();
    case kCtrlE: memo.Invalidate(); return memo.CheckConsistency();
    case '\r': return Keys(memo, {}).Return();
    case kRubOut: return;
    default:
      if (static_cast<unsigned char>(character) > kLastControlCode) Keys(memo, {}).Type(character);
  }
}

}  // namespace quillbox::memo
