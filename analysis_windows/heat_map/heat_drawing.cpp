#include "analysis_windows/heat_map/heat_drawing.h"

#include <algorithm>

#include "platform/base/numbers.h"

namespace quillbox::heat_map {
namespace {

constexpr const char* kFontName = "Arial";
constexpr int kLabelMargin = 5;
constexpr int kLongestLabel = 60;  // in heights of a row; what is longer is shortened
constexpr TSize kSwatch{18, 16};
constexpr int kLegendTextHeight = 46, kLegendOverhang = 20;  // of the longest value, "100.00%"

void Fill(TCanvas& canvas, const TRect& rect, TColor color) {
  canvas.Brush().SetColor(color);
  canvas.FillRect(rect);
}

int WidthOfLabels(const HeatAxis& axis, const FontMetrics& metrics) {
  int width = 0;
  for (const std::string& label : axis.dendrogram.labels) width = std::max(width, metrics.Width(label));
  return std::min(width, kLongestLabel * metrics.height) + 2 * kLabelMargin;
}

// Its beginning and its end, since long names often differ in the one or the other only.
std::string Shortened(const std::string& label, const FontMetrics& metrics, int width) {
  std::string text = label;
  for (size_t kept = label.size(); kept > 0 && metrics.Width(text) > width; --kept)
    text = label.substr(0, kept / 2) + "..." + label.substr(label.size() - (kept - 1) / 2);
  return text;
}

// Where the parts of the saved or printed picture stand.
class PicturePainter {
 public:
  PicturePainter(const HeatDrawing& drawing, TSize trees) : drawing_(drawing), cell_(drawing.CellSize()) {
    labels_ = {kMargin + (drawing.Rows.clustered ? trees.cx : 0),
               kMargin + (drawing.Columns.clustered ? trees.cy : 0)};
    cells_ = TRect::Sized(labels_.x + drawing.LabelSize().cx, labels_.y + drawing.LabelSize().cy,
                          drawing.Columns.Count() * cell_.cx, drawing.Rows.Count() * cell_.cy);
    const TSize legend = LegendSize();
    legend_ = TRect::Sized(cells_.left, cells_.bottom + kMargin, legend.cx, legend.cy);
  }

  TSize Size() const { return {std::max(cells_.right, legend_.right) + kMargin, legend_.bottom + kMargin}; }
  TPoint FirstCell() const { return cells_.TopLeft(); }

  void operator()(TCanvas& canvas, const TRect& part) const {
    const int first_row = std::max(0, (part.top - cells_.top) / cell_.cy);
    const int end_row = std::min(drawing_.Rows.Count(), (part.bottom - cells_.top + cell_.cy - 1) / cell_.cy);
    const int first_col = std::max(0, (part.left - cells_.left) / cell_.cx);
    const int end_col = std::min(drawing_.Columns.Count(), (part.right - cells_.left + cell_.cx - 1) / cell_.cx);
    for (int row = first_row; row < end_row; ++row) {
      const int y = cells_.top + row * cell_.cy;
      if (part.left < cells_.left) drawing_.DrawRowLabel(canvas, {labels_.x, y, cells_.left, y + cell_.cy}, row);
      for (int col = first_col; col < end_col; ++col)
        drawing_.DrawCell(canvas, TRect::Sized(cells_.left + col * cell_.cx, y, cell_.cx, cell_.cy), row, col);
    }
    for (int col = first_col; col < end_col && part.top < cells_.top; ++col) {
      const int x = cells_.left + col * cell_.cx;
      drawing_.DrawColumnLabel(canvas, {x, labels_.y, x + cell_.cx, cells_.top}, col);
    }
    DrawTrees(canvas, part);
    if (!legend_.Intersected(part).Empty()) DrawLegend(canvas, drawing_.Scale, legend_.TopLeft(), clBlack);
  }

 private:
  static constexpr int kMargin = 8;

