#include "charting/engine/panel/legend.h"

#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/panel/custom_place.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

constexpr double kSymbolGap = 5, kColumnGap = 12, kPlotGap = 10;
constexpr double kCheckBoxRoom = kCheckBoxSize + 4;
constexpr int kMostItems = 500;

}  // namespace

CHART_TABLE(TLegendSymbol, TPersistent, PUBLISH(Width), PUBLISH_ENUM(WidthUnits, "lcsPercent", "lcsPixels"),
            PUBLISH_ENUM(Position, "spLeft", "spRight"), PUBLISH(Continuous))
CHART_TABLE(TChartLegend, TPlotCustomShape, PUBLISH(Inverted),
            PUBLISH_ENUM(LegendStyle, "lsAuto", "lsSeries", "lsValues", "lsLastValues"),
            PUBLISH_ENUM(TextStyle, "ltsPlain", "ltsLeftValue", "ltsRightValue", "ltsLeftPercent",
                         "ltsRightPercent", "ltsXValue", "ltsValue", "ltsPercent", "ltsXAndValue",
                         "ltsXAndPercent"),
            PUBLISH(CheckBoxes), PUBLISH(VertSpacing), PUBLISH(FontSeriesColor), PUBLISH_PART(DividingLines),
            PUBLISH_ENUM(Alignment, "laLeft", "laRight", "laTop", "laBottom"), PUBLISH(ResizeChart),
            PUBLISH(TopPos), PUBLISH(HorizMargin), PUBLISH(VertMargin), PUBLISH(CurrentPage), PUBLISH_PART(Symbol))

TChartLegend::TChartLegend(ChangeSink* owner) : TPlotCustomShape(owner) { Frame().SetColor(kGridColor); }

std::string TChartLegend::ValueText(const TChartSeries& series, int index) const {
  const auto both = [](const std::string& a, const std::string& b) {
    return a.empty() || b.empty() ? a + b : a + "  " + b;
  };
  const std::string label = series.GetPointLabel(index), percent = series.PercentText(index);
  const std::string value = series.ValueTextOf(series.MainValueList(), index);
  const std::string place = series.ValueTextOf(series.SecondaryValueList(), index);
  switch (GetTextStyle()) {
    case TLegendTextStyle::Plain: return label.empty() ? value : label;
    case TLegendTextStyle::LeftValue: return both(value, label);
    case TLegendTextStyle::RightValue: return both(label, value);
    case TLegendTextStyle::LeftPercent: return both(percent, label);
    case TLegendTextStyle::RightPercent: return both(label, percent);
    case TLegendTextStyle::XValue: return place;
    case TLegendTextStyle::Value: return value;
    case TLegendTextStyle::Percent: return percent;
    case TLegendTextStyle::XAndValue: return both(place, value);
    case TLegendTextStyle::XAndPercent: return both(place, percent);
  }
  return {};
}

void TChartLegend::GatherValues(TChartSeries& series) {
  const int first = GetCurrentPage() ? series.FirstOnPage() : 0;
  const int end = GetCurrentPage() ? series.EndOnPage() : series.GetCount();
  for (TChartSeries::LegendEntry& entry : series.LegendEntries(first, end)) {
    if (items_.size() >= kMostItems)
      ++left_out_;
    else
      items_.push_back({&series,
                        entry.index,
                        entry.color,
                        entry.text.empty() ? ValueText(series, entry.index) : entry.text,
                        {}});
  }
}

