#include "analysis_windows/tree/dendrogram_drawing.h"

#include <algorithm>
#include <functional>

#include "platform/base/numbers.h"

namespace quillbox::clustering {

namespace {

constexpr int kLabelGap = 5;  // on either side of the labels, and before the highest level
constexpr int kRightMargin = 25;
constexpr int kLeastTreeWidth = 200;
constexpr int kRowsBelowMerges = 5;  // the first leaf, the scale and the title
constexpr double kHighestLevel = 1.0, kLowestLevel = -0.02;
constexpr int kScaleSteps = 5;

int Nearest(double value) { return static_cast<int>(Round(value)); }

void Dress(TFont& font, int size) {
  font.SetName("Arial");
  font.SetSize(size);
  font.SetStyle(0);
  font.SetOrientation(0);
  font.SetColor(clBlack);
}

double DepthOf(double level) {
  return (kHighestLevel - std::clamp(level, kLowestLevel, kHighestLevel)) / (kHighestLevel - kLowestLevel);
}

// How far from the leaves (0) towards the root (1) a merge stands.
double Depth(const Dendrogram& dendrogram, std::size_t merge) {
  const std::vector<Merge>& merges = dendrogram.tree.merges;
  if (!dendrogram.show_levels) return static_cast<double>(merge + 1) / static_cast<double>(merges.size());
  return DepthOf(merges[merge].level);
}

std::vector<Bracket> PlaceBrackets(const ClusterTree& tree, TPoint first_leaf, int leaf_step,
                                   const std::function<int(std::size_t merge)>& x_of) {
  std::vector<TPoint> nodes(tree.ItemCount());  // the tip of the cluster that each item names
  for (int p = 0; p < tree.ItemCount(); ++p) nodes[tree.leaf_order[p]] = first_leaf + TPoint{0, p * leaf_step};
  std::vector<Bracket> brackets;
  brackets.reserve(tree.merges.size());
  for (const Merge& merge : tree.merges) {
    const TPoint a = nodes[merge.left], b = nodes[merge.right];
    const int x = x_of(brackets.size());
    brackets.push_back({a.y, b.y, x, a.x, b.x});
    nodes[merge.left] = {x, Nearest((a.y + b.y) * 0.5)};
  }
  return brackets;
}

// Draws brackets as far as they lie between two values of y.
class BracketPainter {
 public:
  using Placing = std::function<TPoint(int x, int y)>;
  BracketPainter(TCanvas& canvas, int top, int bottom, Placing place)
      : canvas_(canvas), top_(top), bottom_(bottom), place_(std::move(place)) {}

  // The cut ones first, so that they hide none of the others.
  void DrawAll(const std::vector<Bracket>& brackets, int cluster_count) {
    const int count = static_cast<int>(brackets.size());
    const int first_cut = std::clamp(count - (cluster_count - 1), 0, count);
    canvas_.Brush().SetStyle(bsClear);
    SetPen(clSilver, psDot);
    for (int i = first_cut; i < count; ++i) DrawBracket(brackets[i]);
    SetPen(clBlack, psSolid);
    for (int i = 0; i < first_cut; ++i) DrawBracket(brackets[i]);
  }

 private:
  void SetPen(TColor color, TPenStyle style) {
    canvas_.Pen().SetColor(color);
    canvas_.Pen().SetStyle(style);
    canvas_.Pen().SetWidth(1);
    last_stem_ = {};
  }

  void DrawBracket(const Bracket& bracket) {
    if (bracket.y2 < top_ || bracket.y1 >= bottom_) return;
    if (bracket.y1 >= top_) Line(bracket.x1, bracket.y1, bracket.x, bracket.y1);
    if (bracket.y2 < bottom_) Line(bracket.x2, bracket.y2, bracket.x, bracket.y2);

    // A dotted stem that comes from above loses whole dots only, so that its pieces fit together.
    constexpr int kDotPeriod = 24;
    const int above = std::max(0, top_ - bracket.y1);
    const int from = bracket.y1 + above - (canvas_.Pen().GetStyle() == psSolid ? 0 : above % kDotPeriod);
    const TRect stem{bracket.x, from, bracket.x, std::min(bracket.y2 + 1, bottom_)};
    if (stem == last_stem_) return;  // in a large tree hundreds pass by on the same pixels
    last_stem_ = stem;
    Line(stem.left, stem.top, stem.right, stem.bottom);
  }

  void Line(int x1, int y1, int x2, int y2) {
    const TPoint from = place_(x1, y1), to = place_(x2, y2);
    canvas_.MoveTo(from.x, from.y);
    canvas_.LineTo(to.x, to.y);
  }

