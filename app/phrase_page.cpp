#include "app/phrase_page.h"

#include <algorithm>

#include "app/dictionary_page.h"
#include "app/form_parts.h"
#include "app/main_form.h"
#include "app/options_page.h"
#include "app/result_grid.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

// As dictionaries write it: NEW_YORK.
std::string Joined(std::string phrase) {
  std::replace(phrase.begin(), phrase.end(), ' ', '_');
  return phrase;
}

std::vector<std::string> Joined(std::vector<std::string> phrases) {
  for (std::string& phrase : phrases) phrase = Joined(std::move(phrase));
  return phrases;
}

}  // namespace

PhrasePage::PhrasePage(TForm1& main) : MainPage(main) {
  auto* choices = Make<TRow>(this);
  min_words_ = MakeLabelled<TSpinEdit>(choices, "Min words:", 2, 100, 2);
  max_words_ = MakeLabelled<TSpinEdit>(choices, "Max words:", 2, 100, 6);
  min_frequency_ = MakeLabelled<TSpinEdit>(choices, "Min frequency:", 2, 9999, 2);
  min_words_->OnChange = [this](TObject*) {
    max_words_->SetRange(min_words_->GetValue(), 100);
    RemoveBelowMinimum();
  };
  min_frequency_->OnChange = [this](TObject*) { RemoveBelowMinimum(); };
  main.AddButton(choices, "  &Go", "find", "Seach text for phrases", [this] { FindPhrases(); });
  choices->AddSpace(12);
  sort_phrase_by_ = AddChoice(choices, "&Sort by:", {"Phrases", "Frequency", "Case occurrence", "Phrase length"});
  sort_phrase_by_->SetItemIndex(1);
  sort_phrase_by_->OnChange = [this](TObject*) { SortPhraseByChange(); };
  choices->AddSpring();
  list_ = main.AddButton(choices, "List", "", "Add to / remove from a list", [this] {
    menu_->Popup(list_->ClientToScreen({0, list_->GetHeight()}));
  });
  main.AddTableButtons(choices, "Phrases", [this]() -> TAdvStringGrid& { return *grid_; });

  grid_ = MakeResultGrid(this, {"", "FREQUENCY", "NB CASES", "% CASES", "LENGTH"}, 1);
  grid_->SetColWidth(kPhrase, 200);
  for (int col = kFrequency; col <= kLength; ++col) grid_->SetColWidth(col, 95);
  grid_->OnGetFormat = [](TObject*, int col, TSortStyle& style, std::string&, std::string& suffix) {
    style = col == kPhrase ? ssText : ssNumber;
    if (col == kCasesPercent) suffix = "%";
  };
  grid_->OnDblClickCell = [this](TObject*, int row, int) {
    if (row > 0) ShowInContext();
  };

  menu_ = new TPopupMenu(&main);
  menu_->Add("To categorization dictionary...", [this](TObject*) { ToDictionary(); });
  menu_->Add("To exclusion list", [this](TObject*) { ToExclusion(); });
  menu_->AddLine();
  menu_->Add("Key-Word-In-Context", [this](TObject*) { ShowInContext(); });
  menu_->OnPopup = [this](TObject*) {
    for (int i = 0; i < menu_->Items().Count(); ++i) menu_->Items().Items(i)->Enabled = HasData(*grid_);
  };
  grid_->PopupMenu = menu_;
  sort_phrase_by_->SetName("SortPhraseBy");
}

// ---- Options ----

void PhrasePage::LoadOptions(const OptionsFile& file) {
  min_words_->SetValue(file.ReadInteger("Phrase minimum words", 2));
  max_words_->SetValue(file.ReadInteger("Phrase maximum words", 6));
  min_frequency_->SetValue(file.ReadInteger("Phrase frequency", 2));
  sort_phrase_by_->SetItemIndex(file.ReadInteger("Phrase sort", 1));
}

void PhrasePage::SaveOptions(OptionsFile& file) const {
  file.WriteInteger("Phrase minimum words", min_words_->GetValue());
  file.WriteInteger("Phrase maximum words", max_words_->GetValue());
  file.WriteInteger("Phrase frequency", min_frequency_->GetValue());
  file.WriteInteger("Phrase sort", sort_phrase_by_->GetItemIndex());
}

