#include "wordproc/engine/paint/table_commands.h"

#include <cmath>

#include "wordproc/document/edit/characters.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr WrtStyle kSpecialStyles{afsHyperLink, afsProtected, afsIsInsertpoint,
                                  afsAutomatic, afsHidden,    afsBookmark};

// With which typing would go on. The look of a paragraph's end may be another one.
TWPCharAttrRecord LookOfText(const TWPParRecord& par) {
  TWPCharAttrRecord look = WithoutReference(par.Empty() ? par.Attr : par.AttrAt(0));
  look.Style -= kSpecialStyles;
  return look;
}

bool IsSelected(const TWPParRecord* cell) { return cell && cell->Has(parCellSelected); }

// A box becomes its four sides. A paragraph whose lines stay as they are is not touched.
void ChangeSides(TWPRTFText& text, TWPParRecord& par, const BorderChanges& sides,
                 BorderChange end_of_group = BorderChange::Keep) {
  BorderSet lines = par.BrdLines;
  const auto change = [&lines](Border which, BorderChange how) {
    if (how != BorderChange::Keep) lines.Set(which, how == BorderChange::Set);
  };
  if (lines.HasAll({Border::On, Border::Box})) lines |= kBorderSides;
  lines.Remove(Border::Box);
  lines.Add(Border::On);
  change(Border::Left, sides.left);
  change(Border::Top, sides.top);
  change(Border::Right, sides.right);
  change(Border::Bottom, sides.bottom);
  change(Border::EndOfGroup, end_of_group);
  if (!lines.HasAny(kBorderSides)) lines = {};
  if (lines == par.BrdLines) return;
  text.History.SaveUndo(&par, SnapshotKind::Borders);
  par.BrdLines = lines;
  par.MarkChanged();
}

bool RowHasSelection(const TWPParRecord* cell) {
  while (cell && !IsSelected(cell)) cell = cell->Has(parCellHasNext) ? cell->Next() : nullptr;
  return cell != nullptr;
}

// A line between two cells belongs to the right or lower one.
void SetBordersOfCell(TWPRTFText& text, TWPParRecord& cell, const BorderChanges& changes) {
  TWPParRecord* before = cell.Has(parCellHasPrev) ? cell.Prev() : nullptr;
  TWPParRecord* after = cell.Has(parCellHasNext) ? cell.Next() : nullptr;
  const auto give_way = [](BorderChange change) {
    return change == BorderChange::Keep ? change : BorderChange::Clear;
  };
  ChangeSides(text, cell,
              {.left = IsSelected(before) ? changes.inner : changes.left,
               .top = RowHasSelection(FirstCellOfPriorRow(cell)) ? changes.inner : changes.top,
               .right = !after ? changes.right : give_way(IsSelected(after) ? changes.inner : changes.right),
               .bottom = RowHasSelection(FirstCellOfNextRow(cell)) ? give_way(changes.inner) : changes.bottom});
  if (before && !IsSelected(before) && changes.left != BorderChange::Keep)
    ChangeSides(text, *before, {.right = BorderChange::Clear});
  if (after && !IsSelected(after) && changes.right != BorderChange::Keep)
    ChangeSides(text, *after, {.left = changes.right});
}

void SetBordersOfParagraphs(TWPRTFText& text, const BorderChanges& changes) {
  const TextRange range = text.Selection();
  TWPParRecord* last =
      range.end.offset == 0 && range.end.par != range.start.par ? range.end.par->Prev() : range.end.par;
  for (TWPParRecord* par = range.start.par; par != last->Next(); par = par->Next())
    ChangeSides(text, *par, changes, par == last ? BorderChange::Set : BorderChange::Clear);
}

// By `shares` 255ths, if both cells keep some.
bool MoveBoundary(TWPRTFText& text, TWPParRecord& cell, int shares) {
  TWPParRecord* next = cell.Has(parCellHasNext) ? cell.Next() : nullptr;
  if (shares == 0 || !next || !next->Cell() || -shares >= cell.Cell()->Width || shares >= next->Cell()->Width)
    return false;
  for (TWPParRecord* par : {&cell, next}) {
    text.History.SaveUndo(par, SnapshotKind::Cell);
    par->MarkChanged();
  }
  const auto add = [](std::uint8_t& value, int amount) { value = static_cast<std::uint8_t>(value + amount); };
  add(cell.GetParExtraData().Width, shares);
  add(next->GetParExtraData().Left, shares);
  add(next->GetParExtraData().Width, -shares);
  return true;
}

// The cells above and below that stand exactly in the column of `cell`.
std::vector<TWPParRecord*> OthersInColumn(const LayoutContext& layout, TWPParRecord& cell) {
  std::vector<TWPParRecord*> others;
  for (const auto next_row : {FirstCellOfPriorRow, FirstCellOfNextRow}) {
    for (TWPParRecord* row = next_row(cell); row; row = next_row(*row)) {
      TWPParRecord* other = GetCellInRow(*row, GetCellIndex(cell));
      if (!other || !other->Cell() || other->Cell()->Width != cell.Cell()->Width ||
          layout.DrawingEdges(other) != layout.DrawingEdges(&cell))
        break;
      others.push_back(other);
    }
  }
  return others;
}

}  // namespace

