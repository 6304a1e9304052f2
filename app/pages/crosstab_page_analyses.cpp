// The four analyses that start from the crosstab.
#include <set>

#include "analysis_windows/correspondence/correspondence_window.h"
#include "analysis_windows/discriminant/discriminant_window.h"
#include "analysis_windows/heat_map/heat_map_window.h"
#include "analysis_windows/row_chart/row_chart_window.h"
#include "app/pages/crosstab_page.h"
#include "platform/base/scope_guards.h"
#include "workbench/result_grid.h"
#include "workbench/settings.h"

namespace quillbox {

void CrosstabPage::BuildAnalysisButtons() {
  auto* row = Make<TRow>(this);
  const auto add = [this, row](const char* name, const char* caption, const char* glyph, const char* hint,
                               void (CrosstabPage::*click)()) {
    TButton* button = workbench::AddButton(row, caption, glyph, hint, [this, click] { (this->*click)(); });
    button->SetName(name);
    button->SetEnabled(false);
    return button;
  };
  chart_row_ = add("ChartRow", "&Chart...", "chart", "Chart selected rows", &CrosstabPage::ChartRowClick);
  heat_btn_ = add("HeatBtn", "&Heatmap...", "heatmap", "Clustering and heatmap", &CrosstabPage::HeatBtnClick);
  pco_chart_ = add("PCOChart", "C&orrespondence...", "scatter", "Correspondence plot, of fewer than 5000 keywords",
                   &CrosstabPage::PCOChartClick);
  discriminant_btn_ = add("DiscriminantBtn", "C&lassification...", "classify",
                          "Classification analysis, of up to 199 keywords", &CrosstabPage::DiscriminantBtnClick);
  discriminant_btn_->SetVisible(workbench::FeatureIsOn("Discriminant", true));
}

void CrosstabPage::ShowState() {
  ResultPage::ShowState();
  const bool has_table = crosstab_ && HasTable();
  chart_row_->SetEnabled(has_table && choices_.CanChart());
  chart_rows_item_->Visible = chart_row_->GetEnabled();
  heat_btn_->SetEnabled(has_table && choices_.CanChart());
  pco_chart_->SetEnabled(has_table && choices_.CanPlotCorrespondence(crosstab_->table.cells.ColCount()));
  discriminant_btn_->SetEnabled(has_table && choices_.CanClassify());
}

// A window could not say that its table was stopped or is out of date, so such a one is made again.
bool CrosstabPage::PrepareFor(const TButton& analysis) {
  if (workbench_.PassRuns()) return false;
  {
    const ScopedValue own(own_recount_, true);
    if (!workbench_.RecountIfNeeded()) return false;
  }
  if (!whole_ || count_ != study_.LastCount() || IsOutdated()) BuildCrosstab();
  return whole_ && analysis.GetEnabled();
}

CrosstabInput CrosstabPage::AnalysisInput() const {
  return {count_, crosstab_->keywords, crosstab_->table, choices_.Options(), WithText()};
}

void CrosstabPage::HeatBtnClick() {
  if (!PrepareFor(*heat_btn_)) return;
  heat_map::ShowHeatMap(workbench_, AnalysisInput());
  ShowState();
}

void CrosstabPage::PCOChartClick() {
  if (PrepareFor(*pco_chart_)) correspondence::ShowCorrespondence(workbench_, AnalysisInput());
}

void CrosstabPage::DiscriminantBtnClick() {
  if (PrepareFor(*discriminant_btn_)) TDiscriminantDlg(workbench_, AnalysisInput()).ShowModal();
}

void CrosstabPage::ChartRowClick() {
  // By their keywords, since the table may be made again.
  std::set<std::string> selected;
  for (int row = 1; row < grid_->GetRowCount(); ++row)
    if (grid_->IsRowSelected(row)) selected.insert(grid_->GetCellText(0, row));
  if (!PrepareFor(*chart_row_)) return;
  for (int row = 1; row < grid_->GetRowCount(); ++row)
    grid_->SetRowSelected(row, selected.contains(grid_->GetCellText(0, row)));

  // A statistic and its probability are left out; a coefficient of agreement is charted like a group.
  const int columns = grid_->GetColCount() - 1 - (crosstab_->statistics.probability_heading.empty() ? 0 : 2);
  row_chart::RowChartData data =
      row_chart::ReadSelectedRows(*grid_, columns,
                                  {crosstab_->table.tabulate, choices_.DisplayItems()[choices_.display], WithText(),
                                   choices_.DisplayKind() != Display::Count});
  // As they are, and not as the cells round them.
  const CrosstabTable& table = crosstab_->table;
  for (int row = 1, next = 0; row < grid_->GetRowCount(); ++row) {
    if (!grid_->IsRowSelected(row)) continue;
    std::vector<double>& values = data.rows[static_cast<size_t>(next++)].values;
    for (int col = 0; col < table.cells.ColCount(); ++col)
      values[static_cast<size_t>(col)] =
          table.Figure(workbench::ItemOfRow(*grid_, row), col, choices_.DisplayKind());
  }
  if (!graph_dlg_) graph_dlg_ = std::make_shared<row_chart::TGraphDlg>(workbench_);
  data.origin = GetOrigin();
  graph_dlg_->Execute(data);
}

}  // namespace quillbox
