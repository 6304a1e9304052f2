// What the grid shows; what it changes is in chart_grid_editing.cpp.
#include "charting/editors/data/chart_grid.h"

#include "charting/engine/core/formats.h"
#include "platform/base/reference_property.h"
#include "platform/ui/grid_names.h"

namespace quillbox::chart {
namespace {
constexpr int kIndexWidth = 30, kColorWidth = 40, kHeadingHeight = 20, kRowHeight = 16, kColumnWidth = 96;
constexpr TGridOptions kOptions = goVertLine | goHorzLine | goRangeSelect | goDrawFocusSelected | goRowSizing |
                                  goColSizing | goEditing | goTabs | goThumbTracking;
}  // namespace

const ClassInfo& TChartGrid::Info() {
  static const ClassInfo info =
      ClassTable<TChartGrid>("TChartGrid", TCustomGrid::Info())
          // What it shows makes its columns and rows.
          .Property("ColCount", &TChartGrid::GetColCount, &TChartGrid::SetColCount)
          .NeverStored()
          .Property("RowCount", &TChartGrid::GetRowCount, &TChartGrid::SetRowCount)
          .NeverStored()
          .Property("FixedCols", &TChartGrid::GetFixedCols, &TChartGrid::SetFixedCols)
          .NeverStored()
          .Property("FixedRows", &TChartGrid::GetFixedRows, &TChartGrid::SetFixedRows)
          .NeverStored()
          .Property("DefaultColWidth", &TChartGrid::GetDefaultColWidth, &TChartGrid::SetDefaultColWidth,
                    std::int64_t{kColumnWidth})
          .Property("DefaultRowHeight", &TChartGrid::GetDefaultRowHeight, &TChartGrid::SetDefaultRowHeight,
                    std::int64_t{kRowHeight})
          .Field("DefaultDrawing", &TChartGrid::DefaultDrawing, true)
          .Set("Options", GridOptionNames(), &TChartGrid::GetOptions, &TChartGrid::SetOptions, kOptions)
          .Enumeration("ScrollBars", ScrollBarsNames(), &TChartGrid::GetScrollBars, &TChartGrid::SetScrollBars,
                       ssBoth)
          .Property("ShowColors", &TChartGrid::GetShowColors, &TChartGrid::SetShowColors, false)
          .Property("ShowLabels", &TChartGrid::GetShowLabels, &TChartGrid::SetShowLabels, true)
          .Enumeration("ShowXValues", {"cgsAuto", "cgsNo", "cgsYes"}, &TChartGrid::GetShowXValues,
                       &TChartGrid::SetShowXValues, cgsAuto)
          // Setting the series takes the chart away, so that comes behind it.
          .Add(Reference<TChartGrid, TChartSeries>("Series", &TChartGrid::GetSeries, &TChartGrid::SetSeries))
          .Add(Reference<TChartGrid, TCustomAxisPanel>("Chart", &TChartGrid::GetChart, &TChartGrid::SetChart));
  return info;
}

TCustomChartGrid::TCustomChartGrid(TComponent* owner) : TCustomGrid(owner) {
  SetOptions(kOptions);
  SetDefaultRowHeight(kRowHeight);
  SetDefaultColWidth(kColumnWidth);
  RecalcDimensions();
  SetRowHeight(0, kHeadingHeight);
}

TCustomChartGrid::~TCustomChartGrid() { Destroying(); }

void TCustomChartGrid::BeforeDestruction() {
  if (chart_) chart_->RemoveListener(this);
  if (navigator_) navigator_->SetGrid(nullptr);
  TCustomGrid::BeforeDestruction();
}

void TCustomChartGrid::Loaded() {
  TCustomGrid::Loaded();
  SetColWidth(0, kIndexWidth);
  SetRowHeight(0, kHeadingHeight);
}

void TCustomChartGrid::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && !BeingDestroyed()) {
    if (component == watched_chart_) SetChart(nullptr);
    if (component == watched_series_) SetSeries(nullptr);
  }
  TCustomGrid::Notification(component, operation);
}

