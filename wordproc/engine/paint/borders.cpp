#include "platform/base/numbers.h"
#include "wordproc/engine/layout/line_metrics.h"
#include "wordproc/engine/layout/table_cells.h"
#include "wordproc/engine/paint/paint_job.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp {
namespace {

constexpr int kDefaultBorderWidth = 15;  // twips
constexpr int kHairlineWidth = 5;
constexpr int kSameColumn = 5;  // 255ths by which cells above each other may differ
constexpr int kBarTabsPerInch = 25;
constexpr std::array kSides{Border::Left, Border::Top, Border::Right, Border::Bottom};  // as in BrdColor

// The line on which a side lies is shared with the neighbour, so that two borders are one.
TRect BarOf(const TRect& box, Border side, int width) {
  const TRect outer = box.Offset(-width / 2, -width / 2);
  switch (side) {
    case Border::Left: return {outer.left, outer.top, outer.left + width, outer.bottom + width};
    case Border::Top: return {outer.left, outer.top, outer.right + width, outer.top + width};
    case Border::Right: return {outer.right, outer.top, outer.right + width, outer.bottom + width};
    default: return {outer.left, outer.bottom, outer.right + width, outer.bottom + width};
  }
}

// Whether the cell to the left or above has drawn this side already.
bool NeighbourDraws(const ParBox& piece, Border side) {
  TWPParRecord& cell = *piece.par;
  if (!cell.IsCell() || !cell.Cell()) return false;
  if (side == Border::Left)
    return cell.Has(parCellHasPrev) && cell.Prev() && HasBorderSide(*cell.Prev(), Border::Right);
  const TWPParRecord* above = side == Border::Top ? CellAboveBelow(cell, true) : nullptr;
  return above && HasBorderSide(*above, Border::Bottom) && LayoutOf(*above).Bottom() == piece.box.top &&
         LayoutOf(*above).lines.front().page == LayoutOf(cell).lines.front().page &&
         above->Cell()->TableNo == cell.Cell()->TableNo &&
         std::abs(above->Cell()->Left - cell.Cell()->Left) <= kSameColumn &&
         std::abs(above->Cell()->Width - cell.Cell()->Width) <= kSameColumn;
}

void PaintSide(const PaintJob& job, const ParBox& piece, size_t index) {
  const TWPParRecord& par = *piece.par;
  const Border side = kSides[index];
  const int twips = par.BrdLines.Has(Border::Hairline) ? kHairlineWidth
                    : par.BrdWidth > 0                 ? par.BrdWidth
                                                       : kDefaultBorderWidth;
  const int width = std::max(job.engine.Layout.ToUnits(twips), 1);
  TColor color = job.Text().Header.ColorOfIndex(par.BrdColor[index] & (job.Text().FullColorMode ? 0xFF : 0x0F));
  if (job.Shows(wpGrayTables)) color = side == Border::Left || side == Border::Top ? clBtnShadow : clWhite;
  const TPenStyle style = par.BrdLines.Has(Border::Dotted) ? psDot : psSolid;
  job.surface.Rule(BarOf(piece.box, side, width), color, style);
  if (!par.BrdLines.Has(Border::Double)) return;
  const int inset = 2 * std::max(width, job.Pixels(1));
  job.surface.Rule(BarOf(piece.box.Inflated(-inset, -inset), side, width), color, style);
}

}  // namespace

void PaintShading(const PaintJob& job, const ParBox& piece) {
  const TWPParRecord& par = *piece.par;
  const int color = ColorMode(job.Text()).Shading(par);
  if (job.selects && par.Has(parCellSelected))
    job.surface.Fill(piece.box, job.engine.Painter.HighLightColor);
  else if (par.Has(parGrayCell))
    job.surface.Fill(piece.box, clBtnFace);
  else if (color != 0 && job.Shades())
    job.surface.Fill(piece.box, GetShadedColor(job.Text().Header, color, par.Shading != 0 ? par.Shading : 100));
  for (TParObject* object = par.ParObjects.get(); object; object = object->Next.get()) {
    auto* frame = dynamic_cast<PaintedParObject*>(object);
    if (!frame) continue;
    TCanvas& canvas = job.surface.Canvas();
    const SavedCanvas saved(canvas);
    canvas.Font().Assign(TFont("Arial", WPDefaultFontSize));
    canvas.Font().SetHeight(-MulDiv(WPDefaultFontSize * kTwipsPerPoint * job.engine.View.GetResizing(),
                                    job.PixelsPerInch(), kTwipsPerInch * 100));
    frame->Paint(canvas, job.surface.ToDevice(piece.box));
  }
}

void PaintBorders(const PaintJob& job, const ParBox& piece) {
  const TWPParRecord& par = *piece.par;
  if (job.Skips(wpIgnoreBorders) || !(par.IsCell() || par.BrdLines.Has(Border::On))) return;
  const auto is_drawn = [&](Border side) {
    return HasBorderSide(par, side) && (side != Border::Top || piece.opens) &&
           (side != Border::Bottom || piece.closes);
  };
  for (const Border side : kSides)
    if (par.IsCell() && job.Shows(wpShowGridlines) && !is_drawn(side) && !NeighbourDraws(piece, side))
      job.surface.Rule(BarOf(piece.box, side, 1), clBtnFace);
  for (size_t i = 0; i < kSides.size(); ++i)
    if (is_drawn(kSides[i]) && (job.Shows(wpGrayTables) || !NeighbourDraws(piece, kSides[i])))
      PaintSide(job, piece, i);
}

void PaintBarTabs(const PaintJob& job, TextLine line) {
  const TWPParRecord& par = *line.par;
  if (!par.Has(parBarTabs) || job.Skips(wpIgnoreBorders)) return;
  const LayoutContext& context = job.engine.Layout;
  const Edges edges = context.DrawingEdges(&par);
  if (!HasBorderSide(par, Border::Bottom))
    job.surface.Rule({edges.left, line->Bottom() - job.Pixels(1), edges.right, line->Bottom()}, clBlack);
  for (int slot = 0; slot < kTabSlots; ++slot) {
    const int x = edges.left + context.ToUnits(job.Text().Header.TabStops[slot].Pos) -
                  context.Settings.Resolution / kBarTabsPerInch;
    if (par.Tabs[slot] && x > edges.left && x < edges.right)
      job.surface.Rule({x, line->top, x + job.Pixels(1), line->Bottom()}, clBlack);
  }
}

}  // namespace quillbox::wp
