#include "wordproc/ui/editor/engine_link.h"

#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {

TObject* EngineLink::Sender() { return &editor_; }
TWinControl* EngineLink::Window() { return &editor_; }
bool EngineLink::IsLoading() { return editor_.Loading(); }
TWPCustomStyleCollection* EngineLink::StyleCollection() { return editor_.GetWPStyleCollection(); }
void EngineLink::Beep() { quillbox::Beep(); }

void EngineLink::ShowHourglass(bool on) {
  if (on && Screen().GetCursor() != crHourGlass) cursor_before_hourglass_ = Screen().GetCursor();
  Screen().SetCursor(on ? crHourGlass : cursor_before_hourglass_);
}

std::optional<std::string> EngineLink::AskText(const std::string& caption, const std::string& prompt,
                                               const std::string& text) {
  std::string answer = text;
  if (!InputQuery(caption, prompt, answer)) return std::nullopt;
  return answer;
}

void EngineLink::InvalidateArea(const TRect& area) { editor_.InvalidateRect(area); }

void EngineLink::ScrollWindow(const TRect& area, int dx, int dy) {
  if (editor_.Display.GetTransparent())
    editor_.InvalidateRect(area);
  else
    editor_.ScrollContents(area, dx, dy);
}

void EngineLink::UpdateCaret() { editor_.Display.UpdateCaret(); }
void EngineLink::UpdateHorzScrollBar() { editor_.UpdateHorzScrollBar(); }
bool EngineLink::UpdateVertScrollBar() { return editor_.UpdateVertScrollBar(); }
void EngineLink::TextAreaChanged() { editor_.ChangePageSize(); }

bool EngineLink::PostUpdate() {
  if (!editor_.HandleAllocated()) return false;
  Application().Post(&editor_, [&editor = editor_] {
    const UpdateFlags flags = editor.Engine().View.TakeUpdates();
    if (editor.InBulkUpdate()) return;  // its end asks again
    if (flags.Has(UpdateFlag::Selection)) editor.Transfer.ReportEditState();
    editor.UpdateToolbarState(flags);
  });
  return true;
}

void EngineLink::EditedTextChanged() {
  editor_.UpdateWritingAttr();
  if (editor_.OnWorkOnTextChanged) editor_.OnWorkOnTextChanged(&editor_);
}

TSize EngineLink::BoxSize() { return {editor_.GetWidth(), editor_.GetHeight()}; }
void EngineLink::ResizeBox(TSize size) { editor_.SetBounds(editor_.GetLeft(), editor_.GetTop(), size.cx, size.cy); }
void EngineLink::TakeFocus() { editor_.FocusIfPossible(); }

}  // namespace quillbox::wp
