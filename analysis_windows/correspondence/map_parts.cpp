#include "analysis_windows/correspondence/map_parts.h"

#include <numeric>

namespace quillbox::correspondence {
namespace {

constexpr size_t kMostLabels = 120;  // that a map has room for

void ShowAsLabels(chart::TPointSeries& series, const std::string& title, int font_height) {
  series.SetTitle(title);
  series.SetSeriesColor(clRed);
  series.Pointer().SetVisible(false);
  chart::TSeriesMarks& marks = series.Marks();
  marks.SetVisible(true);
  marks.SetStyle(chart::TSeriesMarksStyle::Label);
  marks.Arrow().SetVisible(false);
  marks.SetClip(true);
  marks.SetSkipCrowded(true);
  marks.Font().SetHeight(font_height);
}

void ShowAsDots(chart::TPointSeries& series, TColor color) {
  chart::TSeriesPointer& dot = series.Pointer();
  dot.SetVisible(true);
  dot.SetStyle(chart::psRectangle);
  dot.SetDraw3D(false);
  dot.SetHorizSize(1);
  dot.SetVertSize(1);
  dot.Pen().SetVisible(false);
  dot.Brush().SetColor(color);
  series.Marks().SetArrowLength(0);
}

}  // namespace

MapPoints::MapPoints(const LabelledCorrespondence& data) {
  for (int axis = 0; axis < data.result.AxisCount(); ++axis)
    axes.push_back(
        Format("Axis %d (%.1f%%)", {axis + 1, 100 * data.result.eigenvalues[axis] / data.result.total_inertia}));
  std::vector<int> order(data.keywords.size());
  std::iota(order.begin(), order.end(), 0);
  if (order.size() > kMostLabels) order = KeywordsByContribution(data.result);
  for (const int i : order) keywords.push_back({data.result.keywords[i], data.keywords[i]});
  for (size_t i = 0; i < data.groups.size(); ++i) groups.push_back({data.result.groups[i], data.groups[i]});
}

bool MapPoints::Crowded(const std::vector<MapPoint>& points) { return points.size() > kMostLabels; }

chart::TChart* AddMapChart(TColumn* page, const std::string& name, const std::string& title) {
  auto* chart = Make<chart::TChart>(page);
  chart->SetName(name);
  chart->SetStretch(1);
  chart->SetAxisVisible(false);
  chart->SetAllowZoom(false);
  chart->Legend().SetVisible(false);
  chart->Title().Text().SetTextStr(title);
  chart->Title().SetVisible(false);
  return chart;
}

void DressAsKeywords(chart::TPointSeries& series, const MapPoints& points) {
  constexpr int kFontHeight = -12;
  ShowAsLabels(series, "Categories", kFontHeight);
  series.Marks().SetTransparent(true);
  series.Marks().Frame().SetVisible(false);
  if (MapPoints::Crowded(points.keywords)) ShowAsDots(series, RGB(0xB4, 0xCB, 0xDC));
}

void DressAsGroups(chart::TPointSeries& series, const MapPoints& points) {
  constexpr int kFontHeight = -11;
  constexpr TColor kInk = RGB(0xA3, 0x1D, 0x1D);
  ShowAsLabels(series, "Groups", kFontHeight);
  series.Marks().SetComeFirst(true);
  series.Marks().Font().SetStyle(fsBold);
  series.Marks().Font().SetColor(kInk);
  series.Marks().Frame().SetColor(kInk);
  if (MapPoints::Crowded(points.groups)) ShowAsDots(series, kInk);
}

TCheckBox* AddSeriesSwitch(TRow* tools, const std::string& caption, const std::string& name,
                           std::function<void()> changed) {
  auto* box = Make<TCheckBox>(tools, caption);
  box->SetName(name);
  box->SetChecked(true);
  box->OnClick = [call = std::move(changed)](TObject*) { call(); };
  return box;
}

void AddChartCommands(TRow* tools, workbench::Workbench& workbench, chart::TChart& chart, ChartEdits& edits) {
  using workbench::AddButton;
  TPopupMenu* menu = workbench::MakeChartCopyMenu(chart);
  TButton* copy = AddButton(tools, "", "copy", "Copy to clipboard", {});
  copy->OnClick = [menu, copy](TObject*) { workbench::PopUpBelow(*menu, *copy); };
  AddButton(tools, "", "edit", "Edit chart",
            [&chart, &edits] { edits.Edit(chart, [&chart] { workbench::OpenChartEditor(chart); }); });
  AddButton(tools, "", "save", "Save chart", [&chart, &edits] { edits.Save(chart); });
  AddButton(tools, "", "print", "Print",
            [&workbench, &chart] { workbench::PreviewChart(workbench, chart, kFileName); });
  AddCloseButton(tools);
}

}  // namespace quillbox::correspondence
