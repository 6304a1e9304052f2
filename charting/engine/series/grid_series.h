#pragma once

#include <array>
#include <unordered_map>

#include "charting/engine/series/series.h"

// Heights (Y) over a plane (X and Z). A flat chart shows them from above, with Z on its upright axis.
namespace quillbox::chart {

enum class TPaletteStyle { Pale, Strong };

// Colours its points by their height: from EndColor at the lowest to StartColor at the highest, or in
// the steps of a palette, or not at all.
class TCustom3DPaletteSeries : public TChartSeries {
  CHART_CLASS
  explicit TCustom3DPaletteSeries(TComponent* owner) : TChartSeries(owner) {}
  CHART_PART(TChartValueList, ZValues, "Z")
  CHART_VALUE(TColor, StartColor, RGB(0x0F, 0x4C, 0x81))
  CHART_VALUE(TColor, MidColor, clNone)
  CHART_VALUE(TColor, EndColor, RGB(0xDD, 0xEE, 0xF7))
  CHART_VALUE(bool, UseColorRange, true)
  CHART_VALUE(bool, UsePalette, false)
  CHART_RANGE(int, PaletteSteps, 12, 1, 1000)
  CHART_VALUE(TPaletteStyle, PaletteStyle, TPaletteStyle::Pale)
  CHART_RANGE(int, TimesZOrder, 3, 1, 100)  // makes the box deeper
  int AddXYZ(double x, double y, double z, const std::string& label = {}, TColor color = clDefault);

  TColor ColorAt(double height) const;
  TColor GetValueColor(int index) const override;
  bool HasZValues() const override { return true; }
  bool LabelsAxis(Direction direction) const override { return false; }
  double DepthShare(double of_chart) const override;
  Extent ExtentOn(Direction direction) const override;
  Point3 PlaceOf(int index) const override { return At(XValues()[index], YValues()[index], ZValues()[index]); }
  bool ListsValuesInLegend() const override { return GetUseColorRange() || GetUsePalette(); }
  std::vector<LegendEntry> LegendEntries(int first, int end) const override;

 protected:
  virtual bool SeenFromAbove() const;
  bool IsComplete(int index) const { return IsDrawn(index) && std::isfinite(ZValues()[index]); }
  Point3 At(double x, double y, double z) const;
  TColor ColorOfFace(int index, double height) const;  // that of the point, when it has one
  void PlaceFace(Stage& stage, std::vector<Point3> corners, int index, TColor color) const;
  static double SampleHeight(double u, double v);  // both from 0 to 1
};

class TCustom3DGridSeries : public TCustom3DPaletteSeries {
  CHART_CLASS
  using TCustom3DPaletteSeries::TCustom3DPaletteSeries;
  CHART_VALUE(bool, IrregularGrid, false)  // else its lines are evenly spaced, whatever their values
  int GetNumXValues() const { return static_cast<int>(TheGrid().xs.size()); }
  int GetNumZValues() const { return static_cast<int>(TheGrid().zs.size()); }
  std::function<double(TChartSeries* sender, int x, int z)> OnGetYValue;  // x and z from 1
  // True when its heights come from that event or are samples, so that any grid can be made.
  bool IsGridDefined() const { return OnGetYValue || sampled_; }
  void CreateValues(int num_x, int num_z);
  void Clear() override;
  int NumSampleValues() const override { return 12; }  // on each side
  Point3 PlaceOf(int index) const override;

 protected:
  struct Grid {
    std::vector<double> xs, zs;
    std::vector<std::array<int, 3>> nodes;  // column, row and index of each point, row by row
    std::unordered_map<std::int64_t, int> indexes;
    int IndexAt(int column, int row) const;  // -1: none
  };
  const Grid& TheGrid() const;
  // Columns and rows need not be whole.
  Point3 OnGrid(double column, double row, double height) const;
  // For every mesh with all its corners: its first column and row, and their points, in a ring.
  void ForEachMesh(const std::function<void(int, int, const std::array<int, 4>&)>& visit) const;
  void PointsChanged() override { grid_.reset(); }
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  mutable std::optional<Grid> grid_;
  bool sampled_ = false;
};

class TSurfaceSeries : public TCustom3DGridSeries {
  CHART_CLASS
  using TCustom3DGridSeries::TCustom3DGridSeries;
  bool GetWireFrame() const { return frame_ == Frame::Wire; }
  void SetWireFrame(bool on) { SetFrame(Frame::Wire, on); }
  bool GetDotFrame() const { return frame_ == Frame::Dots; }
  void SetDotFrame(bool on) { SetFrame(Frame::Dots, on); }
  CHART_VALUE(bool, SmoothPalette, false)
  CHART_PART(TChartBrush, SideBrush, bsClear)
  void Draw(Stage& stage) const override;

