#pragma once

#include "charting/engine/axes/axis.h"
#include "charting/engine/core/texts.h"
#include "charting/engine/drawing/stage.h"
#include "charting/engine/series/marks.h"
#include "charting/engine/series/value_list.h"
#include "platform/base/numbers.h"

namespace quillbox::chart {

class TPlotFunction;
enum class TSeriesEventKind : unsigned char;

// What series and tools share.
class TCustomChartElement : public TComponent, public ChangeSink {
  CHART_CLASS
  using TComponent::TComponent;
  CHART_PART(TChartPen, Pen)
  CHART_PART(TChartBrush, Brush)
  std::string GetEditorClassName() const;  // empty when its class has no editor
  void Changed() override {}
};

enum class THorizAxis { Top, Bottom, Both, Custom };
enum class TVertAxis { Left, Right, Both, Custom };
enum TChartSeriesStyle : unsigned {
  tssIsTemplate = 1,
  tssDenyChangeType = 2,
  tssDenyDelete = 4,
  tssDenyClone = 8,
  tssIsPersistent = 16,
  tssHideDataSource = 32
};

// Points with values, labels and colours, and the way to draw them. A series belongs to its owner; a
// chart only shows it. Bracket many changes with an Update: the points are then sorted, dependents
// calculated and listeners told once, at its end.
class TChartSeries : public TCustomChartElement {
 private:
  // Before all parts, which report their first values.
  TCustomAxisPanel* chart_ = nullptr;
  TChartValueLists value_lists_;

  CHART_CLASS
  explicit TChartSeries(TComponent* owner);
  ~TChartSeries() override;
  void Changed() override;
  void DefineProperties(TFiler& filer) override;

  // ---- Settings ----
  TCustomAxisPanel* GetParentChart() const { return chart_; }
  void SetParentChart(TCustomAxisPanel* chart);
  const std::string& GetTitle() const { return title_; }
  void SetTitle(const std::string& title);
  bool GetActive() const { return active_; }
  void SetActive(bool active);
  TColor GetSeriesColor() const { return ColorOr(color_, DefaultPaletteColor(0)); }
  void SetSeriesColor(TColor color);
  bool HasSeriesColor() const { return color_ != clDefault; }  // a chart gives it one otherwise
  CHART_VALUE(bool, ColorEachPoint, false)
  CHART_VALUE(bool, ShowInLegend, true)
  CHART_VALUE(TCursor, Cursor, crDefault)
  CHART_RANGE(int, Depth, -1, -1, 1200)  // pixels in 3-D; -1: its share of the chart's depth
  CHART_VALUE(std::string, ValueFormat, PlotConst::kDefaultValueFormat)
  CHART_VALUE(std::string, PercentFormat, PlotConst::kDefaultPercentFormat)
  CHART_VALUE(unsigned, SeriesStyle, 0)  // of TChartSeriesStyle
  CHART_VALUE(bool, Listed, true)        // in the editors' lists
  CHART_PART(TSeriesMarks, Marks)

  // ---- Axes ----
  CHART_VALUE(THorizAxis, HorizAxis, THorizAxis::Bottom)
  CHART_VALUE(TVertAxis, VertAxis, TVertAxis::Left)
  TChartAxis* GetCustomHorizAxis() const { return custom_horiz_; }
  void SetCustomHorizAxis(TChartAxis* axis);  // null: back to the bottom axis
  TChartAxis* GetCustomVertAxis() const { return custom_vert_; }
  void SetCustomVertAxis(TChartAxis* axis);
  TChartAxis& AxisFor(Direction direction) const;  // raises ChartException without a chart
  bool UsesAxis(const TChartAxis& axis) const;
  int XValueToPixel(double value) const { return AxisFor(Direction::X).CalcPosValue(value); }
  int YValueToPixel(double value) const { return AxisFor(Direction::Y).CalcPosValue(value); }

