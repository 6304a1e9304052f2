#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/shape_series.h"
#include "platform/base/ansi.h"
#include "platform/base/dates.h"

namespace quillbox::chart {

CHART_TABLE(TCalendarCell, TPlotCustomShape, PUBLISH(UpperCase))
CHART_TABLE(TCalendarSeries, TChartSeries, PUBLISH(Date), PUBLISH_PART(Months), PUBLISH_PART(WeekDays),
            PUBLISH_PART(Days), PUBLISH_PART(Sunday), PUBLISH_PART(Trailing), PUBLISH_PART(Today),
            PUBLISH(PreviousButtonVisible), PUBLISH(NextButtonVisible))

namespace {

constexpr int kWeeks = 6, kDaysPerWeek = 7;

int MonthOf(double date) {
  int year = 0, month = 0, day = 0;
  DecodeDate(date, year, month, day);
  return month;
}

// In a small calendar the letters shrink with their cells.
void DrawCell(Painter& painter, const TCalendarCell& look, const Rect& rect, const std::string& plain) {
  if (!look.GetVisible()) return;
  const std::string text = look.GetUpperCase() ? AnsiUpperCase(plain) : plain;
  const TextStyle style = look.Font().ToStyle();
  const double fit =
      std::min(rect.Height() / style.LineHeight(), (rect.Width() - 2) / std::max(1.0, style.LineWidth(text)));
  look.DrawFrame(painter, rect);
  painter.Text(fit < 1 ? style.Scaled(std::max(fit, 0.1)) : style, text, rect.Centre());
}

}  // namespace

TCalendarCell::TCalendarCell(ChangeSink* owner, TColor ground, TColor text, TFontStyles style)
    : TPlotCustomShape(owner) {
  SetColor(ground);
  Frame().SetVisible(false);
  Font().SetColor(text);
  Font().SetStyle(style);
}

TCalendarSeries::TCalendarSeries(TComponent* owner) : TChartSeries(owner) {
  SetDate(quillbox::Date());
  SetShowInLegend(false);
  XValues().SetDateTime(true);
  Pen().SetColor(kGridColor);
}

void TCalendarSeries::PreviousMonth() { SetDate(IncMonth(GetDate(), -1)); }
void TCalendarSeries::NextMonth() { SetDate(IncMonth(GetDate(), 1)); }

Rect TCalendarSeries::Cell(int row, int column, int columns) const {
  const Size size(room_.Width() / kDaysPerWeek, room_.Height() / (kWeeks + HeadRows()));
  return Rect::At({room_.left + column * size.width, room_.top + row * size.height},
                  {size.width * columns, size.height})
      .Rounded();
}

// The Monday of the week in which the month begins.
int TCalendarSeries::FirstShownDay() const {
  int year = 0, month = 0, day = 0;
  DecodeDate(GetDate(), year, month, day);
  const int first = static_cast<int>(GetDate()) - day + 1;
  return first - (DayOfWeek(first) + 5) % kDaysPerWeek;
}

const TCalendarCell& TCalendarSeries::LookOf(int day) const {
  if (MonthOf(day) != MonthOf(GetDate())) return Trailing();
  if (day == static_cast<int>(GetDate()) && Today().GetVisible()) return Today();
  return DayOfWeek(day) == 1 && Sunday().GetVisible() ? Sunday() : Days();
}

void TCalendarSeries::DrawMonth(Painter& painter) const {
  const int first = FirstShownDay();
  constexpr int kUsualShadow = 3, kLongestShadow = 8;  // all the depth that a sheet has
  const int shadow = GetDepth() < 0 ? kUsualShadow : std::min(GetDepth(), kLongestShadow);
  if (GetParentChart()->GetView3D()) painter.Rectangle(room_.Moved({shadow, shadow}), kFrameColor, {});
  painter.Rectangle(room_, clWhite, {});
  DrawCell(painter, Months(), Cell(0, 0, kDaysPerWeek), FormatDateTime("mmmm yyyy", GetDate()));
  for (int i = 0; i < kDaysPerWeek; ++i)
    DrawCell(painter, WeekDays(), Cell(HeadRows() - 1, i), FormatDateTime("ddd", first + i));
  for (int i = 0; i < kWeeks * kDaysPerWeek; ++i)
    DrawCell(painter, LookOf(first + i), Cell(HeadRows() + i / kDaysPerWeek, i % kDaysPerWeek),
             FormatDateTime("d", first + i));

  const Stroke line = Pen().ToStroke(kGridColor);
  for (int week = 0; week < kWeeks; ++week)
    painter.Line({room_.left, Cell(HeadRows() + week, 0).top}, {room_.right, Cell(HeadRows() + week, 0).top}, line);
  for (int i = 1; i < kDaysPerWeek; ++i)
    painter.Line({Cell(0, i).left, Cell(HeadRows(), 0).top}, {Cell(0, i).left, room_.bottom}, line);
  painter.Rectangle(room_, {}, line);

  const auto button = [&](int column, double way) {
    const Point c = Cell(0, column).Centre();
    const double size = std::min(5.0, Cell(0, column).Height() / 3);
    painter.Polygon(
        std::array{c + Point(way * size, 0), c + Point(-way * size, -size), c + Point(-way * size, size)},
        kAxisColor, {});
  };
  if (Months().GetVisible() && GetPreviousButtonVisible()) button(0, -1);
  if (Months().GetVisible() && GetNextButtonVisible()) button(kDaysPerWeek - 1, 1);
}

void TCalendarSeries::Draw(Stage& stage) const {
  stage.Place({}, -1, [this, &stage] { DrawMonth(stage.painter); });
}

bool TCalendarSeries::Press(Point p) {
  if (!Months().GetVisible()) return false;
  if (GetPreviousButtonVisible() && Cell(0, 0).Contains(p))
    PreviousMonth();
  else if (GetNextButtonVisible() && Cell(0, kDaysPerWeek - 1).Contains(p))
    NextMonth();
  else
    return false;
  return true;
}

std::optional<TChartSeries::MarkAnchor> TCalendarSeries::AnchorOf(int index, const Projection& view) const {
  const double place = XValues()[index] - FirstShownDay();
  if (!(place >= 0 && place < kWeeks * kDaysPerWeek)) return std::nullopt;
  const int day = static_cast<int>(place);
  return MarkAnchor{Cell(HeadRows() + day / kDaysPerWeek, day % kDaysPerWeek).Centre(), {0, 1}, 6};
}

void TCalendarSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) AddXY(std::floor(GetDate()) + i, 1 + random.Next(9), "Interview");
}

}  // namespace quillbox::chart
