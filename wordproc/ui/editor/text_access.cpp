// The editor's text, selection and cursor as a program reads and writes them.
#include "platform/base/ansi.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/queries.h"
#include "wordproc/engine/editing/steps.h"
#include "wordproc/engine/paint/table_commands.h"
#include "wordproc/ui/editor/rtf_edit.h"
#include "wordproc/ui/editor/writing_attr.h"

namespace quillbox::wp {
namespace {

constexpr AttrChanges kWholeLook{AttrChange::Font, AttrChange::Size, AttrChange::Color, AttrChange::BGColor,
                                 AttrChange::SetStyle};
constexpr char16_t kKeysInText[] = {kParagraphEnd, kPageBreak, kDeleteKey, 0};

bool IsWorthWriting(const TWPRTFText& text) {
  const TStoreOptions options = text.Header.StoreOptions;
  if (!text.Body().IsEmpty()) return true;
  if (text.HeaderFooters.HasHeaderFooter() && !options.HasAll({soNoHeaderText, soNoFooterText})) return true;
  return options.Has(soAllStylesInCollection) && !options.Has(soNoStyleTable) && text.Host().StyleCollection();
}

void RaiseUnlessWritten(IoResult result) {
  if (result != IoResult::Ok) throw EWriteError("Stream write error");
}

// As the program's own input: hidden text goes in too, and CR LF is one paragraph end.
void InputAsProgram(TWPRTFTextInput& engine, std::u16string_view text) {
  const ScopedValue program(engine.Typing.ProgramInsertion, true);
  const ScopedValue line_ends(engine.Typing.DropLineFeedAfterReturn, true);
  const ScopedValue inserting(engine.Text.Inserting, true);
  engine.Typing.InputText(text, false);
}

}  // namespace

// ---- The whole text ----

void TWPCustomRtfEdit::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TWPCustomRtfEdit*>(&source);
  if (!other) return TWPCustomRtfEditPrint::Assign(source);
  const PaintLock lock(*this, true);
  Engine().Layout.Settings.DBCSMode = other->Engine().Layout.Settings.DBCSMode;
  Document().PrintHeaderFooter = other->Document().PrintHeaderFooter;
  Document().Assign(other->Document());
}

void TWPCustomRtfEdit::Clear() {
  Mouse.EndTracking();
  ObjectEnv.HideFrame();
  Document().Clear();
  Document().Background.Image = {};  // it came with the text
  Document().Background.FileName.clear();
  Display.ApplyBackground();
  Engine().View.ScrollTo(0, 0);
  Engine().Repaint();
}

std::string TWPCustomRtfEdit::GetText() const { return Utf16ToAnsi(GetTextBuffer(Document())); }

void TWPCustomRtfEdit::SetText(const std::string& text) {
  Clear();
  if (text.empty()) return;
  const ScopedValue format(Io().TextLoadFormat, "AUTO");
  TMemoryStream stream(text);
  TWPCustomRtfEdit::LoadFromStream(stream);
  Changed();
}

std::string TWPCustomRtfEdit::GetAsString() {
  if (!IsWorthWriting(Document())) return {};
  TMemoryStream stream;
  SaveToStream(stream);
  RaiseUnlessWritten(IOResult());
  return std::string(stream.Text());
}

void TWPCustomRtfEdit::SetAsString(const std::string& data) {
  const BulkUpdate bulk(*this);
  Clear();
  TMemoryStream stream(data);
  if (!data.empty()) LoadFromStream(stream);
}

std::string TWPCustomRtfEdit::GetSelectionAsString() {
  if (!Engine().Selection.HasSelection() && Document().CellSelCount == 0) return {};
  TMemoryStream stream;
  RaiseUnlessWritten(Io().SaveSelectionToStream(stream));
  return std::string(stream.Text());
}

void TWPCustomRtfEdit::SetSelectionAsString(const std::string& data) {
  if (data.empty()) return ClearSelection();
  TMemoryStream stream(data);
  LoadFromStream(stream);
}

void TWPCustomRtfEdit::SetRtfText(const TPersistent& document) {
  ApplyEdit([&] { Document().Assign(document); });
}

void TWPCustomRtfEdit::LoadFromStream(TStream& stream) {
  Io().LoadFromStream(stream);
  Display.ApplyBackground();
  Engine().NotifyTextChanged();
}

