// A series' settings, its axes and its texts.
#include "charting/engine/series/series.h"

#include "charting/engine/core/formats.h"
#include "charting/engine/panel/axis_panel.h"
#include "platform/base/filer.h"

namespace quillbox::chart {

CHART_TABLE(TCustomChartElement, TComponent, PUBLISH_PART(Pen), PUBLISH_PART(Brush))
CHART_TABLE(TChartSeries, TCustomChartElement, PUBLISH(Title), PUBLISH(Active), PUBLISH(SeriesColor),
            PUBLISH(ColorEachPoint), PUBLISH(ShowInLegend), PUBLISH(Cursor), PUBLISH(Depth), PUBLISH(ValueFormat),
            PUBLISH(PercentFormat), PUBLISH(SeriesStyle), PUBLISH(Listed), PUBLISH_PART(Marks),
            PUBLISH_ENUM(HorizAxis, "aTopAxis", "aBottomAxis", "aBothHorizAxis", "aCustomHorizAxis"),
            PUBLISH_ENUM(VertAxis, "aLeftAxis", "aRightAxis", "aBothVertAxis", "aCustomVertAxis"),
            PUBLISH_PART(XValues), PUBLISH_PART(YValues))

TChartSeries::TChartSeries(TComponent* owner) : TCustomChartElement(owner) {}

TChartSeries::~TChartSeries() { Destroying(); }

void TChartSeries::BeforeDestruction() {
  SetParentChart(nullptr);
  Unlink();
}

void TChartSeries::Changed() {
  if (chart_) chart_->Changed();
}

void TChartSeries::Tell(TSeriesEventKind kind) {
  Changed();
  if (chart_) chart_->Broadcast(TPlotSeriesEvent(kind, this));
}

// Custom axes are stored by their number in the chart.
void TChartSeries::DefineProperties(TFiler& filer) {
  const auto define = [&](const char* name, const TChartAxis* axis, void (TChartSeries::*set)(TChartAxis*)) {
    const auto read = [&](TReader& reader) {
      const std::int64_t index = reader.ReadInteger();
      if (chart_ && index >= 0 && index < chart_->CustomAxes().Count())
        (this->*set)(chart_->CustomAxes().Items(static_cast<int>(index)));
    };
    filer.DefineProperty(
        name, read, [&](TWriter& writer) { writer.WriteInteger(axis->GetIndex()); }, axis != nullptr);
  };
  define("CustomHorizAxis", GetHorizAxis() == THorizAxis::Custom ? custom_horiz_ : nullptr,
         &TChartSeries::SetCustomHorizAxis);
  define("CustomVertAxis", GetVertAxis() == TVertAxis::Custom ? custom_vert_ : nullptr,
         &TChartSeries::SetCustomVertAxis);
}

void TChartSeries::SetParentChart(TCustomAxisPanel* chart) {
  if (chart)
    chart->AddSeries(this);
  else if (chart_)
    chart_->RemoveSeries(this);
}

void TChartSeries::SetTitle(const std::string& title) {
  if (std::exchange(title_, title) != title) Tell(TSeriesEventKind::TitleChanged);
}

void TChartSeries::SetActive(bool active) {
  if (std::exchange(active_, active) != active) Tell(TSeriesEventKind::ActiveChanged);
}

void TChartSeries::SetSeriesColor(TColor color) {
  if (color == color_ || color == clDefault) return;
  const TColor old = GetSeriesColor();
  color_ = color;
  SeriesColorChanged(old);
  Tell(TSeriesEventKind::ColorChanged);
}

void TChartSeries::LetPenFollow(TChartPen& pen, TColor old_series_color) {
  if (Loading() || (chart_ && chart_->IsLoading())) return;  // the pen's colour is stored, too
  if (pen.GetColor() == old_series_color || pen.GetColor() == clDefault) pen.SetColor(GetSeriesColor());
}

void TChartSeries::SetCustomHorizAxis(TChartAxis* axis) {
  custom_horiz_ = axis;
  SetHorizAxis(axis ? THorizAxis::Custom : THorizAxis::Bottom);
  Changed();
}

void TChartSeries::SetCustomVertAxis(TChartAxis* axis) {
  custom_vert_ = axis;
  SetVertAxis(axis ? TVertAxis::Custom : TVertAxis::Left);
  Changed();
}

TChartAxis& TChartSeries::AxisFor(Direction direction) const {
  if (!chart_) throw ChartException("The series is on no chart");
  if (direction == Direction::Z) return chart_->DepthAxis();
  if (direction == Direction::X) {
    if (GetHorizAxis() == THorizAxis::Custom && custom_horiz_) return *custom_horiz_;
    return GetHorizAxis() == THorizAxis::Top ? chart_->TopAxis() : chart_->BottomAxis();
  }
  if (GetVertAxis() == TVertAxis::Custom && custom_vert_) return *custom_vert_;
  return GetVertAxis() == TVertAxis::Right ? chart_->RightAxis() : chart_->LeftAxis();
}

bool TChartSeries::UsesAxis(const TChartAxis& axis) const {
  if (!chart_ || !UsesAxes()) return false;
  if (axis.IsDepthAxis()) return HasZValues();
  return &axis == &AxisFor(Direction::X) || &axis == &AxisFor(Direction::Y) ||
         (GetHorizAxis() == THorizAxis::Both && &axis == &chart_->TopAxis()) ||
         (GetVertAxis() == TVertAxis::Both && &axis == &chart_->RightAxis());
}

bool TChartSeries::LabelsAxis(Direction direction) const { return direction == SecondaryDirection(); }

bool TChartSeries::CountsAlong(Direction direction) const {
  return LabelsAxis(direction) && !SeriesHasCustomXValues(*this);
}

std::string TChartSeries::ValueTextOf(const TChartValueList& list, int index) const {
  if (!list.GetDateTime()) return ValueText(GetValueFormat(), list.GetValue(index));
  return DateText(DefaultDateTimeFormatForRange(std::max(std::abs(list.MaxValue()), std::abs(list.MinValue()))),
                  list.GetValue(index));
}

std::string TChartSeries::PercentText(int index) const {
  const double total = MarkWhole(index);
  return ValueText(GetPercentFormat(), total > 0 ? std::abs(MarkValue(index)) / total * 100 : 0);
}

std::string TChartSeries::MarkText(int index, TSeriesMarksStyle style) const {
  const char* gap = Marks().GetMultiLine() ? "\r" : " ";
  const auto value = [&] {
    return MainValueList().GetDateTime() ? ValueTextOf(MainValueList(), index)
                                         : ValueText(GetValueFormat(), MarkValue(index));
  };
  const auto labelled = [&](const std::string& text) {
    const std::string label = MarkLabel(index);
    return label.empty() ? text : label + gap + text;
  };
  const auto of_total = [&] {
    return PercentText(index) + gap + "of " + ValueText(GetValueFormat(), MarkWhole(index));
  };
  switch (style) {
    case TSeriesMarksStyle::Value: return value();
    case TSeriesMarksStyle::Percent: return PercentText(index);
    case TSeriesMarksStyle::Label: {
      std::string label = MarkLabel(index);
      return label.empty() ? value() : label;
    }
    case TSeriesMarksStyle::LabelPercent: return labelled(PercentText(index));
    case TSeriesMarksStyle::LabelValue: return labelled(value());
    case TSeriesMarksStyle::Legend: return chart_ ? chart_->LegendText(*this, index) : value();
    case TSeriesMarksStyle::PercentTotal: return of_total();
    case TSeriesMarksStyle::LabelPercentTotal: return labelled(of_total());
    case TSeriesMarksStyle::XValue: return ValueTextOf(SecondaryValueList(), index);
    case TSeriesMarksStyle::XY: return ValueTextOf(XValues(), index) + gap + ValueTextOf(YValues(), index);
  }
  return {};
}

std::string SeriesTitleOrName(const TChartSeries& series) {
  if (!series.GetTitle().empty()) return series.GetTitle();
  if (!series.GetName().empty()) return series.GetName();
  const TCustomAxisPanel* chart = series.GetParentChart();
  return chart ? PlotConst::kSeries + (" " + std::to_string(chart->IndexOfSeries(&series))) : PlotConst::kSeries;
}

}  // namespace quillbox::chart
