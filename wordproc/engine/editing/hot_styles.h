#pragma once

#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

// The link, field or bookmark under the mouse, which looks different if its highlight attribute
// has HotStyleIsActive.
class HotStyles : public EditingPart {
 public:
  using EditingPart::EditingPart;

  // At every move of the mouse, with the character under it (Positions.CharAtPoint); none beside
  // the text and when the mouse leaves.
  void TrackMouseOver(TextPos place);
  TextRange HotRange() const { return {{par_, start_}, {par_, end_}}; }  // its places are none while nothing is hot

  void Forget() { par_ = nullptr; }  // its paragraph is about to go

 private:
  void NoteObject(TextPos place);
  void Deactivate();

  TWPParRecord* par_ = nullptr;
  int start_ = 0;
  int end_ = 0;
};

}  // namespace quillbox::wp
