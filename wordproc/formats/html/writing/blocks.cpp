#include "wordproc/formats/html/writing/blocks.h"

#include "wordproc/formats/html/escaping.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::html {
namespace {

constexpr int kLeastSpacing = 5;  // twips from which a paragraph is set apart
constexpr int kRounding = 4;      // the cells of a column may differ by as much, after some rounding to percents

std::string AlignAttribute(TParAlign align) {
  switch (align) {
    case paralCenter: return " ALIGN=\"CENTER\"";
    case paralRight: return " ALIGN=\"RIGHT\"";
    case paralBlock: return " ALIGN=\"JUSTIFY\"";
    default: return "";
  }
}

std::string_view ListTag(TWPNumberStyle style) {
  switch (style) {
    case wp_bullet: return "<ul";
    case wp_lg_a: return "<ol TYPE=A";
    case wp_a: return "<ol TYPE=a";
    case wp_lg_i: return "<ol TYPE=I";
    case wp_i: return "<ol TYPE=i";
    case wp_1: return "<ol TYPE=1";
    default: return "<ol";
  }
}

// Where the columns of the table begin.
std::vector<int> ColumnsOf(const TWPParRecord& first, int table) {
  std::vector<int> columns;
  for (const TWPParRecord* par = &first; par && par->IsCell(); par = par->Next()) {
    if (!par->Cell()) continue;
    if (par->Cell()->TableNo != table) break;
    columns.push_back(par->Cell()->Left);
  }
  std::sort(columns.begin(), columns.end());
  std::vector<int> distinct;
  for (const int column : columns)
    if (distinct.empty() || column > distinct.back() + kRounding) distinct.push_back(column);
  return distinct;
}

int Percent(int part, int whole) { return static_cast<int>((100LL * part + whole / 2) / std::max(whole, 1)); }

}  // namespace

void BlockWriter::Open(const std::string& name, const std::string& attributes) {
  out_ += "<" + name + attributes + ">";
  end_tags_ = "</" + name + ">\r\n";
}

std::string BlockWriter::BackgroundAttribute(const ParProperties& par) const {
  const int index = ColorMode(text_).Shading(par);
  if (index == 0) return "";
  const int weight = par.Shading != 0 ? std::min<int>(par.Shading, 100) * 256 / 100 : 256;
  return " BGCOLOR=" + HexColor(BlendColors(ColorToRGB(text_.Header.ColorOfIndex(index)), clWhite, weight));
}

void BlockWriter::BeginParagraph(const TWPParRecord& par) {
  CloseTable();
  const std::string style = text_.Styles.GetStyleName(par.StyleNo);
  in_heading_ = style.size() == 2 && style[0] == 'h' && ascii::IsDigit(style[1]);
  const NumberingText number = GetNumberingText(text_, par);
  const bool is_heading = in_heading_ || style.starts_with("heading");
  const bool has_number = number.style && (number.style->Style != wp_none || !number.text.empty());
  if (has_number && !is_heading) return BeginListItem(par, *number.style);
  CloseAll();
  if (is_heading && !par.Empty()) heading_number_ = number.text;
  if (in_heading_ || (!style.empty() && !par.Empty())) {
    Open(in_heading_ ? style : "p", AlignAttribute(par.Align) + BackgroundAttribute(par));
  } else if (par.BrdLines.Has(Border::On)) {
    out_ += "\r\n<table BORDER><td>";
    end_tags_ = "</td></table>\r\n";
  } else if (!par.Empty()) {
    Open(std::max(par.SpaceBefore, par.SpaceAfter) > kLeastSpacing ? "p" : "div", AlignAttribute(par.Align));
  } else if (par.Next()) {
    out_ += par.SpaceAfter > 0 ? "<p>&nbsp;</p>\r\n" : "<div>&nbsp;</div>\r\n";
  }
}

