#include "wordproc/formats/rtf/reading/tables.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

constexpr size_t kMostCells = 255;
constexpr int kUndefinedCellWidth = 10;

// All programs take \clpadt for the left side and \clpadl for the top, contrary to their names.
size_t PaddedSide(const Command& command) {
  const std::string_view sides = command.word == Word::CellPadding ? "tlrb" : "ltrb";
  return sides.find(command.name.back());
}

}  // namespace

void Tables::Apply(const Command& command) {
  const int twips = ClampTwips(command.value);
  if (named_table_ && command.word == Word::TableLeft) named_table_->Left = twips;
  if (named_table_ && command.word == Word::TableRight) named_table_->Right = twips;
  if (!reading_.InDocument() || reading_.group.in_text_box) {
    if (command.word == Word::CellEnd) reading_.Write(u' ');
    return;
  }
  switch (command.word) {
    case Word::RowDefinition:
      row_ = {};
      cell_format_ = {};
      cell_padding_ = {};
      merges_with_previous_ = false;
      reading_.group.in_row = defining_ = true;
      break;
    case Word::CellGap: row_.gap = std::max(twips, 0); break;
    case Word::RowLeft: row_.left = twips; break;
    case Word::RowCentered: row_.align = paralCenter; break;
    case Word::RowRight: row_.align = paralRight; break;
    case Word::CellMerged: merges_with_previous_ = true; break;
    case Word::CellCenter: cell_format_.ParFlags = {parCellVertCenter}; break;
    case Word::CellBottom: cell_format_.ParFlags = {parCellVertBottom}; break;
    case Word::RowPadding:
      AssignClamped(row_.padding[PaddedSide(command)], twips);
      cell_padding_ = row_.padding;
      break;
    case Word::CellPadding: AssignClamped(cell_padding_[PaddedSide(command)], twips); break;
    case Word::CellEdge: DefineCell(std::max(twips, 0)); break;
    case Word::InTable:
      reading_.group.in_row = true;
      defining_ = false;
      break;
    case Word::CellFrame: reading_.Paragraph().GetParExtraData().CellFormat = command.value; break;
    case Word::CellEnd: EndCell(); break;
    case Word::RowEnd: EndRow(); break;
    default: break;
  }
}

void Tables::BeginTableName() {
  named_table_.emplace();
  reading_.Enter(Destination::Collected, [this](std::u16string_view name) {
    if (named_table_) named_table_->Name = NameOf(name);
  });
}

void Tables::BeginCellText(std::string TWPCell::*text) {
  reading_.Enter(Destination::Collected, [this, text](std::u16string_view collected) {
    reading_.Paragraph().GetParExtraData().*text = Utf16ToAnsi(collected);
  });
}

void Tables::DefineCell(int right_edge) {
  if (std::exchange(merges_with_previous_, false) && !row_.cells.empty()) {
    row_.cells.back().right_edge = right_edge;
    ++row_.cells.back().merged;
  } else if (row_.cells.size() < kMostCells) {
    row_.cells.push_back({cell_format_, cell_padding_, right_edge});
  }
  row_.farthest_edge = std::max(row_.farthest_edge, right_edge);
  cell_format_ = {};
  cell_padding_ = row_.padding;
}

void Tables::EndCell() {
  defining_ = false;
  if (cells_.size() < row_.cells.size() && ends_passed_ < row_.cells[cells_.size()].merged) {
    ++ends_passed_;
    reading_.gap_pending = reading_.Paragraph().Empty() ? u'\0' : u' ';
    return;
  }
  ends_passed_ = 0;
  cells_.push_back(&reading_.Paragraph());
  paragraphs_.End();
  if (cells_.size() == kMostCells) EndRow();
}

void Tables::EndRow() {
  defining_ = false;
  ends_passed_ = 0;
  if (cells_.empty()) return;
  const int table = TableOfRow();
  int start = 0;
  for (size_t i = 0; i < cells_.size(); ++i) {
    TWPParRecord& par = *cells_[i];
    LayOutCell(par, i, start);
    par.ParFlags.Add(parIsCell);
    par.ParFlags.Set(parCellHasPrev, i > 0);
    par.ParFlags.Set(parCellHasNext, i + 1 < cells_.size());
    par.GetParExtraData().TableNo = table;
    if (i > 0 && par.Has(parNewPage)) {  // rows begin a page as a whole
      par.ParFlags.Remove(parNewPage);
      cells_.front()->ParFlags.Add(parNewPage);
    }
    start = std::min(start + par.Cell()->Width, kRowWidth);
  }
  cells_.clear();
}

void Tables::CloseOpenRow() {
  if (cells_.empty()) return;
  TWPCell& last = cells_.back()->GetParExtraData();
  EndRow();
  AssignClamped(last.Width, std::max(kRowWidth - last.Left, 1));
}

void Tables::LayOutCell(TWPParRecord& par, size_t index, int start) const {
  int width = kUndefinedCellWidth;
  if (!row_.cells.empty()) {
    const CellDefinition& defined = row_.cells[std::min(index, row_.cells.size() - 1)];
    const int span = row_.farthest_edge - row_.left;
    if (defined.right_edge > 0 && span > 0)
      width = std::max((kRowWidth * (defined.right_edge - row_.left) + span / 2) / span - start, 1);
    par.Borders() = defined.format.Borders();
    par.Color = defined.format.Color;
    par.Shading = par.Color != 0 && defined.format.Shading == 0 ? 100 : defined.format.Shading;
    par.ParFlags |= defined.format.ParFlags;
    par.GetParExtraData().Padding = defined.padding;
  }
  par.BrdLines.Add(Border::EndOfGroup);
  AssignClamped(par.GetParExtraData().Left, start);
  AssignClamped(par.GetParExtraData().Width, width);
}

// Rows that follow each other are one table, unless the file begins a new one by name.
int Tables::TableOfRow() {
  TWPTableList& tables = reading_.text.Tables;
  const TWPParRecord* above = cells_.front()->Prev();
  const bool goes_on = !named_table_ && above && above->IsCell() && above->Cell();
  const int number = goes_on ? above->Cell()->TableNo : tables.AddTable(named_table_.value_or(TableValues{}));
  named_table_.reset();
  if (TWPTable* table = tables.TableOf(number); table && row_.farthest_edge > 0) StoreBounds(*table);
  return number;
}

void Tables::StoreBounds(TableValues& table) const {
  const PageBlock& page = reading_.page;
  const int rest = std::max(page.TextWidth() - row_.farthest_edge - row_.left, 0);
  table.Param = row_.gap;
  table.Left = std::max(row_.left, 0);
  // What is copied from another program may come without the page that it stood on.
  const int overhang = reading_.reader.Inserting ? 0 : page.RightMargin;
  table.Right = std::max(page.TextWidth() - row_.farthest_edge, -overhang);
  if (row_.align == paralLeft) return;
  table.Right = row_.align == paralCenter ? rest / 2 : 0;
  table.Left = std::max(row_.left + (row_.align == paralCenter ? rest / 2 : rest), 0);
}

}  // namespace quillbox::wp::rtf
