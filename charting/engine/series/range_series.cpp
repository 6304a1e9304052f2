#include "charting/engine/series/range_series.h"

#include "platform/base/dates.h"

namespace quillbox::chart {

CHART_TABLE(TOHLCSeries, TCustomSeries, PUBLISH_PART(OpenValues), PUBLISH_PART(HighValues), PUBLISH_PART(LowValues))
CHART_TABLE(TCandleSeries, TOHLCSeries, PUBLISH_ENUM(CandleStyle, "csCandleStick", "csCandleBar", "csOpenClose"),
            PUBLISH(CandleWidth), PUBLISH(ShowOpenTick), PUBLISH(ShowCloseTick), PUBLISH(Draw3D), PUBLISH(Dark3D),
            PUBLISH(UpCloseColor), PUBLISH(DownCloseColor))
CHART_TABLE(TBigCandleSeries, TCandleSeries)
CHART_TABLE(THighLowSeries, TChartSeries, PUBLISH_PART(LowValues), PUBLISH_PART(HighPen), PUBLISH_PART(LowPen),
            PUBLISH_PART(HighBrush), PUBLISH_PART(LowBrush))

namespace {
constexpr int kBandTransparency = 72;
}

TOHLCSeries::TOHLCSeries(TComponent* owner) : TCustomSeries(owner) {
  XValues().SetName("Date");
  YValues().SetName("Close");
}

int TOHLCSeries::AddOHLC(double date, double open, double high, double low, double close) {
  OpenValues().PendingValue = open;
  HighValues().PendingValue = high;
  LowValues().PendingValue = low;
  return AddXY(date, close);
}

void TOHLCSeries::CompleteCopiedPoint(const TChartSeries& source, int index) {
  OpenValues().PendingValue = HighValues().PendingValue = LowValues().PendingValue = source.MainValueList()[index];
  if (dynamic_cast<const TOHLCSeries*>(&source)) TCustomSeries::CompleteCopiedPoint(source, index);
}

Extent TOHLCSeries::ExtentOn(Direction direction) const {
  Extent extent = TCustomSeries::ExtentOn(direction);
  if (direction == Direction::Y)
    for (const TChartValueList* list : {&OpenValues(), &HighValues(), &LowValues()})
      extent.Include(ExtentOf(*list));
  return extent;
}

void TOHLCSeries::Draw(Stage& stage) const {
  const double z = Layer().Middle();
  for (const Run& run : Runs(true)) {
    std::vector<Point> band;
    for (const int i : run.indexes) band.push_back(PixelsOf(XValues()[i], HighValues()[i]));
    for (auto i = run.indexes.rbegin(); i != run.indexes.rend(); ++i)
      band.push_back(PixelsOf(XValues()[*i], LowValues()[*i]));
    stage.Place(AtDepth(run.points[0], z), run.indexes[0], [this, &stage, band, run, z] {
      stage.painter.Polygon(stage.Project(band, z), Brush().ToFill(run.color, kBandTransparency), {});
      for (const int i : run.indexes) {
        const Point open = PixelsOf(XValues()[i], OpenValues()[i]);
        stage.Line({open.x - 3, open.y, z}, {open.x + 3, open.y, z}, {run.color});
      }
    });
    DrawFlatRun(stage, run, LineStroke(run.color), z);
  }
  DrawPointers(stage);
}

void TOHLCSeries::AddSampleValues(int count, RandomGenerator& random) {
  XValues().SetDateTime(true);
  double open = 50 + random.Next(20);
  for (int i = 0; i < count; ++i) {
    const double close = open + (i % 3 == 1 ? -1 : 1) * (2 + random.Next(7));
    const double high = std::max(open, close) + 1 + random.Next(4);
    AddOHLC(EncodeDate(2024, 3, 1) + i, open, high, std::min(open, close) - 1 - random.Next(4), close);
    open = close + random.Next(5) - 3;
  }
}

Insets TCandleSeries::Room() const {
  Insets room = TOHLCSeries::Room();
  room.Include({GetCandleWidth() / 2.0, 0, GetCandleWidth() / 2.0, 0});
  return room;
}

void TCandleSeries::DrawCandle(Stage& stage, int index) const {
  const double x = std::round(Pixel(Direction::X, XValues()[index])), z = Layer().Middle();
  const auto y = [&](const TChartValueList& list) { return Pixel(Direction::Y, list[index]); };
  const double open = y(OpenValues()), close = y(YValues()), half = std::round(GetCandleWidth() / 2.0);
  const TColor body = YValues()[index] >= OpenValues()[index] ? GetUpCloseColor() : GetDownCloseColor();
  const Stroke stroke = Pen().ToStroke(Darker(GetValueColor(index), 0.25));
  if (GetCandleStyle() != TCandleStyle::OpenClose)
    stage.Line({x, y(HighValues()), z}, {x, y(LowValues()), z}, stroke);
  if (GetCandleStyle() == TCandleStyle::Bar) {
    if (GetShowOpenTick()) stage.Line({x - half, open, z}, {x, open, z}, stroke);
    if (GetShowCloseTick()) stage.Line({x, close, z}, {x + half, close, z}, stroke);
    return;
  }
  const double reach = GetDraw3D() ? std::min(half, Layer().Thickness() / 2) : 0;
  stage.Box(Rect::Between({x - half, open}, {x + half, close}), {z - reach, z + reach},
            {ColorOr(StoredColor(index), body), stroke, GetDark3D()});
}

void TCandleSeries::Draw(Stage& stage) const {
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i)
    if (IsDrawn(i)) stage.Place(PlaceOf(i), i, [this, &stage, i] { DrawCandle(stage, i); });
}

void TCandleSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  const Point centre = rect.Centre();
  painter.Line({centre.x, rect.top - 1}, {centre.x, rect.bottom + 1}, {color});
  painter.Rectangle(Rect::Around(centre, {6, rect.Height() / 2}), GetUpCloseColor(), {color});
}

TBigCandleSeries::TBigCandleSeries(TComponent* owner) : TCandleSeries(owner) { SetCandleWidth(22); }

Insets TBigCandleSeries::Room() const {
  const Size text = Marks().Font().ToStyle().Measure(GetCount() > 0 ? ValueTextOf(HighValues(), 0) : "");
  const double side = GetCandleWidth() / 2.0 + text.width + 4;
  return {side, text.height, side, text.height};
}

void TBigCandleSeries::DrawCandle(Stage& stage, int index) const {
  TCandleSeries::DrawCandle(stage, index);
  const TextStyle style = Marks().Font().ToStyle(stage.view.TextScale());
  const auto write = [&](const TChartValueList& list, Point way) {
    const std::string text = ValueTextOf(list, index);
    const Size size = style.Measure(text);
    const Point at = stage.Project(AtDepth(PixelsOf(XValues()[index], list[index]), Layer().Middle()));
    stage.painter.Text(style, text,
                       at + Point(way.x * (GetCandleWidth() + size.width + 8) / 2, way.y * (size.height / 2 + 1)));
  };
  write(OpenValues(), {-1, 0});
  write(YValues(), {1, 0});
  const int up = AxisFor(Direction::Y).GetInverted() ? 1 : -1;
  write(HighValues(), {0, up});
  write(LowValues(), {0, -up});
}

THighLowSeries::THighLowSeries(TComponent* owner) : TChartSeries(owner) { YValues().SetName("High"); }

int THighLowSeries::AddHighLow(double x, double high, double low, const std::string& label, TColor color) {
  LowValues().PendingValue = low;
  return AddXY(x, high, label, color);
}

Extent THighLowSeries::ExtentOn(Direction direction) const {
  Extent extent = TChartSeries::ExtentOn(direction);
  if (direction == Direction::Y) extent.Include(ExtentOf(LowValues()));
  return extent;
}

void THighLowSeries::DrawStretch(Stage& stage, int index) const {
  const double z = Layer().Middle();
  const auto seen = [&](const TChartValueList& list, int i) {
    return stage.Project(AtDepth(PixelsOf(XValues()[i], list[i]), z));
  };
  const TColor color = GetValueColor(index), low_color = Darker(color, 0.35);
  const Point high = seen(YValues(), index), low = seen(LowValues(), index);
  if (index > FirstOnPage() && IsDrawn(index - 1)) {
    const Point high_before = seen(YValues(), index - 1), low_before = seen(LowValues(), index - 1);
    const double lead_before = YValues()[index - 1] - LowValues()[index - 1],
                 lead = YValues()[index] - LowValues()[index];
    const auto fill = [&](double by) {
      return by >= 0 ? HighBrush().ToFill(color, kBandTransparency)
                     : LowBrush().ToFill(kAxisColor, kBandTransparency);
    };
    if (lead_before * lead < 0) {
      const Point crossing = high_before + (high - high_before) * (lead_before / (lead_before - lead));
      stage.painter.Polygon(std::array{high_before, crossing, low_before}, fill(lead_before), {});
      stage.painter.Polygon(std::array{high, crossing, low}, fill(lead), {});
    } else {
      stage.painter.Polygon(std::array{high_before, high, low, low_before}, fill(lead_before + lead), {});
    }
    stage.painter.Line(high_before, high, HighPen().ToStroke(color));
    stage.painter.Line(low_before, low, LowPen().ToStroke(low_color));
  }
  stage.painter.Line(high, low, Pen().ToStroke(color));
}

void THighLowSeries::Draw(Stage& stage) const {
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i)
    if (IsDrawn(i)) stage.Place(PlaceOf(i), i, [this, &stage, i] { DrawStretch(stage, i); });
}

void THighLowSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const double middle = 40 + random.Next(14);
    const double lead = std::round(7 + 13 * std::cos(2 * kPi * i / count));
    AddHighLow(i, middle + lead, middle - lead);
  }
}

}  // namespace quillbox::chart
