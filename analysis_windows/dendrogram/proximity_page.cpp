#include "analysis_windows/dendrogram/proximity_page.h"

#include <numeric>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "workbench/result_grid.h"
#include "workbench/table_files.h"

namespace quillbox::dendrogram {

namespace {

enum Column { kKeyword, kTogether, kDoNot, kIsAbsent, kSimilarity, kBar };
constexpr int kTablePage = 1;
constexpr char kBullet = '\225';
constexpr int kBulletsOfOne = 50;

}  // namespace

ProximityPage::ProximityPage(TAnalysisForm& form, TColumn* page, Clusters& clusters)
    : ResultPage(form, page, clusters) {
  word_list_ = Named("TheWordList", workbench::MakeLabelled<TComboBox>(tools_, "Keyword:"));
  word_list_->SetDropDownCount(40);
  word_list_->SetWidthInChars(32);
  word_list_->OnChange = [this](TObject*) { ShowChosen(); };
  tools_->AddSpring();
  TButton* save = AddTool("SaveBtn", "save", "Save co-occurrence table", [this] {
    workbench::SaveTableToDisk(form_.GetWorkbench(), Title(), form_.GetOrigin(), *grid_, &form_.StatusLine());
  });
  TButton* print = AddTool("PrintBtn", "print", "Print co-occurrence table", [this] {
    workbench::PrintTheGrid(form_.GetWorkbench(), Title() + "\r\n", form_.GetOrigin(), *grid_, &form_.StatusLine());
  });

  TOvcNotebook* views = Named("Notebook2", AddNotebook(body_));
  plot_ = Make<TProximityPlot>(AddPage(views, "Proximity Plot"));
  plot_->SetStretch(1);
  plot_->OnChoose = [this](TObject*, int entry) { ChooseNeighbour(entry - 1); };
  AddGrid(AddPage(views, "Table"));
  views->OnPageChanged = [save, print](TObject*, int view) {
    save->SetVisible(view == kTablePage);
    print->SetVisible(view == kTablePage);
  };
  views->OnPageChanged(views, 0);
}

void ProximityPage::AddGrid(TColumn* page) {
  grid_ = Named("CoocGrid",
                workbench::MakeResultGrid(page, {"KEYWORD", "CO-OCCURS", "DO NOT", "IS ABSENT", "", ""}, 0));
  grid_->SortSettings.Show = false;
  grid_->OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    align = col == kBar ? taLeftJustify : taCenter;
  };
  grid_->OnGetCellColor = [](TObject*, int, int col, TGridDrawState, TBrush&, TFont& font) {
    if (col != kBar) return;
    font.SetName("Ms Sans Serif");
    font.SetStyle(fsBold);
  };
  grid_->OnGetCellPrintColor = [](TObject*, int row, int, TGridDrawState, TBrush& brush, TFont& font) {
    if (row > 0) return;
    brush.SetColor(clGray);
    font.SetColor(clWhite);
    font.SetStyle(fsBold);
  };
  grid_->OnDblClickCell = [this](TObject*, int row, int col) {
    if (col == kKeyword) ChooseNeighbour(row - 1);
  };
}

void ProximityPage::Clear() {
  word_list_->Items().Clear();
  listed_items_.clear();
  neighbours_.clear();
  plot_->SetEntries({});
  workbench::ClearResultGrid(*grid_);
}

void ProximityPage::Fill() {
  if (!listed_items_.empty()) return;
  FillWordList();
  ShowChosen();
}

void ProximityPage::FillWordList() {
  const std::vector<std::string>& labels = Result().items.labels;
  listed_items_.resize(labels.size());
  std::iota(listed_items_.begin(), listed_items_.end(), 0);
  std::stable_sort(listed_items_.begin(), listed_items_.end(),
                   [&](int a, int b) { return AnsiCompareText(labels[a], labels[b]) < 0; });
  TStringList& lines = word_list_->Items();
  lines.BeginUpdate();
  for (const int item : listed_items_) lines.Add(labels[item]);
  lines.EndUpdate();
  word_list_->SetItemIndex(std::max(0, lines.IndexOf(chosen_label_)));
}

void ProximityPage::ChooseNeighbour(int index) {
  if (index < 0 || index >= static_cast<int>(neighbours_.size())) return;
  const auto line = std::find(listed_items_.begin(), listed_items_.end(), neighbours_[index].item);
  word_list_->SetItemIndex(static_cast<int>(line - listed_items_.begin()));
  ShowChosen();
}

void ProximityPage::ShowChosen() {
  const WaitCursor cursor;
  const clustering::Similarities& items = Result().items;
  const int chosen = listed_items_.at(word_list_->GetItemIndex());
  chosen_label_ = items.labels[chosen];
  neighbours_ = NeighboursOf(items, chosen);
  std::vector<TProximityPlot::Entry> entries{{chosen_label_, 1}};
  for (const clustering::Neighbour& neighbour : neighbours_)
    entries.push_back({items.labels[neighbour.item], neighbour.similarity});
  plot_->SetEntries(std::move(entries));
  FillGrid();
}

void ProximityPage::FillGrid() {
  constexpr int kRoomAroundTexts = 12, kMoreForSimilarity = 15;
  const clustering::Similarities& items = Result().items;
  grid_->BeginUpdate();
  const ScopeExit end([this] { grid_->EndUpdate(); });
  workbench::ClearResultGrid(*grid_);
  grid_->ShowAllColumns();
  grid_->SetRowCount(std::max(2, static_cast<int>(neighbours_.size()) + 1));
  grid_->SetCellText(kSimilarity, 0, CoefficientShortName(items.options));
  int row = 0;
  for (const clustering::Neighbour& neighbour : neighbours_) {
    grid_->SetCellText(kKeyword, ++row, items.labels[neighbour.item]);
    grid_->SetCellText(kTogether, row, FloatToStr(neighbour.together));
    grid_->SetCellText(kDoNot, row, FloatToStr(neighbour.without_chosen));
    grid_->SetCellText(kIsAbsent, row, FloatToStr(neighbour.chosen_without));
    grid_->SetCellText(kSimilarity, row, FixedText(neighbour.similarity, 3));
    const double length = std::max(neighbour.similarity, 0.0);  // weights below 0 can set cases against each other
    grid_->SetCellText(kBar, row, std::string(Round(length * kBulletsOfOne), kBullet));
  }
  grid_->AutoSizeColumns(true, kRoomAroundTexts);
  grid_->SetColWidth(kSimilarity, grid_->GetColWidth(kSimilarity) + kMoreForSimilarity);
  if (items.options.coefficient == clustering::CoefficientType::Cosine) grid_->HideColumns(kTogether, kIsAbsent);
}

}  // namespace quillbox::dendrogram
