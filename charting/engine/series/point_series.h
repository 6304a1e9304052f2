#pragma once

#include "charting/engine/series/line_series.h"

namespace quillbox::chart {

// With its pointer and its marks' arrows hidden, each mark stands right on its point.
class TPointSeries : public TCustomSeries {
  CHART_CLASS
  explicit TPointSeries(TComponent* owner);
  bool LabelsAxis(Direction direction) const override;  // not where they lie anywhere in the plane
  Insets Room() const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;
};

// Points in a box. LinePen joins them in their order; it is hidden at first.
class TPoint3DSeries : public TPointSeries {
  CHART_CLASS
  explicit TPoint3DSeries(TComponent* owner);
  CHART_PART(TChartValueList, ZValues, "Z")
  CHART_RANGE(double, DepthSize, 0, 0, 1000)  // of a pointer, in pixels; 0: as deep as it is wide
  int AddXYZ(double x, double y, double z, const std::string& label = {}, TColor color = clDefault);

  bool HasZValues() const override { return true; }
  bool LabelsAxis(Direction direction) const override { return false; }
  Extent ExtentOn(Direction direction) const override;
  Point3 PlaceOf(int index) const override;
  void Draw(Stage& stage) const override;
  void PrepareForGallery(bool enabled) override;

 protected:
  double PointerHalfDepth() const override { return GetDepthSize(); }
  void AddSampleValues(int count, RandomGenerator& random) override;
};

}  // namespace quillbox::chart
