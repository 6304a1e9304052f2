#include "wordproc/formats/rtf/writing/paragraph_writer.h"

#include "wordproc/formats/rtf/writing/format_words.h"

namespace quillbox::wp::rtf {
namespace {

const TWPCell& CellOf(const TWPParRecord& par) {
  static const TWPCell kNone;
  return par.Cell() ? *par.Cell() : kNone;
}

const TWPRTFNumberingStyle* NumberingOf(const Output& out, const ParProperties& par) {
  return par.Number != 0 ? out.text.NumberStyles.StyleOfParagraph(par) : nullptr;
}

bool EndsFrame(const TWPParRecord* par) {
  return par && !par->IsCell() && par->BrdLines.HasAll({Border::On, Border::EndOfGroup});
}

}  // namespace

void ParagraphWriter::CloseGroup() {
  out_.PutIf(!open_group_.empty(), "}");
  open_group_.clear();
}

// The words put since `start` would open a group: they stay only when the open one differs.
void ParagraphWriter::ShareGroup(size_t start, bool must_be_new) {
  std::string words = out_.TakeFrom(start);
  if (words == open_group_ && !must_be_new) return;
  CloseGroup();
  out_.Put(words);
  open_group_ = std::move(words);
}

void ParagraphWriter::BeginParagraph(const TWPParRecord& par) {
  table_number_ = -1;
  const size_t start = out_.Size();
  out_.Put("{\\pard");
  WriteSharedWords(par);
  out_.PutIf(par.Has(parKeepWithNext), "\\keepn");
  if (with_borders_) WriteBorders(out_, par, Framed::Paragraph);
  WriteShading(out_, par, Framed::Paragraph);
  ShareGroup(start, par.NumberStart > 0 || EndsFrame(par.Prev()));

  out_.PutIf(par.Has(parNewPage), "\\page");
  out_.PutIf(par.Has(parKeepTogether), "\\keep");
  out_.PutIf(par.Has(parOutlineBreak), "\\wpoutlinebreak");
  out_.PutIf(EndsFrame(&par), "\\wpbrdrend");
  WriteOwnWords(par);
}

void ParagraphWriter::BeginRow(std::span<const TWPParRecord* const> cells) {
  const TWPParRecord& first = *cells.front();
  const int number = CellOf(first).TableNo;
  const TWPTable* table = out_.text.Tables.TableOf(number);
  if (first.Has(parNewPage) || number != table_number_) CloseGroup();
  out_.PutIf(first.Has(parNewPage), "\\page");
  if (std::exchange(table_number_, number) != number) WriteTableName(table);

  constexpr int kGapPerBorderSpace = 36;
  const int left = table ? table->Left : 0, right = table ? table->Right : 0;
  const std::int64_t width = out_.text.Header.Page.TextWidth() - left - right;
  const size_t start = out_.Size();
  out_.Put("{\\pard\\trowd\\trgaph",
           table && table->Param > 0 ? table->Param : first.BrdSpace * kGapPerBorderSpace);
  out_.Put("\\trleft", left);
  for (const TWPParRecord* cell : cells) {
    const int edge = std::max(CellOf(*cell).Left + CellOf(*cell).Width, 1);
    WriteCellDefinition(*cell, static_cast<int>(edge * width / kRowWidth + left));
  }
  ShareGroup(start, false);
}

void ParagraphWriter::WriteTableName(const TWPTable* table) {
  out_.Put("{\\*\\wptable");
  if (table) {
    out_.PutUnlessZero("\\tblleft", table->Left);
    out_.PutUnlessZero("\\tblright", table->Right);
    out_.PutIf(!table->Name.empty(), " ");
    out_.PutName(table->Name);
  }
  out_.Put("}");
}

void ParagraphWriter::WriteCellDefinition(const TWPParRecord& cell, int right_edge) {
  if (with_borders_) WriteBorders(out_, cell, Framed::Cell);
  out_.PutIf(cell.Has(parCellVertCenter), "\\clvertalc");
  out_.PutIf(cell.Has(parCellVertBottom), "\\clvertalb");
  WriteShading(out_, cell, Framed::Cell);
  constexpr std::string_view kSides = "tlrb";  // the first two are exchanged, as all programs do
  for (size_t i = 0; i < kSides.size(); ++i) {
    const int twips = CellOf(cell).Padding[i];
    if (twips == 0) continue;
    out_.Put(std::string("\\clpadf") + kSides[i], 3);
    out_.Put(std::string("\\clpad") + kSides[i], twips);
  }
  out_.Put("\\cellx", right_edge);
}

void ParagraphWriter::BeginCell(const TWPParRecord& cell) {
  out_.Put("\\intbl{");
  WriteSharedWords(cell);
  out_.PutIf(cell.Has(parKeepWithNext), "\\wpkeepn");
  WriteOwnWords(cell);
}

void ParagraphWriter::EndCell(const TWPParRecord& cell, bool ends_row) {
  const auto write_text = [this](std::string_view opening, const std::string& text) {
    if (text.empty()) return;
    out_.Put(opening);
    out_.PutName(text);
    out_.Put("}}");
  };
  write_text("{\\*\\wpcellname{", CellOf(cell).CellName);
  write_text("{\\*\\wpcellcom{", CellOf(cell).CellCommand);
  out_.PutUnlessZero("\\wpcellfrm", CellOf(cell).CellFormat);
  out_.Put(ends_row ? "\\cell}\\row\r\n" : "\\cell}\r\n");
}

void ParagraphWriter::WriteSharedWords(const TWPParRecord& par) {
  if (out_.has_stylesheet && par.StyleNo > 0 && par.StyleNo <= out_.text.Styles.Count())
    out_.Put("\\plain\\s", par.StyleNo);
  WriteTabStops(out_, par.Tabs);
  if (const TWPRTFNumberingStyle* numbering = NumberingOf(out_, par)) WriteNumbering(out_, par, *numbering);
  if (const auto list = out_.stand_in_lists.find(&par); list != out_.stand_in_lists.end())
    out_.Put("\\ls", list->second);
  out_.PutIf(par.Number != 0 && par.Empty(), "\\ls0");  // others would number the blank line
  out_.PutUnlessZero("\\wpparid", par.ParId);
  out_.PutUnlessZero("\\wplevel", par.OutlineLevel);
}

void ParagraphWriter::WriteOwnWords(const TWPParRecord& par) {
  out_.PutIf(par.Has(parMergeStart), "\\wpmergestart");
  out_.PutIf(par.Has(parMergeEnd), "\\wpmergeend");
  out_.PutIf(par.Has(parNoParLines), "\\wpnoparlines");
  out_.PutIf(par.Has(parProtected), "\\wpparprot");
  out_.PutIf(par.Has(parHidden), "\\wpparhide");
  out_.PutIf(par.Has(parNoWrap), "\\wpparnowwrap");
  out_.PutIf(par.Has(parTableOfContents), "\\toc1");
  out_.PutUnlessZero("\\pnstart", par.NumberStart);
  if (out_.Stores(soSelectionMarker)) WriteSelectionMarkers(par);
  WriteAlignment(out_, par.Align);
  out_.Put("\\li", par.IndentLeft);
  out_.Put("\\fi", par.IndentFirst);
  out_.Put("\\ri", par.IndentRight);
  out_.Put("\\sb", par.SpaceBefore);
  WriteLineSpacing(out_, par);
  out_.Put("\\sa", par.SpaceAfter);
  out_.Put(" ");
  if (par.Number != 0 && !par.Empty()) WriteNumberText(par);
}

// The number as text, for readers that do not number paragraphs themselves.
void ParagraphWriter::WriteNumberText(const TWPParRecord& par) {
  if (out_.Stores(soNoNumberCompatibilityText) && !out_.Stores(soOnlyNumberCompatibilityText)) return;
  const NumberingText number = GetNumberingText(out_.text, par);
  if (!number.style) return;
  const bool listed = IsListItem(out_, par, *number.style);
  const bool simple = !listed && out_.Stores(soSimpleNumberCompatibilityText);
  const bool own_font = !number.style->Font.empty() && (listed || number.style->Style == wp_bullet);
  if (!simple) out_.Put(listed ? "{\\listtext" : "{\\pntext");
  out_.Put("\\f", own_font ? out_.FontNumber(number.style->Font) : out_.font_map[par.AttrAt(0).Font]);
  out_.Put(" ");
  WriteNumberChars(out_, number.text, *number.style);
  out_.Put(simple ? "\\tab " : "\\tab}");
}

void ParagraphWriter::WriteSelectionMarkers(const TWPParRecord& par) {
  const TextRange selection = out_.text.HasTextSelection() ? out_.text.Selection() : TextRange{};
  if (selection.start.par == &par) out_.Put("\\wpparsel", selection.start.offset);
  if (selection.end.par == &par) out_.Put("\\wpparsel", selection.end.offset);
  if (selection.start.par != &par && selection.end.par != &par && par.Has(parCellSelected))
    out_.Put("\\wpparsel", par.Length());
}

}  // namespace quillbox::wp::rtf
