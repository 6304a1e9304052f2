#include "analysis/windows/correspondence/map_parts.h"

#include "workbench/chart_files.h"

namespace quillbox::correspondence {
namespace {

void ShowAsLabels(chart::TChartSeries& series, const std::string& title, int font_height) {
  series.SetTitle(title);
  series.SetSeriesColor(clRed);
  chart::TSeriesMarks& marks = series.Marks();
  marks.SetVisible(true);
  marks.SetStyle(chart::TSeriesMarksStyle::Label);
  marks.Arrow().SetVisible(false);
  marks.SetClip(true);
  marks.Font().SetHeight(font_height);
}

}  // namespace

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

void DressAsKeywords(chart::TChartSeries& series) {
  constexpr int kFontHeight = -12;
  ShowAsLabels(series, "Categories", kFontHeight);
  series.Marks().SetTransparent(true);
  series.Marks().Frame().SetVisible(false);
}

void DressAsGroups(chart::TChartSeries& series) {
  constexpr int kFontHeight = -11;
  constexpr TColor kInk = RGB(0xA3, 0x1D, 0x1D);
  ShowAsLabels(series, "Groups", kFontHeight);
  series.Marks().Font().SetStyle(fsBold);
  series.Marks().Font().SetColor(kInk);
  series.Marks().Frame().SetColor(kInk);
}

TCheckBox* AddSeriesSwitch(TRow* tools, const std::string& caption, const std::string& name,
                           std::function<void()> changed) {
  auto* box = Make<TCheckBox>(tools, caption);
  box->SetName(name);
  box->SetChecked(true);
  box->OnClick = [call = std::move(changed)](TObject*) { call(); };
  return box;
}

void AddChartCommands(TRow* tools, workbench::Workbench& workbench, chart::TChart& chart) {
  using workbench::AddButton;
  TPopupMenu* menu = workbench::MakeChartCopyMenu(
      OwnerFor(tools), [&chart](workbench::ChartCopy kind) { workbench::CopyChart(chart, kind); });
  TButton* copy = AddButton(tools, "", "copy", "Copy to clipboard", {});
  copy->OnClick = [menu, copy](TObject*) { workbench::PopUpBelow(*menu, *copy); };
  AddButton(tools, "", "edit", "Edit chart", [&chart] { workbench::OpenChartEditor(chart); });
  AddButton(tools, "", "save", "Save chart",
            [&workbench, &chart] { workbench::SaveChartToDisk(workbench, chart, "Correspondence plot"); });
  AddButton(tools, "", "print", "Print", [&chart] { workbench::PreviewChart(chart); });
  AddCloseButton(tools);
}

}  // namespace quillbox::correspondence
