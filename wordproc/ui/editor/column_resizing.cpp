#include "wordproc/ui/editor/column_resizing.h"

#include "wordproc/engine/paint/table_commands.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr int kGripPixels = 3;  // on each side of the border
constexpr int kNarrowestPixels = 8;

}  // namespace

TWPParRecord* ColumnResizing::CellAtBorder(TPoint at) const {
  if (!text_.EditOptions.HasAny({wpTableColumnResizing, wpTableOneCellResizing})) return nullptr;
  const TPoint point = engine_.View.FromWindow(at);
  const int grip = std::max(engine_.View.ScreenToDoc(kGripPixels), 2);
  TWPParRecord* cell = engine_.Positions.FindLineAtPoint({point.x - grip - 1, point.y}).line.par;
  if (!cell->Has(parCellHasNext)) return nullptr;
  const TRect rect = engine_.Positions.ParRect(*cell);
  return std::abs(point.x - rect.right) <= grip && point.y >= rect.top && point.y < rect.bottom ? cell : nullptr;
}

bool ColumnResizing::Begin(TPoint at) {
  if (!CellAtBorder(at) || !editor_.CanEditByMouse()) return false;
  const TWPParRecord* cell = CellAtBorder(at);
  if (!cell) return false;
  drag_ = State{.cell_index = cell->Index(), .x = engine_.View.FromWindow(at).x};
  text_.History.NewUndoLevel();
  text_.History.BeginUndoGroup();
  return true;
}

void ColumnResizing::Drag(TShiftState shift, TPoint at) {
  TWPParRecord* cell = text_.Edited().At(drag_->cell_index);
  if (!cell || !cell->IsCell()) return End();
  const int width = engine_.Positions.ParRect(*cell).Width() + engine_.View.FromWindow(at).x - drag_->x;
  if (width < engine_.View.ScreenToDoc(kNarrowestPixels)) return;
  const bool all_rows = !shift.ctrl && !text_.EditOptions.Has(wpTableOneCellResizing);
  const int growth = SetColumnWidth(engine_, *cell, width, all_rows);
  drag_->x += growth;
  drag_->resized |= growth != 0;
  engine_.View.RequestRepaint({UpdateFlag::ParAttributes, UpdateFlag::Ruler});
}

void ColumnResizing::End() {
  if (!drag_) return;
  const bool resized = std::exchange(drag_, std::nullopt)->resized;
  text_.History.EndUndoGroup();
  text_.History.NewUndoLevel();
  if (resized) editor_.Changed();
}

}  // namespace quillbox::wp
