#include "wordproc/engine/layout/line_metrics.h"

namespace quillbox::wp {
namespace {

constexpr int kMergedCellLineHeight = 283;  // twips
constexpr int kCarryUnits = 1000;

// The tallest of the characters that are seen; blanks do not count.
Piece TallestIn(const MeasuredPar& measured, int start, int end) {
  const auto ends_before = [start](const Piece& piece) { return piece.end <= start; };
  const auto is_ink = [](char16_t c) { return c != u' ' && c != kUnseen; };
  int ascent = 0, descent = 0;
  for (auto piece = std::partition_point(measured.pieces.begin(), measured.pieces.end(), ends_before); start < end;
       ++piece) {
    const int to = std::min(piece->end, end);
    if (std::any_of(measured.seen.begin() + start, measured.seen.begin() + to, is_ink)) {
      ascent = std::max(ascent, piece->ascent);
      descent = std::max(descent, piece->height - piece->ascent);
    }
    start = to;
  }
  return {end, ascent + descent, ascent};
}

Piece TextHeightOf(LayoutContext& context, const TWPParRecord& par, const MeasuredPar& measured,
                   const TWPLineRecord& line) {
  if (par.ParFlags.HasAny({parMergeStart, parMergeEnd})) {
    const int height = context.ToUnits(kMergedCellLineHeight);
    return {line.end, height, height};
  }
  const Piece tallest = TallestIn(measured, line.start, line.end);
  if (tallest.height > 0) return tallest;
  const FontRef font = context.Fonts.SelectWidthCache(context.ShownAttr(par, par.AttrAt(line.start)));
  return {line.end, font->height, font->ascent};
}

}  // namespace

void ApplyLineSpacing(const LayoutContext& context, const TWPParRecord& par, int& height, int& base) {
  if (par.SpaceBetween == 0) return;
  int wanted = context.ToUnits(par.SpaceBetween);
  if (par.Has(parMultSpacing))
    wanted = static_cast<int>(std::int64_t{std::max(par.SpaceBetween, kSingleSpacing)} * height / kSingleSpacing);
  wanted = wanted < 0 ? -wanted : std::max(wanted, height);
  if (context.Text.ViewOptions.Has(wpCenterLinesVertically)) base = std::max(base + (wanted - height) / 2, 0);
  height = wanted;
}

void LineMetrics(LayoutContext& context, const TWPParRecord& par, const MeasuredPar& measured, bool first,
                 bool last, TWPLineRecord& line) {
  Piece text = TextHeightOf(context, par, measured, line);
  ApplyLineSpacing(context, par, text.height, text.ascent);

  const bool in_row = par.IsCell() && par.ParFlags.HasAny({parCellHasPrev, parCellHasNext});
  const int space_before = par.Prev() ? par.SpaceBefore : std::max(par.SpaceBefore, 0);
  line.space_before = first ? context.ToUnits(space_before) : 0;
  line.space_after = last ? context.ToUnits(in_row ? par.SpaceBefore : par.SpaceAfter) : 0;
  if (const TWPCell* cell = par.IsCell() ? par.Cell() : nullptr) {
    if (first) line.space_before += context.ToUnits(cell->Padding[1]);
    if (last) line.space_after += context.ToUnits(cell->Padding[3]);
  }
  if (par.BrdLines.Has(Border::On) && (par.IsCell() || !par.Empty())) {
    if (first && HasBorderSide(par, Border::Top) && !SharesBorder(par.Prev(), &par))
      line.space_before += context.BorderSpacing(par);
    if (last && HasBorderSide(par, Border::Bottom) && !SharesBorder(&par, par.Next()))
      line.space_after += context.BorderSpacing(par);
  }
  line.full_height = std::max(text.height + line.space_before + line.space_after, 0);
  line.full_base = std::max(text.ascent + line.space_before, 0);
}

bool SharesBorder(const TWPParRecord* upper, const TWPParRecord* lower) {
  if (!upper || !lower || upper->IsCell() || lower->IsCell() || !upper->BrdLines.Has(Border::On)) return false;
  return upper->BrdLines == lower->BrdLines - BorderSet{Border::EndOfGroup};
}

bool HasBorderSide(const ParBorders& borders, Border side) {
  return borders.BrdLines.Has(Border::On) && borders.BrdLines.HasAny({side, Border::Box});
}

int StoredLineHeight(const LayoutContext& context, int twips, int& carry) {
  const std::int64_t exact =
      carry + (std::int64_t{twips} * context.Settings.Resolution * kCarryUnits + kTwipsPerInch / 2) / kTwipsPerInch;
  carry = static_cast<int>(exact % kCarryUnits);
  return static_cast<int>(exact / kCarryUnits);
}

}  // namespace quillbox::wp
