#include "app/frequency_page.h"

#include <cmath>

#include "app/dictionary_page.h"
#include "app/form_parts.h"
#include "app/main_form.h"
#include "app/options_page.h"
#include "app/result_grid.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

// Whole counts as such; weighted ones with two decimals.
std::string FrequencyText(double value) {
  return value == std::floor(value) ? FloatToStr(value) : FixedText(value, 2);
}

}  // namespace

FrequencyPage::FrequencyPage(TForm1& main) : MainPage(main) {
  auto* choices = Make<TRow>(this);
  show_ = AddChoice(choices, "S&how:", {"All", "Included", "Leftover"});
  show_->OnChange = [this](TObject*) { ShowChange(); };
  choices->AddSpace(12);
  sort_word_list_ =
      AddChoice(choices, "&Sort by:", {"Word", "Frequency", "Case occurrence", "Dictionary Order", "Word ending"});
  sort_word_list_->SetItemIndex(1);
  sort_word_list_->OnChange = [this](TObject*) { SortWordListChange(); };
  choices->AddSpring();
  main.AddTableButtons(choices, "Word frequencies", [this]() -> TAdvStringGrid& { return *grid_; });

  grid_ = MakeResultGrid(this, {"", "FREQUENCY", "% WORDS", "NB CASES", "% CASES"}, 1);
  grid_->AutoSizeColumns(true, 20);
  grid_->OnDblClickCell = [this](TObject*, int row, int) {
    if (row > 0) ShowInContext();
  };

  menu_ = new TPopupMenu(&main);
  menu_->Add("Key-Word-In-Context", [this](TObject*) { ShowInContext(); });
  menu_->AddLine();
  menu_->Add("To categorization dictionary...", [this](TObject*) { ToDictionary(); });
  menu_->Add("To exclusion list", [this](TObject*) { ToExclusion(); });
  menu_->Add("Remove from categorization", [this](TObject*) { RemoveClick(); });
  menu_->OnPopup = [this](TObject*) {
    for (int i = 0; i < menu_->Items().Count(); ++i) menu_->Items().Items(i)->Enabled = HasData(*grid_);
  };
  grid_->PopupMenu = menu_;
  show_->SetName("Show");
  sort_word_list_->SetName("SortWordList");
}

// ---- Options ----

void FrequencyPage::LoadOptions(const OptionsFile& file) {
  show_->SetItemIndex(file.ReadInteger("Word list", 0));
  sort_word_list_->SetItemIndex(file.ReadInteger("Word sort", 1));
  UpdateSortWordListItems();
}

void FrequencyPage::SaveOptions(OptionsFile& file) const {
  file.WriteInteger("Word list", show_->GetItemIndex());
  file.WriteInteger("Word sort", sort_word_list_->GetItemIndex());
}

void FrequencyPage::TakeOptions(EngineOptions& options) const {
  options.SortWordList = static_cast<WordOrder>(std::max(sort_word_list_->GetItemIndex(), 0));
}

// ---- Counts ----

void FrequencyPage::Shown() {
  if (HasData(*grid_) && decimals_ != main_.OptionControls().PctDecimals())
    FillWordGrid();
  else
    ShowState();
}

void FrequencyPage::CountStarts() { SetResultLook(*grid_, ResultLook::Counting); }

void FrequencyPage::CountsChanged() {
  SetResultLook(*grid_, ResultLook::Current);
  FillWordGrid();
}

void FrequencyPage::OptionsChanged() {
  if (HasData(*grid_)) SetResultLook(*grid_, ResultLook::Outdated);
}

bool FrequencyPage::Shows(const std::string& word) const {
  const int source = show_->GetItemIndex();
  return source == kAll || (main_.TextEngine.IncludedList.IndexOf(word) >= 0) == (source == kIncluded);
}

void FrequencyPage::FillWordGrid() {
  const Engine& engine = main_.TextEngine;
  const TS_StringList& words = engine.CountedWords;
  double total = 0;
  std::vector<int> shown;
  for (int i = 0; i < words.GetCount(); ++i) {
    total += words.GetValue(i, 1);
    if (Shows(words.Text(i))) shown.push_back(i);
  }

  decimals_ = main_.OptionControls().PctDecimals();
  grid_->BeginUpdate();
  ClearResultGrid(*grid_);
  grid_->SetRowCount(std::max(static_cast<int>(shown.size()), 1) + 1);
  int row = 0;
  for (const int i : shown) {
    const double frequency = words.GetValue(i, 1), cases = words.GetValue(i, 2);
    grid_->SetCellText(0, ++row, words.Text(i));
    grid_->SetCellText(1, row, FrequencyText(frequency));
    grid_->SetCellText(2, row, FixedText(total > 0 ? 100 * frequency / total : 0, decimals_) + "%");
    grid_->SetCellText(3, row, FloatToStr(cases));
    grid_->SetCellText(4, row, FixedText(100 * cases / std::max(engine.CasesProcessed, 1), decimals_) + "%");
  }
  grid_->AutoSizeColumns(true, 20);  // the sort mark stands beside the headings
  if (!shown.empty()) ChooseRow(*grid_, 1);
  grid_->EndUpdate();
  ShowState();
}

void FrequencyPage::ShowState() {
  const Engine& engine = main_.TextEngine;
  if (engine.CasesProcessed > 0 && engine.IncludedList.GetCount() == 0 && show_->GetItemIndex() == kIncluded) {
    main_.ShowStatusText(main_.NoKeywordText());
    return;
  }

  main_.ShowStatusText(Format("Shown: %d  Unique: %d  Time: %s",
                              {HasData(*grid_) ? grid_->GetRowCount() - 1 : 0, engine.CountedWords.GetCount(),
                               FormatDateTime("h:nn:ss", engine.EndTime - engine.StartTime)}));
}

// ---- Choices ----

void FrequencyPage::UpdateSortWordListItems() {
  const bool keywords = show_->GetItemIndex() == kIncluded;
  const int chosen = sort_word_list_->GetItemIndex();
  sort_word_list_->Items().Put(0, keywords ? "Keyword" : "Word");
  sort_word_list_->Items().Put(4, keywords ? "Keyword ending" : "Word ending");
  sort_word_list_->SetItemIndex(chosen);
}

void FrequencyPage::ShowChange() {
  UpdateSortWordListItems();
  FillWordGrid();
  main_.UpdateResultButtons();
}

void FrequencyPage::SortWordListChange() {
  const WaitCursor wait;
  main_.TextEngine.SortCountedWords(static_cast<WordOrder>(sort_word_list_->GetItemIndex()));
  FillWordGrid();
}

void FrequencyPage::ShowInContext() {
  if (!HasData(*grid_)) return;
  const std::string word = grid_->GetCellText(0, grid_->GetRow());
  const bool included = main_.TextEngine.IncludedList.IndexOf(word) >= 0;
  main_.ShowKeyword(word, included ? KwicSource::Included : KwicSource::Leftover);
}

void FrequencyPage::TakeOut(const std::vector<std::string>& words) {
  RemoveRowsOf(*grid_, words);
  ShowState();
  main_.UpdateResultButtons();
}

void FrequencyPage::ToDictionary() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (main_.AddToDictionary(words) && show_->GetItemIndex() == kLeftover) TakeOut(words);
}

void FrequencyPage::ToExclusion() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  main_.AddToExclusionList(words);
  TakeOut(words);
}

void FrequencyPage::RemoveClick() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (words.empty() || !main_.Dictionaries().RemoveWords(words)) return;
  if (show_->GetItemIndex() == kIncluded) TakeOut(words);
  main_.SetRecountNeeded();
}

}  // namespace quillbox