  TCanvas& canvas_;
  const int top_, bottom_;
  const Placing place_;
  TRect last_stem_;
};

void DrawLabels(TCanvas& canvas, const Dendrogram& dendrogram, const DendrogramLayout& layout, const TRect& part) {
  const int first = std::max(1, part.top / layout.row_height);
  const int last = std::min(dendrogram.tree.ItemCount(), part.bottom / layout.row_height + 1);
  for (int row = first; row <= last; ++row) {
    const int item = dendrogram.tree.leaf_order[row - 1];
    const std::string& label = dendrogram.labels[item];
    if (!dendrogram.cluster_numbers.empty()) canvas.Font().SetColor(ClusterColor(dendrogram.cluster_numbers[item]));
    canvas.TextOut(layout.label_width - kLabelGap - canvas.TextWidth(label),
                   row * layout.row_height - canvas.TextHeight() / 2, label);
  }
}

void DrawScale(TCanvas& canvas, const DendrogramLayout& layout, int y) {
  const int tick_end = y + layout.row_height / 2;
  canvas.MoveTo(layout.label_width, y);
  canvas.LineTo(layout.label_width + layout.tree_width, y);
  for (int step = 0; step <= kScaleSteps; ++step) {
    const double level = 1 - static_cast<double>(step) / kScaleSteps;
    const int x = layout.label_width + kLabelGap + Nearest(layout.tree_width * DepthOf(level));
    canvas.MoveTo(x, y);
    canvas.LineTo(x, tick_end);
    const std::string text = FixedText(level, 1);
    canvas.TextOut(x - canvas.TextWidth(text) / 2, tick_end, text);
  }
}

void DrawFoot(TCanvas& canvas, const Dendrogram& dendrogram, const DendrogramLayout& layout) {
  const int top = (dendrogram.tree.ItemCount() + 1) * layout.row_height;
  canvas.Font().SetColor(clBlack);
  canvas.Font().SetStyle(fsBold);
  canvas.TextOut(layout.label_width + (layout.tree_width - canvas.TextWidth(dendrogram.title)) / 2,
                 dendrogram.show_levels ? top + 2 * layout.row_height : top, dendrogram.title);
  canvas.Font().SetStyle(0);
  if (dendrogram.show_levels) DrawScale(canvas, layout, top);
}

}  // namespace

DendrogramLayout::DendrogramLayout(const Dendrogram& dendrogram, int width) {
  constexpr double kLineSpacing = 1.2;
  TFont font;
  Dress(font, dendrogram.font_size);
  const FontMetrics& metrics = font.Metrics();
  row_height = std::max(1, Nearest(metrics.height * kLineSpacing));
  for (const std::string& label : dendrogram.labels) label_width = std::max(label_width, metrics.Width(label));
  label_width += 2 * kLabelGap;

  font.SetStyle(fsBold);
  tree_width =
      std::max({width - label_width - kRightMargin, kLeastTreeWidth, font.Metrics().Width(dendrogram.title)});
  const int merges = static_cast<int>(dendrogram.tree.merges.size());
  size = {label_width + tree_width + kRightMargin, (merges + kRowsBelowMerges) * row_height};

  const int start = label_width + (dendrogram.show_levels ? kLabelGap : 0);
  brackets = PlaceBrackets(dendrogram.tree, {label_width, row_height}, row_height, [&](std::size_t merge) {
    return start + Nearest(tree_width * Depth(dendrogram, merge));
  });
}

void DrawDendrogramTree(TCanvas& canvas, const Dendrogram& dendrogram, const DendrogramLayout& layout,
                        const TRect& part) {
  if (dendrogram.tree.ItemCount() == 0) return;
  BracketPainter(canvas, part.top, part.bottom, [](int x, int y) {
    return TPoint{x, y};
  }).DrawAll(layout.brackets, dendrogram.cluster_count);
  Dress(canvas.Font(), dendrogram.font_size);
  DrawLabels(canvas, dendrogram, layout, part);
  if (part.bottom > dendrogram.tree.ItemCount() * layout.row_height) DrawFoot(canvas, dendrogram, layout);
}

void DrawSideTree(TCanvas& canvas, const Dendrogram& dendrogram, TreeSide side, const TRect& area, int first_leaf,
                  int leaf_step) {
  constexpr int kShortestTwig = 2, kRootMargin = 4;
  const bool left = side == TreeSide::Left;
  const int room = std::max(1, (left ? area.Width() : area.Height()) - kShortestTwig - kRootMargin);
  const std::vector<Bracket> brackets =
      PlaceBrackets(dendrogram.tree, {0, first_leaf}, leaf_step,
                    [&](std::size_t merge) { return kShortestTwig + Nearest(room * Depth(dendrogram, merge)); });
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(area);
  const auto place = [&](int x, int y) {
    return left ? TPoint{area.right - 1 - x, y} : TPoint{y, area.bottom - 1 - x};
  };
  BracketPainter(canvas, left ? area.top : area.left, left ? area.bottom : area.right, place)
      .DrawAll(brackets, dendrogram.cluster_count);
}

}  // namespace quillbox::clustering
