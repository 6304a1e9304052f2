#pragma once

#include <memory>

#include "wordproc/document/document.h"

namespace quillbox::wp {

class TWPRTFTextPaint;

using TEditBoxResizeEvent = TEvent<int& /*width*/, bool& /*allow*/, int& /*height*/>;
using TEditBoxLinkEvent = TEvent<TWPRTFTextPaint*& /*the engine of the other box*/>;

// An editor as a box of fixed or self-adjusting size, perhaps one of several through which a
// text flows; and the limits of a text's length.
class EditBox {
 public:
  explicit EditBox(TWPRTFTextPaint& engine);
  ~EditBox();

  TWPEditBoxModes Modes;
  int MaxLength = 0;         // a paragraph end counts 2; 0: no limit
  int MaxParChars = 0;       // of the cursor's paragraph
  void UpdateEditBoxMode();  // after changing one of these

  // `c` is the character or the key: 8 removes, 12 and 13 begin a paragraph.
  bool CanInsertChars(char16_t c, int count) const;
  // Before input: the state to which a text that does not fit returns. Cheap unless the height is limited.
  void KeepState();
  // After input: resizes, lets text flow or refuses it. Whether the text still overflows.
  // FormatAndShow calls it.
  bool UpdateEditBox();
  // A text was read. What flows from box to box belongs to no step: Undo would lose or double it.
  void TextArrived();
  void RequestFlowIn() { flow_in_pending_ = true; }  // text was deleted: the next check fetches some

  TEditBoxResizeEvent OnEditBoxChangeWidth;
  TEditBoxResizeEvent OnEditBoxChangeHeight;
  TEditBoxLinkEvent OnEditBoxTextFlowsIn;
  TEvent<TStream& /*RTF*/> OnEditBoxTextFlowsOut;
  TEditBoxLinkEvent OnEditBoxCursorLeaves;

 private:
  struct Kept;
  bool IsActive() const;
  bool Overflows() const;
  void FitWidth();
  bool FitHeight();
  void FlowIn();
  void FlowOut();
  void Keep();
  void Restore();

  TWPRTFTextPaint& engine_;
  std::unique_ptr<Kept> kept_;
  bool checking_ = false;
  bool flow_in_pending_ = false;
};

}  // namespace quillbox::wp
