#include "app/pages/phrase_page.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "workbench/form_parts.h"
#include "workbench/result_grid.h"

namespace quillbox {

using namespace workbench;
using study::Options;

namespace {

constexpr const char* kSortKey = "Phrase sort";
constexpr int kMostWords = 100;
enum PhraseColumn { kPhraseColumn, kFrequencyColumn, kCasesColumn, kCasesPercentColumn, kLengthColumn };
// What the items of "Sort by:" compare, the largest first; the phrases come in the order of their text.
constexpr int Phrase::*kSortValues[] = {nullptr, &Phrase::Frequency, &Phrase::CaseCount, &Phrase::Length};

// As dictionaries write it: NEW_YORK.
std::string Joined(std::string phrase) {
  std::replace(phrase.begin(), phrase.end(), ' ', '_');
  return phrase;
}

std::string CellOf(const Phrase& phrase, int col, int cases, int decimals) {
  switch (col) {
    case kPhraseColumn: return phrase.Text;
    case kFrequencyColumn: return IntToStr(phrase.Frequency);
    case kCasesColumn: return IntToStr(phrase.CaseCount);
    case kCasesPercentColumn: return FixedText(100.0 * phrase.CaseCount / std::max(cases, 1), decimals) + "%";
    default: return IntToStr(phrase.Length);
  }
}

}  // namespace

PhrasePage::PhrasePage(TComponent* owner, Workbench& workbench)
    : ResultPage(owner, workbench, "Phrases"), options_(study_) {
  auto* search = Make<TRow>(this);
  options_.Tie(MakeLabelled<TSpinEdit>(search, "Min words:", 2, kMostWords), &Options::MinWords);
  max_words_ = options_.Tie(MakeLabelled<TSpinEdit>(search, "Max words:", 2, kMostWords), &Options::MaxWords);
  options_.Tie(MakeLabelled<TSpinEdit>(search, "Min frequency:", 2, 9999), &Options::MinFreqPhrase)
      ->SetName("MinFreqPhrase");
  AddButton(search, "  &Go", "find", "Search text for phrases", [this] { Remake(); });
  search->AddSpring();
  list_ = AddButton(search, "List", "", "Add to / remove from a list", [this] {
    menu_->Popup(list_->ClientToScreen({0, list_->GetHeight()}));
  });
  AddTableButtons(search);

  sort_phrase_by_ =
      AddChoice(Make<TRow>(this), "&Sort by:", {"Phrases", "Frequency", "Case occurrence", "Phrase length"});
  sort_phrase_by_->SetName("SortPhraseBy");
  sort_phrase_by_->SetItemIndex(
      std::clamp(study_.Settings().ReadInteger(kSortKey, 1), 0, sort_phrase_by_->Items().GetCount() - 1));
  WhenChosen(sort_phrase_by_, [this] { FillGrid(); });

  AddGrid({"", "FREQUENCY", "NB CASES", "% CASES", "LENGTH"}, 1);
  FitColumns(*grid_);
  grid_->OnGetFormat = [](TObject*, int col, TSortStyle& style, std::string&, std::string& suffix) {
    style = col == kPhraseColumn ? ssText : ssNumber;
    if (col == kCasesPercentColumn) suffix = "%";
  };
  AddCommand("Key-Word-In-Context", [this] { ShowInContext(); });
  AddCommandLine();
  AddCommand("To categorization dictionary...", [this] { HandOver(&Workbench::AddToDictionary); });
  AddCommand("To exclusion list", [this] { HandOver(&Workbench::AddToExclusionList); });
  AddCommand("Drag && drop editor...", [this] { workbench_.OpenDragEditor(found_); });
  OptionsChanged();
}

// ---- Options ----

void PhrasePage::OptionsChanged() {
  const Options& now = study_.GetOptions();
  // Equal limits would mean none.
  if (const int least = std::min(now.MinWords, kMostWords - 1); max_words_->GetMinValue() != least)
    max_words_->SetRange(least, kMostWords);
  if (now.MinWords != shown_with_.MinWords || now.MinFreqPhrase != shown_with_.MinFreqPhrase ||
      now.PctDecimals != shown_with_.PctDecimals)
    FillGrid();
  else
    ShowState();
}

void PhrasePage::SavingOptions(study::OptionsFile& file) {
  file.WriteInteger(kSortKey, sort_phrase_by_->GetItemIndex());
}

bool PhrasePage::IsOutdated() const {
  const Options& now = study_.GetOptions();
  return ResultPage::IsOutdated() || now.MaxWords != searched_with_.MaxWords ||
         now.MinWords < searched_with_.MinWords || now.MinFreqPhrase < searched_with_.MinFreqPhrase;
}

// ---- The table ----

void PhrasePage::Remake() {
  if (workbench_.PassRuns()) return;
  study_.RefreshWordFiles();
  const Options options = study_.GetOptions();
  study::Phrases phrases;
  workbench_.RunPass([&](TProgress& progress) { phrases = study_.FindPhrases(progress); });
  found_ = std::make_shared<PhraseList>(std::move(phrases.list));
  searched_with_ = options;
  handed_over_.clear();
  FillGrid();
  TableMade(std::move(phrases.origin));
}

void PhrasePage::FillGrid() {
  shown_with_ = study_.GetOptions();
  if (!found_) return ShowState();
  const WaitCursor wait;
  std::vector<const Phrase*> rows;
  for (const Phrase& phrase : found_->Phrases)
    if (phrase.Frequency >= shown_with_.MinFreqPhrase && phrase.Length >= shown_with_.MinWords &&
        !handed_over_.contains(phrase.Text))
      rows.push_back(&phrase);
  if (const auto value = kSortValues[std::max(sort_phrase_by_->GetItemIndex(), 0)])
    std::stable_sort(rows.begin(), rows.end(),
                     [value](const Phrase* a, const Phrase* b) { return a->*value > b->*value; });

  const int count = static_cast<int>(rows.size());
  ShowItems(*grid_, count,
            [found = found_, rows = std::move(rows), decimals = shown_with_.PctDecimals](int item, int col) {
              return CellOf(*rows[static_cast<size_t>(item)], col, found->CasesRead, decimals);
            });
  FitColumns(*grid_);
  ShowState();
}

std::string PhrasePage::StateText() const {
  if (!found_) return "Press Go to see which words often stand together.";
  return IntToStr(HasTable() ? grid_->GetRowCount() - 1 : 0) + " phrases";
}

void PhrasePage::ShowState() {
  list_->SetEnabled(HasTable());
  ResultPage::ShowState();
}

// ---- What can be done with phrases ----

void PhrasePage::HandOver(bool (Workbench::*to_list)(const std::vector<std::string>&)) {
  const std::vector<std::string> phrases = ChosenTexts(*grid_);
  std::vector<std::string> entries;
  for (const std::string& phrase : phrases) entries.push_back(Joined(phrase));
  if (!(workbench_.*to_list)(entries)) return;
  handed_over_.insert(phrases.begin(), phrases.end());
  RemoveRowsOf(*grid_, phrases);
  ShowState();
}

void PhrasePage::ShowInContext() {
  workbench_.ShowKeyword(Joined(grid_->GetCellText(kPhraseColumn, grid_->GetRow())), KwicSource::UserDefined);
}

}  // namespace quillbox