void BlockWriter::BeginListItem(const TWPParRecord& par, const TWPRTFNumberingStyle& style) {
  const int level = style.Group > 0 ? style.LevelInGroup : 0;
  const auto encloses = [&](const List& list) {
    return list.style == &style || (list.level > 0 && list.level < level);
  };
  while (!lists_.empty() && !encloses(lists_.back())) CloseList();
  if (lists_.empty() || lists_.back().style != &style) {
    out_ += ListTag(style.Style);
    if (style.Style != wp_bullet && !par.Empty() && par.NumberValue > 1)
      out_ += " START=" + std::to_string(par.NumberValue);
    out_ += ">";
    lists_.push_back({&style, level, par.Empty() ? 0 : par.NumberValue - 1});
  }
  if (par.Empty()) return Open("div", "");
  const int counted = std::exchange(lists_.back().last_number, par.NumberValue) + 1;
  const bool starts_anew = style.Style != wp_bullet && par.NumberValue != counted;
  Open("li", starts_anew ? " VALUE=" + std::to_string(par.NumberValue) : "");
}

void BlockWriter::CloseList() {
  out_ += lists_.back().style->Style == wp_bullet ? "</ul>\r\n" : "</ol>\r\n";
  lists_.pop_back();
}

int BlockWriter::ColumnSpan(const TWPCell& cell) const {
  const int right = cell.Left + cell.Width - kRounding;
  return 1 + static_cast<int>(std::ranges::count_if(columns_, [&](int x) { return x > cell.Left && x < right; }));
}

void BlockWriter::BeginTable(const TWPParRecord& par) {
  CloseAll();
  columns_ = ColumnsOf(par, table_number_);
  int left = 0, right = 0;
  text_.Tables.GetTableInfo(table_number_, left, right);
  const int text_width = text_.Header.Page.TextWidth();
  std::string align = "center";
  if (left <= 0 && (left != 0 || right != 0)) align = "left";
  if (left > 0 && right <= 0) align = "right";
  out_ += "<div align=\"" + align + "\">\r\n<table BORDER=\"" + (par.BrdLines.Has(Border::On) ? "1" : "0") +
          "\" width = \"" + std::to_string(Percent(text_width - left - right, text_width)) + "%\">";
  table_open_ = true;
}

void BlockWriter::BeginCell(const TWPParRecord& par) {
  const TWPCell cell = par.Cell() ? *par.Cell() : TWPCell{};
  if (!row_open_) {
    if (std::exchange(table_number_, cell.TableNo) != cell.TableNo || !table_open_) BeginTable(par);
    out_ += "<tr>";
    row_open_ = true;
  }
  if (cell.IsLocked()) return;
  std::string attributes = " VALIGN=top";
  if (par.Has(parCellVertCenter)) attributes = " VALIGN=center";
  if (par.Has(parCellVertBottom)) attributes = " VALIGN=bottom";
  attributes += " WIDTH=" + std::to_string(Percent(cell.Width, kRowWidth)) + "%";
  if (const int columns = ColumnSpan(cell); columns > 1) attributes += " COLSPAN=" + std::to_string(columns);
  if (const int rows = (cell.CellFlags >> 4) + 1; rows > 1) attributes += " ROWSPAN=" + std::to_string(rows);
  Open("td", attributes + BackgroundAttribute(par) + AlignAttribute(par.Align));
  if (par.Empty()) out_ += "&nbsp;";
}

void BlockWriter::End(bool ends_row) {
  out_ += std::exchange(end_tags_, {});
  in_heading_ = false;
  heading_number_.clear();
  if (ends_row && std::exchange(row_open_, false)) out_ += "</tr>\r\n";
}

void BlockWriter::CloseTable() {
  if (std::exchange(table_open_, false)) out_ += "</table></div>\r\n";
}

void BlockWriter::CloseAll() {
  while (!lists_.empty()) CloseList();
  CloseTable();
}

}  // namespace quillbox::wp::html
