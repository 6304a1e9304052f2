#include "wordproc/engine/paint/caret.h"

#include <utility>

#include "platform/ui/controls.h"
#include "wordproc/engine/paint/view.h"

namespace quillbox::wp {

void TCaret::SetFocused(bool focused) {
  focused_ = focused;
  if (!focused) SetShowing(false);
}

void TCaret::SetDisabled(bool disabled) {
  disabled_ = disabled;
  if (disabled) SetShowing(false);
}

void TCaret::SetShowing(bool show) {
  const bool was_shown = std::exchange(shown_, show && focused_ && !disabled_);
  if (shown_ || was_shown) Apply();
}

void TCaret::UpdatePosition() {
  rect_ = view_.CaretRect();
  if (shown_) Apply();
}

void TCaret::Apply() { shown_ ? control_.SetCaret(rect_) : control_.HideCaret(); }

}  // namespace quillbox::wp
