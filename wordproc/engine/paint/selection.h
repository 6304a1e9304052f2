#pragma once

#include <optional>
#include <string>
#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFTextPaint;
struct TTextObj;

struct SelRange {
  int start = 0;
  int length = 0;
};

// The selection by absolute offsets, and changes of its characters. It is painted from the
// document's SelStart, SelEnd and parCellSelected: whoever sets those calls SelectionChanged.
class TextSelection {
 public:
  explicit TextSelection(TWPRTFTextPaint& engine) : engine_(engine) {}

  bool HasSelection() const;  // of text or of an object
  std::optional<SelRange> GetSelRange() const;
  void SetSelection(int start, int length);  // the cursor goes to its end; no length only clears
  void SetSelStart(int start);               // these select once both were given
  void SetSelLength(int length);
  void ForgetGivenRange() { given_start_ = given_length_ = std::nullopt; }
  void StartSelectionAtCursor();
  void ExtendSelectionToCursor();
  void InvalidateChanges();  // marks what looks different since the last call
  void SelectionChanged();   // that, and asks the editor for an update

  // With CR for a paragraph end; `attrs` gets one for each character.
  std::u16string CopySelection(std::vector<TWPCharAttrRecord>* attrs = nullptr, int max = INT32_MAX) const;

  // For the selected text or cells, and for the writing attribute. One undo step; shows the result.
  void SetCurrentAttr(const TWPCharAttrRecord& source, AttrChanges mask);
  void ChangeSelectionStyle(WrtStyle bits, bool on);  // no bits: plain text. Nothing when ReadOnly.

  void SelectObject(TTextObj* entry);  // null: none. A field in the line is selected as text.
  void SelectColumn(TWPParRecord& cell);
  void SelectRows(TWPParRecord& cell, int count);

 private:
  struct ShownEnd {
    int absolute = 0;
    int top = 0;  // of its line, or its row
    int bottom = 0;
  };
  struct Shown {
    ShownEnd start;
    ShownEnd end;
  };
  ShownEnd ShownEndAt(TextPos place) const;
  void ChangeCharacters(const TWPCharAttrRecord& source, AttrChanges mask);
  void SelectCharacterOf(TTextObj& entry);

  TWPRTFTextPaint& engine_;
  std::optional<int> given_start_;
  std::optional<int> given_length_;
  std::optional<Shown> shown_;
  bool cells_shown_ = false;
  std::optional<ShownEnd> number_shown_;  // an empty paragraph shows its number only under the cursor
  unsigned last_styled_par_ = 0;
};

}  // namespace quillbox::wp