void TWPCustomRtfEdit::SaveToStream(TStream& stream) { Io().SaveToStream(stream); }

void TWPCustomRtfEdit::ExtractToStream(bool clear, TStream& stream) {
  const PaintLock lock(*this);
  SaveToStream(stream);
  if (clear && IOResult() == IoResult::Ok) Clear();
}

// ---- Selection ----

bool TWPCustomRtfEdit::HasSelection() const {
  return Document().HasTextSelection() && Document().SelStart != Document().SelEnd;
}

int TWPCustomRtfEdit::GetSelStart() const { return HasSelection() ? Document().Selection().start.Absolute() : 0; }

int TWPCustomRtfEdit::GetSelLength() const {
  return HasSelection() ? Document().Selection().end.Absolute() - GetSelStart() : 0;
}

void TWPCustomRtfEdit::SetSelStart(int position) { Engine().Selection.SetSelStart(position); }

void TWPCustomRtfEdit::SetSelLength(int length) {
  Engine().Selection.SetSelLength(std::max(length, 0));
  if (length <= 0) HideSelection();
}

void TWPCustomRtfEdit::SetSelection(int start, int length) {
  if (Engine().Marking.NoBlockMarking) return;
  const int text_length = Document().Edited().Length();
  start = std::clamp(start, 0, text_length);
  ObjectEnv.HideFrame();
  Engine().Selection.SetSelection(start, std::clamp(length, 0, text_length - start));
  if (HasSelection()) UpdateWritingAttr();
  Engine().View.RequestRepaint(kAllUpdates);
}

std::u16string TWPCustomRtfEdit::GetSelTextW() const { return Engine().Selection.CopySelection(); }
std::string TWPCustomRtfEdit::GetSelText() const { return Utf16ToAnsi(GetSelTextW()); }
void TWPCustomRtfEdit::SetSelText(std::string_view text) { SetSelText(AnsiToUtf16(text)); }

void TWPCustomRtfEdit::SetSelText(std::u16string_view text) {
  ApplyEdit([&] {
    TWPRTFText& document = Document();
    const SeparateStep step(document, UndoAction::Input);
    if (HasSelection()) {
      const TextPos first = document.Selection().start;
      const TWPCharAttrRecord look = first.par->Empty() ? document.CurrentAttr : first.par->AttrAt(first.offset);
      if (!Engine().Deleting.DeleteSelection(false)) return;
      document.CurrentAttr = WithoutReference(look);
    }
    const int start = GetCursorOffset();
    const ScopedValue unprotected(document.Switches.IgnoreProtection, true);
    InputAsProgram(Engine(), text);
    SetSelection(start, GetCursorOffset() - start);
  });
}

void TWPCustomRtfEdit::ClearSelection() {
  if (!MayEditAtCursor()) return;
  if (ObjectEnv.FramedEntry()) return ObjectEnv.DeleteFramedObject();
  UpdateWritingAttr();
  Engine().Deleting.DeleteSelection(false);
  KeepCursorVisible();
}

void TWPCustomRtfEdit::HideSelection() {
  if (ObjectEnv.FramedEntry()) ObjectEnv.HideFrame();
  Engine().Marking.HideSelection();
  Display.UpdateCaret();
}

void TWPCustomRtfEdit::ClearSelectedCells() { ClearCellContents(Engine()); }

// ---- Cursor ----

PositionInfo TWPCustomRtfEdit::GetCursorPosition() const {
  return Engine().Positions.GetPositionInfo(Document().Cursor);
}

void TWPCustomRtfEdit::SetCursorPosition(int position) {
  Document().SetCursorPos(std::max(position, 0));
  Engine().Moves.ForgetPreferredColumn();
  UpdateWritingAttr();
  KeepCursorVisible();
}

void TWPCustomRtfEdit::SetCursorByOffset(const PositionInfo& wanted) {
  Engine().Moves.SetCursorPosition(wanted);
  Engine().Moves.ForgetPreferredColumn();
  KeepCursorVisible();
}

void TWPCustomRtfEdit::MoveCursor(CursorMove move, bool extend) {
  Engine().Moves.MoveCursor(move, extend);
  Engine().Moves.ForgetPreferredColumn();
}

bool TWPCustomRtfEdit::StepCursorRight() { return StepForward(Document().Cursor); }
bool TWPCustomRtfEdit::StepCursorLeft() { return StepBack(Document().Cursor); }

