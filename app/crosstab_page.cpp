#include "app/crosstab_page.h"

#include <algorithm>

#include "app/dictionary_page.h"
#include "app/form_parts.h"
#include "app/main_form.h"
#include "app/options_page.h"
#include "app/result_grid.h"
#include "platform/base/numbers.h"

namespace quillbox {

CrosstabPage::CrosstabPage(TForm1& main) : MainPage(main) {
  choices_.other_variables = main.Data.OtherVariables();
  choices_.text_variables = main.Data.TextVariables();
  choices_.two_tails = true;

  for (TRow*& row : panel3_) row = Make<TRow>(this);
  AddList(panel3_[0], "Tabulate:", &CrosstabChoices::tabulate, &CrosstabChoices::TabulateChanged);
  AddList(panel3_[0], "With:", &CrosstabChoices::with, &CrosstabChoices::WithChanged)->SetName("CrossWith");
  AddList(panel3_[0], "Display:", &CrosstabChoices::display, nullptr)->SetName("DisplayStat");
  AddList(panel3_[0], "Sort by:", &CrosstabChoices::sort, nullptr)->SetName("SortTableList");
  panel3_[0]->AddSpring();
  main.AddTableButtons(panel3_[0], "Crosstab", [this]() -> TAdvStringGrid& { return *grid_; });

  AddList(panel3_[1], "&Statistic:", &CrosstabChoices::statistic, &CrosstabChoices::StatisticChanged)
      ->SetName("StatType");
  AddList(panel3_[1], "Agreement:", &CrosstabChoices::agreement, &CrosstabChoices::StatisticChanged);
  tails_ = Make<TRow>(panel3_[1]);
  Make<TLabel>(tails_, "Probability:");
  one_tail_ = Make<TRadioButton>(tails_, "&1 tail");
  two_tails_ = Make<TRadioButton>(tails_, "&2 tails");
  freq_panel_ = Make<TRow>(panel3_[1]);
  abs_freq_ = Make<TRadioButton>(freq_panel_, "Absolute");
  rel_freq_ = Make<TRadioButton>(freq_panel_, "Relative");
  const auto follow = [this](TRadioButton* button, bool CrosstabChoices::*choice, bool value) {
    button->OnClick = [=, this](TObject*) {
      if (!button->GetChecked() || choices_.*choice == value) return;
      choices_.*choice = value;
      BuildCrosstab();
    };
  };
  follow(one_tail_, &CrosstabChoices::two_tails, false);
  follow(two_tails_, &CrosstabChoices::two_tails, true);
  follow(abs_freq_, &CrosstabChoices::relative, false);
  follow(rel_freq_, &CrosstabChoices::relative, true);

  grid_ = MakeResultGrid(this, {"", ""}, 1);
  grid_->OnDblClickCell = [this](TObject*, int row, int) {
    if (row > 0) ShowInContext();
  };
  menu_ = new TPopupMenu(&main);
  menu_->Add("Key-Word-In-Context", [this](TObject*) { ShowInContext(); });
  menu_->AddLine();
  menu_->Add("Add to exclusion list", [this](TObject*) { ToExclusionList(); });
  menu_->Add("Remove from categorization", [this](TObject*) { RemoveFromCategorization(); });
  menu_->OnPopup = [this](TObject*) {
    for (int i = 0; i < menu_->Items().Count(); ++i) menu_->Items().Items(i)->Enabled = HasData(*grid_);
  };
  grid_->PopupMenu = menu_;
}

// ---- Options ----

void CrosstabPage::LoadOptions(const OptionsFile& file) {
  const auto with = choices_.WithItems();
  const std::string first = with.size() > 2 ? with[2] : with[0];
  const auto it = std::find(with.begin(), with.end(), file.ReadString("Crosstab with", first));
  choices_.with = it == with.end() ? 0 : static_cast<int>(it - with.begin());
  choices_.tabulate = file.ReadInteger("Tabulate", 0);
  choices_.statistic = file.ReadInteger("Crosstab statistic", 0);
  choices_.agreement = file.ReadInteger("Crosstab agreement", 0);
  choices_.display = file.ReadInteger("Crosstab display", 0);
  choices_.sort = file.ReadInteger("Crosstab sort", 0);
  choices_.two_tails = file.ReadBool("Two tails", true);
  choices_.relative = file.ReadBool("Relative frequency", false);
  choices_.TabulateChanged();
  choices_.WithChanged();
  choices_.StatisticChanged();
  ShowChoices();
}

void CrosstabPage::SaveOptions(OptionsFile& file) const {
  file.WriteString("Crosstab with", choices_.WithItems()[static_cast<size_t>(choices_.with)]);
  file.WriteInteger("Tabulate", choices_.tabulate);
  file.WriteInteger("Crosstab statistic", choices_.statistic);
  file.WriteInteger("Crosstab agreement", choices_.agreement);
  file.WriteInteger("Crosstab display", choices_.display);
  file.WriteInteger("Crosstab sort", choices_.sort);
  file.WriteBool("Two tails", choices_.two_tails);
  file.WriteBool("Relative frequency", choices_.relative);
}

// ---- Choices ----

TComboBox* CrosstabPage::AddList(TWinControl* parent, const std::string& caption, int CrosstabChoices::*choice,
                                 void (CrosstabChoices::*changed)()) {
  auto* label = Make<TLabel>(parent, caption);
  auto* box = Make<TComboBox>(parent);
  label->FocusControl = box;
  box->SetDropDownCount(20);
  box->OnChange = [=, this](TObject*) { ChoiceMade(choice, box->GetItemIndex(), changed); };
  lists_.push_back({label, box, choice});
  return box;
}

CrosstabPage::List& CrosstabPage::ListOf(int CrosstabChoices::*choice) {
  return *std::find_if(lists_.begin(), lists_.end(), [&](const List& list) { return list.choice == choice; });
}

void CrosstabPage::ChoiceMade(int CrosstabChoices::*choice, int value, void (CrosstabChoices::*changed)()) {
  if (value < 0 || choices_.*choice == value) return;
  choices_.*choice = value;
  if (changed) (choices_.*changed)();
  BuildCrosstab();
}

void CrosstabPage::ShowChoices() {
  const auto fill = [this](int CrosstabChoices::*choice, const std::vector<std::string>& items, bool visible) {
    const List& list = ListOf(choice);
    TStringList& box = list.box->Items();
    bool same = box.GetCount() == static_cast<int>(items.size());
    for (int i = 0; same && i < box.GetCount(); ++i) same = box.Text(i) == items[static_cast<size_t>(i)];
    if (!same) {
      box.Clear();
      for (const std::string& item : items) box.Add(item);
    }
    list.box->SetItemIndex(choices_.*choice);
    list.box->SetVisible(visible);
    list.label->SetVisible(visible);
  };
  fill(&CrosstabChoices::tabulate, choices_.TabulateItems(), true);
  fill(&CrosstabChoices::with, choices_.WithItems(), true);
  fill(&CrosstabChoices::display, choices_.DisplayItems(), true);
  fill(&CrosstabChoices::sort, choices_.SortItems(), true);
  fill(&CrosstabChoices::statistic, choices_.StatisticItems(), choices_.ShowsStatistic());
  fill(&CrosstabChoices::agreement, choices_.AgreementItems(), choices_.ShowsAgreement());
  (choices_.two_tails ? two_tails_ : one_tail_)->SetChecked(true);
  (choices_.relative ? rel_freq_ : abs_freq_)->SetChecked(true);
  tails_->SetVisible(choices_.ShowsTails());
  freq_panel_->SetVisible(choices_.ShowsFrequencyKind());
}

// ---- Counts ----

void CrosstabPage::CountStarts() {
  // A new count begins without a statistic.
  choices_.statistic = 0;
  choices_.StatisticChanged();
}

void CrosstabPage::CountsChanged() { built_ = false; }

void CrosstabPage::OptionsChanged() {
  if (HasData(*grid_)) SetResultLook(*grid_, ResultLook::Outdated);
}

void CrosstabPage::Shown() {
  ShowChoices();
  if (!built_ || choices_.decimals != main_.OptionControls().PctDecimals())
    BuildCrosstab();
  else
    ShowState();
}

void CrosstabPage::ShowState() {
  if (choices_.keyword_count == 0)
    main_.ShowStatusText(main_.NoKeywordText());
  else
    main_.ShowStatusText(
        Format("%d keywords, %d columns, %d cases",
               {choices_.keyword_count, table_.cells.ColCount(), static_cast<int>(table_.case_count)}));
}

// ---- The table ----

bool CrosstabPage::Compute() {
  Engine& engine = main_.TextEngine;
  CrosstabOptions options = choices_.Options();
  const std::string variable = choices_.WithItems()[static_cast<size_t>(choices_.with)];
  options.value_label = [this, variable](const std::string& value) {
    return main_.Data.GetValueLabel(value, variable);
  };
  const bool by_statistic = choices_.Order() >= CrosstabOrder::Statistic;
  return main_.RunPass([&](TProgress& progress) {
    if (!by_statistic) SortKeywords(engine.IncludedList, choices_.Order());
    table_ = quillbox::BuildCrosstab(engine.AllCaseLines, engine.IncludedList, options, progress);
    statistics_ = ComputeCrosstabStatistics(engine.AllCaseLines, engine.IncludedList, table_, options, progress);
    KeepStatistics(statistics_, engine.IncludedList);
    if (!by_statistic || progress.Stopped()) return;
    SortKeywords(engine.IncludedList, choices_.Order());
    table_ = quillbox::BuildCrosstab(engine.AllCaseLines, engine.IncludedList, options, progress);
    statistics_ = ComputeCrosstabStatistics(engine.AllCaseLines, engine.IncludedList, table_, options, progress);
  });
}

void CrosstabPage::BuildCrosstab() {
  choices_.keyword_count = main_.TextEngine.IncludedList.GetCount();
  choices_.decimals = main_.OptionControls().PctDecimals();
  ShowChoices();
  if (choices_.keyword_count == 0) {
    ClearResultGrid(*grid_);
    built_ = true;
    main_.UpdateResultButtons();
    ShowState();
    return;
  }
  for (TRow* row : panel3_) row->SetEnabled(false);
  SetResultLook(*grid_, ResultLook::Counting);
  const auto done = [this] {
    for (TRow* row : panel3_) row->SetEnabled(true);
    SetResultLook(*grid_, main_.RecountNeeded() ? ResultLook::Outdated : ResultLook::Current);
  };
  bool computed = false;
  try {
    computed = Compute();
  } catch (...) {
    done();
    throw;
  }
  done();
  if (!computed) return;
  FillGrid();
  built_ = true;
  main_.UpdateResultButtons();
  ShowState();
}

void CrosstabPage::FillGrid() {
  const TS_StringList& keywords = main_.TextEngine.IncludedList;
  const int columns = table_.cells.ColCount();
  const int extra = statistics_.heading.empty() ? 0 : statistics_.probability_heading.empty() ? 1 : 2;
  const Display display = choices_.DisplayKind();

  grid_->BeginUpdate();
  ClearResultGrid(*grid_);
  grid_->SetColCount(columns + extra + 1);
  grid_->SetFixedCols(1);
  grid_->SetRowCount(keywords.GetCount() + 1);
  for (int c = 0; c < columns; ++c) grid_->SetCellText(c + 1, 0, table_.headings[static_cast<size_t>(c)]);
  if (extra > 0) grid_->SetCellText(columns + 1, 0, statistics_.heading);
  if (extra > 1) grid_->SetCellText(columns + 2, 0, statistics_.probability_heading);
  for (int r = 0; r < keywords.GetCount(); ++r) {
    const size_t row = static_cast<size_t>(r);
    grid_->SetCellText(0, r + 1, keywords.Text(r));
    for (const auto& cell : table_.cells.Row(r)) {
      const int col = static_cast<int>(cell.column);
      grid_->SetCellText(col + 1, r + 1, table_.CellText(r, col, display, choices_.decimals));
    }
    if (extra > 0 && row < statistics_.statistic_texts.size())
      grid_->SetCellText(columns + 1, r + 1, statistics_.statistic_texts[row]);
    if (extra > 1 && row < statistics_.probability_texts.size())
      grid_->SetCellText(columns + 2, r + 1, statistics_.probability_texts[row]);
  }
  grid_->AutoSizeColumn(0);
  grid_->SetColWidth(0, std::min(grid_->GetColWidth(0), grid_->GetWidth() / 2));
  for (int c = 1; c < grid_->GetColCount(); ++c)
    grid_->SetColWidth(c, std::max(grid_->FixedFont.Metrics().Width(grid_->GetCellText(c, 0)) + 24, 60));
  ChooseRow(*grid_, 1);
  grid_->EndUpdate();
}

// ---- What can be done with keywords ----

void CrosstabPage::ShowInContext() {
  if (HasData(*grid_)) main_.ShowKeyword(grid_->GetCellText(0, grid_->GetRow()), KwicSource::Included);
}

void CrosstabPage::ToExclusionList() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (words.empty()) return;
  main_.AddToExclusionList(words);
  RemoveRowsOf(*grid_, words);
}

void CrosstabPage::RemoveFromCategorization() {
  const std::vector<std::string> words = ChosenTexts(*grid_);
  if (!words.empty() && main_.Dictionaries().RemoveWords(words)) main_.SetRecountNeeded();
}

}  // namespace quillbox