 protected:
  void DrawDots(Stage& stage) const;

 private:
  enum class Frame { Solid, Wire, Dots };
  void SetFrame(Frame frame, bool on);
  void DrawMesh(Stage& stage, int column, int row, const std::array<int, 4>& points) const;
  void DrawSides(Stage& stage, int column, int row, const std::array<int, 4>& points) const;
  Frame frame_ = Frame::Solid;
};

// One curtain for each row.
class TWaterFallSeries : public TSurfaceSeries {
  CHART_CLASS
  using TSurfaceSeries::TSurfaceSeries;
  CHART_PART(TChartPen, WaterLines, clDefault, kHidden)
  void Draw(Stage& stage) const override;

 protected:
  bool SeenFromAbove() const override { return false; }
};

// One tile for each point; in a 3-D chart they lie on the floor.
class TColorGridSeries : public TCustom3DGridSeries {
  CHART_CLASS
  explicit TColorGridSeries(TComponent* owner);
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;
};

class TContourSeries;

// Changing a level ends the automatic ones.
class TContourLevel : public TCollectionItem {
  CHART_CLASS
  using TCollectionItem::TCollectionItem;
  void Assign(const TPersistent& source) override { CopyProperties(source, *this); }
  CHART_VALUE(TColor, Color, clBlack)
  CHART_VALUE(double, UpToValue, 0)

 private:
  void Changed();
};

class TContourLevels : public TCollection {
 public:
  explicit TContourLevels(TContourSeries* series);
  TContourLevel& Items(int index) const { return static_cast<TContourLevel&>(*TCollection::Items(index)); }
};

class TContourSeries : public TCustom3DGridSeries {
  CHART_CLASS
  explicit TContourSeries(TComponent* owner);
  CHART_VALUE(bool, AutomaticLevels, true)
  CHART_RANGE(int, NumLevels, 8, 1, 150)
  CHART_VALUE(double, YPosition, 0)        // the height of all lines in a 3-D chart
  CHART_VALUE(bool, YPositionLevel, true)  // each at its own height instead
  TContourLevels& Levels();                // automatic ones are up to date
  void CreateAutoLevels();

  int NumSampleValues() const override { return 24; }
  Extent ExtentOn(Direction direction) const override;
  bool ListsValuesInLegend() const override { return true; }
  std::vector<LegendEntry> LegendEntries(int first, int end) const override;
  void Draw(Stage& stage) const override;

 private:
  friend class TContourLevel;
  struct Level {
    double value;
    TColor color;
  };
  std::vector<Level> AutoLevels() const;
  std::vector<Level> ShownLevels() const;
  TContourLevels levels_{this};
  bool building_levels_ = false;
};

// Scattered points, joined into the triangles that are least thin.
class TCustomTriSurfaceSeries : public TCustom3DPaletteSeries {
  CHART_CLASS
  using TCustom3DPaletteSeries::TCustom3DPaletteSeries;
  CHART_PART(TChartPen, Border, kTextColor, kHidden)
  int NumSampleValues() const override { return 60; }
  void Draw(Stage& stage) const override;

 protected:
  void PointsChanged() override { triangles_.reset(); }
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  const std::vector<std::array<int, 3>>& Triangles() const;
  mutable std::optional<std::vector<std::array<int, 3>>> triangles_;
};

class TTriSurfaceSeries : public TCustomTriSurfaceSeries {
  CHART_CLASS
  using TCustomTriSurfaceSeries::TCustomTriSurfaceSeries;
};

}  // namespace quillbox::chart
