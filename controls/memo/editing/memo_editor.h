#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "controls/memo/editing/options.h"
#include "controls/memo/editing/text_pieces.h"
#include "controls/memo/editing/undo_list.h"
#include "controls/memo/text/memo_text.h"

namespace quillbox::memo {

// In the paragraphs of the selection, what lies between two visual columns.
struct ColumnBlock {
  int anchor_column = 0;
  int caret_column = 0;
  int Left() const { return std::min(anchor_column, caret_column); }
  int Right() const { return std::max(anchor_column, caret_column); }
};

// The selection, and every change of the text, with undo.
class MemoEditor {
 public:
  explicit MemoEditor(MemoText& text) : text_(text) {}

  TKeywordMemoOptions Options = kDefaultOptions;
  bool Has(TKeywordMemoOption option) const { return (Options & option) != 0; }
  int TabStops = 8;
  UndoList UndoRecords;
  std::function<void(int start, int stop)> OnEdited;  // after each piece of a change

  // ---- The selection: from the anchor, which stays, to the caret, which moves ----
  int Caret() const { return caret_; }
  int Anchor() const { return anchor_; }
  int From() const { return std::min(anchor_, caret_); }
  int To() const { return std::max(anchor_, caret_); }
  bool HasSelection() const { return anchor_ != caret_ || (Block && Block->Left() != Block->Right()); }
  void Select(int anchor, int caret);  // also ends the three below
  void MoveTo(int offset) { Select(offset, offset); }
  std::optional<ColumnBlock> Block;
  int VirtualSpace = 0;         // columns that the caret stands beyond the end of its line
  std::optional<int> DesiredX;  // kept while it moves up and down
  int CaretVisualColumn() const;
  std::string SelectedText() const;

  // ---- What the text is made of ----
  const PieceList& Pieces() const { return pieces_; }
  void RememberCopied();                                               // the selection
  std::vector<TextPiece> CopiedPieces(const std::string& text) const;  // none if another text was copied
  void WithPieces(std::vector<TextPiece> pieces, const std::function<void()>& insert);

  // ---- Changes ----
  void Replace(std::string_view text);  // the selection
  void ToggleStyle(char code);
  void PasteBlock(std::string_view lines);
  // The selected text, or another in its place.
  void DropSelection(int offset, bool copy, const std::optional<std::string>& other = {});
  void InOneChange(const std::function<void()>& work);  // one step for Undo
  void Undo();
  void Redo();
  void EndTyping() { typing_ = false; }  // the next change is a step of its own for Undo
  void TextLoaded();

 private:
  class OneChange;
  void SelectWholeBreaks();
  std::string Prepared(std::string_view text, int& from, int to) const;
  void Splice(int from, int to, std::string_view text);
  UndoRecord Exchange(int from, int to, std::string_view text, const std::vector<TextPiece>& pieces);
  void RemoveEmptyCodePairs(int from, int to);
  void DeleteBlock();

  MemoText& text_;
  int anchor_ = 0, caret_ = 0;
  bool typing_ = false;  // the caret has not moved since the last change
  int open_changes_ = 0;
  bool change_has_record_ = false;
  PieceList pieces_;
  std::vector<TextPiece> arriving_, copied_;
  std::string copied_text_;
};

}  // namespace quillbox::memo
