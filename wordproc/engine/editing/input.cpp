#include "wordproc/engine/editing/input.h"

#include "wordproc/engine/objects/object_classes.h"
#include "wordproc/engine/objects/object_env.h"

namespace quillbox::wp {

EditingPart::EditingPart(TWPRTFTextInput& engine) : engine_(engine), text_(engine.Text) {}

TWPRTFTextInput::TWPRTFTextInput(TWPMemoryFormat format) : TWPRTFTextPaint(format) {
  RegisterObjectClasses();
  Text.FullColorMode = true;
  SetAttrFromFont(DefaultFont);
  Text.FirstPar()->Attr = Text.CurrentAttr;
  Box.OnEditBoxCursorLeaves = [this](TObject* sender, TWPRTFTextPaint*& other) {
    TWPRTFTextInput* next = nullptr;
    if (Editing.OnEditBoxCursorLeaves) Editing.OnEditBoxCursorLeaves(sender, false, next, 0);
    other = next;
  };
}

TWPRTFTextInput::~TWPRTFTextInput() = default;

void TWPRTFTextInput::SetAttrFromFont(const TWPFont& font) { Text.CurrentAttr = font.ToAttr(Text); }

void TWPRTFTextInput::NotifyTextChanged() {
  if (Text.IsEmpty() || Text.LayoutIsOff() || Typing.InputInProgress()) return;
  if (Editing.OnTextChanged) Editing.OnTextChanged(Editor());
}

void TWPRTFTextInput::SetLayoutFlags(PaintModes flags) {
  View.SetPaintMode(flags);
  if (ObjectEnv) ObjectEnv->RefreshFrame();
}

void TWPRTFTextInput::ReceiveFlowCursor(bool to_end, int position, char16_t key) {
  if (to_end || position == 0) Link().TakeFocus();
  Text.SetCursorPos(to_end ? Text.Edited().Length() : position);
  if (key != 0 && !(key == kBackspace && Text.IsEmpty())) Typing.InputText(std::u16string_view(&key, 1), false);
  NotifyTextChanged();
  View.KeepCursorVisible();
}

// ---- What the layers below leave to this one ----

bool TWPRTFTextInput::MoveCursorToPoint(TPoint pixel, bool scroll, bool hide_selection) {
  if (hide_selection) Marking.HideSelection();
  return Moves.SetCursorAtPoint(pixel, scroll, false);
}

void TWPRTFTextInput::ShowObjectFrame(TTextObj* entry) {
  if (ObjectEnv) ObjectEnv->ShowFrame(entry);
}

void TWPRTFTextInput::OnScroll(int dx, int dy) {
  if (ObjectEnv) ObjectEnv->ScrollFrame(dx, dy);
}

void TWPRTFTextInput::FormatAndShow(bool measure) {
  TWPRTFTextPaint::FormatAndShow(measure);
  if (ObjectEnv && !Text.LayoutIsOff()) ObjectEnv->RefreshFrame();
}

void TWPRTFTextInput::RefreshLayout() {
  TWPRTFTextPaint::RefreshLayout();
  if (ObjectEnv && !Text.LayoutIsOff()) ObjectEnv->RefreshFrame();
}

void TWPRTFTextInput::ParagraphLeaving(TWPParRecord& par) {
  if (Hot.HotRange().start.par == &par) Hot.Forget();
  TWPRTFTextPaint::ParagraphLeaving(par);
}

void TWPRTFTextInput::ChainClearing(ParChain& chain) {
  if (const TWPParRecord* hot = Hot.HotRange().start.par; hot && &hot->Chain() == &chain) Hot.Forget();
  TWPRTFTextPaint::ChainClearing(chain);
}

void TWPRTFTextInput::EntryLeaving(TTextObj& entry) {
  if (ObjectEnv && ObjectEnv->FramedEntry() == &entry) ObjectEnv->ShowFrame(nullptr);
  TWPRTFTextPaint::EntryLeaving(entry);
}

void TWPRTFTextInput::Cleared() {
  Marking.Extending = false;
  Moves.ForgetPreferredColumn();
  SetAttrFromFont(DefaultFont);
  TWPParRecord& first = *Text.FirstPar();
  first.Attr = Text.CurrentAttr;
  if (TWPCustomStyleCollection* styles = StyleCollection()) {
    styles->ApplyStyleForNewParagraph(Text, first);
    if (first.StyleNo != 0) Text.CurrentAttr = first.Attr;
  }
  first.MarkChanged();
  TWPRTFTextPaint::Cleared();
}

void TWPRTFTextInput::TextRead() {
  TWPRTFTextPaint::TextRead();
  View.RequestRepaint({UpdateFlag::Ruler});  // the text may have brought its own page
  NotifyTextChanged();
}

void TWPRTFTextInput::Assigned() {
  TWPRTFTextPaint::Assigned();
  View.KeepCursorVisible();
}

}  // namespace quillbox::wp
