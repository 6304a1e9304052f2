#include "wordproc/engine/editing/input_run.h"

#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {
namespace {

// What belongs to the characters that are there, and never to new ones.
constexpr WrtStyle kPassingStyles{afsWasChecked, afsMisSpelled, afsHyphen, afsHotStyle, afsDelete};

bool IsKey(char16_t c) { return c == kBackspace || c == kPageBreak || c == kParagraphEnd || c == kDeleteKey; }

}  // namespace

void InputRun::Take(std::u16string_view chars) {
  ForgetBegunItem(text_);
  while (!chars.empty() && !ended_) {
    const char16_t first = chars.front();
    const size_t count = PlainLength(chars);
    if (!IsDropped(first) && (engine_.Typing.special_ || engine_.Fields.CanInputChar(first))) {
      previous_ = chars[count - 1];
      IsKey(first) ? TakeKey(first) : TakeCharacters(chars.substr(0, count));
    }
    chars.remove_prefix(count);
  }
}

// The characters at the start that can be treated alike; at least one.
size_t InputRun::PlainLength(std::u16string_view chars) const {
  const bool is_form = engine_.Fields.IsForm();
  const auto stands_alone = [is_form](char16_t c) {
    return c == 0 || c == kLineBreak || IsKey(c) || (is_form && (c == WPFieldStartChar || c == WPFieldEndChar));
  };
  if (stands_alone(chars.front()) || (is_form && !text_.Inserting)) return 1;
  return std::find_if(chars.begin(), chars.end(), stands_alone) - chars.begin();
}

bool InputRun::IsDropped(char16_t c) const {
  const TextTyping& typing = engine_.Typing;
  if (c != kLineBreak) return c == 0;
  return typing.DropLineFeeds || (typing.DropLineFeedAfterReturn && previous_ == kParagraphEnd);
}

void InputRun::TakeKey(char16_t key) {
  switch (key) {
    case kBackspace: Backspace(); break;
    case kDeleteKey: Delete(); break;
    case kPageBreak: PageBreak(); break;
    default: NewParagraph(false);
  }
}

void InputRun::TakeCharacters(std::u16string_view chars) {
  NotifyBeforeChange();
  if (!MakeRoom(false)) return;
  const TextTyping& typing = engine_.Typing;
  if (text_.CurrentAttr.Style.Has(afsHidden) && !typing.ProgramInsertion && !typing.special_) return;
  while (!chars.empty()) chars.remove_prefix(InsertSome(chars));
  if (previous_ == kLineBreak && inserted_) Reach(RepaintLevel::Window);
}

// Returns how many characters are done with. A refused one still moves the cursor on.
size_t InputRun::InsertSome(std::u16string_view chars) {
  TWPCharAttrRecord attr = text_.CurrentAttr;
  attr.Style -= kPassingStyles;
  TextPos& cursor = text_.Cursor;
  const bool inserted = InsertChar(text_, cursor, chars.front(), attr);
  cursor.offset = std::min(cursor.offset + 1, cursor.par->Length());
  if (!inserted) return 1;
  inserted_ = true;
  Reach(RepaintLevel::Lines);
  // Where the second character may go in, so may all: their neighbours stay the same.
  if (chars.size() == 1 || !text_.Inserting || CursorIsProtected()) return 1;
  InsertTextAtCursor(text_, chars.substr(1), attr);
  return chars.size();
}

// Deletes the selection. False when it has to stay.
bool InputRun::MakeRoom(bool by_delete_key) {
  selection_deleted_ = false;
  const bool has_selection = text_.CellSelCount > 0 || (text_.HasTextSelection() && text_.SelStart != text_.SelEnd);
  if (!has_selection) {
    if (text_.SelStart) engine_.Marking.HideSelection();  // an anchor would not keep its place
    return true;
  }
  selection_deleted_ = engine_.Deleting.DeleteSelection(by_delete_key);
  if (selection_deleted_)
    Reach(RepaintLevel::Window);
  else
    ended_ = true;
  return selection_deleted_;
}

void InputRun::NotifyBeforeChange() {
  const unsigned id = text_.Cursor.par->Id();
  if (std::exchange(engine_.Typing.last_reported_par_, id) != id || text_.HasTextSelection())
    Fire(text_.Events.SaveForUNDO);
}

bool InputRun::CursorIsProtected() {
  const ScopedValue quiet(text_.Switches.QuietProtection, true);
  return IsProtectedPos(text_, text_.Cursor);
}

// Text that no longer fits ends the input.
void InputRun::CheckEditBox() {
  if (engine_.Box.Modes.HasAny({wpemLimitTextHeight, wpemCheckTextFlow})) ended_ |= engine_.Box.UpdateEditBox();
}

RepaintLevel InputRun::Finish() {
  if (level_ == RepaintLevel::None) {
    engine_.FormatAndShow();
    return level_;
  }
  engine_.Layout.Words.UncheckAtCursor();
  const bool shown = !text_.LayoutIsOff() && !engine_.View.Has(PaintMode::NoCanvas);
  if (shown && level_ == RepaintLevel::Lines) {
    const LayoutChange change = engine_.Layout.Update();
    if (change == LayoutChange::LineHeights || change == LayoutChange::LineCount) level_ = RepaintLevel::Window;
  }
  engine_.FormatAndShow();
  if (page_break_) engine_.View.KeepCursorVisible();
  return text_.Cursor.par->Next() ? level_ : RepaintLevel::Window;
}

}  // namespace quillbox::wp
