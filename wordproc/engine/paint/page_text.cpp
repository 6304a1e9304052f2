#include <cmath>

#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/layout/chain_layout.h"
#include "wordproc/engine/layout/line_metrics.h"
#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {
namespace {

struct LineRange {
  int first = 0;
  int end = 0;
};

LineRange LinesOnPage(const ParLayout& layout, int page) {
  const auto count_before = [&](int number) {
    const auto is_before = [number](const TWPLineRecord& line) { return line.page < number; };
    return static_cast<int>(std::partition_point(layout.lines.begin(), layout.lines.end(), is_before) -
                            layout.lines.begin());
  };
  return {count_before(page), count_before(page + 1)};
}

std::optional<ParBox> BoxOfCell(const LayoutContext& context, TWPParRecord& cell, int page) {
  const std::vector<CellBox>& boxes = LayoutOf(cell).boxes;
  const int index = page - boxes.front().page;
  if (index < 0 || index >= std::ssize(boxes)) return std::nullopt;
  const Edges edges = context.DrawingEdges(&cell);
  return ParBox{&cell, {edges.left, boxes[index].top, edges.right, boxes[index].bottom}};
}

// A paragraph's frame follows its indents, and leaves out its spacing unless a neighbour shares it.
std::optional<ParBox> BoxOf(const LayoutContext& context, TWPParRecord& par, int page) {
  const ParLayout& layout = LayoutOf(par);
  if (!layout.boxes.empty()) return BoxOfCell(context, par, page);
  const LineRange lines = LinesOnPage(layout, page);
  if (lines.first == lines.end) return std::nullopt;
  const TWPLineRecord &first = layout.lines[lines.first], &last = layout.lines[lines.end - 1];
  const auto spacing = [&](Border side, int space) {
    return HasBorderSide(par, side) ? std::clamp(space, 0, context.BorderSpacing(par)) : 0;
  };
  const Edges edges = context.DrawingEdges(&par);
  const int indent = std::min(context.GetLineIndent(par, true), context.GetLineIndent(par, false));
  const TRect box{
      edges.left + indent,
      layout.shares_top ? first.top : first.TextTop() - spacing(Border::Top, first.SpaceBefore()),
      edges.right - context.GetRightIndent(par),
      layout.shares_bottom ? last.Bottom() : last.TextBottom() + spacing(Border::Bottom, last.SpaceAfter())};
  return ParBox{&par, box, lines.first == 0 && !layout.shares_top,
                lines.end == std::ssize(layout.lines) && !layout.shares_bottom};
}

// Characters may reach out of a line whose height is fixed.
bool MayShowBetween(const TWPLineRecord& line, int top, int bottom) {
  const int reach = std::max(line.full_height, line.full_base);
  return line.top + 2 * reach >= top && line.top - reach / 2 < bottom;
}

}  // namespace

int PaintJob::PixelsPerInch() const {
  return static_cast<int>(std::lround(surface.ScaleY() * engine.Layout.Settings.Resolution));
}

void PaintTextOfPage(const PaintJob& job, const ParChain& chain, int page, int top, int bottom) {
  const int reach = job.engine.Layout.ToUnits(kTwipsPerInch / 2);
  std::vector<ParBox> pieces;
  for (TWPParRecord* par = &FirstCellOfRow(*LayoutOf(chain)->pages[page].first.par); par; par = par->Next()) {
    const ParLayout& layout = LayoutOf(*par);
    if (layout.lines.front().page > page || layout.Top() - reach > bottom) break;
    if (!par->IsDisplayable() || layout.Bottom() + reach < top) continue;
    if (const std::optional<ParBox> piece = BoxOf(job.engine.Layout, *par, page)) pieces.push_back(*piece);
  }
  for (const ParBox& piece : pieces) PaintShading(job, piece);
  for (const ParBox& piece : pieces) {
    const LineRange lines = LinesOnPage(LayoutOf(*piece.par), page);
    for (TextLine line{piece.par, lines.first}; line.index < lines.end; ++line.index)
      if (MayShowBetween(*line, top, bottom)) PaintLine(job, line);
  }
  for (const ParBox& piece : pieces) PaintBorders(job, piece);
}

}  // namespace quillbox::wp
