// Whether the editor's text may change, what follows when it has, and when that is shown.
#include "wordproc/document/objects/entries.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr int kHeightTolerance = 4;  // layout units

}  // namespace

bool TWPCustomRtfEdit::CanEdit() {
  Display.SetScrollTrackingPending(false);
  if (GetReadOnly()) return false;
  TWPRTFTextInput& engine = Engine();
  if (engine.Box.Modes.Has(wpemLimitTextHeight) && !Keys.Deleting() && HandleAllocated() &&
      GetTextHeight() > engine.View.WindowHeight() + kHeightTolerance)
    return false;
  engine.Box.KeepState();
  return true;
}

bool TWPCustomRtfEdit::MayEditAtCursor() const {
  return !GetEditOptions().Has(wpNoEditOutsideTable) || Document().Cursor.par->IsCell();
}

void TWPCustomRtfEdit::Changed() {
  SetModified(true);
  if (OnChange) OnChange(this);
}

bool TWPCustomRtfEdit::ApplyEdit(const std::function<void()>& change) {
  if (!CanEdit()) return false;
  const auto state = [this] { return std::pair(Document().EditedId(), Document().Edited().Revision()); };
  const auto before = state();
  try {
    change();
  } catch (...) {
    if (state() != before) Changed();
    throw;
  }
  if (state() == before) return false;
  Changed();
  return true;
}

void TWPCustomRtfEdit::SetModified(bool on) {
  if (std::exchange(modified_, on) == on || !OnChangeModified || telling_modified_) return;
  const ScopedValue telling(telling_modified_, true);
  OnChangeModified(this);
}

void TWPCustomRtfEdit::Undo() { StepThroughHistory(false); }
void TWPCustomRtfEdit::Redo() { StepThroughHistory(true); }

void TWPCustomRtfEdit::StepThroughHistory(bool forward) {
  UndoHistory& history = Document().History;
  const auto has_step = [&] { return forward ? history.CanRedo() : history.CanUndo(); };
  Mouse.EndTracking();
  if (!has_step() || !CanEdit() || !has_step()) return;  // CanEdit may have loaded the text anew
  HideSelection();
  Engine().Fields.BeforeCursorMove(true, false);
  forward ? history.Redo() : history.Undo();
  Engine().Fields.AfterCursorMove();
  UpdateWritingAttr();  // a format that was undone is not written on with
  Engine().FormatAndShow();
  Engine().View.RequestRepaint(kAllUpdates);
  KeepCursorVisible();
  FocusIfPossible();
  Changed();
  if (AfterUndo) AfterUndo(this);
}

void TWPCustomRtfEdit::BeginBulkUpdate() {
  if (bulk_count_++ > 0) return;
  BeginUpdate();
  Document().BeginUpdate();
}

void TWPCustomRtfEdit::EndBulkUpdate() {
  if (bulk_count_ == 0 || --bulk_count_ > 0) return;
  const EditorDisplay::TopFirst top_first(Display);
  const PaintLock lock(*this);
  EndUpdate();  // that of BeginBulkUpdate; the lock ends however this does
  const UpdateScope layout(Document());
  Document().EndUpdate();
  InitializeObjects(Document());
  UpdateNumbering(Document());
}

void TWPCustomRtfEdit::BeginUpdate() {
  if (paint_lock_.count++ > 0) return;
  TextView& view = Engine().View;
  paint_lock_.scroll = {view.ScrollX(), view.ScrollY()};
  paint_lock_.was_off = std::exchange(view.NoScreenUpdate, true);
}

void TWPCustomRtfEdit::EndUpdate(bool restore_scrolling) {
  if (paint_lock_.count == 0 || --paint_lock_.count > 0) return;
  TextView& view = Engine().View;
  view.NoScreenUpdate = paint_lock_.was_off;
  if (restore_scrolling) view.ScrollTo(paint_lock_.scroll.x, paint_lock_.scroll.y);
  if (!view.IsLive()) return;
  Engine().FormatAndShow();
  view.UpdateScrollBars();
  view.InvalidateAll();
  view.MakeCursorVisible();
  view.RequestRepaint(kAllUpdates);
}

void TWPCustomRtfEdit::ReformatEx(bool check_words) {
  if (InBulkUpdate()) return;
  std::optional<EditorDisplay::TopFirst> top_first;
  if (!check_words) top_first.emplace(Display);
  const PaintLock lock(*this);
  const ScopedValue unchecked(Engine().Layout.Words.SpellMarkingOff, !check_words || !GetVisible());
  InitializeObjects(Document());
  UpdateNumbering(Document());
  Engine().RefreshLayout();
}

bool TWPCustomRtfEdit::FocusIfPossible() {
  Mouse.FocusTaken();
  return HandleAllocated() && !InBulkUpdate() && !BeingDestroyed() && TWinControl::FocusIfPossible();
}

BulkUpdate::~BulkUpdate() noexcept(false) {
  if (std::uncaught_exceptions() > errors_under_way_)
    IgnoringErrors([this] { editor_.EndBulkUpdate(); });
  else
    editor_.EndBulkUpdate();
}

PaintLock::~PaintLock() {
  IgnoringErrors([this] { editor_.EndUpdate(restore_scrolling_); });
}

}  // namespace quillbox::wp
