#include "controls/memo/editing/memo_editor.h"

#include <utility>

#include "controls/memo/editing/text_walks.h"
#include "controls/memo/text/navigator.h"
#include "platform/base/scope_guards.h"

namespace quillbox::memo {
namespace {

// Calls take(paragraph, is_last). A CR with or without an LF ends a paragraph; an LF alone does not.
template <class Take>
void SplitAtReturns(std::string_view text, const Take& take) {
  text = text.substr(0, text.find('\0'));
  for (size_t end = text.find('\r'); end != text.npos; end = text.find('\r')) {
    take(text.substr(0, end), false);
    text.remove_prefix(end + (text.substr(end).starts_with(kBreak) ? kBreak.size() : 1));
  }
  take(text, true);
}

}  // namespace

// What is spliced while one of these lives is one step for Undo.
class MemoEditor::OneChange {
 public:
  explicit OneChange(MemoEditor& editor) : editor_(editor) {
    if (editor_.open_changes_++ == 0) editor_.change_has_record_ = false;
  }
  ~OneChange() { --editor_.open_changes_; }
  OneChange(const OneChange&) = delete;
  OneChange& operator=(const OneChange&) = delete;

 private:
  MemoEditor& editor_;
};

void MemoEditor::Select(int anchor, int caret) {
  anchor_ = std::clamp(anchor, 0, text_.Length());
  caret_ = std::clamp(caret, 0, text_.Length());
  Block.reset();
  VirtualSpace = 0;
  DesiredX.reset();
  typing_ = false;
}

void MemoEditor::TextLoaded() {
  UndoRecords.Clear();
  pieces_.Loaded(text_.Length());
  copied_.clear();
  copied_text_.clear();
  MoveTo(0);
}

int MemoEditor::CaretVisualColumn() const { return VisualColumn(text_, caret_, TabStops) + VirtualSpace; }

std::string MemoEditor::SelectedText() const {
  if (!Block || !HasSelection()) return text_.Range(From(), To());
  std::string lines;
  for (int i = text_.PlaceOf(From()).paragraph; i <= text_.PlaceOf(To()).paragraph; ++i) {
    lines += text_.Range(OffsetAtVisualColumn(text_, i, Block->Left(), TabStops),
                         OffsetAtVisualColumn(text_, i, Block->Right(), TabStops));
    lines += kBreak;
  }
  return lines;
}

void MemoEditor::Replace(std::string_view text) {
  const OneChange change(*this);
  if (Block) DeleteBlock();
  if (!HasSelection() && text.empty()) return;

  SelectWholeBreaks();
  int from = From();
  const int to = To();
  std::string prepared = Prepared(text, from, to);
  if (text_.StaticFormat)
    prepared += CodesThatToggle(StylesToggledBy(prepared) ^ StylesToggledBy(text_.Range(from, to)));
  Splice(from, to, prepared);
  RemoveEmptyCodePairs(from, caret_);
}

// A break is changed whole or not at all.
void MemoEditor::SelectWholeBreaks() {
  const bool empty = anchor_ == caret_;
  const int from = From();
  for (int* offset : {&anchor_, &caret_})
    if (*offset > text_.ParagraphEnd(text_.PlaceOf(*offset).paragraph))
      *offset += empty || *offset == from ? -1 : 1;
}

// The text as it will be stored. `from` moves back over blanks that would end up trailing.
std::string MemoEditor::Prepared(std::string_view text, int& from, int to) const {
  const bool discard = Has(pmoDiscardTrailingSpaces);
  const bool ends_paragraph = to == text_.ParagraphEnd(text_.PlaceOf(to).paragraph);
  // Blanks that are being typed are not trailing yet: the next word is still to come.
  const bool typed_blank = from == to && text.size() == 1 && IsBlank(text[0]);
  std::string prepared;
  SplitAtReturns(text, [&](std::string_view paragraph, bool is_last) {
    const bool trim = discard && (!is_last || (ends_paragraph && !typed_blank));
    if (trim) paragraph = WithoutTrailingBlanks(paragraph);
    if (trim && prepared.empty() && paragraph.empty() && !text.empty()) {
      while (from > 0 && IsBlank(text_.CharAt(from - 1))) --from;
    }
    prepared += paragraph;
    if (!is_last) prepared += kBreak;
  });
  return prepared;
}

void MemoEditor::Splice(int from, int to, std::string_view text) {
  if (from == to && text.empty()) return;
  const bool goes_on = typing_ && from == to && !change_has_record_;
  UndoRecord record = Exchange(from, to, text, arriving_);
  record.linked = std::exchange(change_has_record_, true);
  if (!goes_on || !UndoRecords.Extend(from, static_cast<int>(text.size()))) UndoRecords.Add(std::move(record));
  typing_ = true;
  if (OnEdited) OnEdited(from, from + static_cast<int>(text.size()));
}

UndoRecord MemoEditor::Exchange(int from, int to, std::string_view text, const std::vector<TextPiece>& pieces) {
  std::string removed = text_.Range(from, to);
  std::vector<TextPiece> removed_pieces = pieces_.Range(from, to);
  text_.Replace(from, to, text);
  pieces_.Replace(from, to, static_cast<int>(text.size()), pieces);
  MoveTo(from + static_cast<int>(text.size()));
  return {from, caret_, false, std::move(removed), std::move(removed_pieces)};
}

void MemoEditor::RemoveEmptyCodePairs(int from, int to) {
  if (!text_.StaticFormat) return;
  int anchor = anchor_, caret = caret_;
  const int first = text_.PlaceOf(from).paragraph;
  for (int i = text_.PlaceOf(to).paragraph; i >= first; --i) {
    const std::string& characters = text_.Paragraph(i).text;
    for (int end = static_cast<int>(characters.size()); end > 0; --end) {
      int start = end;
      while (start > 0 && IsStaticCode(characters[start - 1])) --start;
      if (end - start < 2) continue;
      const std::string codes = WithoutEmptyCodePairs(std::string_view(characters).substr(start, end - start));
      const int kept_to = text_.ParagraphStart(i) + start + static_cast<int>(codes.size());
      const int gone = end - start - static_cast<int>(codes.size());
      if (gone > 0) Splice(text_.ParagraphStart(i) + start, text_.ParagraphStart(i) + end, codes);
      for (int* offset : {&anchor, &caret})
        if (*offset > kept_to) *offset = std::max(kept_to, *offset - gone);
      end = start + 1;
    }
  }
  anchor_ = anchor;
  caret_ = caret;
}

void MemoEditor::ToggleStyle(char code) {
  if (!text_.StaticFormat || Block) return;
  const OneChange change(*this);
  SelectWholeBreaks();
  const std::string selected = SelectedText();
  const int from = From();
  const bool caret_first = caret_ < anchor_;
  Splice(from, To(), code + selected + code);
  if (selected.empty()) return MoveTo(from + 1);  // the pair waits for what is typed next
  caret_first ? Select(caret_, from) : Select(from, caret_);
  RemoveEmptyCodePairs(From(), To());
}

void MemoEditor::DeleteBlock() {
  const ColumnBlock block = *Block;
  const int first = text_.PlaceOf(From()).paragraph;
  for (int i = text_.PlaceOf(To()).paragraph; i >= first; --i) {
    Select(OffsetAtVisualColumn(text_, i, block.Left(), TabStops),
           OffsetAtVisualColumn(text_, i, block.Right(), TabStops));
    Replace({});
  }
}

void MemoEditor::RememberCopied() {
  copied_text_ = SelectedText();
  copied_ = pieces_.Range(From(), To());
}

std::vector<TextPiece> MemoEditor::CopiedPieces(const std::string& text) const {
  return text == copied_text_ ? copied_ : std::vector<TextPiece>();
}

void MemoEditor::WithPieces(std::vector<TextPiece> pieces, const std::function<void()>& insert) {
  const ScopedValue arriving(arriving_, std::move(pieces));
  insert();
}

void MemoEditor::PasteBlock(std::string_view lines) {
  const OneChange change(*this);
  if (HasSelection()) Replace({});
  const int column = CaretVisualColumn();
  int paragraph = text_.PlaceOf(caret_).paragraph;
  SplitAtReturns(lines, [&](std::string_view line, bool is_last) {
    if (is_last && line.empty()) return;
    if (paragraph == text_.ParagraphCount()) Splice(text_.Length(), text_.Length(), kBreak);
    MoveTo(OffsetAtVisualColumn(text_, paragraph++, column, TabStops));
    Replace(std::string(std::max(0, column - CaretVisualColumn()), ' ').append(line));
  });
}

void MemoEditor::DropSelection(int offset, bool copy, const std::optional<std::string>& other) {
  const OneChange change(*this);
  SelectWholeBreaks();
  const std::string dragged = other.value_or(SelectedText());
  const ScopedValue arriving(arriving_, other ? std::vector<TextPiece>() : pieces_.Range(From(), To()));
  const TMemoNavigator target(text_, offset);
  if (!copy) Replace({});
  MoveTo(target.GetOffset());
  Replace(dragged);
  Select(target.GetOffset(), caret_);
}

void MemoEditor::InOneChange(const std::function<void()>& work) {
  const OneChange change(*this);
  work();
}

void MemoEditor::Undo() {
  for (bool more = UndoRecords.CanUndo(); more;) {
    const UndoRecord record = UndoRecords.Last();
    UndoRecords.Undone(Exchange(record.start, record.end, record.removed, record.removed_pieces));
    if (OnEdited) OnEdited(record.start, caret_);
    more = record.linked && UndoRecords.CanUndo();
  }
}

void MemoEditor::Redo() {
  for (bool more = UndoRecords.CanRedo(); more;) {
    const UndoRecord record = UndoRecords.Next();
    UndoRecords.Redone(Exchange(record.start, record.end, record.removed, record.removed_pieces));
    if (OnEdited) OnEdited(record.start, caret_);
    more = UndoRecords.CanRedo() && UndoRecords.Next().linked;
  }
}

}  // namespace quillbox::memo