void TChartLegend::Gather(const TCustomAxisPanel& chart) {
  std::vector<TChartSeries*> listed;
  for (TChartSeries* series : chart.SeriesList())
    if (series->GetShowInLegend() && (series->GetActive() || GetCheckBoxes())) listed.push_back(series);
  // Several pies have no colours of their own to be told apart by; they share those of their slices.
  const bool alike =
      listed.size() == 1 || std::none_of(listed.begin(), listed.end(), [](const TChartSeries* series) {
        return series->UsesSeriesColor() && !series->GetColorEachPoint();
      });
  const bool by_values = !listed.empty() && alike && listed[0]->ListsValuesInLegend() && !GetCheckBoxes();
  if (GetLegendStyle() == TLegendStyle::Values || (GetLegendStyle() == TLegendStyle::Auto && by_values)) {
    const auto first =
        std::find_if(listed.begin(), listed.end(), [](const TChartSeries* s) { return s->GetActive(); });
    if (first != listed.end()) GatherValues(**first);
  } else {
    for (TChartSeries* series : listed) {
      const bool last_value = GetLegendStyle() == TLegendStyle::LastValues && series->GetCount() > 0;
      items_.push_back({series,
                        -1,
                        series->GetSeriesColor(),
                        last_value ? ValueText(*series, series->GetCount() - 1) : SeriesTitleOrName(*series),
                        {}});
    }
  }
  if (GetInverted()) std::reverse(items_.begin(), items_.end());
}

void TChartLegend::KeepFirst(size_t count) {
  if (items_.size() <= count && left_out_ == 0) return;
  const size_t kept = std::min(items_.size(), count - 1);
  left_out_ += items_.size() - kept;
  items_.resize(kept);
  items_.push_back({nullptr, -1, clNone, std::to_string(left_out_) + " more", {}});
}

double TChartLegend::SymbolWidth(const TextStyle& style) const {
  const double width = Symbol().GetWidth();
  return Symbol().GetWidthUnits() == TLegendSymbolUnits::Pixels ? width
                                                                : std::round(width / 100 * 4 * style.LineHeight());
}

