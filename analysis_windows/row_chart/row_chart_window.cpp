#include "analysis_windows/row_chart/row_chart_window.h"

#include "analysis_windows/row_chart/chart_options_dialog.h"
#include "analysis_windows/row_chart/row_axes.h"
#include "charting/engine/file/chart_file.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "workbench/chart_files.h"

namespace quillbox::row_chart {
namespace {

using chart::TChart;

void SetBold(TFont& font, int pixels) {
  font.SetStyle(fsBold);
  font.SetHeight(-pixels);
}

void DressAxes(TChart& chart) {
  for (chart::TChartAxis* axis : {&chart.LeftAxis(), &chart.BottomAxis(), &chart.RightAxis()})
    SetBold(axis->Title().Font(), 12);
  chart.LeftAxis().SetTitleSize(2);
  chart.LeftAxis().SetLabelsSeparation(40);
  chart.LeftAxis().SetStartPosition(1);
  chart.BottomAxis().SetTitleSize(2);
  chart.BottomAxis().Grid().SetVisible(false);
  chart.BottomAxis().MinorTicks().SetVisible(false);
}

void DressLegend(chart::TChartLegend& legend) {
  legend.SetAlignment(chart::TLegendAlignment::Bottom);
  legend.Symbol().SetWidth(37);
  legend.SetHorizMargin(10);
  legend.SetTopPos(11);
}

void Dress3D(TChart& chart) {
  chart.SetView3D(false);
  chart.SetChart3DPercent(50);
  chart::TView3DOptions& view = chart.View3DOptions();
  view.SetRotation(341);
  view.SetElevation(344);
  view.SetPerspective(25);
  view.SetZoom(73);
  view.SetOrthogonal(false);
  view.SetZoomText(false);
}

// The look that the chart has until the user changes it.
std::unique_ptr<TChart> FirstChart() {
  auto chart = std::make_unique<TChart>(nullptr);
  SetBold(chart->Title().Font(), 16);
  chart->SetColor(clBtnFace);
  chart->SetBackColor(clWhite);
  chart->SetMarginTop(3);
  chart->SetMarginBottom(3);
  chart->SetAllowZoom(false);
  chart->PrintProportional = false;
  DressAxes(*chart);
  DressLegend(chart->Legend());
  Dress3D(*chart);
  return chart;
}

// A saved map has neither axes nor a legend.
bool ShowsRows(TChart& chart) {
  return chart.GetAxisVisible() &&
         (!SeriesOf<chart::TCustomBarSeries>(chart).empty() || !SeriesOf<chart::TLineSeries>(chart).empty());
}

}  // namespace

TGraphDlg::TGraphDlg(workbench::Workbench& workbench)
    : TAnalysisForm(workbench, "Chart", {820, 580}), edits_(*this, "this chart", "Chart") {
  BuildTools(Make<TRow>(Content()));
  UseChart(FirstChart());
}

void TGraphDlg::BuildTools(TRow* tools) {
  using workbench::AddButton;
  as_bar_chart_ = Make<TRadioButton>(tools, "Bar chart");
  as_line_chart_ = Make<TRadioButton>(tools, "Line chart");
  as_bar_chart_->SetChecked(true);
  for (TRadioButton* button : {as_bar_chart_, as_line_chart_}) {
    button->OnClick = [this, button](TObject*) {
      if (button->GetChecked() && !following_) ShowMode();
    };
  }
  tools->AddSpring();
  view_3d_ = AddToggle(tools, "cube", "3D View", 1, [this] { View3DClick(); });
  AddButton(tools, "", "exchange", "Exchange variables", [this] {
    const WaitCursor cursor;
    looks_.Keep(*chart_);
    if (!ExchangeVariables(*chart_)) return;
    ChangeMode(*chart_, Mode());
    looks_.GiveBackAll(*chart_);
    View3DClick();
  });
  AddButton(tools, "", "edit", "Edit chart", [this] { EditOptions(); });
  TButton* copy = AddButton(tools, "", "copy", "Copy to clipboard", {});
  copy->OnClick = [this, copy](TObject*) { workbench::PopUpBelow(*chart_->PopupMenu, *copy); };
  AddButton(tools, "", "open", "Open chart", [this] { OpenChart(); });
  AddButton(tools, "", "save", "Save chart", [this] { edits_.Save(*chart_); });
  AddButton(tools, "", "print", "Print chart", [this] { workbench::PreviewChart(GetWorkbench(), *chart_); });
  AddCloseButton(tools);
}

void TGraphDlg::UseChart(std::unique_ptr<TChart> chart) {
  delete chart_;
  chart_ = chart.release();  // the window frees what stands on it
  chart_->SetName("BarChart");
  chart_->SetAlign(alNone);
  chart_->SetStretch(1);
  chart_->SetParent(Content());
  chart_->PopupMenu = workbench::MakeChartCopyMenu(*chart_);
  chart_->OnLeftOut = [this](TObject*) { ShowLeftOut(); };
  ShowLeftOut();
  turner_ = new maps::MapTurner(*chart_);
  FollowChart();
}

void TGraphDlg::FollowChart() {
  const ScopedValue following(following_, true);
  if (!SeriesOf<chart::TCustomBarSeries>(*chart_).empty())
    as_bar_chart_->SetChecked(true);
  else if (!SeriesOf<chart::TLineSeries>(*chart_).empty())
    as_line_chart_->SetChecked(true);
  view_3d_->SetDown(chart_->GetView3D());
  turner_->SetRotateMode(view_3d_->GetDown());
}

void TGraphDlg::Execute(const RowChartData& data) {
  UseOwnLook();
  StatusLine().ShowStatusText("");
  edits_.Begin();
  const ScopeExit empty([this] { EmptyChart(*chart_); });
  looks_.Forget();
  FillChart(*chart_, data);
  workbench::NameCases(*chart_, data.origin);
  ShowMode();
  ShowModal();
}

ChartMode TGraphDlg::Mode() const { return as_line_chart_->GetChecked() ? ChartMode::Lines : ChartMode::Bars; }

void TGraphDlg::ShowMode() {
  looks_.Keep(*chart_);
  ChangeMode(*chart_, Mode());
  looks_.GiveBackOwnOfKind(*chart_);
  View3DClick();
}

void TGraphDlg::View3DClick() {
  ShowIn3D(*chart_, view_3d_->GetDown());
  turner_->SetRotateMode(view_3d_->GetDown());
}

void TGraphDlg::EditOptions() {
  TChartOptions options(*chart_, Mode());  // gives all bars the look of the first
  edits_.Edit(*chart_, [&] {
    if (options.ShowModal() != TChartOptions::kAdvancedEditing) return;
    // The axes follow each change at once, and so leave alone what is set after it.
    AxesFollower axes(*chart_);
    chart_->OnChanged = [&axes](TObject*) { axes.Follow(); };
    const ScopeExit done([this] { chart_->OnChanged = {}; });
    workbench::OpenChartEditor(*chart_, "Edit descriptive chart");
    axes.Follow();
  });
  FollowChart();
}

// A file that cannot be read leaves the chart as it is.
void TGraphDlg::OpenChart() {
  TOpenDialog dialog;
  dialog.Filter = "Quillbox chart|*.QBX";
  dialog.InitialDir = ExtractFileDir(GetWorkbench().GetStudy().Data().FileName());
  if (!edits_.MayLeave(*chart_) || !dialog.Execute()) return;
  auto opened = std::make_unique<TChart>(nullptr);
  chart::LoadChartFromFile(*opened, dialog.FileName);
  if (!ShowsRows(*opened) && own_look_.empty())
    own_look_ = StoredForm(*chart_, false);
  else if (ShowsRows(*opened))
    own_look_.clear();
  UseChart(std::move(opened));
  StatusLine().ShowStatusText("");
  edits_.Begin(dialog.FileName);
}

void TGraphDlg::ShowLeftOut() {
  int labels = 0;
  for (const chart::TChartSeries* series : chart_->SeriesList()) labels += chart_->MarksLeftOut(*series);
  std::string note;
  if (const int names = chart_->NamesLeftOut(); names > 0)
    note = Counted(names, "name") + " without room here. " +
           (chart_->PictureSize() == TSize{chart_->ClientWidth(), chart_->ClientHeight()}
                ? ""
                : "A saved picture is larger. ");
  if (labels > 0) note += Counted(labels, "label") + " without room. A larger window has more.";
  StatusLine().ShowState(note);
}

void TGraphDlg::UseOwnLook() {
  if (own_look_.empty()) return;
  TMemoryStream look(std::exchange(own_look_, {}));
  auto own = std::make_unique<TChart>(nullptr);
  chart::LoadChartFromStream(*own, look);
  UseChart(std::move(own));
}

}  // namespace quillbox::row_chart
