// The settings that every series has: the pages "General" and "Marks".
#include "charting/editors/common/translate.h"
#include "charting/editors/pages/series_page.h"
#include "charting/engine/core/formats.h"

namespace quillbox::chart {
namespace {

using namespace fields;

constexpr int kAutomaticDepth = -1;
constexpr int kStandardAxisItems = 3;      // one side, the other, both
constexpr size_t kCursorPrefixLength = 2;  // "cr"

Names CursorItems() {
  Names names = ChartCursorNames();
  for (std::string& name : names) name.erase(0, kCursorPrefixLength);
  return names;
}

std::vector<int> CursorValues() {
  std::vector<int> cursors;
  for (const std::string& name : ChartCursorNames()) IdentToChartCursor(name, cursors.emplace_back());
  return cursors;
}

}  // namespace

Names MarkStyleNames() {
  Names names;
  for (const char* name : {"Value", "Percent", "Label", "Label and Percent", "Label and Value", "Legend",
                           "Percent Total", "Label && Percent Total", "X value", "X and Y values"})
    names.push_back(name);
  return names;
}

Field TFormPlotSeries::GeneralPage() {
  const Condition plain = [this] { return Series().ValueLists().GetCount() <= 2; };
  const auto set_automatic_depth = [this](int on) {
    Series().SetDepth(on ? kAutomaticDepth : Control<TSpinEdit>("EDepth").GetValue());
  };
  using Order = TChartListOrder;
  return Page(
      "TabGeneral", "General",
      {Table(2, {
                    Group("General:",
                          {Check("CBShowInLegend", "&Show In Legend", "ShowInLegend"),
                           Choice("CBCursor", "&Cursor:", "Cursor").Items(CursorItems()).Values(CursorValues()),
                           Choice("CBSort", "S&ort:", "", {"Ascending", "Descending", "None"})
                               .Values({static_cast<int>(Order::Ascending), static_cast<int>(Order::Descending),
                                        static_cast<int>(Order::None)})
                               .Reads([this] { return static_cast<int>(Series().MainValueList().GetOrder()); })
                               .Writes([this](int order) { SetOrder(static_cast<Order>(order)); })
                               .ShownIf(plain),
                           Row({Spin("EDepth", "&Depth:", "Depth", 0, 1200).ShownIf(plain),
                                Check("CBDepth", "Auto")
                                    .Reads(Is("Depth", kAutomaticDepth))
                                    .Writes(set_automatic_depth)
                                    .ShownIf(plain)})}),
                    Group("Formats:",
                          {FormatBox("CBFormat", "&Values:", "ValueFormat"),
                           TextBox("EPercentFormat", "&Percents:", "")
                               .ReadsText([this] { return LocalizeNumberText(Series().GetPercentFormat()); })
                               .WritesText([this](const std::string& format) {
                                 Series().SetPercentFormat(DelocalizeNumberText(format));
                               })}),
                    AxisGroup(Direction::X),
                    AxisGroup(Direction::Y),
                })});
}

Field TFormPlotSeries::AxisGroup(Direction direction) {
  const bool across = direction == Direction::X;
  return Group(across ? "Horizontal Axis:" : "Vertical Axis:",
               {Choice(across ? "CBHorizAxis" : "CBVertAxis", "", "")
                    .ItemsFrom([this, direction] { return AxisItems(direction); })
                    .Reads([this, direction] { return AxisItem(direction); })
                    .Writes([this, direction](int item) { ChooseAxis(direction, item); }),
                across ? Check("CBXDateTime", "Dat&eTime", "XValues.DateTime")
                       : Check("CBYDateTime", "D&ateTime", "YValues.DateTime")})
      .ShownIf([this] { return Series().UsesAxes(); });
}

std::vector<TChartAxis*> TFormPlotSeries::CustomAxesAlong(Direction direction) const {
  if (!Series().GetParentChart()) return {};
  std::vector<TChartAxis*> axes = Series().GetParentChart()->Axes();
  std::erase_if(
      axes, [direction](const TChartAxis* axis) { return !axis->IsCustom() || axis->GetDirection() != direction; });
  return axes;
}

Names TFormPlotSeries::AxisItems(Direction direction) const {
  Names names = direction == Direction::X ? Names{"Top", "Bottom", "Top and Bottom"}
                                          : Names{"Left", "Right", "Left and Right"};
  for (std::string& name : names) name = Translated(name);
  for (const TChartAxis* axis : CustomAxesAlong(direction))
    names.push_back(PlotConst::kCustomAxis + (' ' + IntToStr(axis->GetIndex())));
  return names;
}

int TFormPlotSeries::AxisItem(Direction direction) const {
  const bool across = direction == Direction::X;
  if (const int side = Number(across ? "HorizAxis" : "VertAxis"); side < kStandardAxisItems) return side;
  const std::vector<TChartAxis*> axes = CustomAxesAlong(direction);
  const auto found =
      std::find(axes.begin(), axes.end(), across ? Series().GetCustomHorizAxis() : Series().GetCustomVertAxis());
  return found == axes.end() ? -1 : kStandardAxisItems + static_cast<int>(found - axes.begin());
}

void TFormPlotSeries::ChooseAxis(Direction direction, int item) {
  const bool across = direction == Direction::X;
  if (item < kStandardAxisItems) return SetNumber(across ? "HorizAxis" : "VertAxis", item);
  TChartAxis* axis = CustomAxesAlong(direction).at(item - kStandardAxisItems);
  if (across)
    Series().SetCustomHorizAxis(axis);
  else
    Series().SetCustomVertAxis(axis);
}

void TFormPlotSeries::SetOrder(TChartListOrder order) {
  Series().SecondaryValueList().SetOrder(TChartListOrder::None);
  Series().MainValueList().SetOrder(order);
  if (order != TChartListOrder::None) Series().SortByMandatoryValues();
}

std::vector<TChartSeries*> TFormPlotSeries::AllSeries() const {
  const TCustomAxisPanel* chart = Series().GetParentChart();
  return chart ? chart->SeriesList() : std::vector{&Series()};
}

Field TFormPlotSeries::MarksPage() {
  using Style = TSeriesMarksStyle;
  const auto all_visible = [this] {
    const std::vector<TChartSeries*> all = AllSeries();
    return std::all_of(all.begin(), all.end(),
                       [](const TChartSeries* series) { return series->Marks().GetVisible(); });
  };
  const auto show_all = [this](int visible) {
    for (TChartSeries* series : AllSeries()) series->Marks().SetVisible(visible);
  };
  return Page(
      "TabMarks", "Marks",
      {Pages(
          "PageControlMarks",
          {
              Page(
                  "TabMarksStyle", "Style",
                  {Beside(
                      {Column(
                           {Table(2,
                                  {Check("CBMarksVisible", "&Visible", "Marks.Visible"),
                                   Check("CBAllVisible", "All Series Visi&ble").Reads(all_visible).Writes(show_all),
                                   Check("CBMarkClip", "Cl&ipped", "Marks.Clip"),
                                   Check("CBMultiLine", "&Multi line", "Marks.MultiLine")
                                       .EnabledIf(Is("Marks.Style", Style::LabelPercent, Style::LabelValue,
                                                     Style::PercentTotal, Style::LabelPercentTotal, Style::XY))}),
                            Spin("EMarksEvery", "Draw &every:", "Marks.DrawEvery", 1, 5000),
                            Spin("SEMarksAngle", "&Angle:", "Marks.Angle", 0, 360).Step(5).Wraps(),
                            Group("Arrows",
                                  {Row({PenButton("BMarkLinCol", "&Color...", "Marks.Arrow"),
                                        Spin("SEArrowLength", "&Length:", "Marks.ArrowLength", -1000, 1000)})})}),
                       Radios("RGMarkStyle", "&Style:", "Marks.Style", {}).Items(MarkStyleNames())})}),
              ShapePages("Marks"),
          })});
}

}  // namespace quillbox::chart
