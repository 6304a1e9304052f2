#include "wordproc/formats/html/reading/tables.h"

#include <numeric>

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::html {
namespace {

constexpr int kMostColumns = 255, kWidestSpan = 16, kTallestSpan = 15;
constexpr std::uint8_t kCovered = 0xF0;
constexpr int kCellSpaceBefore = 57, kCellIndent = 10;
constexpr BorderSet kFramed{Border::On, Border::EndOfGroup, Border::Box};

int ColumnSpanOf(const Token& tag) { return std::clamp(NumberOf(tag, "colspan", 1), 1, kWidestSpan); }

int Rounded(std::int64_t dividend, std::int64_t divisor) {
  return static_cast<int>((dividend + divisor / 2) / divisor);
}

}  // namespace

// One pass over the whole page finds the columns of all its tables.
void Tables::ScanTables() {
  struct Open {
    Outline* outline;
    int columns_in_row;
  };
  std::vector<Open> open;
  for (Tokenizer tokens(page_); tokens.Next().kind != Token::Kind::End;) {
    const Token& tag = tokens.Current();
    const bool starts = tag.kind == Token::Kind::StartTag;
    if (starts && tag.name == "table") {
      if (!open.empty()) open.back().outline->holds_table = true;
      open.push_back({&outlines_[tag.source.data()], 0});
    } else if (open.empty()) {
      continue;
    } else if (tag.name == "table") {
      open.pop_back();
    } else if (tag.name == "tr") {
      open.back().columns_in_row = 0;
    } else if (starts && (tag.name == "td" || tag.name == "th")) {
      Open& table = open.back();
      table.columns_in_row = std::min(table.columns_in_row + ColumnSpanOf(tag), kMostColumns);
      table.outline->columns = std::max(table.outline->columns, table.columns_in_row);
    }
  }
}

int Tables::ColorIndex(const Token& tag, int otherwise) {
  const std::optional<TColor> color = ColorOf(tag, "bgcolor");
  return color ? EnterColor(flow_.text, *color) : otherwise;
}

void Tables::Begin(const Token& tag) {
  End();
  if (outlines_.empty()) ScanTables();
  const Outline& outline = outlines_[tag.source.data()];
  if (outline.holds_table) return;
  const std::string border = LowerCase(tag.Value("border"));
  table_ = Table{0, tag.Find("border") && border != "0" && border != "no", ColorIndex(tag, 0),
                 std::vector<Column>(std::max(outline.columns, 1))};
  row_.color = table_->color;
}

void Tables::End() {
  EndRow();
  table_.reset();
  flow_.in_cell = false;
  flow_.StartParagraph();
}

void Tables::BeginRow(const Token& tag) {
  EndRow();
  if (table_) row_.color = ColorIndex(tag, table_->color);
}

void Tables::EndRow() {
  if (!table_) return flow_.StartParagraph();
  if (!row_.cells.empty()) {
    const ScopedValue in_body(flow_.in_head, false);  // the page may have ended inside the row
    AddCoveredCells();
    row_.cells.back()->ParFlags.Remove(parCellHasNext);
    if (table_->border && row_.cells.back()->Cell()->IsLocked()) row_.cells.back()->BrdLines.Add(Border::Right);
    DistributeWidths();
  }
  row_ = {};
  row_.color = table_->color;
}

TWPParRecord& Tables::NewTableCell(int columns) {
  if (row_.cells.size() == kMostColumns) {  // the rest goes into a row of its own
    row_.cells.back()->ParFlags.Remove(parCellHasNext);
    row_.cells.clear();
    row_.position = 0;
  }
  if (table_->number == 0) table_->number = flow_.text.Tables.AddTableEntry({});
  flow_.in_cell = false;
  flow_.StartParagraph();
  flow_.in_cell = true;
  TWPParRecord& par = flow_.Paragraph();
  par.SpaceBefore = kCellSpaceBefore;
  par.IndentLeft = par.IndentRight = kCellIndent;
  par.BrdSpace = table_->border;
  par.ParFlags = {parIsCell, parCellHasNext};
  par.ParFlags.Set(parCellHasPrev, !row_.cells.empty());

  const int width = columns * (kRowWidth / static_cast<int>(table_->columns.size()));
  TWPCell& cell = par.GetParExtraData();
  cell.TableNo = table_->number;
  AssignClamped(cell.Left, row_.position);
  AssignClamped(cell.Width, width);
  AssignClamped(cell.CellFlags, columns - 1);
  row_.position += width;
  row_.column += columns;
  row_.cells.push_back(&par);
  return par;
}

void Tables::AddCoveredCells() {
  while (row_.column < table_->columns.size() && table_->columns[row_.column].covered_rows > 0) {
    Column& column = table_->columns[row_.column];
    if (covered_room_ == 0) return;
    --covered_room_;
    --column.covered_rows;
    TWPParRecord& par = NewTableCell(1);
    par.GetParExtraData().CellFlags = kCovered;
    par.GetParExtraData().WidthSpec = column.width_spec;
    if (table_->border) par.BrdLines = {Border::On, Border::EndOfGroup, Border::Left};
  }
}

void Tables::BeginCell(const Token& tag, TParAlign align) {
  if (flow_.in_head) return;
  if (!table_) return flow_.StartParagraph();
  AddCoveredCells();
  const size_t first_column = row_.column;
  const int width_spec = WidthSpecOf(tag);
  TWPParRecord& par = NewTableCell(first_column < table_->columns.size() ? ColumnSpanOf(tag) : 1);
  par.GetParExtraData().WidthSpec = width_spec;
  par.Align = align;
  if (table_->border) par.BrdLines = kFramed;
  const int color = ColorIndex(tag, row_.color);
  ColorMode(flow_.text).SetShading(par, color);
  par.Shading = color != 0 ? 100 : 0;
  SpanRows(tag, par, first_column);
}

// Negative: a percentage; positive: pixels.
int Tables::WidthSpecOf(const Token& tag) {
  const bool given = tag.Find("width") != nullptr;
  const int number = NumberOf(tag, "width", 1);
  const int spec = !given ? 0 : tag.Value("width").find('%') != std::string::npos ? -number : number;
  row_.gave_widths |= given;
  if (row_.column >= table_->columns.size()) return spec;
  int& remembered = table_->columns[row_.column].width_spec;
  if (row_.gave_widths) remembered = spec;
  return remembered;
}

void Tables::SpanRows(const Token& tag, TWPParRecord& par, size_t first_column) {
  const int further_rows = std::clamp(NumberOf(tag, "rowspan", 1), 1, kTallestSpan) - 1;
  if (further_rows == 0) return;
  TWPCell& cell = par.GetParExtraData();
  AssignClamped(cell.CellFlags, cell.CellFlags | further_rows << 4);
  for (size_t column = first_column; column < std::min(row_.column, table_->columns.size()); ++column)
    table_->columns[column].covered_rows = further_rows;
  if (table_->border) par.BrdLines = {Border::On, Border::EndOfGroup, Border::Top, Border::Left, Border::Right};
}

void Tables::DistributeWidths() {
  const int text_pixels = std::max(flow_.text.Header.Page.TextWidth() * kScreenPixelsPerInch / kTwipsPerInch, 1);
  std::vector<int> percents;
  bool has_widths = row_.position > kRowWidth;
  for (const TWPParRecord* par : row_.cells) {
    const int spec = par->Cell()->WidthSpec;
    const int percent = spec > 0 ? Rounded(spec * 100LL, text_pixels) : -spec;
    percents.push_back(std::max(spec != 0 ? percent : Rounded(par->Cell()->Width * 100LL, kRowWidth), 1));
    has_widths |= spec != 0;
  }
  if (!has_widths) return;
  const std::int64_t sum = std::accumulate(percents.begin(), percents.end(), std::int64_t{0});
  int position = 0;
  for (size_t i = 0; i < percents.size(); ++i) {
    const int following = static_cast<int>(percents.size() - i) - 1;
    const int room = kRowWidth - position - following;  // each of them needs at least 1
    TWPCell& cell = row_.cells[i]->GetParExtraData();
    AssignClamped(cell.Left, position);
    AssignClamped(cell.Width,
                  following == 0 ? room : std::clamp(Rounded(std::int64_t{percents[i]} * kRowWidth, sum), 1, room));
    cell.WidthSpec = 0;
    position += cell.Width;
  }
}

}  // namespace quillbox::wp::html
