#include "wordproc/ui/editor/mouse.h"

#include "platform/base/ansi.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/ui/editor/hyperlinks.h"
#include "wordproc/ui/editor/rtf_edit.h"
#include "wordproc/ui/editor/words.h"

namespace quillbox::wp {
namespace {

constexpr int kDragDistance = 6;  // layout units, both directions together
constexpr int kScrollMilliseconds = 50;
constexpr int kScrollStep = 16;  // pixels, at least
constexpr WrtStyle kSpellingMarks{afsMisSpelled, afsWasChecked};

// Only what a handler has changed, so that a word keeps its differences in all else.
void TakeDifferences(TWPCharAttrRecord& attr, const TWPCharAttrRecord& before, const TWPCharAttrRecord& after) {
  attr.Style.Take((before.Style - after.Style) | (after.Style - before.Style), after.Style);
  for (const auto field :
       {&TWPCharAttrRecord::Color, &TWPCharAttrRecord::BGColor, &TWPCharAttrRecord::Font, &TWPCharAttrRecord::Size})
    if (before.*field != after.*field) attr.*field = after.*field;
}

}  // namespace

// False when the handler has freed the editor or taken the focus away, to a dialog perhaps: the
// button may be up by then, and the next press only brings the focus back.
template <class Event, class... Args>
bool EditorMouse::FireGuarded(const Event& event, Args... args) {
  if (!event) return true;
  const auto life = editor_.Life();
  const ScopeExit done([&] {
    if (!life.expired()) in_handler_ = focus_lost_ = false;
  });
  in_handler_ = true;
  event(&editor_, args...);
  if (life.expired()) return false;
  if (!focus_lost_) return true;
  EndTracking();
  focus_only_next_press_ = true;
  return false;
}

void EditorMouse::FocusLost() { focus_lost_ = in_handler_; }

void EditorMouse::EndTracking() {
  if (std::exchange(selecting_, false)) editor_.KillTimer(kScrollTimer);
  drag_armed_.reset();
  columns_.End();
}

// ---- What lies at a point ----

TextPos EditorMouse::CharAt(TPoint at) const { return engine_.Positions.CharAtPoint(engine_.View.FromWindow(at)); }

bool EditorMouse::IsSelected(TextPos place) const {
  if (!place) return false;
  const TextRange selection = text_.Selection();
  return place.par->Has(parCellSelected) || (!IsBefore(place, selection.start) && IsBefore(place, selection.end));
}

bool EditorMouse::PointInSelection(TPoint at) const {
  return editor_.Transfer.DragAndDropSupport && editor_.HasSelection() && text_.CellSelCount == 0 &&
         IsSelected(CharAt(at));
}

bool EditorMouse::BesidePage(TPoint at) const {
  const TextView& view = engine_.View;
  if (view.GetLayoutMode() != wplayLayout && view.GetLayoutMode() != wplayFullLayout) return false;
  const int x = at.x + view.DocToScreen(view.ScrollX());
  return x < view.GetXOffset() || x > view.ContentWidth() - view.GetXOffset();
}

TCursor EditorMouse::ShapeAt(TPoint at) {
  if (selecting_ || !engine_.View.IsLive() || !editor_.ClientRect().Contains(at)) return editor_.GetCursor();
  const EditorDisplay::TopFirst top_first(editor_.Display);
  if (columns_.Active() || (!editor_.GetReadOnly() && columns_.CellAtBorder(at))) return crHSplit;
  if (BesidePage(at) || PointInSelection(at)) return crArrow;
  if (TextObjectCursor != crDefault && text_.EditOptions.Has(wpObjectSelecting) &&
      editor_.Objects.ObjectAtPoint(at))
    return TextObjectCursor;
  if (HyperLinkCursor != crDefault && GetHyperlinkAt(CharAt(at))) return HyperLinkCursor;
  return editor_.GetCursor();
}

// ---- Pressing ----

void EditorMouse::Down(TMouseButton button, TShiftState shift, TPoint at) {
  press_ = last_ = at;
  button_ = button;
  press_taken_ = true;
  if (focus_only_next_press_) {
    editor_.FocusIfPossible();
    return;
  }
  if (button == mbLeft && columns_.Begin(at)) {
    FireGuarded(editor_.OnMouseDown, button, shift, at.x, at.y);
    return;
  }
  if (button == mbLeft && !shift.shift && !shift.double_click && !editor_.GetReadOnly() && PointInSelection(at)) {
    drag_armed_ = at;
    press_taken_ = false;
    FireGuarded(editor_.OnMouseDown, button, shift, at.x, at.y);
    return;
  }
  if (editor_.Objects.MouseDown(button, shift, at)) return;
  if (!FireGuarded(editor_.OnMouseDown, button, shift, at.x, at.y)) return;
  button == mbLeft ? LeftDown(shift, at) : OtherButtonDown(shift, at);
}

void EditorMouse::OtherButtonDown(TShiftState shift, TPoint at) {
  if (OnMouseDownRight) {
    DoMouseDownRight(CharAt(at), shift, at);
  } else if (!IsSelected(CharAt(at))) {  // else a menu is about to offer something for the selection
    editor_.HideSelection();
    engine_.Moves.SetCursorAtPoint(at, true, false);
    text_.History.NewUndoLevel();
  }
}

void EditorMouse::LeftDown(TShiftState shift, TPoint at) {
  editor_.FocusIfPossible();
  editor_.Objects.ForgetClicked();
  const bool may_follow_link = !shift.shift && (shift.double_click || OneClickHyperlink);
  if (may_follow_link && DoubleClickAt(at, shift.double_click)) return;
  if (editor_.Display.GetCaretDisabled() || (shift.double_click && editor_.HasSelection())) return;
  press_taken_ = false;
  if (!shift.shift || !editor_.HasSelection()) editor_.HideSelection();
  if (shift.shift && !text_.SelStart) engine_.Marking.SetSelectionMark(text_.Cursor, SelectionMark::Anchor);
  engine_.Marking.Extending = shift.shift;
  engine_.Moves.SetCursorAtPoint(at, false, true);
  BeginSelecting();
}

void EditorMouse::BeginSelecting() {
  selecting_ = true;
  editor_.SetTimer(kScrollTimer, kScrollMilliseconds);
  engine_.View.MakeCursorVisible();
  text_.History.NewUndoLevel();
}

bool EditorMouse::DoubleClickAt(TPoint at, bool is_double) {
  const TextPos place = CharAt(at);
  if (!place) return false;
  if (const std::optional<Hyperlink> link = GetHyperlinkAt(place)) {
    editor_.DoHyperlink(Utf16ToAnsi(link->text), Utf16ToAnsi(link->target),
                        engine_.Positions.GetPositionInfo(place).lines_before);
    return true;
  }
  const bool outside_fields = engine_.Fields.IsForm() && engine_.Fields.HotStyleAtPos(place) == FieldPlace::Outside;
  if (!is_double || outside_fields) return false;
  const TextRange range = DoubleClickRange(text_, place);
  if (range.start != range.end) editor_.SetSelection(range.start.Absolute(), range.end.offset - range.start.offset);
  return false;
}

bool EditorMouse::DoMouseDownRight(TextPos place, TShiftState shift, TPoint at) {
  if (!OnMouseDownRight || !place) return false;
  const TextRange range = WordRange(place);
  const int position = range.start.Absolute();
  const int length = range.end.offset - range.start.offset;
  if (length == 0) return false;
  const std::u16string old_word(place.par->Text().substr(range.start.offset, length));
  const TWPCharAttrRecord old_look = place.par->AttrAt(range.start.offset);
  std::u16string word = old_word;
  TWPCharAttrRecord look = old_look;
  const auto life = editor_.Life();
  OnMouseDownRight(&editor_, mbRight, shift, at, position, length, word, look);
  if (life.expired()) return true;

  // The handler, and CanEdit too, may have changed the text.
  const auto find_word = [&] {
    const TextPos start = text_.Edited().PosAt(position);
    return start.par->Text().substr(start.offset, length) == old_word ? start : TextPos{};
  };
  const auto change_look = [&](TWPCharAttrRecord& attr) { TakeDifferences(attr, old_look, look); };
  TWPCharAttrRecord without_marks = look;
  without_marks.Style.Take(kSpellingMarks, old_look.Style);
  if (word == old_word && without_marks == old_look) {
    if (const TextPos start = find_word())
      if (start.par->ChangeAttrsUnmarked(start.offset, start.offset + length, change_look))
        engine_.View.InvalidatePar(*start.par);
    return true;
  }
  editor_.ApplyEdit([&] {
    const TextPos start = find_word();
    if (!start || !engine_.Deleting.MayChange({start, {start.par, start.offset + length}})) return;
    const SeparateStep step(text_, UndoAction::Input);
    editor_.HideSelection();
    text_.History.SaveUndo(start.par, SnapshotKind::Text);
    if (word == old_word)
      start.par->ChangeAttrs(start.offset, start.offset + length, change_look);
    else
      ReplaceChars(text_, start, length, word, &look);
    engine_.FormatAndShow();
  });
  return true;
}

// ---- Moving ----

void EditorMouse::Move(TShiftState shift, TPoint at) {
  last_ = at;
  if (!shift.left) EndTracking();  // the release went elsewhere
  if (columns_.Active()) return columns_.Drag(shift, at);
  editor_.Objects.MouseMove(button_, shift, at);
  if (drag_armed_) {
    const TPoint way = engine_.View.FromWindow(at) - engine_.View.FromWindow(*drag_armed_);
    if (std::abs(way.x) + std::abs(way.y) > kDragDistance) {
      drag_armed_.reset();
      press_taken_ = true;
      editor_.BeginDrag(true);
    }
  }
  if (!FireGuarded(editor_.OnMouseMove, shift, at.x, at.y) || !engine_.View.IsLive()) return;
  editor_.Display.SetScrollTrackingPending(false);
  std::optional<EditorDisplay::TopFirst> top_first;
  if (!selecting_ && editor_.ClientRect().Contains(at)) top_first.emplace(editor_.Display);
  if (selecting_ || top_first) engine_.Hot.TrackMouseOver(CharAt(at));
  if (selecting_ && (at != press_ || editor_.HasSelection())) SelectTo(at);
}

// Up to the edge of the window. Only the timer scrolls.
void EditorMouse::SelectTo(TPoint at) {
  const TRect window = editor_.ClientRect();
  const TPoint inside{std::clamp(at.x, 0, std::max(window.right - 1, 0)),
                      std::clamp(at.y, 0, std::max(window.bottom - 1, 0))};
  engine_.Moves.SetCursorAtPoint(inside, false, true);
}

// By as much as the mouse is beyond the window, whatever lies there: no line does between two pages.
void EditorMouse::AutoScroll() {
  const TRect window = editor_.ClientRect();
  if (!selecting_ || window.Contains(last_)) return;
  TextView& view = engine_.View;
  if (last_.y < 0) view.ScrollUp(std::max(-last_.y, kScrollStep));
  if (last_.y >= window.bottom) view.ScrollDown(std::max(last_.y - window.bottom, kScrollStep));
  if (last_.x < 0) view.ScrollLeft(std::max(-last_.x, kScrollStep));
  if (last_.x >= window.right) view.ScrollRight(std::max(last_.x - window.right, kScrollStep));
  SelectTo(last_);
}

void EditorMouse::Leave() { engine_.Hot.TrackMouseOver({}); }

// ---- Releasing ----

void EditorMouse::Up(TMouseButton button, TShiftState shift, TPoint at) {
  const bool on_border = columns_.Active() && at == press_;  // it was meant for the text beside it
  const bool was_click =
      button == mbLeft && (on_border || (!press_taken_ && (drag_armed_ || (selecting_ && at == press_))));
  if (button == mbLeft) EndTracking();
  editor_.Objects.MouseUp(button, shift, at);
  if (!FireGuarded(editor_.OnMouseUp, button, shift, at.x, at.y)) return;
  if (was_click && !shift.shift) PlaceCursorAt(at);
  if (!editor_.HasSelection() && text_.CellSelCount == 0 && text_.SelStart) engine_.Marking.HideSelection();
  editor_.Transfer.ReportEditState();
}

void EditorMouse::PlaceCursorAt(TPoint at) {
  editor_.FocusIfPossible();
  editor_.HideSelection();
  if (!editor_.Display.GetCaretDisabled()) engine_.Moves.SetCursorAtPoint(at, true, false);
  text_.History.NewUndoLevel();
}

void EditorMouse::Click() {
  const bool on_object =
      press_taken_ && editor_.Objects.ObjectAtPoint(press_) == editor_.Objects.ObjectAtPoint(last_);
  if (!on_object || !editor_.Objects.Click(last_, false)) FireGuarded(editor_.OnClick);
}

void EditorMouse::DblClick() { FireGuarded(editor_.OnDblClick); }

}  // namespace quillbox::wp
