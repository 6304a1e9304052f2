#include "analysis_windows/dendrogram/statistics_page.h"

#include "platform/base/scope_guards.h"
#include "workbench/result_grid.h"
#include "workbench/table_files.h"

namespace quillbox::dendrogram {

namespace {

constexpr const char* kTitle = "Cluster Analysis Statistics";

}  // namespace

StatisticsPage::StatisticsPage(TAnalysisForm& form, TColumn* page, Clusters& clusters)
    : ResultPage(form, page, clusters) {
  matrix_choice_ = Make<TRow>(tools_);
  matrix_type_ =
      Named("MatrixType", workbench::AddChoice(matrix_choice_, "Matrix:", {"Cooccurrence", "Similarity", "Both"}));
  matrix_type_->SetItemIndex(static_cast<int>(clustering::MatrixType::Both));
  matrix_type_->OnChange = [this](TObject*) {
    Clear();
    Fill();
  };
  tools_->AddSpring();
  AddTool("SaveStatistics", "save", "Save statistics to disk", [this] { Save(); });
  AddTool("PrintStatistics", "print", "Print statistics", [this] { Print(); });
  AddGrid();
}

void StatisticsPage::AddGrid() {
  grid_ = Named("CGrid", Make<TAdvStringGrid>(body_));
  grid_->SetStretch(1);
  grid_->EnableHTML = false;
  grid_->SetFixedCols(0);
  grid_->SetFixedRows(1);
  grid_->TextOffset = {5, 2};
  grid_->SetOptions(goVertLine | goHorzLine | goFixedVertLine | goFixedHorzLine | goRangeSelect | goColSizing |
                    goThumbTracking | goDrawFocusSelected | goEditing);
  workbench::AllowCopyingOnly(*grid_);
  grid_->OnSetEditText = [this](TObject*, int col, int row, const std::string& text) {
    if (table_ && text == table_->Cell(col, row))  // as after Escape
      edited_.erase({col, row});
    else
      edited_.insert({col, row});
  };
  grid_->OnGetDisplText = [this](TObject*, int col, int row, std::string& text) {
    if (table_ && !edited_.contains({col, row})) text = table_->Cell(col, row);
  };
  grid_->OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    align = col == 0 ? taLeftJustify : taCenter;
  };
  grid_->OnGetCellColor =
      grid_->OnGetCellPrintColor = [this](TObject*, int row, int col, TGridDrawState, TBrush&, TFont& font) {
        if (table_ && table_->IsHeading(col, row)) font.SetStyle(fsBold);
      };
}

void StatisticsPage::Clear() {
  if (!table_) return;
  grid_->BeginUpdate();
  MergeTitles(false);
  for (const std::pair<int, int>& cell : edited_) grid_->SetCellText(cell.first, cell.second, "");
  edited_.clear();
  table_.reset();
  grid_->GotoCell(0, 1);
  grid_->EndUpdate();
}

void StatisticsPage::Fill() {
  matrix_choice_->SetVisible(!Result().items.of_cases);
  if (table_) return;
  const WaitCursor cursor;
  table_.emplace(Result(), static_cast<clustering::MatrixType>(matrix_type_->GetItemIndex()));
  grid_->BeginUpdate();
  grid_->SetColCount(table_->ColCount());
  grid_->SetRowCount(table_->RowCount());
  MergeTitles(true);
  SizeColumns();
  grid_->EndUpdate();
}

void StatisticsPage::MergeTitles(bool merged) {
  for (const int row : table_->TitleRows()) {
    if (merged)
      grid_->MergeCells(0, row, table_->ColCount(), 1);
    else
      grid_->SplitCells(0, row);
  }
}

void StatisticsPage::Save() {
  workbench::SaveTableToDisk(form_.GetWorkbench(), kTitle, form_.GetOrigin(), *grid_, &form_.StatusLine());
}

// The keywords and the titles of their columns stand on every sheet.
void StatisticsPage::Print() {
  const ScopeExit restore([this] { grid_->SetFixedCols(0); });
  grid_->SetFixedCols(1);
  grid_->OnPrintHeadings = [this](TObject*, int row, int& first, int& last) {
    first = table_->ColumnTitlesOf(row);
    last = first < row ? first : first - 1;
  };
  workbench::PrintTheGrid(form_.GetWorkbench(), kTitle, form_.GetOrigin(), *grid_, &form_.StatusLine());
}

// By the labels alone: fitting the columns to their cells would read them all.
void StatisticsPage::SizeColumns() {
  constexpr int kFirstWidth = 130, kLeastWidth = 64, kMostWidth = 260, kRoomAroundText = 18;
  constexpr int kLastGroupColumn = 2;  // up to here the list of merges may hold any label
  std::vector<int> widths;
  for (const std::string& label : Result().items.labels)
    widths.push_back(std::clamp(grid_->Font().Metrics().Width(label) + kRoomAroundText, kLeastWidth, kMostWidth));
  const int widest = *std::max_element(widths.begin(), widths.end());
  widths.resize(table_->ColCount(), kLeastWidth);
  grid_->SetColWidth(0, std::max(kFirstWidth, widest));
  for (int col = 1; col < table_->ColCount(); ++col)
    grid_->SetColWidth(col, col <= kLastGroupColumn ? widest : widths[col - 1]);
}

}  // namespace quillbox::dendrogram