  // ---- Points. A colour of clDefault is the series' own; clNone makes a null point. ----
  CHART_PART(TChartValueList, XValues, "X")
  CHART_PART(TChartValueList, YValues, "Y")
  const TChartValueLists& ValueLists() const { return value_lists_; }
  TChartValueList& MainValueList() const { return value_lists_.GetValueList(IsHorizontal() ? 0 : 1); }
  TChartValueList& SecondaryValueList() const { return value_lists_.GetValueList(IsHorizontal() ? 1 : 0); }
  int GetCount() const { return XValues().GetCount(); }
  // Each returns the point's index. Inside an Update an ordered series is sorted only at the end.
  int Add(double value, const std::string& label = {}, TColor color = clDefault);
  virtual int AddXY(double x, double y, const std::string& label = {}, TColor color = clDefault);
  int AddNull(const std::string& label = {}) { return Add(0, label, clNone); }
  int AddNullXY(double x, double y, const std::string& label = {}) { return AddXY(x, y, label, clNone); }
  void Delete(int index);
  virtual void Clear();
  TNotifyEvent OnClearValues;
  void AssignValues(const TChartSeries& source);  // its points in place of these
  void AppendValues(const TChartSeries& source);
  void SortByMandatoryValues();
  // One label names the points of both.
  bool SharesPlacesWith(const TChartSeries& other) const;

  virtual TColor GetValueColor(int index) const;
  TColor StoredColor(int index) const;
  void SetPointColor(int index, TColor color);
  bool IsNullPoint(int index) const { return StoredColor(index) == clNone; }
  virtual std::string GetPointLabel(int index) const;
  void SetPointLabel(int index, const std::string& label);
  bool HasLabelList() const { return !labels_.empty(); }

  void BeginUpdate() { ++update_depth_; }
  void EndUpdate();
  class Update {
   public:
    explicit Update(TChartSeries& series) : series_(series) { series_.BeginUpdate(); }
    ~Update() { series_.EndUpdate(); }
    Update(const Update&) = delete;
    Update& operator=(const Update&) = delete;

   private:
    TChartSeries& series_;
  };

  virtual int NumSampleValues() const { return 25; }
  void FillSampleValues(int count);
  void FillSampleValues(int count, std::uint32_t seed);  // the same points for the same seed
  virtual void PrepareForGallery(bool enabled);
  // The variants of its type; the first is the plain one.
  void AddGallerySubTypes(std::vector<std::string>& names) const;
  void GalleryHook(int variant);

  // ---- Other series as its source, copied or put through a function ----
  const std::vector<TChartSeries*>& DataSources() const { return sources_; }
  TChartSeries* GetDataSource() const { return sources_.empty() ? nullptr : sources_[0]; }
  void SetDataSource(TChartSeries* source);
  // Checks for loops before it changes anything, links the sources and recalculates.
  void SetDataSources(const std::vector<TChartSeries*>& sources);
  void CheckDataSourceLoop(const TChartSeries* candidate) const;
  const std::vector<TChartSeries*>& LinkedSeries() const { return linked_; }
  void AddLinkedSeries(TChartSeries* dependent);
  void RemoveLinkedSeries(TChartSeries* dependent);
  TPlotFunction* GetFunction() const { return function_; }
  void SetFunction(TPlotFunction* function);  // frees the old one; the new one dies with the series
  void RefreshDataSource();
  // Whether its points can be made from those of `other`, as a source or by a change of type.
  virtual bool Accepts(const TChartSeries& other) const;

  // ---- Texts ----
  std::string MarkText(int index) const { return MarkText(index, Marks().GetStyle()); }
  std::string MarkText(int index, TSeriesMarksStyle style) const;
  std::string ValueTextOf(const TChartValueList& list, int index) const;
  std::string PercentText(int index) const;

  // ---- What a type of series is ----
  virtual bool UsesAxes() const { return true; }
  virtual bool UsesSeriesColor() const { return true; }
  virtual bool IsHorizontal() const { return false; }  // its main values run along X
  virtual bool HasZValues() const { return false; }
  virtual bool IsPaged() const { return UsesAxes() && !HasZValues(); }  // else it is whole on every page
  virtual bool LabelsAxis(Direction direction) const;   // its points' labels name the places of that axis
  virtual bool CountsAlong(Direction direction) const;  // its places there are 0, 1, 2 and so on
  virtual double DepthShare(double of_chart) const { return of_chart; }  // of the shorter side, with Z values
  virtual double SecondaryShift() const { return 0; }  // of all its points along their secondary axis
  virtual bool SharesLayerWith(const TChartSeries& other) const { return false; }

  // ---- Drawing; called by its chart ----
  virtual Extent ExtentOn(Direction direction) const;
  Extent ExtentOnPage(Direction direction) const;
  virtual Insets Room() const;  // pixels around its outermost points
  Slab Layer() const { return layer_; }
  void SetLayer(Slab layer) { layer_ = layer; }
  virtual void Prepare(const Projection& view) {}  // after the axes have been stretched
  virtual void Draw(Stage& stage) const {}
  virtual bool Press(Point p) { return false; }  // true: it has a button there

