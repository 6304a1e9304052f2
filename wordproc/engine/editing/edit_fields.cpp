#include "wordproc/engine/editing/edit_fields.h"

#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/steps.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kBothMarks[] = {WPFieldStartChar, WPFieldEndChar, 0};

char16_t CharAt(TextPos place) { return place ? place.par->CharAt(place.offset) : u'\0'; }
TextPos Behind(TextPos mark) { return {mark.par, mark.offset + 1}; }

// The first of `marks` at or after the place.
TextPos FindAfter(TextPos place, std::u16string_view marks) {
  for (; place; place = {place.par->Next(), 0})
    if (const size_t at = place.par->Text().find_first_of(marks, place.offset); at != std::u16string_view::npos)
      return {place.par, static_cast<int>(at)};
  return {};
}

// The last of them before it.
TextPos FindBefore(TextPos place, std::u16string_view marks) {
  for (;; place = EndOf(*place.par->Prev())) {
    const size_t at = place.par->Text().substr(0, place.offset).find_last_of(marks);
    if (at != std::u16string_view::npos) return {place.par, static_cast<int>(at)};
    if (!place.par->Prev()) return {};
  }
}

// The start mark of the field in which the place lies; none outside.
TextPos FieldOf(TextPos place) {
  const TextPos mark = CharAt(place) == WPFieldStartChar ? TextPos() : FindBefore(place, kBothMarks);
  return CharAt(mark) == WPFieldStartChar ? mark : TextPos();
}

}  // namespace

// ---- Where a place lies ----

FieldPlace EditFields::HotStyleAtPos(TextPos place) {
  reference_ = 0;
  if (!place) return FieldPlace::Outside;
  place = Clamped(place);
  const TextPos start = FieldOf(place);
  const bool before_end = CharAt(place) == WPFieldEndChar;
  if (!start && !before_end) return FieldPlace::Outside;
  const TextPos mark = start ? start : place;
  if (const TWPCharAttrRecord& attr = mark.par->AttrAt(mark.offset); attr.Style.Has(afsIsInsertpoint))
    reference_ = attr.Obj;
  const bool after_start = start && Behind(start) == place;
  if (!before_end) return after_start ? FieldPlace::AfterStart : FieldPlace::Inside;
  text_.Inserting = true;
  return after_start ? FieldPlace::InEmpty : FieldPlace::BeforeEnd;
}

bool EditFields::CanInputChar(char16_t c) {
  if (!IsForm()) return true;
  if (c == WPFieldStartChar || c == WPFieldEndChar || HotStyleAtCursor() == FieldPlace::Outside) return false;
  if (reference_ != 0) {
    text_.CurrentAttr.Style.Add(afsAutomatic);
    text_.CurrentAttr.Obj = reference_;
  }
  return true;
}

bool EditFields::IsInOneField(TextRange range) const {
  if (!FieldOf(range.start)) return false;
  const TextPos end = FindAfter(range.start, kBothMarks);
  return !end || !IsBefore(end, range.end);
}

bool EditFields::SelectionInEditField() const {
  if (!engine_.Marking.Extending) return false;
  const TextPos anchor = text_.SelStart ? text_.SelStart : text_.Cursor;
  return IsInOneField(IsBefore(text_.Cursor, anchor) ? TextRange{text_.Cursor, anchor}
                                                     : TextRange{anchor, text_.Cursor});
}

// ---- From field to field ----

TextPos EditFields::FindFieldStartBefore(TextPos place) const {
  return FindBefore(Behind(place ? place : text_.Cursor), {&WPFieldStartChar, 1});
}

TextPos EditFields::FindFieldEndAfter(TextPos place) const {
  return FindAfter(place ? place : text_.Cursor, {&WPFieldEndChar, 1});
}

bool EditFields::NextEditField(TextPos from) {
  const TextPos mark = FindAfter(from ? from : TextPos{text_.FirstPar(), 0}, {&WPFieldStartChar, 1});
  if (!mark || !text_.Header.KeepAttributes) return false;
  text_.Cursor = Behind(mark);
  return true;
}

bool EditFields::PrevEditField(TextPos from) {
  const TextPos mark = FindBefore(from ? from : EndOf(*text_.Edited().Last()), {&WPFieldEndChar, 1});
  if (!mark || !text_.Header.KeepAttributes) return false;
  text_.Cursor = mark;
  return true;
}

void EditFields::EnterFieldOfLine(bool extended) {
  TextPos& cursor = text_.Cursor;
  if (const TextPos own = extended && text_.SelStart ? FieldOf(text_.SelStart) : TextPos()) {
    const TextPos end = FindFieldEndAfter(own);
    cursor = end && IsBefore(own, cursor) ? end : Behind(own);
    return;
  }
  const TextLine line = engine_.Positions.CursorLine();
  const std::u16string_view chars = cursor.par->Text().substr(line->start, line->Length());
  size_t mark = chars.rfind(WPFieldStartChar, cursor.offset - line->start);
  if (mark == chars.npos) mark = chars.find(WPFieldStartChar);
  if (mark != chars.npos) cursor.offset = line->start + static_cast<int>(mark) + 1;
}

// ---- Around a move ----

void EditFields::BeforeCursorMove(bool forward, bool jump) {
  if (ForgetBegunItem(text_)) engine_.FormatAndShow();
  if (!IsForm()) return;
  HotStyleAtCursor();
  const auto absolute = [](TextPos place) { return place ? place.Absolute() : -1; };
  before_ = {text_.GetCursorPos(), absolute(text_.SelStart), absolute(text_.SelEnd), reference_, forward, jump};
}

bool EditFields::AfterCursorMove() {
  if (!IsForm()) return true;
  const bool extending = engine_.Marking.Extending;
  if (extending ? SelectionInEditField() : HotStyleAtCursor() != FieldPlace::Outside) {
    if (ChangeFocus()) return true;
  } else if (before_.jump && !extending) {
    const TextPos from = text_.Edited().PosAt(before_.cursor);
    if ((before_.forward ? NextEditField(from) : PrevEditField(from)) && ChangeFocus()) return false;
  }
  GoBack();
  return false;
}

// Tells of the field that is left and of the one that is entered. False when a handler refuses.
bool EditFields::ChangeFocus() {
  HotStyleAtCursor();
  const int entered = reference_;
  if (entered == before_.field) return true;
  if (Refuses(before_.field, false)) return false;
  if (!Refuses(entered, true)) return true;
  Refuses(before_.field, true);
  return false;
}

bool EditFields::Refuses(int field, bool entering) const {
  bool refuse = false;
  if (field != 0)
    Fire(engine_.Editing.OnEditFieldFocus, text_.Insertpoints.GetItemName(field), field, entering, refuse);
  return refuse;
}

void EditFields::GoBack() {
  const auto place = [this](int absolute) { return absolute < 0 ? TextPos() : text_.Edited().PosAt(absolute); };
  text_.Cursor = place(before_.cursor);
  text_.SelStart = place(before_.sel_start);
  text_.SelEnd = place(before_.sel_end);
  reference_ = before_.field;
  engine_.Selection.SelectionChanged();
}

}  // namespace quillbox::wp