void SetBorders(TWPRTFTextPaint& engine, const BorderChanges& changes) {
  TWPRTFText& text = engine.Text;
  {
    const UndoGroup group(text, UndoAction::ChangeBorder);
    if (text.CellSelCount == 0) SetBordersOfParagraphs(text, changes);
    for (TWPParRecord* par = text.CellSelCount > 0 ? text.FirstPar() : nullptr; par; par = par->Next())
      if (IsSelected(par)) SetBordersOfCell(text, *par, changes);
  }
  engine.FormatAndShow();
}

bool MoveToCellAboveBelow(TWPRTFTextPaint& engine, bool up) {
  TextPos& cursor = engine.Text.Cursor;
  TWPParRecord* above = cursor.par->Prev();
  TWPParRecord* target = cursor.par->IsCell()             ? CellAboveBelow(*cursor.par, up)
                         : up && above && above->IsCell() ? &FirstCellOfRow(*above)
                                                          : nullptr;
  if (!target) return false;
  const int column = cursor.offset - engine.Positions.CursorLine()->start;
  const TextLine line = up ? engine.Positions.LastLine(*target) : engine.Positions.FirstLine(*target);
  cursor = {target, std::min(line->start + column, engine.Positions.LastOffsetIn(line))};
  return true;
}

void InsertRowBelow(TWPRTFTextPaint& engine, TWPParRecord& cell) {
  if (!cell.IsCell()) return;
  TWPRTFText& text = engine.Text;
  TWPParRecord* const last = &LastCellOfRow(cell);
  {
    const UndoGroup group(text, UndoAction::ChangeTable);
    TWPParRecord* added = last;
    for (TWPParRecord* model = &FirstCellOfRow(cell);; model = model->Next()) {
      added = &cell.Chain().InsertBlank(added);
      added->Properties() = model->Properties();
      added->ParFlags -= {parNewPage, parCellSelected, parHasDeleted, parMergeStart, parMergeEnd};
      added->NumberStart = 0;
      added->SetCell(model->Cell());
      added->GetParExtraData().CellFlags &= 0x0F;  // no cell spans into the new row
      added->Attr = LookOfText(*model);
      text.History.SaveUndo(added, SnapshotKind::ParInserted);
      if (model == last) break;
    }
  }
  if (text.Cursor.par == &cell) text.Cursor = {last->Next(), 0};
  engine.FormatAndShow();
}

int SetColumnWidth(TWPRTFTextPaint& engine, TWPParRecord& cell, int width, bool all_rows) {
  if (!cell.IsCell() || !cell.Cell()) return 0;
  const int before = engine.Layout.DrawingEdges(&cell).Width();
  const double exact = 1.0 * (width - before) * std::max<int>(cell.Cell()->Width, 1) / std::max(before, 1);
  const int shares =
      static_cast<int>(std::clamp<double>(exact < 0 ? std::round(exact) : exact, -kRowWidth, kRowWidth));
  const std::vector<TWPParRecord*> others =
      all_rows ? OthersInColumn(engine.Layout, cell) : std::vector<TWPParRecord*>();
  {
    const UndoGroup group(engine.Text, UndoAction::ChangeTable);
    if (!MoveBoundary(engine.Text, cell, shares)) return 0;
    for (TWPParRecord* other : others) MoveBoundary(engine.Text, *other, shares);
  }
  const ScopedValue quiet(engine.Text.Progress.NoProgress, true);
  engine.FormatAndShow();
  return engine.Layout.DrawingEdges(&cell).Width() - before;
}

void ClearCellContents(TWPRTFTextPaint& engine) {
  TWPRTFText& text = engine.Text;
  const bool spares_protected = text.ProtectedProp.HasAll({ppParProtected, ppProtectSelectedTextToo});
  {
    const UndoGroup group(text, UndoAction::DeleteText);
    for (TWPParRecord& cell : text.Edited()) {
      if (!IsSelected(&cell) || (spares_protected && cell.Has(parProtected))) continue;
      text.History.SaveUndo(&cell, SnapshotKind::Text);
      DeleteTextInPar(text, {&cell, 0}, cell.Length());
      cell.Attr.Style -= kSpecialStyles;
      cell.MarkChanged();
      if (&cell == text.Cursor.par) text.CurrentAttr.Style -= kSpecialStyles;
    }
  }
  text.ClearSelection();
  engine.FormatAndShow();
  engine.Selection.SelectionChanged();
}

bool ClearSelectedCells(TWPRTFTextPaint& engine) {
  if (engine.Text.CellSelCount == 0) return false;
  {
    const ScopedValue clearing(engine.ClearingCells, true);
    ClearCellSelection(engine.Text);
    engine.DeleteSelection(false);
  }
  engine.Selection.SelectionChanged();
  return true;
}

}  // namespace quillbox::wp