// Gives every item its cell, from (0, 0), and returns the size of them all.
Size TChartLegend::Arrange(const TextStyle& style, Size most) {
  const double row = std::max(
      4.0, std::max<double>(style.LineHeight(), GetCheckBoxes() ? kCheckBoxSize : 0) + 3 + GetVertSpacing());
  const double lead = SymbolWidth(style) + kSymbolGap + (GetCheckBoxes() ? kCheckBoxRoom : 0);
  const auto width_of = [&](const Item& item) { return lead + style.LineWidth(item.text) + kColumnGap; };
  double column = 0, in_one_row = 0;
  for (Item& item : items_) {
    std::replace_if(
        item.text.begin(), item.text.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
    item.text = style.Shortened(item.text, most.width - lead);
    column = std::max(column, width_of(item));
    in_one_row += width_of(item);
  }
  if (!IsVerticalLayout() && left_out_ == 0 && in_one_row - kColumnGap <= most.width) {
    double left = 0;
    for (Item& item : items_) {
      item.cell = {left, 0, left + width_of(item) - kColumnGap, row};
      left += width_of(item);
    }
    return {in_one_row - kColumnGap, row};
  }
  const auto fitting = [](double room, double each) {
    return static_cast<size_t>(std::max(1.0, std::floor(room / each)));
  };
  const size_t most_rows = fitting(most.height, row), most_columns = fitting(most.width + kColumnGap, column);
  const size_t needed_rows = (items_.size() + most_columns - 1) / most_columns;
  if (needed_rows > most_rows) missing_height_ = static_cast<double>(needed_rows) * row - most.height;
  KeepFirst(most_rows * most_columns);
  column = std::max(column, width_of(items_.back()));
  const auto parts = [this](size_t each) { return (items_.size() + each - 1) / each; };
  const size_t columns = IsVerticalLayout() ? parts(most_rows) : parts(parts(most_columns));
  const size_t rows = parts(columns);
  for (size_t i = 0; i < items_.size(); ++i) {
    const Point cell = IsVerticalLayout() ? Point(i / rows, i % rows) : Point(i % columns, i / columns);
    items_[i].cell = Rect::At({cell.x * column, cell.y * row}, {column - kColumnGap, row});
  }
  return {static_cast<double>(columns) * column - kColumnGap, static_cast<double>(rows) * row};
}

Rect TChartLegend::LayOut(const TCustomAxisPanel& chart, const Rect& room) {
  constexpr double kMostShare = 0.36;
  items_.clear();
  left_out_ = 0;
  missing_height_ = 0;
  rect_ = {};
  if (GetVisible()) Gather(chart);
  if (items_.empty()) return room;
  const bool vertical = IsVerticalLayout();
  const Size padding(Padding().width + 3, Padding().height + 1);
  const Size inner = Arrange(Font().ToStyle(), {room.Width() * (vertical ? kMostShare : 1) - 2 * padding.width,
                                                room.Height() * (vertical ? 1 : kMostShare) - 2 * padding.height});
  if (!vertical) missing_height_ /= kMostShare;
  const Size size(inner.width + 2 * padding.width, inner.height + 2 * padding.height);
  const double along = GetTopPos() / 100.0;
  Point corner(room.Centre().x - size.width / 2 + along * (room.Width() - size.width) / 2,
               room.top + along * room.Height());
  Insets taken;
  switch (GetAlignment()) {
    case TLegendAlignment::Left:
      corner.x = room.left;
      taken.left = size.width + kPlotGap + GetHorizMargin();
      break;
    case TLegendAlignment::Right:
      corner.x = room.right - size.width;
      taken.right = size.width + kPlotGap + GetHorizMargin();
      break;
    case TLegendAlignment::Top:
      corner.y = room.top;
      taken.top = size.height + kPlotGap + GetVertMargin();
      break;
    case TLegendAlignment::Bottom:
      corner.y = room.bottom - size.height;
      taken.bottom = size.height + kPlotGap + GetVertMargin();
      break;
  }
  if (vertical) corner.y = std::max(0.0, std::min(corner.y, room.bottom - size.height));
  rect_ = Place(Rect::At(corner, size)).Moved(CustomPlaceShift(*this, chart));
  for (Item& item : items_) item.cell = item.cell.Moved({rect_.left + padding.width, rect_.top + padding.height});
  return GetResizeChart() && !GetCustomPosition() ? room.Without(taken) : room;
}

void TChartLegend::DrawItem(Painter& painter, const TextStyle& style, const Item& item) const {
  Rect rest = item.cell;
  if (HasCheckBox(item)) {
    painter.CheckBox({rest.left, rest.Centre().y - kCheckBoxSize / 2.0}, item.series->GetActive());
    rest.left += kCheckBoxRoom;
  }
  const double width = SymbolWidth(style);
  const double height = Symbol().GetContinuous() ? rest.Height() : std::round(style.LineHeight() * 0.64);
  const bool on_left = Symbol().GetPosition() == TLegendSymbolPosition::Left;
  const Point centre(on_left ? rest.left + width / 2 : rest.right - width / 2, rest.Centre().y);
  if (item.series && width > 0)
    item.series->DrawSymbol(painter, Rect::Around(centre, {width, height}), item.color, item.index);
  if (on_left) rest.left += width + kSymbolGap;
  painter.TextIn(GetFontSeriesColor() && item.series ? style.In(item.color) : style, item.text, rest,
                 taLeftJustify);
}

void TChartLegend::Draw(Painter& painter) const {
  if (items_.empty()) return;
  DrawFrame(painter, rect_);
  const TextStyle style = Font().ToStyle();
  const Stroke divider = DividingLines().ToStroke(kFrameColor);
  const Rect& first = items_[0].cell;
  for (const Item& item : items_) {
    const Rect cell = item.cell.Grown(kColumnGap / 2, 0);
    if (item.cell.top > first.top) painter.Line({cell.left, cell.top}, {cell.right, cell.top}, divider);
    if (item.cell.left > first.left) painter.Line({cell.left, cell.top}, {cell.left, cell.bottom}, divider);
    DrawItem(painter, style, item);
  }
}

TChartSeries* TChartLegend::CheckBoxAt(Point p) const {
  for (const Item& item : items_)
    if (HasCheckBox(item) && item.cell.Contains(p)) return item.series;
  return nullptr;
}

}  // namespace quillbox::chart