char16_t TWPCustomRtfEdit::GetCharAtCursor() const {
  const TextPos cursor = Document().Cursor;
  return IsParEnd(cursor) ? kParagraphEnd : cursor.par->CharAt(cursor.offset);
}

TWPCharAttrRecord TWPCustomRtfEdit::GetAttrAtCursor() const {
  const TextPos cursor = Document().Cursor;
  return IsParEnd(cursor) ? Document().CurrentAttr : cursor.par->AttrAt(cursor.offset);
}

void TWPCustomRtfEdit::KeepCursorVisible() {
  const EditorDisplay::TopFirst top_first(Display);
  Engine().View.KeepCursorVisible();
}

int TWPCustomRtfEdit::GetTextHeight() const { return Engine().Layout.GetTextHeight(); }
int TWPCustomRtfEdit::GetCursorPage() const { return Engine().Positions.GetCursorPage(); }

void TWPCustomRtfEdit::GotoPage(int page) {
  const TextLine first = Engine().Positions.FindPageStart(page);
  if (!first || Document().EditedItem()) return;
  Engine().View.ScrollTo(Engine().View.ScrollX(), Engine().Layout.Pages()[page].top);
  HideSelection();
  SetCursorPosition(first.Start().Absolute());
}

TWPCustomRtfEdit::PageGapInfo TWPCustomRtfEdit::GetPageGapInfo(bool any_line) const {
  TWPRTFTextInput& engine = Engine();
  int page = GetCursorPage();
  if (!any_line) page = std::min(page, engine.Layout.PageAt(engine.View.ScrollY() + engine.View.WindowHeight()));
  const PageRecord& record = engine.Layout.EditedPages().at(page);
  return {record.text_top - engine.View.ScrollY(), engine.View.DocToScreen(record.frame.height)};
}

void TWPCustomRtfEdit::ReceiveFlowCursor(bool to_end, int position, char16_t key) {
  Engine().ReceiveFlowCursor(to_end, position, 0);
  if (key != 0) InsertText(std::u16string_view(&key, 1));
}

// ---- The writing attribute ----

void TWPCustomRtfEdit::SetCurrentAttr(const TWPCharAttrRecord& attr) {
  if (InBulkUpdate()) {
    Document().CurrentAttr = attr;
    return;
  }
  ApplyEdit([&] {
    Engine().Selection.SetCurrentAttr(attr, kWholeLook);
    Document().CurrentAttr = attr;
  });
}

void TWPCustomRtfEdit::UpdateWritingAttr() {
  Document().CurrentAttr = WritingAttrAtCursor(Engine());
  Engine().View.RequestRepaint(kAttributeUpdates);
}

// ---- Building text ----

void TWPCustomRtfEdit::AppendText(const TParProps& props) {
  AppendTextToPar(Document(), *Document().Cursor.par, props);
}

void TWPCustomRtfEdit::AppendParagraph(TParProps& props) {
  Document().Cursor = {&wp::AppendParagraph(Document(), *Document().Cursor.par, props), 0};
}

void TWPCustomRtfEdit::AppendTableRow(std::span<TParProps> cells, const RowOptions& options) {
  if (cells.empty()) return;
  Document().Cursor = {&wp::AppendTableRow(Document(), *Document().Cursor.par, cells, options), 0};
}

int TWPCustomRtfEdit::GetTableNumber(const TWPParRecord& cell) {
  if (!cell.Cell()) return 0;
  Document().Tables.SetCurrent(cell.Cell()->TableNo);
  return cell.Cell()->TableNo;
}

void TWPCustomRtfEdit::InsertTextAtCursor(std::u16string_view text, const TWPCharAttrRecord* attr) {
  wp::InsertTextAtCursor(Document(), text, attr ? *attr : Document().CurrentAttr);
}

void TWPCustomRtfEdit::InsertText(std::string_view text) { InsertText(AnsiToUtf16(text)); }

void TWPCustomRtfEdit::InsertText(std::u16string_view text) {
  if (!InBulkUpdate()) {
    ApplyEdit([&] { InputAsProgram(Engine(), text); });
    KeepCursorVisible();
    return;
  }
  const ProgramChange change(Document());
  if (text.find_first_of(kKeysInText) != std::u16string_view::npos) return InputAsProgram(Engine(), text);
  Engine().Deleting.DeleteSelection(false);
  InsertTextAtCursor(text);
}

}  // namespace quillbox::wp
