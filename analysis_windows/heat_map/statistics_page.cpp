#include "analysis_windows/heat_map/statistics_page.h"

#include "controls/grid/update_lock.h"
#include "platform/base/numbers.h"
#include "workbench/result_grid.h"

namespace quillbox::heat_map {
namespace {

constexpr int kGroupsPage = 1;
constexpr const char* kTitles[] = {"Word by Word matrix", "Group by Group matrix", "Clustering statistics"};
constexpr int kCellMargins = 14;

TAdvStringGrid* AddGrid(TColumn* page, const std::string& name, int cols, int rows, int fixed) {
  TAdvStringGrid* grid = workbench::MakeResultGrid(page, {"", ""}, 0);
  grid->SetName(name);
  grid->SortSettings.Show = false;
  grid->SetColCount(cols);
  grid->SetRowCount(rows);
  grid->SetFixedCols(fixed);
  grid->SetFixedRows(fixed);
  return grid;
}

void SizeMatrixColumns(TAdvStringGrid& grid, const std::vector<std::string>& labels) {
  constexpr int kLeastWidth = 35;
  const UpdateLock lock(grid);
  const FontMetrics& metrics = grid.FixedFont.Metrics();
  const int figure = std::max(kLeastWidth, metrics.Width("0.00") + kCellMargins);
  int widest = figure;
  for (int i = 0; i < std::ssize(labels); ++i) {
    const int width = std::max(figure, metrics.Width(labels[i]) + kCellMargins);
    grid.SetColWidth(i + 1, width);
    widest = std::max(widest, width);
  }
  grid.SetColWidth(0, widest);
}

// It holds no text: 5,000 keywords would make 25 million cells.
TAdvStringGrid* AddSimilarityGrid(TColumn* page, const std::string& name, const ClusteredItems& items) {
  TAdvStringGrid* grid = AddGrid(page, name, items.Count() + 1, items.Count() + 1, 1);
  grid->OnGetDisplText = [&items](TObject*, int col, int row, std::string& text) {
    if (col > items.Count() || row > items.Count() || col + row == 0) return;
    text = col == 0 || row == 0 ? items.labels[col + row - 1]
                                : FixedText(items.similarities.Between(row - 1, col - 1), 2);
  };
  grid->OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    align = col == 0 ? taRightJustify : taCenter;
  };
  grid->OnGetCellColor = [](TObject*, int row, int col, TGridDrawState, TBrush& brush, TFont& font) {
    if (row != col || row == 0) return;
    brush.SetColor(clWhite);
    font.SetColor(clWhite);
  };
  SizeMatrixColumns(*grid, items.labels);
  return grid;
}

TAdvStringGrid* AddStatGrid(TColumn* page, const HeatMap& map) {
  using Kind = ClusteringStatistics::Kind;
  constexpr int kColumns = 4, kNodeWidth = 60;
  const ClusteringStatistics statistics(map);
  TAdvStringGrid* grid = AddGrid(page, "StatGrid", kColumns, static_cast<int>(statistics.lines.size()), 0);
  const UpdateLock lock(*grid);
  std::vector<Kind> kinds;
  for (const ClusteringStatistics::Line& line : statistics.lines) {
    const int row = static_cast<int>(kinds.size());
    for (int col = 0; col < kColumns; ++col) grid->SetCellText(col, row, line.cells[col]);
    if (line.kind == Kind::Title) grid->MergeCells(0, row, kColumns, 1);
    kinds.push_back(line.kind);
  }
  grid->OnGetAlignment = [kinds](TObject*, int row, int, TAlignment& align, TVAlignment&) {
    if (kinds[row] != Kind::Title) align = taCenter;
  };
  grid->OnGetCellColor =
      grid->OnGetCellPrintColor = [kinds](TObject*, int row, int, TGridDrawState, TBrush&, TFont& font) {
        if (kinds[row] != Kind::Merge) font.SetStyle(fsBold);
      };
  grid->AutoSizeColumns(true);
  grid->SetColWidth(0, kNodeWidth);
  return grid;
}

}  // namespace

StatisticsPage::StatisticsPage(TColumn* page, const HeatMap& map) {
  auto* tools = Make<TRow>(page);
  tools->AddSpring();
  AddTableButtons(tools, [this] {
    const int shown = notebook_->GetPageIndex();
    return TitledTable{kTitles[shown], *grids_[shown]};
  });
  AddCloseButton(tools, "Close heatmap dialog");

  notebook_ = AddNotebook(page);
  notebook_->SetName("OvcNotebook2");
  grids_ = {AddSimilarityGrid(AddPage(notebook_, "Keyword x Keyword"), "WordGrid", map.rows),
            AddSimilarityGrid(AddPage(notebook_, "Group x Group"), "GroupGrid", map.columns),
            AddStatGrid(AddPage(notebook_, "Clustering"), map)};
}

void StatisticsPage::ShowGroups(bool shown) {
  if (!shown && notebook_->GetPageIndex() == kGroupsPage) notebook_->SetPageIndex(0);
  notebook_->GetPage(kGroupsPage)->SetPageVisible(shown);
}

}  // namespace quillbox::heat_map
