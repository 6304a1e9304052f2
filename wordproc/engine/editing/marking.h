#pragma once

#include <vector>

#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

enum class SelectionMark {
  Anchor,  // begins a new selection, which has no end yet
  End,     // moves the end; without an anchor it is one
};

// The selection as keyboard and mouse make it. By offsets it is set through the engine's Selection.
class SelectionMarking : public EditingPart {
 public:
  using EditingPart::EditingPart;

  // No place drops the selection. From one cell to another, or over the whole of a cell of one
  // line, the block of cells is selected.
  void SetSelectionMark(TextPos place, SelectionMark mark);
  void HideSelection() { SetSelectionMark({}, SelectionMark::Anchor); }
  // Before a move: one that extends anchors a selection at the cursor, unless one ends there.
  void PrepareSelectionExtend(bool extend);

  // The last paragraph of the selection if only its start is reached; else null.
  TWPParRecord* SelectionEndParExcluded() const;
  // What paragraph formats concern: the selected cells, else the selection's paragraphs, else the cursor's.
  std::vector<TWPParRecord*> TargetParagraphs() const;

  bool Extending = false;       // moves go on with the selection that there is
  bool NoBlockMarking = false;  // nothing can be selected here

 private:
  void MoveEnd(TextPos place);
};

}  // namespace quillbox::wp
