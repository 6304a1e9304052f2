#include "wordproc/engine/paint/edit_box.h"

#include "platform/ui/input.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr int kSpareWidth = 16, kSpareHeight = 4;  // pixels around the text of a box that fits it
constexpr TWPEditBoxModes kSizedModes{wpemLimitTextHeight, wpemAutoSizeWidth, wpemAutoSizeHeight,
                                      wpemCheckTextFlow};

bool text_is_flowing = false;  // into some box, which must not hand the cursor on

}  // namespace

struct EditBox::Kept {
  TWPRTFText text;
  int cursor = 0;
  TWPCharAttrRecord attr;
};

EditBox::EditBox(TWPRTFTextPaint& engine) : engine_(engine) {}
EditBox::~EditBox() = default;

bool EditBox::IsActive() const { return Modes.HasAny(kSizedModes) && engine_.View.WindowSize().cy > 0; }

void EditBox::UpdateEditBoxMode() {
  kept_.reset();
  UpdateEditBox();
}

bool EditBox::CanInsertChars(char16_t c, int count) const {
  if (c == vkBack || engine_.View.Has(PaintMode::SingleLine)) return true;
  const TWPRTFText& text = engine_.Text;
  const bool starts_paragraph = c == kPageBreak || c == kParagraphEnd;
  if (MaxParChars > 0 && !starts_paragraph && text.Cursor.par->Length() + count >= MaxParChars) return false;
  const int length = text.Edited().Length() + text.Edited().Count() + 1;
  return MaxLength <= 0 || length + (starts_paragraph ? 2 : 0) + count < MaxLength;
}

void EditBox::KeepState() {
  if (Modes.Has(wpemLimitTextHeight) && !checking_) Keep();
}

void EditBox::Keep() {
  if (!kept_) kept_ = std::make_unique<Kept>();
  kept_->text.Assign(engine_.Text);
  kept_->cursor = engine_.Text.GetCursorPos();
  kept_->attr = engine_.Text.CurrentAttr;
}

bool EditBox::UpdateEditBox() {
  if (!IsActive() || checking_ || engine_.Text.LayoutIsOff()) return false;
  const ScopedValue checking(checking_, true);
  if (Modes.Has(wpemAutoSizeWidth)) FitWidth();
  if (Modes.Has(wpemAutoSizeHeight) && !FitHeight() && Modes.Has(wpemLimitTextHeight)) {
    Restore();
    return false;
  }
  const bool wants_text = std::exchange(flow_in_pending_, false);
  if (Modes.Has(wpemCheckTextFlow) && (wants_text || Overflows())) FlowIn();
  if (!Overflows()) {
    if (kept_) Keep();  // what has been accepted is never taken back
    return false;
  }
  if (Modes.Has(wpemCheckTextFlow) && OnEditBoxTextFlowsOut)
    FlowOut();
  else if (Modes.Has(wpemLimitTextHeight))
    Restore();
  return Overflows();
}

bool EditBox::Overflows() const {
  const TextView& view = engine_.View;
  if (!view.Has(PaintMode::SingleLine)) return engine_.Layout.GetTextHeight() > view.WindowHeight();
  const TextLine first = engine_.Positions.FirstLine(*engine_.Text.FirstPar());
  return first.Next() || (MaxLength > 0 && MaxLength < first->Length()) ||
         (view.Has(PaintMode::SingleLineWidth) && first->width > view.WindowWidth());
}

void EditBox::FitWidth() {
  int widest = 0;
  for (const TWPParRecord& par : engine_.Text.Edited()) {
    int width = 0;
    for (const int advance : engine_.Layout.Of(par).advances) width += advance;
    widest = std::max(widest, width);
  }
  const TSize box = engine_.Link().BoxSize();
  TSize wanted{engine_.View.DocToScreen(widest) + kSpareWidth, box.cy};
  if (wanted == box) return;
  bool allow = true;
  if (OnEditBoxChangeWidth) OnEditBoxChangeWidth(engine_.Editor(), wanted.cx, allow, wanted.cy);
  if (allow) engine_.Link().ResizeBox(wanted);
}

