#pragma once

#include "charting/engine/axes/axis_labels.h"
#include "charting/engine/drawing/stage.h"

namespace quillbox::chart {

// One axis as it is laid out for one picture: the room it needs, and its drawing.
class AxisView {
 public:
  AxisView(const TChartAxis& axis, const Projection& view, double most_thickness, double wall);

  Insets Room() const;  // around the plot
  int NamesLeftOut() const { return labels_.left_out; }
  Size MissingRoom() const;  // of the plot, for all names in their font
  void DrawGrid(Stage& stage) const;
  void Draw(Stage& stage) const;
  // Around each of its labels, so that nothing else is written there.
  std::vector<Rect> LabelBoxes(const Projection& view) const;

  // A point of the axis' line, in the chart's box.
  static Point3 OnLine(const TChartAxis& axis, const Projection& view, double pixel);

 private:
  bool Level() const { return axis_->GetDirection() == Direction::X; }
  bool HasTitle() const;
  double LabelsThickness(Point outward) const;
  double TitleThickness() const;
  double Across(Size size) const { return Level() ? size.height : size.width; }
  std::optional<Point> SlantedOutward(const Projection& view) const;
  Point Outward(const Projection& view) const;
  Point Anchor(const Projection& view, double pixel) const;
  Point LabelCentre(const AxisLabel& label, Point from, Point outward) const;
  struct PlacedLabel {
    const AxisLabel* label;
    Point centre;
  };
  std::vector<PlacedLabel> PlacedLabels(const Projection& view) const;
  void DrawGridLine(Stage& stage, double pixel, const Stroke& stroke) const;
  void DrawTicks(Stage& stage) const;
  void DrawLabel(Painter& painter, const AxisLabel& label, Point centre) const;

  const TChartAxis* axis_;
  Rect plot_;
  double wall_;  // thickness of the wall on which it stands
  TextStyle style_, title_style_;
  AxisLabels labels_;
};

}  // namespace quillbox::chart
