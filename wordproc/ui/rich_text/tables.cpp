#include "wordproc/ui/rich_text/tables.h"

#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/layout/table_cells.h"
#include "wordproc/engine/paint/table_commands.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr int kRowsWorthOneSnapshot = 100;

bool HasLine(const TWPParRecord& cell, Border side) { return cell.BrdLines.HasAll({Border::On, side}); }
bool IsCell(const TWPParRecord* par) { return par && par->IsCell(); }

std::vector<TParProps> CellsOfRow(int columns, bool borders, bool is_last, const TWPCharAttrRecord& attr) {
  std::vector<TParProps> cells(columns);
  for (int column = 0; column < columns; ++column) {
    TParProps& cell = cells[column];
    cell.Attr = attr;
    cell.CellWidth = kRowWidth / columns + (column < kRowWidth % columns ? 1 : 0);
    if (!borders) continue;
    cell.Borders.BrdLines = {Border::On, Border::Top, Border::Left};
    cell.Borders.BrdLines.Set(Border::Bottom, is_last);
    cell.Borders.BrdLines.Set(Border::Right, column + 1 == columns);
  }
  return cells;
}

}  // namespace

// ---- A new table ----

void EditorTables::InsertTableWithTitles(int columns, int rows, bool borders,
                                         const std::vector<std::u16string>& titles) {
  if (columns < 1 || rows < 1) return;
  editor_.ApplyEdit([&] {
    TWPParRecord* place = text_.Cursor.par;
    while (IsCell(place)) place = place->Next();
    if (!place || IsProtectedPos(text_, EndOf(*place))) return;
    const SeparateStep step(text_, UndoAction::ChangeTable);
    std::optional<WholeTextUndo> one_snapshot;
    if (rows > kRowsWorthOneSnapshot) one_snapshot.emplace(text_, UndoAction::ChangeTable);
    editor_.HideSelection();
    MoveTo(&BuildTable(*place, std::min(columns, kRowWidth), rows, borders, titles));
  });
}

// Returns its first cell.
TWPParRecord& EditorTables::BuildTable(TWPParRecord& place, int columns, int rows, bool borders,
                                       const std::vector<std::u16string>& titles) {
  const bool continues = place.Empty() && IsCell(place.Prev());
  if (continues && borders) SetBorder(*place.Prev(), Border::Bottom, false);
  const RowOptions options{.record_undo = true,
                           .table = continues ? editor_.GetTableNumber(*place.Prev()) : editor_.AddTable()};
  if (!place.Next() || place.Next()->IsCell()) AddParagraphBehind(place);
  TWPParRecord* last = &place;
  for (int row = 1; row <= rows; ++row) {
    std::vector<TParProps> cells = CellsOfRow(columns, borders, row == rows, WithoutReference(text_.CurrentAttr));
    for (size_t i = 0; row == 1 && i < std::min(cells.size(), titles.size()); ++i) cells[i].Text = titles[i];
    last = &AppendTableRow(text_, *last, cells, options);
  }
  TWPParRecord& first = *place.Next();
  for (TWPParRecord* cell = &first; cell != last->Next(); cell = cell->Next()) cell->Number = cell->NumLevel = 0;
  if (place.Empty()) {
    first.ParFlags.Set(parNewPage, place.Has(parNewPage));
    DeleteParagraph(text_, place);
  }
  return first;
}

// So that the cursor can always go behind a table.
void EditorTables::AddParagraphBehind(TWPParRecord& par) {
  TWPParRecord& added = InsertParagraphAfter(text_, &par);
  added.Borders() = {};
  added.Attr = WithoutReference(text_.CurrentAttr);
}

void EditorTables::SetBorder(TWPParRecord& cell, Border side, bool on) {
  const TWPParRecord* behind = LastCellOfRow(cell).Next();
  for (TWPParRecord* par = &FirstCellOfRow(cell); par != behind; par = par->Next()) {
    text_.History.SaveUndo(par, SnapshotKind::Borders);
    par->BrdLines.Set(side, on);
    par->MarkChanged();
  }
}

// ---- Rows, columns and cells ----

template <class Change>
bool EditorTables::ChangeTable(Change change) {
  if (!text_.Cursor.par->IsCell()) return false;
  return editor_.ApplyEdit([&] {
    const SeparateStep step(text_, UndoAction::ChangeTable);
    change(*text_.Cursor.par);
    editor_.HideSelection();
    engine_.FormatAndShow();
    editor_.UpdateWritingAttr();
    editor_.KeepCursorVisible();
  });
}

bool EditorTables::InsertRow() {
  return ChangeTable([this](TWPParRecord& cell) {
    const bool lines_meet = HasLine(cell, Border::Bottom) && HasLine(cell, Border::Top);
    InsertRowBelow(engine_, cell);
    if (lines_meet) SetBorder(cell, Border::Bottom, false);
  });
}

bool EditorTables::DeleteRow() {
  return ChangeTable([this](TWPParRecord& cell) {
    TWPParRecord& first = FirstCellOfRow(cell);
    TWPParRecord& last = LastCellOfRow(cell);
    if (!engine_.Deleting.MayChange({{&first, 0}, EndOf(last)})) return;
    editor_.HideSelection();
    const bool is_last_row = !IsCell(last.Next());
    if (is_last_row && HasLine(cell, Border::Bottom) && IsCell(first.Prev()))
      SetBorder(*first.Prev(), Border::Bottom, true);
    if (!is_last_row && HasLine(cell, Border::Top) && !IsCell(first.Prev()) &&
        last.Next()->BrdLines.Has(Border::On))
      SetBorder(*last.Next(), Border::Top, true);
    if (!last.Next()) AddParagraphBehind(last);
    TWPParRecord* const behind = last.Next();
    text_.Cursor = {is_last_row && IsCell(first.Prev()) ? &FirstCellOfRow(*first.Prev()) : behind, 0};
    for (TWPParRecord* par = &first; par != behind;) par = DeleteParagraph(text_, *par);
  });
}

bool EditorTables::InsertColumn() {
  return ChangeTable([this](TWPParRecord& cell) {
    engine_.Selection.SelectColumn(cell);
    SplitKeepingParagraphBehind();
  });
}

bool EditorTables::DeleteColumn() {
  return ChangeTable([this](TWPParRecord& cell) {
    editor_.HideSelection();
    engine_.Selection.SelectColumn(cell);
    wp::ClearAndCombineCells(text_);
  });
}

void EditorTables::SplitKeepingParagraphBehind() {
  if (!text_.Cursor.par->Next()) AddParagraphBehind(*text_.Cursor.par);
  SplitCells(text_);
}

void EditorTables::SplitCell() {
  ChangeTable([this](TWPParRecord&) { SplitKeepingParagraphBehind(); });
}

void EditorTables::CombineCell() {
  ChangeTable([this](TWPParRecord&) { CombineCells(text_); });
}

void EditorTables::ClearAndCombineCells() {
  ChangeTable([this](TWPParRecord&) { wp::ClearAndCombineCells(text_); });
}

// ---- The cursor ----

void EditorTables::MoveTo(TWPParRecord* cell) {
  if (!cell) return;
  engine_.FormatAndShow();
  editor_.SetCursorPosition(cell->Start());
}

void EditorTables::MoveToCell(int index) {
  if (index >= 0) MoveTo(GetCellInRow(*text_.Cursor.par, index));
}

void EditorTables::MoveToRow(int index) {
  if (index >= 0) MoveTo(GetTableRow(*text_.Cursor.par, index));
}

}  // namespace quillbox::wp