// False when the text needs more than the box gets.
bool EditBox::FitHeight() {
  const TSize box = engine_.Link().BoxSize();
  const int needed = engine_.View.DocToScreen(engine_.Layout.GetTextHeight()) + kSpareHeight;
  if (needed == box.cy) return true;
  TSize wanted{box.cx, needed};
  bool allow = true;
  if (OnEditBoxChangeHeight) OnEditBoxChangeHeight(engine_.Editor(), wanted.cx, allow, wanted.cy);
  if (allow) engine_.Link().ResizeBox(wanted);
  return (allow ? wanted.cy : box.cy) >= needed;
}

// All text of the other box comes; what is too much flows out again.
void EditBox::FlowIn() {
  TWPRTFTextPaint* other = nullptr;
  if (OnEditBoxTextFlowsIn) OnEditBoxTextFlowsIn(engine_.Editor(), other);
  if (!other || other == &engine_ || other->Text.IsEmpty()) return;
  TWPRTFText& text = engine_.Text;
  TMemoryStream stream;
  if (other->Text.Io.SaveRangeToStream("RTF", {}, stream) != IoResult::Ok) return;
  stream.SetPosition(0);
  const int cursor = text.GetCursorPos();
  text.ClearSelection();
  text.Cursor = EndOf(*text.Edited().Last());
  const ScopedValue format(text.Io.TextLoadFormat, "RTF");
  const bool arrived = text.Io.LoadFromStream(stream) == IoResult::Ok;
  text.SetCursorPos(cursor);
  if (!arrived) return;
  text.History.ClearUndo();
  other->Text.Clear();
  other->Text.History.ClearUndo();
}

void EditBox::TextArrived() {
  if (text_is_flowing) engine_.Text.History.ClearUndo();
}

void EditBox::FlowOut() {
  TWPRTFText& text = engine_.Text;
  const TextLine line = engine_.Positions.FindLineAtPoint({0, engine_.View.WindowHeight()}).line;
  const bool moves_whole = line.par->Has(parKeepTogether) && line.par->Prev();
  TextRange rest{moves_whole ? TextPos{line.par, 0} : line.Start(), EndOf(*text.Edited().Last())};
  if (line.par->IsCell()) rest.start = {&FirstCellOfRow(*line.par), 0};
  const int cursor = text.GetCursorPos(), cut = rest.start.Absolute();
  if (cut == 0) return;
  if (rest.start != rest.end) {
    TMemoryStream stream;
    if (text.Io.SaveRangeToStream("RTF", rest, stream) != IoResult::Ok) return;
    stream.SetPosition(0);
    const ScopedValue flowing(text_is_flowing, true);
    OnEditBoxTextFlowsOut(engine_.Editor(), stream);
    DeleteRange(text, rest);
    text.History.ClearUndo();
    text.SetCursorPos(cursor);
  }
  engine_.View.ScrollTo(0, 0);
  if (Modes.Has(wpemAutoSizeHeight)) FitHeight();
  engine_.FormatAndShow();

  TWPRTFTextPaint* next = nullptr;
  if (cursor >= cut && Modes.Has(wpemCheckCursorMovement) && OnEditBoxCursorLeaves && !text_is_flowing)
    OnEditBoxCursorLeaves(engine_.Editor(), next);
  if (!next) return;
  next->Text.SetCursorPos(cursor - cut);
  next->Link().TakeFocus();
  next->View.KeepCursorVisible();
}

void EditBox::Restore() {
  if (!kept_) return;
  engine_.Text.Assign(kept_->text);
  engine_.Text.SetCursorPos(kept_->cursor);
  engine_.Text.CurrentAttr = kept_->attr;
  kept_.reset();  // it belongs to that one input
  engine_.FormatAndShow();
}

}  // namespace quillbox::wp
