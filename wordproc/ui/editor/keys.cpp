#include "wordproc/ui/editor/keys.h"

#include "platform/base/unicode.h"
#include "platform/ui/input.h"
#include "wordproc/engine/editing/steps.h"
#include "wordproc/ui/editor/rtf_edit.h"
#include "wordproc/ui/editor/words.h"

namespace quillbox::wp {
namespace {

// Western, Central European, Cyrillic, Greek, Turkish, Baltic, Hebrew, Arabic, Vietnamese, Thai.
constexpr int kKeyboardCharsets[] = {0, 238, 204, 161, 162, 186, 177, 178, 163, 222};

constexpr char16_t Ctrl(char letter) { return static_cast<char16_t>(letter - 'A' + 1); }
bool ShiftOnly(TShiftState shift) { return shift.shift && !shift.ctrl && !shift.alt; }
bool CtrlOnly(TShiftState shift) { return shift.ctrl && !shift.shift && !shift.alt; }

}  // namespace

void EditorKeys::KeyDown(int& key, TShiftState shift) {
  switch (key) {
    case vkBack:
    case vkDelete: (key == vkBack) != RightToLeft() ? Backspace(shift) : Delete(shift); break;
    case vkTab: MovesInTable() ? TabInTable(shift) : Tab(shift); break;
    case vkLeft:
    case vkRight: MoveSideways(key == vkRight, shift); break;
    case vkUp:
    case vkDown: MoveByLine(key == vkDown, shift); break;
    case vkHome:
    case vkEnd: MoveToEdge(key == vkEnd, shift); break;
    case vkPageUp:
    case vkPageDown: MoveByPage(key == vkPageDown, shift); break;
    case vkInsert: Insert(shift); break;
    case vkReturn:
      if (!shift.ctrl) break;
      key = 0;
      if (editor_.MayEditAtCursor()) TypeKey(kPageBreak);
      break;
    case vkMenu:
      if (editor_.Mouse.DoMouseDownRight(text_.Cursor, {}, engine_.View.CaretRect().TopLeft())) key = 0;
      break;
    case vkSubtract:
    case vkMinus:
      if (!CtrlOnly(shift) || !text_.EditOptions.Has(wpUseHyphenation)) break;
      key = 0;
      ToggleSoftHyphen();
      break;
    default: break;
  }
}

bool EditorKeys::RightToLeft() const {
  return text_.ViewOptions.Has(wpWriteRightToLeft) || text_.Cursor.par->Has(parRightToLeft);
}

// ---- Deleting ----

void EditorKeys::Backspace(TShiftState shift) {
  const ScopedValue deleting(deleting_, true);
  if (shift.alt) {
    if (!shift.shift && text_.EditOptions.Has(wpActivateUndoHotkey)) editor_.Undo();
    if (shift.shift && text_.EditOptions.Has(wpActivateRedoHotkey)) editor_.Redo();
  } else if (editor_.ObjectEnv.FramedEntry()) {
    editor_.ApplyEdit([this] { editor_.ObjectEnv.DeleteFramedObject(); });
  } else if (shift.ctrl && !shift.shift) {
    DeleteWord(false);
  } else {
    TypeKey(kBackspace);
  }
}

void EditorKeys::Delete(TShiftState shift) {
  const ScopedValue deleting(deleting_, true);
  if (!editor_.MayEditAtCursor()) return;
  if (shift.shift)
    editor_.CutToClipboard();
  else if (editor_.ObjectEnv.FramedEntry())
    editor_.ApplyEdit([this] { editor_.ObjectEnv.DeleteFramedObject(); });
  else if (shift.ctrl)
    DeleteWord(true);
  else if (!StandsAtTable(true))
    TypeKey(kDeleteKey);
  else if (const TWPParRecord& par = *text_.Cursor.par; par.Empty())  // the empty line may go
    TypeKey(par.Prev() && !par.Prev()->IsCell() ? kBackspace : kDeleteKey);
}

// From outside, with nothing selected. Held down, the keys would eat its cells.
bool EditorKeys::StandsAtTable(bool forward) const {
  if (editor_.HasSelection() || text_.CellSelCount > 0) return false;
  const TextPos place = PastUnseenMarks(text_, text_.Cursor, forward);
  const TWPParRecord* neighbour = DisplayableNeighbour(*place.par, forward);
  return neighbour && neighbour->IsCell() && !place.par->IsCell() &&
         place.offset == (forward ? place.par->Length() : 0);
}

void EditorKeys::DeleteWord(bool forward) {
  if (StandsAtTable(forward)) return;
  editor_.ApplyEdit([&] {
    if (!editor_.HasSelection())
      forward ? engine_.Moves.CursorWordRight(1, true) : engine_.Moves.CursorWordLeft(1, true);
    engine_.Deleting.DeleteSelection(true);
    editor_.HideSelection();
    editor_.KeepCursorVisible();
  });
}

// ---- Tab and Insert ----

bool EditorKeys::MovesInTable() const {
  return text_.EditOptions.Has(wpSpreadsheetCursorMovement) && text_.Cursor.par->IsCell();
}

bool EditorKeys::WantsCtrlTab() const { return MovesInTable() || CtrlTabPressed; }

void EditorKeys::Tab(TShiftState shift) {
  if (!editor_.MayEditAtCursor()) return;
  if (shift.shift)
    Fire(ShiftTabPressed);
  else if (shift.ctrl)
    Fire(CtrlTabPressed);
  else if (!shift.alt)
    TypeKey(kTab);
}

void EditorKeys::TabInTable(TShiftState shift) {
  if (CtrlOnly(shift)) return TypeKey(kTab);
  const TWPParRecord* neighbour = DisplayableNeighbour(*text_.Cursor.par, !ShiftOnly(shift));
  if (!neighbour) return editor_.UpdateWritingAttr();
  editor_.HideSelection();
  editor_.SetCursorPosition(neighbour->Start());
  text_.History.NewUndoLevel();
}

void EditorKeys::Insert(TShiftState shift) {
  if (shift.ctrl) return editor_.CopyToClipboard();
  if (shift.shift) return editor_.PasteFromClipboard();
  text_.Inserting = text_.EditOptions.Has(wpAlwaysInsert) || !text_.Inserting;
  engine_.View.MakeCursorVisible();
}

// ---- Moving ----

void EditorKeys::MoveSideways(bool right, TShiftState shift) {
  CursorMoves& moves = engine_.Moves;
  const bool extend = shift.shift;
  const bool forward = right != RightToLeft();
  if (!extend) editor_.HideSelection();
  const TextLine line = engine_.Positions.CursorLine();
  if (RightToLeft() && forward && text_.Cursor.offset >= line->end) {
    moves.SetPreferredColumn(CursorMoves::kLineEndColumn);
    moves.CursorLineUp(1, extend);
  } else if (RightToLeft() && !forward && text_.Cursor.offset == line->start) {
    moves.SetPreferredColumn(0);
    moves.CursorLineDown(1, extend);
  } else if (shift.ctrl) {
    forward ? moves.CursorWordRight(1, extend) : moves.CursorWordLeft(1, extend);
  } else {
    forward ? moves.CursorRight(1, extend) : moves.CursorLeft(1, extend);
  }
  text_.History.NewUndoLevel();
}

void EditorKeys::MoveByLine(bool down, TShiftState shift) {
  CursorMoves& moves = engine_.Moves;
  if (!shift.shift) editor_.HideSelection();
  const TextLine line = engine_.Positions.CursorLine();
  const bool at_edge = (down ? line.IsLast() : line.IsFirst()) && !DisplayableNeighbour(*line.par, down);
  if (shift.shift && at_edge) {
    moves.MoveCursor(down ? CursorMove::TextEnd : CursorMove::TextStart, true);
  } else {
    down ? moves.CursorLineDown(1, shift.shift) : moves.CursorLineUp(1, shift.shift);
    if (shift.shift && shift.ctrl) moves.MoveCursor(down ? CursorMove::LineEnd : CursorMove::LineStart, true);
  }
  text_.History.NewUndoLevel();
  if (down) Fire(engine_.Events.OnYPosChanged);
}

void EditorKeys::MoveToEdge(bool end, TShiftState shift) {
  if (!shift.shift) editor_.HideSelection();
  const CursorMove of_text = end ? CursorMove::TextEnd : CursorMove::TextStart;
  const CursorMove of_line = end ? CursorMove::LineEnd : CursorMove::LineStart;
  editor_.MoveCursor(shift.ctrl ? of_text : of_line, shift.shift);
  text_.History.NewUndoLevel();
}

void EditorKeys::MoveByPage(bool down, TShiftState shift) {
  if (shift.ctrl) return engine_.View.VScroll(down ? ScrollCommand::PageForward : ScrollCommand::PageBack);
  if (!shift.shift && text_.EditOptions.Has(wpMoveCPOnPageUpDown)) editor_.HideSelection();
  engine_.Moves.MoveCursor(down ? CursorMove::PageDown : CursorMove::PageUp, shift.shift);
  text_.History.NewUndoLevel();
}

// ---- Typing ----

void EditorKeys::ToggleSoftHyphen() {
  if (WPIsDelimiter(editor_.GetCharAtCursor())) return;
  editor_.ApplyEdit([this] {
    const TextPos place = text_.Cursor;
    const SeparateStep step(text_, UndoAction::ChangeAttributes);
    text_.History.SaveUndo(place.par, SnapshotKind::Text);
    place.par->ChangeAttrs(place.offset, place.offset + 1,
                           [](TWPCharAttrRecord& attr) { attr.Style.Set(afsHyphen, !attr.Style.Has(afsHyphen)); });
    engine_.FormatAndShow();
    editor_.KeepCursorVisible();
  });
}

void EditorKeys::Character(char16_t c, TShiftState shift) {
  const char16_t first_half = std::exchange(first_half_, 0);
  if (c != kParagraphEnd && (c < u' ' || c == kDeleteKey)) return ControlCharacter(c, shift);
  if (!editor_.MayEditAtCursor() || (shift.ctrl && !shift.alt)) return;
  if (IsHighSurrogate(c))
    first_half_ = c;
  else if (!IsLowSurrogate(c))
    Type(std::u16string(1, c == kParagraphEnd && shift.shift ? kLineBreak : c));
  else if (first_half != 0)
    Type(std::u16string{first_half, c});
}

void EditorKeys::ControlCharacter(char16_t c, TShiftState shift) {
  if (c == vkEscape) return editor_.HideSelection();
  if (c == Ctrl('Y') && text_.EditOptions.Has(wpActivateRedoHotkey)) return editor_.Redo();
  if (c == Ctrl('Z') && text_.EditOptions.Has(wpActivateUndoHotkey)) return editor_.Undo();
  if (shift.shift) return;
  if (c == Ctrl('A')) editor_.SetSelection(0, INT_MAX);
  if (c == Ctrl('C')) editor_.CopyToClipboard();
  if (c == Ctrl('V')) editor_.PasteFromClipboard();
  if (c == Ctrl('X')) editor_.CutToClipboard();
}

void EditorKeys::Type(std::u16string_view chars) {
  const char16_t c = chars.front();
  if (!engine_.Box.CanInsertChars(c, static_cast<int>(chars.size()))) return;
  editor_.ApplyEdit([&] {
    if (WPIsDelimiter(c)) editor_.DoAfterCompleteWord(c);
    if (c == kParagraphEnd) text_.History.NewUndoLevel();
    text_.CurrentAttr.Style.Remove(afsHidden);
    FollowKeyboardLanguage(c);
    if (!text_.Inserting) SpareUnseenMarks(true);
    const ScopedValue typing(typing_, true);
    engine_.Typing.InputText(chars, true);
  });
}

void EditorKeys::TypeKey(char16_t key) {
  if (key == kTab && !engine_.Box.CanInsertChars(key, 1)) return;
  editor_.ApplyEdit([&] {
    if (key == kBackspace || key == kDeleteKey) SpareUnseenMarks(key == kDeleteKey);
    engine_.Typing.InputText(std::u16string_view(&key, 1), true);
  });
}

// A key takes the character that she sees. In its place a mark would go, and with it the whole
// bookmark, while the text stays as it was.
void EditorKeys::SpareUnseenMarks(bool forward) {
  if (!editor_.HasSelection()) text_.Cursor = PastUnseenMarks(text_, text_.Cursor, forward);
}

// Keys arrive as Unicode, so the character itself tells that she has switched the keyboard. That
// matters only to a text that holds nothing but the code pages of its fonts.
void EditorKeys::FollowKeyboardLanguage(char16_t typed) {
  if (text_.GetMemoryFormat() != fmRichText || text_.EditOptions.Has(wpDeactivateCharsetSwitching)) return;
  const auto has_it = [typed](int charset) { return UnicodeToByte(typed, CharsetToCodePage(charset)).has_value(); };
  const int present = text_.Header.Fonts[text_.CurrentAttr.Font].Charset;
  if (present == kSymbolCharset || has_it(present)) return;
  const auto found = std::find_if(std::begin(kKeyboardCharsets), std::end(kKeyboardCharsets), has_it);
  if (found != std::end(kKeyboardCharsets)) SetKeyboardCharset(*found);
}

void EditorKeys::SetKeyboardCharset(int charset) {
  const std::string name = text_.Header.Fonts[text_.CurrentAttr.Font].Name;
  text_.CurrentAttr.Font = static_cast<std::uint8_t>(text_.Header.AddFontCharset(name, charset));
}

}  // namespace quillbox::wp
