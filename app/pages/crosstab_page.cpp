#include "app/pages/crosstab_page.h"

#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "workbench/form_parts.h"
#include "workbench/result_grid.h"

namespace quillbox {

using namespace workbench;

namespace {

int ColumnsOf(const SortedCrosstab& crosstab) {
  const CrosstabStatistics& statistics = crosstab.statistics;
  const int of_statistic = statistics.heading.empty() ? 0 : statistics.probability_heading.empty() ? 1 : 2;
  return 1 + static_cast<int>(crosstab.table.headings.size()) + of_statistic;
}

std::string HeadingOf(const SortedCrosstab& crosstab, int col) {
  const std::vector<std::string>& headings = crosstab.table.headings;
  const auto index = static_cast<size_t>(col - 1);
  if (index < headings.size()) return headings[index];
  return index == headings.size() ? crosstab.statistics.heading : crosstab.statistics.probability_heading;
}

std::string CellOf(const SortedCrosstab& crosstab, int row, int col, Display display, int decimals) {
  const int columns = crosstab.table.cells.ColCount();
  if (col == 0) return crosstab.keywords.Text(row);
  if (col <= columns) return crosstab.table.CellText(row, col - 1, display, decimals);
  const std::vector<std::string>& texts =
      col == columns + 1 ? crosstab.statistics.statistic_texts : crosstab.statistics.probability_texts;
  return static_cast<size_t>(row) < texts.size() ? texts[static_cast<size_t>(row)] : std::string();
}

}  // namespace

CrosstabPage::CrosstabPage(TComponent* owner, Workbench& workbench)
    : ResultPage(owner, workbench, "Crosstab"), count_(study_.LastCount()) {
  choices_.other_variables = study_.Data().OtherVariables();
  choices_.text_variables = study_.Data().TextVariables();
  LoadChoices(study_.Settings());
  BuildChoices();
  AddTableButtons(commands_);
  ShowChoices();

  AddGrid({"", ""}, 1);
  BuildAnalysisButtons();
  AddCommand("Key-Word-In-Context", [this] { ShowInContext(); });
  chart_rows_item_ = AddCommand("Chart selected rows", [this] { ChartRowClick(); });
  AddCommandLine();
  AddCommand("Add to exclusion list", [this] { ToExclusionList(); });
  AddCommand("Remove from categorization", [this] { workbench_.RemoveFromDictionary(ChosenTexts(*grid_)); });
}

// ---- Counts ----

void CrosstabPage::CountBegins() { SetResultLook(*grid_, ResultLook::Counting); }

// A new count begins without a statistic, the first one with that of the last session.
void CrosstabPage::CountEnded() {
  if (count_ != study_.LastCount() && count_->Exists() && !own_recount_) {
    choices_.statistic = 0;
    choices_.StatisticChanged();
  }
  ShowState();
}

void CrosstabPage::Shown() {
  if (!whole_ || count_ != study_.LastCount() || choices_.decimals != study_.GetOptions().PctDecimals)
    BuildCrosstab();
  else
    ShowState();
}

void CrosstabPage::CountArrived() {
  if (count_ != study_.LastCount()) BuildCrosstab();
}

void CrosstabPage::Remake() {
  if (study_.CountIsOutdated()) {
    own_recount_ = true;
    const ScopeExit reset([this] { own_recount_ = false; });
    try {
      workbench_.Recount();
    } catch (...) {
      BuildCrosstab();  // the choices above the table are new ones
      throw;
    }
  }
  BuildCrosstab();
}

// ---- The table ----

void CrosstabPage::BuildCrosstab() {
  if (workbench_.PassRuns()) return;
  count_ = study_.LastCount();
  choices_.keyword_count = count_->IncludedWords().GetCount();
  choices_.decimals = study_.GetOptions().PctDecimals;
  ShowChoices();

  // However it ends, the grid shows no table of other choices than those above it.
  crosstab_.reset();
  whole_ = false;
  study::Origin origin = count_->GetOrigin();
  // Agreement takes what a coder has not seen for his "no code".
  origin.compares_texts = choices_.Options().with == CrossWith::TextVariables;
  const ScopeExit show([&] {
    FillGrid();
    TableMade(origin);
  });
  if (choices_.keyword_count == 0 || count_->Options().CrossInfo) return;
  SetResultLook(*grid_, ResultLook::Counting);
  const PassEnd end =
      workbench_.RunPass([&](TProgress& progress) { crosstab_ = study_.Crosstab(*count_, choices_, progress); });
  whole_ = end == PassEnd::Finished;
  if (!whole_) origin.stopped = "Stopped before all rows were computed";
}

void CrosstabPage::FillGrid() {
  if (!crosstab_) {
    SetHeadings(*grid_, {"", ""});
    return ShowItems(*grid_, 0, {});
  }
  ShowItems(*grid_, crosstab_->keywords.GetCount(),
            [crosstab = crosstab_, display = choices_.DisplayKind(), decimals = choices_.decimals](
                int row, int col) { return CellOf(*crosstab, row, col, display, decimals); });
  ShowHeadings(*grid_, ColumnsOf(*crosstab_),
               [crosstab = crosstab_](int col) { return HeadingOf(*crosstab, col); });
  FitColumns(*grid_);
}

std::string CrosstabPage::Choices() const {
  const auto chosen = [](const std::vector<std::string>& items, int index) {
    return items[static_cast<size_t>(index)];
  };
  const std::string whole = WholeOf(choices_.DisplayKind());
  return Format(
      "\r\n%s with %s, %s%s%s",
      {chosen(choices_.TabulateItems(), choices_.tabulate), WithText(),
       chosen(choices_.DisplayItems(), choices_.display), whole.empty() ? "" : " (" + whole + ")",
       choices_.Options().relative ? ", " + chosen(choices_.StatisticItems(), choices_.statistic) + " (Relative)"
                                   : ""});
}

std::string CrosstabPage::StateText() const {
  if (count_->IncludedWords().Empty()) return count_->NoKeywordText();
  if (!crosstab_) return {};
  const CrosstabOptions options = choices_.Options();
  const std::string statistic = choices_.StatisticItems()[static_cast<size_t>(choices_.statistic)];
  if (crosstab_->lacks_numbers)
    return Format(
        "%s needs numbers, but the values of %s are texts. Use codes that are numbers, with labels, or choose "
        "Student's F",
        {statistic, WithText()});
  const std::vector<std::string>& missing = crosstab_->table.groups_without_words;
  const std::string whole = WholeOf(choices_.DisplayKind());
  const bool tests_rates =
      options.statistic == Statistic::ChiSquare || options.statistic == Statistic::LikelihoodRatio;
  return (whole.empty() ? "" : whole + ".  ") +
         (tests_rates && choices_.DisplayKind() == Display::CategoryPercent
              ? statistic + " tests rates; Student's F tests these shares.  "
              : "") +
         Counted(crosstab_->keywords.GetCount(), "keyword") + ", " +
         Counted(crosstab_->table.cells.ColCount(), "column") +
         (missing.empty() ? "" : ".  0 in all rows, so without a column: " + SomeOf(missing, 5));
}

// ---- What can be done with keywords ----

void CrosstabPage::ShowInContext() {
  workbench_.ShowKeyword(grid_->GetCellText(0, grid_->GetRow()), KwicSource::Included);
}

void CrosstabPage::ToExclusionList() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (!workbench_.AddToExclusionList(words)) return;
  RemoveRowsOf(*grid_, words);
  ShowState();
}

}  // namespace quillbox