void TCustomChartGrid::SetChart(TCustomAxisPanel* chart) {
  if (chart_) chart_->RemoveListener(this);
  watched_chart_ = chart;
  chart_ = chart;
  if (chart) {
    FreeNotification(chart);
    chart->AddListener(this);
  }
  StartOver();
}

void TCustomChartGrid::SetSeries(TChartSeries* series) {
  watched_series_ = series;
  series_ = series;
  if (!series) return StartOver();
  FreeNotification(series);
  SetChart(nullptr);
}

void TCustomChartGrid::StartOver() {
  HideEditor();
  RecalcDimensions();
  MoveColRow(std::min(GetColCount() - 1, 1), kHeaderRows, true, true);
}

void TCustomChartGrid::SetShowColors(bool on) {
  if (std::exchange(show_colors_, on) == on) return;
  HideEditor();
  RecalcDimensions();
  if (!on && GetColCount() > 1) SetColWidth(1, GetDefaultColWidth());
}

void TCustomChartGrid::SetShowLabels(bool on) {
  if (std::exchange(show_labels_, on) == on) return;
  HideEditor();
  RecalcDimensions();
}

void TCustomChartGrid::SetShowXValues(TChartGridShow show) {
  show_x_ = show;
  HideEditor();
  RecalcDimensions();
}

std::vector<TChartSeries*> TCustomChartGrid::ShownSeries() const {
  if (series_) return {series_.Get()};
  return chart_ ? chart_->SeriesList() : std::vector<TChartSeries*>();
}

bool TCustomChartGrid::HasPoints() const {
  const std::vector<TChartSeries*> shown = ShownSeries();
  return std::any_of(shown.begin(), shown.end(), [](const TChartSeries* series) { return series->GetCount() > 0; });
}

void TCustomChartGrid::RecalcDimensions() {
  columns_.clear();
  int points = 1;  // there is always a row to type in
  for (TChartSeries* series : ShownSeries()) {
    const bool with_secondary = show_x_ == cgsYes || (show_x_ == cgsAuto && SeriesHasCustomXValues(*series));
    for (TChartValueList* list : series->ValueLists())
      if (with_secondary || list != &series->SecondaryValueList()) columns_.push_back({series, list});
    points = std::max(points, series->GetCount());
  }
  SetColCount(series_ || chart_ ? FirstValueColumn() + static_cast<int>(columns_.size()) : 1);
  SetRowCount(kHeaderRows + points);
  SetColWidth(0, std::max(kIndexWidth, Font().Metrics().Width(IntToStr(points)) + 6));
  if (GetFixedRows() != kHeaderRows) SetFixedRows(kHeaderRows);
  if (GetColCount() > 1) {
    if (show_colors_) SetColWidth(ColorColumn(), kColorWidth);
    if (GetFixedCols() != 1) SetFixedCols(1);
    if (GetCol() == 0) SetCol(1);
  }
  Invalidate();
  UpdateNavigator(GetRow());
}

TCustomChartGrid::ValueColumn TCustomChartGrid::SeriesOfColumn(int col) const {
  const int place = col == ColorColumn() ? 0 : col - FirstValueColumn();
  return place >= 0 && place < static_cast<int>(columns_.size()) ? columns_[place] : ValueColumn();
}

TChartSeries* TCustomChartGrid::SeriesAtOrAfter(int col) const {
  return SeriesOfColumn(std::max(col, FirstValueColumn())).series;
}

void TCustomChartGrid::PlotEvent(const TPlotEvent& event) {
  const auto* news = dynamic_cast<const TPlotSeriesEvent*>(&event);
  if (!news || BeingDestroyed()) return;
  using Kind = TSeriesEventKind;
  const bool look_only =
      news->kind == Kind::TitleChanged || news->kind == Kind::ColorChanged || news->kind == Kind::ActiveChanged;
  if (look_only || (writing_ && news->kind == Kind::DataChanged)) return Invalidate();
  RecalcDimensions();
}