  void DrawTrees(TCanvas& canvas, const TRect& part) const {
    const TRect left{kMargin, std::max(cells_.top, part.top), labels_.x, std::min(cells_.bottom, part.bottom)};
    const TRect top{std::max(cells_.left, part.left), kMargin, std::min(cells_.right, part.right), labels_.y};
    if (!left.Intersected(part).Empty())
      DrawSideTree(canvas, drawing_.Rows.dendrogram, clustering::TreeSide::Left, left, cells_.top + cell_.cy / 2,
                   cell_.cy);
    if (!top.Intersected(part).Empty())
      DrawSideTree(canvas, drawing_.Columns.dendrogram, clustering::TreeSide::Top, top, cells_.left + cell_.cx / 2,
                   cell_.cx);
  }

  HeatDrawing drawing_;
  TSize cell_;
  TPoint labels_;  // where those of the rows and those of the columns begin
  TRect cells_, legend_;
};

}  // namespace

HeatAxis::HeatAxis(const ClusteredItems& all) : items(all), order(all.tree.leaf_order) {
  dendrogram.tree = items.tree;
  dendrogram.labels = items.labels;
  SetClusterCount(1);
}

void HeatAxis::SetClusterCount(int count) {
  dendrogram.cluster_count = std::clamp(count, 1, Count());
  dendrogram.cluster_numbers = items.ClusterNumbers(dendrogram.cluster_count);
}

void HeatAxis::SetClustered(bool on) {
  clustered = on;
  order = items.tree.leaf_order;
  if (!on) std::sort(order.begin(), order.end());
}

bool HeatAxis::ClusterBeginsAt(int place) const {
  const std::vector<int>& numbers = dendrogram.cluster_numbers;
  return clustered && place > 0 && numbers[order[place]] != numbers[order[place - 1]];
}

HeatDrawing::HeatDrawing(std::shared_ptr<const HeatMap> map)
    : Rows(map->rows), Columns(map->columns), map_(std::move(map)) {
  Scale.minimum = Scale.smallest_percent = map_->table.SmallestPercent();
  Scale.largest_percent = map_->table.LargestPercent();
  Scale.maximum = HeatScale::MaximumFor(Scale.largest_percent);
  SetFontSize(font_size_);
}

void HeatDrawing::SetFontSize(int points) {
  constexpr double kLineSpacing = 1.1, kCellShape = 1.2;
  font_size_ = std::clamp(points, 1, kMostFontSize);
  const FontMetrics& metrics = TFont(kFontName, font_size_).Metrics();
  const int height = std::max(1, static_cast<int>(Round(metrics.height * kLineSpacing)));
  cell_size_ = {static_cast<int>(Round(height * kCellShape)), height};
  label_size_ = {WidthOfLabels(Rows, metrics), WidthOfLabels(Columns, metrics)};
}

TColor HeatDrawing::CellColor(int row, int col) const {
  return Scale.ColorOf(map_->table.Percent(Rows.order[row], Columns.order[col]));
}

void HeatDrawing::DrawCell(TCanvas& canvas, const TRect& rect, int row, int col) const {
  // A faint edge leads the eye along a row of equal cells; small cells would be all edge.
  constexpr int kLeastEdgedHeight = 8, kEdgeWeight = 56;
  const TColor color = CellColor(row, col);
  const int edge = rect.Height() >= kLeastEdgedHeight ? 1 : 0;
  if (edge > 0) Fill(canvas, rect, BlendColors(clGray, color, kEdgeWeight));
  Fill(canvas, {rect.left + edge, rect.top + edge, rect.right, rect.bottom}, color);
  // A white cell at the border of the map would look like none.
  if (row == 0) Fill(canvas, {rect.left, rect.top, rect.right, rect.top + 1}, clGray);
  if (col == 0) Fill(canvas, {rect.left, rect.top, rect.left + 1, rect.bottom}, clGray);
  if (row == Rows.Count() - 1) Fill(canvas, {rect.left, rect.bottom - 1, rect.right, rect.bottom}, clGray);
  if (col == Columns.Count() - 1) Fill(canvas, {rect.right - 1, rect.top, rect.right, rect.bottom}, clGray);
  if (Rows.ClusterBeginsAt(row)) Fill(canvas, {rect.left, rect.top, rect.right, rect.top + 1}, clRed);
  if (Columns.ClusterBeginsAt(col)) Fill(canvas, {rect.left, rect.top, rect.left + 1, rect.bottom}, clRed);
}

void HeatDrawing::BeginLabel(TCanvas& canvas, const TRect& rect) const {
  Fill(canvas, rect, clWhite);
  canvas.Font().Assign(TFont(kFontName, font_size_));
  canvas.Font().SetColor(clBlack);
  canvas.Brush().SetStyle(bsClear);
}

void HeatDrawing::DrawRowLabel(TCanvas& canvas, const TRect& rect, int row) const {
  BeginLabel(canvas, rect);
  canvas.TextRect(rect, rect.left + kLabelMargin, rect.top + (rect.Height() - canvas.TextHeight() + 1) / 2,
                  Shortened(Rows.LabelAt(row), canvas.Font().Metrics(), rect.Width() - 2 * kLabelMargin));
  if (Rows.ClusterBeginsAt(row)) Fill(canvas, {rect.left, rect.top, rect.right, rect.top + 1}, clRed);
}

// It reads upwards, and hangs from the tree when there is one.
void HeatDrawing::DrawColumnLabel(TCanvas& canvas, const TRect& rect, int col) const {
  constexpr int kUpright = 900;
  BeginLabel(canvas, rect);
  const std::string label =
      Shortened(Columns.LabelAt(col), canvas.Font().Metrics(), rect.Height() - 2 * kLabelMargin);
  const int lowest = rect.bottom - kLabelMargin;
  const int y = Columns.clustered ? std::min(rect.top + kLabelMargin + canvas.TextWidth(label), lowest) : lowest;
  const int x = rect.left + (rect.Width() - canvas.TextHeight() + 1) / 2;
  canvas.Font().SetOrientation(kUpright);
  canvas.TextRect(rect, x, y, label);
  canvas.Font().SetOrientation(0);
  if (Columns.ClusterBeginsAt(col)) Fill(canvas, {rect.left, rect.top, rect.left + 1, rect.bottom}, clRed);
}

TSize LegendSize() {
  return {HeatScale::kLegendSteps * kSwatch.cx + kLegendOverhang, kLegendTextHeight + kSwatch.cy};
}

void DrawLegend(TCanvas& canvas, const HeatScale& scale, TPoint corner, TColor text_color) {
  constexpr int kSlant = 600, kTextLift = 8;
  TFont font(kFontName, 8, fsBold);
  font.SetColor(text_color);
  font.SetOrientation(kSlant);
  canvas.Font().Assign(font);
  const TRect bar =
      TRect::Sized(corner.x, corner.y + kLegendTextHeight, HeatScale::kLegendSteps * kSwatch.cx, kSwatch.cy);
  for (int step = 0; step < HeatScale::kLegendSteps; ++step) {
    const int x = bar.left + step * kSwatch.cx;
    Fill(canvas, {x, bar.top, x + kSwatch.cx, bar.bottom}, scale.LegendColor(step));
    canvas.Brush().SetStyle(bsClear);
    canvas.WideTextOut(x + 1, bar.top - kTextLift, scale.LegendLabel(step));
  }
  canvas.Font().SetOrientation(0);
  canvas.Brush().SetColor(clGray);
  canvas.FrameRect(bar);
}

DrawnPicture HeatMapPicture(const HeatDrawing& drawing, TSize trees) {
  const PicturePainter painter(drawing, trees);
  DrawnPicture picture;
  picture.title = "Heatmap";
  picture.size = painter.Size();
  picture.draw = painter;
  picture.first_cut = painter.FirstCell();
  picture.cut_step = drawing.CellSize();
  picture.repeat_headings = true;
  return picture;
}

}  // namespace quillbox::heat_map
