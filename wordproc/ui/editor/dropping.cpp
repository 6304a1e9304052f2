// The half of EditorTransfer that takes what is dragged.
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/formats.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr int kFollowMilliseconds = 60;
constexpr int kScrollEdge = 16;  // pixels; so many are scrolled at a time, too

bool IsDocumentFile(const std::string& name) {
  const std::string extension = ExtractFileExt(name);
  for (const char* known : {".RTF", ".HTM", ".HTML", ".TXT"})
    if (SameText(extension, known)) return true;
  return false;
}

}  // namespace

// None where the text is protected.
TextPos EditorTransfer::DropPlace(TPoint at) const {
  const TextPos place = engine_.Positions.PosAtPoint(engine_.View.FromWindow(at));
  const ScopedValue quiet(text_.Switches.QuietProtection, true);
  return IsProtectedPos(text_, place) ? TextPos{} : place;
}

void EditorTransfer::PlaceCursor(TextPos place) {
  editor_.HideSelection();
  editor_.SetCursorPosition(place.Absolute());
}

void EditorTransfer::HandleDragOver(TObject* source, TPoint at, bool& accept) {
  accept = DropPlace(at) && !(DragAndDropSupport && editor_.GetReadOnly());
  drag_state_ = drag_state_ == dsDragLeave ? dsDragEnter : dsDragMove;
  TellDragOver(source, at, accept);
  engine_.Painter.SetDropMark(accept && DragAndDropSupport ? DropPlace(at) : TextPos{});
  editor_.SetTimer(kDragTimer, kFollowMilliseconds);
}

void EditorTransfer::TellDragOver(TObject* source, TPoint at, bool& accept) {
  Fire(editor_.OnDragOver, source, engine_.View.ScreenToDoc(at.x), engine_.View.ScreenToDoc(at.y), accept);
}

void EditorTransfer::FollowDrag() {
  const TPoint at = editor_.ScreenToClient(GetCursorPos());
  if (!TControl::Dragging() || !editor_.ClientRect().Contains(at)) {
    EndDragOver();
    bool accept = false;
    return TellDragOver(TControl::Dragging(), at, accept);
  }
  if (!DragAndDropSupport) return;
  if (at.y < kScrollEdge) engine_.View.ScrollUp(kScrollEdge);
  if (at.y >= editor_.ClientHeight() - kScrollEdge) engine_.View.ScrollDown(kScrollEdge);
}

void EditorTransfer::EndDragOver() {
  drag_state_ = dsDragLeave;
  editor_.KillTimer(kDragTimer);
  engine_.Painter.SetDropMark({});
}

void EditorTransfer::HandleDragDrop(TObject* source, TPoint at) {
  EndDragOver();
  auto* control = dynamic_cast<TControl*>(source);
  if (!DragAndDropSupport || !control || editor_.GetReadOnly())
    return Fire(editor_.OnDragDrop, source, engine_.View.ScreenToDoc(at.x), engine_.View.ScreenToDoc(at.y));
  editor_.ApplyEdit([&] {
    Fire(text_.Events.SaveForUNDO);
    const TextPos place = DropPlace(at);
    if (!place) return;
    const SeparateStep step(text_, UndoAction::DragAndDrop);
    if (control == &editor_) return DropOwnSelection(place);
    if (auto* other = dynamic_cast<TWPCustomRtfEdit*>(control)) return DropSelectionOf(*other, place);
    const std::string text = control->GetText();
    const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
    PlaceCursor(place);
    Insert({text.starts_with("{\\rtf") ? classes.RTFReader : classes.TextReader, text}, UndoAction::DragAndDrop,
           false);
  });
  editor_.KeepCursorVisible();
}

void EditorTransfer::DropOwnSelection(TextPos place) {
  const bool copying = CurrentShift().ctrl;
  const int start = editor_.GetSelStart();
  int target = place.Absolute();
  if (!editor_.HasSelection() || (!copying && target >= start && target <= start + editor_.GetSelLength())) return;
  const ScopedValue leaves_table(text_.Io.PasteKeepBorders,
                                 text_.Selection().start.par->IsCell() && !place.par->IsCell());
  if (!Permits(OnBeforeCopyEvent)) return;
  const Piece piece{WPDefaultReaderWriter().RTFReader, Written(WPDefaultReaderWriter().RTFWriter, false)};
  if (piece.bytes.empty()) return;

  const unsigned revision = text_.Edited().Revision();
  const int length = text_.Edited().Length();
  if (!copying && !engine_.Deleting.DeleteSelection(true)) return;
  if (target > start) target = std::max(target - (length - text_.Edited().Length()), start);
  PlaceCursor(text_.Edited().PosAt(target));
  if (Insert(piece, UndoAction::DragAndDrop, true) || text_.Edited().Revision() == revision) return;
  // The new place has refused it: it must not be lost.
  PlaceCursor(text_.Edited().PosAt(start));
  const ScopedValue unasked(OnBeforePasteEvent, nullptr);
  Insert(piece, UndoAction::DragAndDrop, true);
}

void EditorTransfer::DropSelectionOf(TWPCustomRtfEdit& source, TextPos place) {
  bool do_it = true;
  Fire(source.Transfer.OnBeforeCopyEvent, do_it);
  if (!do_it) return;
  const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
  const Piece piece{classes.RTFReader, source.Transfer.Written(classes.RTFWriter, false)};
  if (piece.bytes.empty()) return;
  PlaceCursor(place);
  if (!Insert(piece, UndoAction::DragAndDrop, false)) return;
  if (text_.EditOptions.Has(wpMDIDragAndDrop) && !CurrentShift().ctrl)
    source.ApplyEdit([&] { source.Engine().Deleting.DeleteSelection(true); });
  source.HideSelection();
}

void EditorTransfer::DropFiles(const std::vector<std::string>& names, TPoint at) {
  if (names.empty() || editor_.GetReadOnly() || !DropPlace(at)) return;
  const std::string& name = names.front();
  PlaceCursor(DropPlace(at));
  bool proceed = true;
  Fire(OnDropFile, name, proceed);
  if (!proceed || (!IsDocumentFile(name) && WPGetObjectClassForExt(ExtractFileExt(name)).empty())) return;
  editor_.ApplyEdit([&] {
    const SeparateStep step(text_, UndoAction::DragAndDrop);
    InsertFile(name);
  });
  editor_.KeepCursorVisible();
}

void EditorTransfer::InsertFile(const std::string& name) {
  if (IsDocumentFile(name)) {
    // The text stays that of its own file.
    const ScopedValue own_name(text_.Io.LastFileName, text_.Io.LastFileName);
    const ScopedValue own_folder(text_.Header.DocumentFolder, text_.Header.DocumentFolder);
    const ScopedValue kind(text_.Io.InsertUndoKind, UndoAction::DragAndDrop);
    const IoResult result = OpenDocumentFile(text_, name);
    if (result != IoResult::Ok && result != IoResult::Refused)
      throw EReadError(Format(WPLoadMessage(meErrorReadingFile), {name}));
    return;
  }
  const ObjectPtr object = WPCreateObjectFromFile(name, false);
  if (!object) return;
  object->WriteRTFMode = wobBoth;
  object->Font().Style = {};
  object->SetParentColor(false);
  object->SetParentFont(false);
  const TSize size = FittedIntoPage({object->GetNaturalWidth(), object->GetNaturalHeight()});
  editor_.ObjectEnv.InsertObjectEx(object, {.name = {}, .stream_name = {}, .width = size.cx, .height = size.cy});
}

}  // namespace quillbox::wp
