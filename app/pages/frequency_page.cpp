#include "app/pages/frequency_page.h"

#include <algorithm>
#include <cmath>

#include "engine/frequencies.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "workbench/form_parts.h"
#include "workbench/result_grid.h"

namespace quillbox {

using namespace workbench;

namespace {

constexpr const char* kSourceKey = "Word list";
enum FrequencyColumn { kWord, kFrequency, kWordPercent, kCases, kCasePercent };

}  // namespace

FrequencyPage::FrequencyPage(TComponent* owner, Workbench& workbench)
    : ResultPage(owner, workbench, "Word frequencies"), count_(study_.LastCount()), options_(study_) {
  auto* choices = Make<TRow>(this);
  show_ = AddChoice(choices, "S&how:", {"All", "Included", "Leftover"});
  show_->SetName("Show");
  show_->SetItemIndex(std::clamp<int>(study_.Settings().ReadInteger(kSourceKey, kAll), kAll, kLeftover));
  WhenChosen(show_, [this] {
    UpdateSortWordListItems();
    FillWordGrid();
  });
  choices->AddSpace(12);
  sort_word_list_ =
      AddChoice(choices, "&Sort by:", {"Word", "Frequency", "Case occurrence", "Dictionary Order", "Word ending"});
  sort_word_list_->SetName("SortWordList");
  options_.Tie(sort_word_list_, &EngineOptions::SortWordList, [this] { FillWordGrid(); });
  UpdateSortWordListItems();
  choices->AddSpring();
  AddTableButtons(choices);

  AddGrid({"", "FREQUENCY", "% WORDS", "NB CASES", "% CASES"}, 1);
  FitColumns(*grid_);
  AddCommand("Key-Word-In-Context", [this] { ShowInContext(); });
  AddCommandLine();
  AddCommand("To categorization dictionary...", [this] { ToDictionary(); });
  AddCommand("To exclusion list", [this] { ToExclusion(); });
  AddCommand("Remove from categorization", [this] { RemoveClick(); });
}

// ---- What the study tells ----

void FrequencyPage::OptionsChanged() {
  if (HasTable() && decimals_ != study_.GetOptions().PctDecimals)
    FillWordGrid();
  else
    ShowState();
}

void FrequencyPage::CountBegins() { SetResultLook(*grid_, ResultLook::Counting); }

void FrequencyPage::CountEnded() {
  if (count_ == study_.LastCount()) return ShowState();
  FillKeepingRow([this] {
    count_ = study_.LastCount();
    FillWordGrid();
  });
}

void FrequencyPage::SavingOptions(study::OptionsFile& file) {
  file.WriteInteger(kSourceKey, show_->GetItemIndex());
}

// ---- The table ----

bool FrequencyPage::Shows(const std::string& word) const {
  const int source = show_->GetItemIndex();
  return source == kAll || count_->IsKeyword(word) == (source == kIncluded);
}

void FrequencyPage::FillWordGrid() {
  const WaitCursor wait;
  const auto words = std::make_shared<TS_StringList>();
  words->Assign(count_->CountedWords());
  double total = 0;  // negative weights must not cancel the others: a word would have more than 100%
  for (int i = 0; i < words->GetCount(); ++i) total += std::abs(words->GetValue(i, kWordFrequency));
  words->RemoveIf([&](int i) { return !Shows(words->Text(i)); });
  SortWords(*words, study_.GetOptions().SortWordList, count_->WordCategoryList());

  decimals_ = study_.GetOptions().PctDecimals;
  const int cases = std::max(count_->CasesProcessed(), 1);
  ShowItems(*grid_, words->GetCount(), [words, total, cases, decimals = decimals_](int item, int col) {
    const WordCountRec& word = words->Record(item);
    switch (col) {
      case kWord: return words->Text(item);
      case kFrequency: return FrequencyText(word.Frequency);
      case kWordPercent: return FixedText(total > 0 ? 100 * word.Frequency / total : 0, decimals) + "%";
      case kCases: return FloatToStr(word.CaseCount);
      default: return FixedText(100 * word.CaseCount / cases, decimals) + "%";
    }
  });
  FitColumns(*grid_);
  TableMade(count_->GetOrigin());
}

std::string FrequencyPage::StateText() const {
  if (count_->CountedWords().Empty() || (show_->GetItemIndex() == kIncluded && count_->IncludedWords().Empty()))
    return count_->NoKeywordText();
  return Format("Shown: %d  Unique: %d  Time: %s",
                {HasTable() ? grid_->GetRowCount() - 1 : 0, count_->CountedWords().GetCount(),
                 FormatDateTime("h:nn:ss", count_->Duration())});
}

void FrequencyPage::UpdateSortWordListItems() {
  const bool keywords = show_->GetItemIndex() == kIncluded;
  const int chosen = sort_word_list_->GetItemIndex();
  sort_word_list_->Items().Put(static_cast<int>(WordOrder::Word), keywords ? "Keyword" : "Word");
  sort_word_list_->Items().Put(static_cast<int>(WordOrder::WordEnding),
                               keywords ? "Keyword ending" : "Word ending");
  sort_word_list_->SetItemIndex(chosen);
}

// ---- What can be done with words ----

void FrequencyPage::ShowInContext() {
  const std::string word = grid_->GetCellText(kWord, grid_->GetRow());
  workbench_.ShowKeyword(word, count_->IsKeyword(word) ? KwicSource::Included : KwicSource::Leftover);
}

void FrequencyPage::TakeOut(const std::vector<std::string>& words) {
  RemoveRowsOf(*grid_, words);
  ShowState();
}

void FrequencyPage::ToDictionary() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (workbench_.AddToDictionary(words) && show_->GetItemIndex() == kLeftover) TakeOut(words);
}

void FrequencyPage::ToExclusion() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (workbench_.AddToExclusionList(words)) TakeOut(words);
}

void FrequencyPage::RemoveClick() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (workbench_.RemoveFromDictionary(words) && show_->GetItemIndex() == kIncluded) TakeOut(words);
}

}  // namespace quillbox
