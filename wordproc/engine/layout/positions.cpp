#include "wordproc/engine/layout/positions.h"

#include "platform/base/unicode.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/layout/chain_layout.h"
#include "wordproc/engine/layout/measuring.h"
#include "wordproc/engine/layout/visual_order.h"

namespace quillbox::wp {
namespace {

constexpr int kCaretPixels = 2;

TWPParRecord* NextInRow(const TWPParRecord& cell) { return cell.Has(parCellHasNext) ? cell.Next() : nullptr; }

}  // namespace

// ---- Lines ----

TextLine TextPositions::LineOf(TextPos place) const {
  return {place.par, layout_.Of(*place.par).LineIndexAt(place.offset)};
}

int TextPositions::LastOffsetOf(TextLine line) const {
  return line->flags.Has(LineFlag::Hyphenated) ? line->end : LastOffsetIn(line);
}

int TextPositions::LastOffsetIn(TextLine line) const {
  if (line.IsLast() || line->Length() == 0) return line->end;
  const bool is_pair = line->Length() > 1 && IsLowSurrogate(line.par->CharAt(line->end - 1));
  return line->end - (is_pair ? 2 : 1);
}

// ---- Points ----

int TextPositions::GetCharX(TextLine line, int offset) const {
  const std::vector<std::uint16_t>& advances = layout_.Of(*line.par).advances;
  const VisualOrder order = GetVisualOrder(layout_.Text, line);
  const int count = order.CountLeftOf(offset);
  int x = line->left;
  for (int i = 0; i < count; ++i) x += advances[order.OffsetAt(i)];
  return x;
}

int TextPositions::GetCharAtX(TextLine line, int x) const {
  const std::vector<std::uint16_t>& advances = layout_.Of(*line.par).advances;
  const VisualOrder order = GetVisualOrder(layout_.Text, line);
  int count = 0;
  for (int left = line->left; count < line->Length(); ++count) {
    const int offset = order.OffsetAt(count);
    const int width = advances[offset];
    const bool is_mark = (width == 0 || line.par->CharAt(offset) == WPFieldEndChar) &&
                         line.par->AttrAt(offset).Style.Has(afsIsInsertpoint);
    const bool ends_field = is_mark && line.par->CharAt(offset) == WPFieldEndChar;
    // A click anywhere on the end mark of a field is meant for the field.
    if ((width > 0 || is_mark) && (ends_field ? left + width - 1 : left + width / 2) > x) break;
    left += width;
  }
  return std::min(order.OffsetBehind(count), LastOffsetOf(line));
}

int TextPositions::GetCharWidth(TextPos place) const {
  const ParLayout& layout = layout_.Of(*place.par);
  return place.offset >= 0 && place.offset < place.par->Length() ? layout.advances[place.offset] : 0;
}

bool TextPositions::IsInvisible(TextPos place) const {
  if (place.offset < 0 || place.offset >= place.par->Length()) return false;
  const TWPCharAttrRecord& attr = place.par->AttrAt(place.offset);
  if (attr.Style.HasAny(layout_.Text.HiddenStyles())) return true;
  if (!attr.Style.Has(afsIsObject)) return false;
  const TTextObj* entry = EntryOf(layout_.Text, attr);
  return !entry ||
         (entry->Type == RefType::Code && entry->Kind != kPageReferenceKind && !ShowsCode(layout_, *entry));
}

LineHit TextPositions::FindLineAtPoint(TPoint point) const {
  const std::vector<PageRecord>& pages = layout_.EditedPages();
  if (pages.empty()) return {FirstLine(*layout_.Text.FirstPar())};
  const PageRecord& page = pages[layout_.PageAt(point.y)];
  const int y = std::clamp(point.y, page.text_top, std::max(page.text_bottom - 1, page.text_top));

  TWPParRecord* found = &FirstCellOfRow(*page.first.par);
  for (TWPParRecord* par = found; par; par = par->Next()) {
    if (!par->IsDisplayable() || (par->Has(parCellHasPrev) && !LayoutOf(*par).boxes.empty())) continue;
    found = par;
    if (LayoutOf(*par).Bottom() > y) break;
  }
  while (NextInRow(*found) && point.x >= layout_.DrawingEdges(found).right) found = NextInRow(*found);

  const std::vector<TWPLineRecord>& lines = LayoutOf(*found).lines;
  const int number = static_cast<int>(&page - pages.data());
  const auto lies_above = [&](const TWPLineRecord& line) { return line.Bottom() <= y; };
  int index = static_cast<int>(std::partition_point(lines.begin(), lines.end() - 1, lies_above) - lines.begin());
  if (index > 0 && lines[index].page > number) --index;
  return {{found, index}, point.y < pages.back().text_bottom};
}

TextPos TextPositions::PosAtPoint(TPoint point) const {
  const TextLine line = FindLineAtPoint(point).line;
  return {line.par, GetCharAtX(line, point.x)};
}

TextPos TextPositions::CharAtPoint(TPoint point) const {
  const TextLine line = FindLineAtPoint(point).line;
  if (point.y < line->top || point.y >= line->Bottom() || point.x < line->left) return {};
  const VisualOrder order = GetVisualOrder(layout_.Text, line);
  for (int i = 0, right = line->left; i < line->Length(); ++i) {
    right += LayoutOf(*line.par).advances[order.OffsetAt(i)];
    if (right > point.x) return {line.par, order.OffsetAt(i)};
  }
  return {};
}

TTextObj* TextPositions::ObjectAtPoint(TPoint point) const {
  layout_.Update();
  TTextObj* floating = nullptr;
  for (TTextObj& entry : layout_.Text.References)
    if (entry.Type == RefType::ParRelative && entry.Placed && entry.Rect.Contains(point)) floating = &entry;
  if (floating) return floating;
  const TextPos place = CharAtPoint(point);
  TTextObj* entry = place ? EntryOf(layout_.Text, place.par->AttrAt(place.offset)) : nullptr;
  return entry && entry->Type == RefType::InLine ? entry : nullptr;
}

TRect TextPositions::CaretRect(TextPos place) const {
  const TextLine line = LineOf(place);
  const TWPParRecord& par = *place.par;
  if (par.Has(parGrayCell)) {
    const Edges edges = layout_.DrawingEdges(&par);
    return {edges.left, line->TextTop(), edges.right, line->TextBottom()};
  }
  const TWPCharAttrRecord& attr = par.AttrAt(place.offset);
  const FontRef font = layout_.Fonts.SelectWidthCache(layout_.ShownAttr(par, attr));
  const int char_width = GetCharWidth(place);
  TTextObj* entry = char_width > 0 ? EntryOf(layout_.Text, attr) : nullptr;
  const bool at_picture = entry && entry->Type == RefType::InLine;
  const int ascent = at_picture ? line->Baseline() - entry->Rect.top : font->ascent;
  const int top = std::max(line->Baseline() - ascent, line->top);
  const int bottom = std::min(line->Baseline() + font->height - font->ascent, line->Bottom());
  const bool covers_char = !layout_.Text.Inserting && char_width > 0 && !entry;
  const int x = GetCharX(line, place.offset) - (at_picture ? layout_.Pixels(1) : 0);
  return {x, top, x + (covers_char ? char_width : layout_.Pixels(kCaretPixels)), std::max(bottom, top)};
}

TRect TextPositions::ParRect(TWPParRecord& par) const {
  const ParLayout& layout = layout_.Of(par);
  const Edges edges = layout_.DrawingEdges(&par);
  return {edges.left, layout.Top(), edges.right, layout.Bottom()};
}

int TextPositions::GetLineFreeSpace(TextLine line) const {
  const ParLayout& layout = layout_.Of(*line.par);
  return layout.edges.Width() - layout_.GetLineIndent(*line.par, line.IsFirst()) -
         layout_.GetRightIndent(*line.par) - (line.IsFirst() ? layout.number_width : 0) - line->width;
}

// ---- Counting ----

PositionInfo TextPositions::GetPositionInfo(TextPos place) const {
  const TextLine line = LineOf(place);
  return {place.Absolute(), LayoutOf(*place.par).lines_before + line.index, place.par->Index(), place.offset};
}

TextPos TextPositions::FindPosition(const PositionInfo& wanted) const {
  const ParChain& chain = layout_.Text.Edited();
  if (wanted.absolute > 0) return chain.PosAt(wanted.absolute);
  if (wanted.lines_before <= 0) {
    TWPParRecord* par = chain.At(wanted.par_index);
    return par ? TextPos{par, std::clamp(wanted.in_par, 0, par->Length())} : EndOf(*chain.Last());
  }
  if (wanted.lines_before >= LineCount()) return EndOf(*chain.Last());
  TWPParRecord* par = chain.First();
  for (const PageRecord& page : layout_.EditedPages())
    if (LayoutOf(*page.first.par).lines_before <= wanted.lines_before) par = page.first.par;
  while (par->Next() && LayoutOf(*par->Next()).lines_before <= wanted.lines_before) par = par->Next();
  return TextLine{par, wanted.lines_before - LayoutOf(*par).lines_before}.Start();
}

int TextPositions::LineCount() const {
  return layout_.EditedPages().empty() ? 0 : LayoutOf(layout_.Text.Edited())->line_count;
}

// ---- Pages ----

TextLine TextPositions::FindPageStart(int page) const {
  const std::vector<PageRecord>& pages = layout_.EditedPages();
  return page >= 0 && page < std::ssize(pages) ? pages[page].first : TextLine{};
}

TextLine TextPositions::GetNextLineOnPage(TextLine line, int page) const {
  if (!line) return FindPageStart(page);
  layout_.Update();
  for (line = line.Next(); line; line = line.Next()) {
    if (line->page == page) return line;
    const bool row_goes_on = line.par->IsCell() && LayoutOf(*line.par).lines.front().page <= page;
    if (line->page > page && !row_goes_on) break;
  }
  return {};
}

int TextPositions::GetPageHeightAbove(TextLine line, bool with_top_area) const {
  const std::vector<PageRecord>& pages = layout_.EditedPages();
  if (line->page >= std::ssize(pages)) return 0;
  return line->top - (with_top_area ? pages[line->page].top : pages[line->page].text_top);
}

}  // namespace quillbox::wp