void TCustomChartGrid::UpdateNavigator(int row) {
  if (navigator_ && !BeingDestroyed()) navigator_->EnableButtonsForRow(row);
}

bool TCustomChartGrid::SelectCell(int col, int row) {
  if (col < 1 || row < kHeaderRows) return false;
  UpdateNavigator(row);
  return true;
}

std::vector<TChartSeries*> TCustomChartGrid::SeriesBeside(const TChartSeries& first) const {
  std::vector<TChartSeries*> series = ShownSeries();
  std::erase_if(series, [&first](const TChartSeries* s) { return s != &first && !first.SharesPlacesWith(*s); });
  return series;
}

std::vector<TChartSeries*> TCustomChartGrid::SeriesWithLabel(int index) const {
  const std::vector<TChartSeries*> series = ShownSeries();
  const auto says = [index](const TChartSeries* s) {
    return index >= s->GetCount() ? 0 : s->GetPointLabel(index).empty() ? 1 : 2;
  };
  const auto first = std::ranges::max_element(series, {}, says);
  return first == series.end() ? series : SeriesBeside(**first);
}

std::string TCustomChartGrid::LabelText(int index) const {
  for (const TChartSeries* series : ShownSeries())
    if (std::string label = index < series->GetCount() ? series->GetPointLabel(index) : ""; !label.empty())
      return label;
  return {};
}

std::string TCustomChartGrid::GetEditText(int col, int row) {
  if (row == 0) return {};
  const int index = row - kHeaderRows;
  if (col == 0) return index < 0 ? "#" : IntToStr(index);
  if (col == ColorColumn()) return index < 0 ? "Colors" : "";
  if (col == LabelColumn()) return index < 0 ? "Text" : LabelText(index);
  const auto [series, list] = SeriesOfColumn(col);
  if (!series) return {};
  if (index < 0) return list->GetName();
  if (index >= series->GetCount() || series->IsNullPoint(index)) return {};
  const double value = (*list)[index];
  if (!list->GetDateTime() || !IsValidDate(value)) return ValueText(series->GetValueFormat(), value);
  return value >= 1 ? DateTimeToStr(value) : TimeToStr(value);
}

void TCustomChartGrid::DrawHeading(int col, const TRect& rect) {
  const auto [series, list] = SeriesOfColumn(col);
  if (!series || (!series_ && col > FirstValueColumn() && SeriesOfColumn(col - 1).series == series)) return;
  if (!series_)
    DrawSeriesLegendSymbol(*series, Canvas(), {rect.left + 4, rect.top + 4, rect.left + 16, rect.top + 16});
  Canvas().Brush().SetStyle(bsClear);
  Canvas().Font().SetColor(Font().GetColor());
  Canvas().TextRect(rect, rect.left + 18, rect.top + 4, series_ ? list->GetName() : SeriesTitleOrName(*series));
}

void TCustomChartGrid::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  if (!series_ && !chart_) return;
  if (row == 0 && col >= FirstValueColumn()) return DrawHeading(col, rect);
  TCanvas& canvas = Canvas();
  const int index = row - kHeaderRows;
  if (col == 0 || index < 0) {
    canvas.Brush().SetColor(GetFixedColor());
    canvas.FillRect(rect);
  } else if (col == ColorColumn()) {
    const TChartSeries* series = SeriesOfColumn(col).series;
    const TColor color = series && index < series->GetCount() ? series->GetValueColor(index) : clNone;
    canvas.Brush().SetColor(color == clNone ? GetColor() : color);
    return canvas.FillRect(rect);
  }
  const std::string text = GetEditText(col, row);
  const bool from_left = col == ColorColumn() || col == LabelColumn();
  canvas.Brush().SetStyle(bsClear);
  canvas.TextRect(rect, from_left ? rect.left + 2 : rect.right - 2 - canvas.TextWidth(text), rect.top + 2, text);
}

}  // namespace quillbox::chart
