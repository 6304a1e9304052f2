#include "controls/grid/rich/rich_edit.h"

#include <climits>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"
#include "wordproc/formats/formats.h"

namespace quillbox {

TAdvRichEdit::TAdvRichEdit(TAdvStringGrid* grid) : CellControl(grid) {
  wp::RegisterFormats();
  SetBorderStyle(bsNone);
  SetWordWrap(true);
  Display.SetScrollBars(ssNone);
  Display.SetXOffset(grid->TextOffset.x + 1);
  Io().TextSaveFormat = "RTF";
  Document().Events.OnChangeSelection = [this](TObject*) {
    if (grid_.OnRichEditSelectionChange) grid_.OnRichEditSelectionChange(&grid_);
  };
}

void TAdvRichEdit::Load(const std::string& text) {
  const ScopedValue loading(loading_, true);
  given_ = text;
  Clear();
  wp::TWPFont font;
  font.Assign(Font());
  SetDefaultFont(font);
  if (CellTextKind(text, false) == TextKind::RichText) {
    Io().TextLoadFormat = "RTF";
    SetAsString(text);
  } else {
    const TGridCoord cell = Editing().Cell();
    InsertText(std::string_view(WithLineBreaks(grid_.PlainCellText(cell.x, cell.y), "\r")));
  }
  Document().History.ClearUndo();
  SetModified(false);
}

void TAdvRichEdit::Opened() { SetSelection(0, INT_MAX); }

std::optional<std::string> TAdvRichEdit::Value() {
  if (!GetModified()) return given_;
  return Document().IsEmpty() ? std::string() : GetAsString();
}

int TAdvRichEdit::ReqHeight() const {
  return Engine().View.DocToScreen(Engine().Layout.GetTextHeight()) + 2 * grid_.TextOffset.y;
}

void TAdvRichEdit::Changed() {
  TWPCustomRtfEdit::Changed();
  if (!loading_ && grid_.SizeWhileTyping.Height && Editing().IsOpen()) GrowRow();
}

void TAdvRichEdit::GrowRow() {
  const int row = Editing().Cell().y, missing = ReqHeight() - GetHeight();
  if (missing > 0 && GetTop() + ReqHeight() < grid_.ClientHeight())
    grid_.SetRowHeight(row, grid_.GetRowHeight(row) + missing);
}

// Where cells have one line, the keys that would lead to another one leave the cell.
bool TAdvRichEdit::TakeKey(int key, TShiftState shift) {
  const bool one_line = !grid_.WordWrap && !grid_.Multilinecells;
  const bool leaves = key == vkEscape || key == vkTab || (key == vkReturn && (one_line || shift.ctrl)) ||
                      (one_line && (key == vkUp || key == vkDown));
  if (leaves) LeaveBy(key, shift);
  return leaves;
}

}  // namespace quillbox
