// The lists and switches above the crosstab.
#include <algorithm>

#include "app/pages/crosstab_page.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

int ReadChoice(const study::OptionsFile& file, const char* key, const std::vector<std::string>& items) {
  const int choice = file.ReadInteger(key, 0);
  return choice >= 0 && choice < static_cast<int>(items.size()) ? choice : 0;
}

}  // namespace

void CrosstabPage::BuildChoices() {
  auto* table = Make<TRow>(this);
  AddList(table, "Tabulate:", &CrosstabChoices::tabulate, &CrosstabChoices::TabulateChanged);
  AddList(table, "With:", &CrosstabChoices::with, &CrosstabChoices::WithChanged)->SetName("CrossWith");
  table->AddSpring();
  commands_ = Make<TRow>(table);

  auto* statistics = Make<TRow>(this);
  AddList(statistics, "Display:", &CrosstabChoices::display, nullptr)->SetName("DisplayStat");
  AddList(statistics, "Sort by:", &CrosstabChoices::sort, nullptr)->SetName("SortTableList");
  AddList(statistics, "&Statistic:", &CrosstabChoices::statistic, &CrosstabChoices::StatisticChanged)
      ->SetName("StatType");
  AddList(statistics, "Agreement:", &CrosstabChoices::agreement, &CrosstabChoices::StatisticChanged)
      ->SetName("AgreeType");

  // Few statistics have these, and a small screen has no room for them beside the lists.
  auto* switches = Make<TRow>(this);
  switches->Spacing = 24;
  tails_ = Make<TRow>(switches);
  Make<TLabel>(tails_, "Probability:");
  one_tail_ = AddSwitch(tails_, "&1 tail", &CrosstabChoices::two_tails, false);
  two_tails_ = AddSwitch(tails_, "&2 tails", &CrosstabChoices::two_tails, true);
  freq_panel_ = Make<TRow>(switches);
  abs_freq_ = AddSwitch(freq_panel_, "Absolute", &CrosstabChoices::relative, false);
  rel_freq_ = AddSwitch(freq_panel_, "Relative", &CrosstabChoices::relative, true);
}

TComboBox* CrosstabPage::AddList(TWinControl* parent, const std::string& caption, int CrosstabChoices::*choice,
                                 void (CrosstabChoices::*changed)()) {
  auto* label = Make<TLabel>(parent, caption);
  auto* box = Make<TComboBox>(parent);
  label->FocusControl = box;
  box->SetDropDownCount(20);
  box->OnChange = [=, this](TObject*) {
    const int index = box->GetItemIndex();
    if (index < 0 || choices_.*choice == index) return;
    ChoiceMade([&] {
      choices_.*choice = index;
      if (changed) (choices_.*changed)();
    });
  };
  lists_.push_back({label, box, choice});
  return box;
}

TRadioButton* CrosstabPage::AddSwitch(TWinControl* parent, const std::string& caption,
                                      bool CrosstabChoices::*choice, bool value) {
  auto* button = Make<TRadioButton>(parent, caption);
  button->OnClick = [=, this](TObject*) {
    if (button->GetChecked() && choices_.*choice != value) ChoiceMade([&] { choices_.*choice = value; });
  };
  return button;
}

// The controls stay enabled during a pass, and so keep the focus; a choice is taken back then.
void CrosstabPage::ChoiceMade(const std::function<void()>& change) {
  if (workbench_.PassRuns()) return ShowChoices();
  change();
  Remake();
}

void CrosstabPage::ShowList(int CrosstabChoices::*choice, const std::vector<std::string>& items, bool visible) {
  const List& list = *std::find_if(lists_.begin(), lists_.end(), [&](const List& l) { return l.choice == choice; });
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
}

void CrosstabPage::ShowChoices() {
  ShowList(&CrosstabChoices::tabulate, choices_.TabulateItems(), true);
  ShowList(&CrosstabChoices::with, choices_.WithItems(), true);
  ShowList(&CrosstabChoices::display, choices_.DisplayItems(), true);
  ShowList(&CrosstabChoices::sort, choices_.SortItems(), true);
  ShowList(&CrosstabChoices::statistic, choices_.StatisticItems(), choices_.ShowsStatistic());
  ShowList(&CrosstabChoices::agreement, choices_.AgreementItems(), choices_.ShowsAgreement());
  (choices_.two_tails ? two_tails_ : one_tail_)->SetChecked(true);
  (choices_.relative ? rel_freq_ : abs_freq_)->SetChecked(true);
  tails_->SetVisible(choices_.ShowsTails());
  freq_panel_->SetVisible(choices_.ShowsFrequencyKind());
  tails_->GetParent()->SetVisible(choices_.ShowsTails() || choices_.ShowsFrequencyKind());
}

std::string CrosstabPage::WithText() const { return choices_.WithItems()[static_cast<size_t>(choices_.with)]; }

// ---- From one session to the next ----

void CrosstabPage::LoadChoices(const study::OptionsFile& file) {
  constexpr size_t kFirstVariable = 2;
  const std::vector<std::string> with = choices_.WithItems();
  const std::string wanted = file.ReadString("Crosstab with", "");
  const auto stored = std::find_if(with.begin(), with.end(),
                                   [&wanted](const std::string& item) { return SameLetters(item, wanted); });
  choices_.with = stored != with.end()           ? static_cast<int>(stored - with.begin())
                  : with.size() > kFirstVariable ? static_cast<int>(kFirstVariable)
                                                 : 0;
  opened_with_ = choices_.with;
  choices_.tabulate = ReadChoice(file, "Tabulate", choices_.TabulateItems());
  choices_.statistic = ReadChoice(file, "Crosstab statistic", choices_.StatisticItems());
  choices_.agreement = ReadChoice(file, "Crosstab agreement", choices_.AgreementItems());
  choices_.display = ReadChoice(file, "Crosstab display", choices_.DisplayItems());
  choices_.sort = ReadChoice(file, "Crosstab sort", choices_.SortItems());
  choices_.two_tails = file.ReadBool("Two tails", true);
  choices_.relative = file.ReadBool("Relative frequency", false);
  choices_.TabulateChanged();
  choices_.WithChanged();
}

void CrosstabPage::SavingOptions(study::OptionsFile& file) {
  // A variable that this session lacks is still wanted in the next, unless she has chosen another one.
  if (choices_.with != opened_with_) {
    file.WriteString("Crosstab with", WithText());
    opened_with_ = -1;
  }
  file.WriteInteger("Tabulate", choices_.tabulate);
  file.WriteInteger("Crosstab statistic", choices_.statistic);
  file.WriteInteger("Crosstab agreement", choices_.agreement);
  file.WriteInteger("Crosstab display", choices_.display);
  file.WriteInteger("Crosstab sort", choices_.sort);
  file.WriteBool("Two tails", choices_.two_tails);
  file.WriteBool("Relative frequency", choices_.relative);
}

}  // namespace quillbox
