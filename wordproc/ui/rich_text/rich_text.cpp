#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {

void TWPBasicRulerType::SetEditor(TWPCustomRichText* editor) {
  Editor = editor;
  Engine = editor ? &editor->Engine() : nullptr;
  Header = editor ? &editor->GetHeader() : nullptr;
  if (editor) FreeNotification(editor);
}

void TWPBasicRulerType::Notification(TComponent* component, TOperation operation) {
  TPanel::Notification(component, operation);
  if (operation == TOperation::Removed && component == Editor) SetEditor(nullptr);
}

TWPCustomRichText::TWPCustomRichText(TComponent* owner) : TWPCustomRtfEdit(owner) {
  GetHeader().DecimalTabChar = '.';
  AddHook(this, {}, [this](TControlEvent& event) {
    if (event.kind == TControlEvent::Kind::Move) Engine().View.RequestRepaint({UpdateFlag::Ruler});
  });
}

TWPCustomRichText::~TWPCustomRichText() { Destroying(); }

void TWPCustomRichText::BeforeDestruction() {
  Tools.DisconnectTools();
  Tools.SetWPToolBar(nullptr);
  Tools.SetExternVerScrollBar(nullptr);
  Tools.SetExternHorScrollBar(nullptr);
  TWPCustomRtfEdit::BeforeDestruction();
}

void TWPCustomRichText::Loaded() {
  TWPCustomRtfEdit::Loaded();
  SetModified(false);
  SetCursorPosition(0);
  Tools.Reconnect();
}

// ---- The text ----

void TWPCustomRichText::Clear() {
  TWPCustomRtfEdit::Clear();
  Files.SetLastFileName({});
  Tools.Reconnect();
  Changed();
  SetModified(false);
}

void TWPCustomRichText::LoadFromStream(TStream& stream) {
  const unsigned revision = Document().Edited().Revision();
  TWPCustomRtfEdit::LoadFromStream(stream);
  Tools.Reconnect();
  if (Document().Edited().Revision() != revision) Changed();
}

void TWPCustomRichText::SaveSelectionToStream(TStream& stream) {
  if (Engine().Selection.HasSelection() || Document().CellSelCount > 0) Io().SaveSelectionToStream(stream);
}

void TWPCustomRichText::SelectAll() { SetSelection(0, INT_MAX); }

void TWPCustomRichText::SetCurrentParagraph(TWPParRecord* par) {
  Document().Cursor = {par ? par : GetFirstParagraph(), 0};
}

void TWPCustomRichText::ChangePageLayout(int left, int right, int top, int bottom, int width, int height) {
  if (!CanEdit()) return;
  const PageBlock before = GetHeader().Page;
  Engine().Formats.SetPageLayout(left, right, top, bottom, width, height);
  if (GetHeader().Page == before) return;
  KeepCursorVisible();
  ChangePageSize();
  Changed();
}

// ---- The view ----

void TWPCustomRichText::SetZooming(int percent) {
  TWPCustomRtfEdit::SetZooming(percent);
  Tools.UpdateRuler();
}

void TWPCustomRichText::SetResizing(int percent) {
  TWPCustomRtfEdit::SetResizing(percent);
  Tools.UpdateRuler();
}

void TWPCustomRichText::SetWordWrap(bool at_window) {
  TWPCustomRtfEdit::SetWordWrap(at_window);
  Tools.UpdateRuler();
}

void TWPCustomRichText::ChangePageSize() {
  TWPCustomRtfEdit::ChangePageSize();
  Engine().View.RequestRepaint({UpdateFlag::Ruler});
}

void TWPCustomRichText::UpdateSize() {
  TWPCustomRtfEdit::UpdateSize();
  Engine().View.RequestRepaint({UpdateFlag::Ruler});
}

void TWPCustomRichText::UpdateHorzScrollBar() {
  TWPCustomRtfEdit::UpdateHorzScrollBar();
  Tools.UpdateExternScrollBar(false);
  Tools.UpdateRulerPositions();
}

bool TWPCustomRichText::UpdateVertScrollBar() {
  const bool came_or_went = TWPCustomRtfEdit::UpdateVertScrollBar();
  Tools.UpdateExternScrollBar(true);
  Tools.UpdateVertRuler();
  return came_or_went;
}

// ---- Tools ----

void TWPCustomRichText::DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group,
                                      int number, int id) {
  const bool down = kind == TWpSelNr::IconPressed;
  if (InBulkUpdate() || (!down && kind != TWpSelNr::IconReleased)) return;
  if (Commands.Click(sender, ActionOf(group, number), down, text)) kind = TWpSelNr::None;
}

void TWPCustomRichText::DoToolBarSelection(TObject* sender, TWpSelNr& kind, const std::string& text, int number) {
  if (InBulkUpdate() || kind == TWpSelNr::None) return;
  if (Commands.Choose(kind, text, number)) kind = TWpSelNr::None;
}

void TWPCustomRichText::RulerTabsChanged(TObject* sender, bool remove, const TabSet& tabs) {
  FocusIfPossible();
  ApplyEdit([&] { Engine().Formats.SetSelectionTabs(tabs, remove); });
  KeepCursorVisible();
  Tools.RefreshParagraphState();
}

void TWPCustomRichText::ToolFocus(TObject* sender, TWpSelNr& kind) {
  if (InBulkUpdate() || (!Focused() && !FocusIfPossible())) return;
  kind = TWpSelNr::None;
  KeepCursorVisible();
}

void TWPCustomRichText::DoEditState(bool selection_marked, bool clipboard_not_empty) {
  if (InBulkUpdate()) return;
  TWPCustomRtfEdit::DoEditState(selection_marked, clipboard_not_empty);
  Tools.ShowEditState(selection_marked, clipboard_not_empty);
}

void TWPCustomRichText::UndoStackChanged() {
  TWPCustomRtfEdit::UndoStackChanged();
  Tools.ShowUndoState();
}

void TWPCustomRichText::WMSetFocus(TWinControl* previous) {
  Tools.ConnectTools();
  TWPCustomRtfEdit::WMSetFocus(previous);
}

// ---- Keys ----

void TWPCustomRichText::DoAfterCompleteWord(char16_t delimiter) {
  TWPCustomRtfEdit::DoAfterCompleteWord(delimiter);
  if (!GetEditOptions().Has(wpAutoDetectHyperlinks)) return;
  const TextPos cursor = Document().Cursor;
  const TextLine line = Engine().Positions.LineOf({cursor.par, std::max(cursor.offset - 1, 0)});
  Fields.DetectHyperlinks(*cursor.par, line->start, std::max(line->end, cursor.offset));
}

bool TWPCustomRichText::IsInLastCell() const {
  const TWPParRecord& par = *Document().Cursor.par;
  return par.Has(parCellHasPrev) && !par.Has(parCellHasNext) && !(par.Next() && par.Next()->IsCell());
}

void TWPCustomRichText::KeyDown(int& key, TShiftState shift) {
  if (key == vkTab && GetEditOptions().Has(wpTabToEditFields) && Engine().Fields.IsForm()) {
    key = 0;
    Fields.TabToField(shift.shift);
  } else if (key == vkTab && shift.NoKeys() && GetEditOptions().Has(wpAutoInsertRow) && IsInLastCell()) {
    key = 0;
    Tables.InsertRow();
  }
  TWPCustomRtfEdit::KeyDown(key, shift);
}

}  // namespace quillbox::wp