  struct MarkAnchor {
    Point point;           // in the picture
    Point outward{0, -1};  // where the mark goes first; without a length, onto the point itself
    double clearance = 0;  // what the point itself covers
    enum class Freedom { None, Outward, AllAround } freedom = Freedom::AllAround;
  };
  virtual std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const;
  virtual Point3 PlaceOf(int index) const;
  bool IsDrawn(int index) const;  // neither null nor without a number
  int FirstOnPage() const;
  int EndOnPage() const;

  struct LegendEntry {
    int index = -1;
    std::string text;  // empty: as the legend's text style says
    TColor color = clDefault;
  };
  virtual bool ListsValuesInLegend() const { return GetColorEachPoint(); }
  virtual std::vector<LegendEntry> LegendEntries(int first, int end) const;
  virtual void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const;

 protected:
  virtual void AddSampleValues(int count, RandomGenerator& random);
  // What the mark of a point speaks of.
  virtual double MarkValue(int index) const { return MainValueList().GetValue(index); }
  // Of which that is so many percent.
  virtual double MarkWhole(int index) const { return MainValueList().TotalAbs(); }
  virtual std::string MarkLabel(int index) const { return GetPointLabel(index); }
  virtual void SeriesColorChanged(TColor old) {}
  virtual void PointsChanged() {}  // at once, also inside an Update
  virtual void CompleteCopiedPoint(const TChartSeries& source,
                                   int index);  // sets the further lists' pending values
  void BeforeDestruction() override;
  void Notification(TComponent* component, TOperation operation) override;

  double Pixel(Direction direction, double value) const { return AxisFor(direction).CurrentScale().ToPixel(value); }
  Point PixelsOf(double x, double y) const { return {Pixel(Direction::X, x), Pixel(Direction::Y, y)}; }
  Direction MainDirection() const { return IsHorizontal() ? Direction::X : Direction::Y; }
  Direction SecondaryDirection() const { return IsHorizontal() ? Direction::Y : Direction::X; }
  Point Oriented(double secondary, double main) const {
    return IsHorizontal() ? Point(main, secondary) : Point(secondary, main);
  }
  Extent ExtentOf(const TChartValueList& list) const;          // without null points
  double SmallestGap(const TChartValueList& list) const;       // between neighbours; 1 when there is none
  bool InsideBox(Point3 p, const Projection& view) const;      // or not clipped at all
  Size LargestMark() const;                                    // nothing when marks are hidden
  void LetPenFollow(TChartPen& pen, TColor old_series_color);  // unless it has a colour of its own
  Rect OwnShareOf(const Rect& plot) const;                     // series without axes stand beside their peers
  double CaptionHeight() const;                                // of the title below it, when it is one of several
  void DrawCaption(Painter& painter, const Rect& place) const;
  Material MaterialOf(int index, bool shaded = true) const;  // of Brush and Pen
  std::vector<TChartSeries*> ActivePeers() const;            // of its own class in its chart, itself among them

 private:
  friend class TChartValueList;
  friend class TCustomAxisPanel;
  void DataChanged();
  void Tell(TSeriesEventKind kind);
  const TChartValueList* OrderedList() const;
  static std::vector<int> OrderBy(const TChartValueList& list);
  void Reorder(const std::vector<int>& order);
  void SortBy(const TChartValueList& list);
  void MovePlaces(std::vector<int> order);
  void Recalculate();
  void RecalculateDependents();
  void Unlink();

  std::string title_;
  bool active_ = true;
  TColor color_ = clDefault;
  TChartAxis* custom_horiz_ = nullptr;
  TChartAxis* custom_vert_ = nullptr;
  // These two may be shorter than the value lists.
  std::vector<TColor> colors_;
  std::vector<std::string> labels_;
  int update_depth_ = 0;
  bool data_changed_ = false, unsorted_ = false, recalculating_ = false;
  std::vector<TChartSeries*> sources_, linked_;
  TPlotFunction* function_ = nullptr;
  Slab layer_;
};

std::string SeriesTitleOrName(const TChartSeries& series);
void DrawSeriesLegendSymbol(const TChartSeries& series, TCanvas& canvas, const TRect& rect);

// Quick guesses from the first points; with kAllPoints they are sure.
inline constexpr int kAllPoints = std::numeric_limits<int>::max();
bool SeriesHasCustomColors(const TChartSeries& series, int points = 10'001);
bool SeriesHasCustomXValues(const TChartSeries& series, int points = 10'001);
bool SeriesHasLabels(const TChartSeries& series, int points = 101);

}  // namespace quillbox::chart