void PhrasePage::TakeOptions(EngineOptions& options) const {
  options.MinWords = min_words_->GetValue();
  options.MaxWords = max_words_->GetValue();
  options.MinFreqPhrase = min_frequency_->GetValue();
}

// ---- The pass ----

void PhrasePage::FindPhrases() {
  main_.Dictionaries().SaveTrees();
  PhraseList found;
  const bool ran = main_.RunPass([&](TProgress& progress) {
    main_.TextEngine.Options = main_.CurrentOptions();
    found = main_.TextEngine.FindPhrases(main_.Data.Cases(), progress);
  });
  if (!ran) return;
  found_ = true;
  FillGrid(found);
  SortPhraseByChange();
  ShowPhraseCount();
}

void PhrasePage::FillGrid(const PhraseList& found) {
  const int decimals = main_.OptionControls().PctDecimals();
  grid_->BeginUpdate();
  ClearResultGrid(*grid_);
  grid_->SetRowCount(std::max(static_cast<int>(found.Phrases.size()), 1) + 1);
  int row = 0;
  for (const Phrase& phrase : found.Phrases) {
    grid_->SetCellText(kPhrase, ++row, phrase.Text);
    grid_->SetCellInteger(kFrequency, row, phrase.Frequency);
    grid_->SetCellInteger(kCases, row, phrase.CaseCount);
    grid_->SetCellText(kCasesPercent, row,
                       FixedText(100.0 * phrase.CaseCount / std::max(found.CasesRead, 1), decimals) + "%");
    grid_->SetCellInteger(kLength, row, phrase.Length);
  }
  grid_->AutoSizeColumn(kPhrase);
  grid_->SetColWidth(kPhrase, std::min(grid_->GetColWidth(kPhrase), grid_->GetWidth() / 2));
  grid_->EndUpdate();
}

// ---- Choices ----

void PhrasePage::SortPhraseByChange() {
  if (!found_) return;
  static constexpr int kColumns[] = {kPhrase, kFrequency, kCases, kLength};
  const int choice = std::max(sort_phrase_by_->GetItemIndex(), 0);
  grid_->SortSettings.Direction = choice == 0 ? sdAscending : sdDescending;
  grid_->SortSettings.Column = kColumns[choice];
  grid_->SortRows();
  ChooseRow(*grid_, 1);
}

void PhrasePage::RemoveRow(int row) {
  if (grid_->GetRowCount() < 3)
    grid_->ClearRows(row, 1);
  else
    grid_->RemoveRows(row, 1);
}

void PhrasePage::RemoveBelowMinimum() {
  if (!found_ || !HasData(*grid_)) return;
  const WaitCursor wait;
  grid_->BeginUpdate();
  for (int row = grid_->GetRowCount() - 1; row > 0; --row)
    if (grid_->GetCellInteger(kFrequency, row) < min_frequency_->GetValue() ||
        grid_->GetCellInteger(kLength, row) < min_words_->GetValue())
      RemoveRow(row);
  grid_->EndUpdate();
  ShowPhraseCount();
}

void PhrasePage::ShowPhraseCount() {
  main_.ShowStatusText(found_ ? IntToStr(HasData(*grid_) ? grid_->GetRowCount() - 1 : 0) + " phrases"
                              : "Press Go to see which words often stand together.");
  list_->SetEnabled(HasData(*grid_));
  main_.UpdateResultButtons();
}

// ---- What can be done with phrases ----

void PhrasePage::ToDictionary() {
  const std::vector<std::string> phrases = ChosenTexts(*grid_);
  if (phrases.empty() || !main_.AddToDictionary(Joined(phrases))) return;
  RemoveRowsOf(*grid_, phrases);
  ShowPhraseCount();
}

void PhrasePage::ToExclusion() {
  const std::vector<std::string> phrases = ChosenTexts(*grid_);
  if (phrases.empty()) return;
  main_.AddToExclusionList(Joined(phrases));
  RemoveRowsOf(*grid_, phrases);
  ShowPhraseCount();
}

void PhrasePage::ShowInContext() {
  if (HasData(*grid_))
    main_.ShowKeyword(Joined(grid_->GetCellText(kPhrase, grid_->GetRow())), KwicSource::UserDefined);
}

}  // namespace quillbox
