#include "spell/ui/config_dialog.h"

namespace quillbox::spelling {
namespace {

// A click on the name ticks a row as well.
class TickList : public TwoColumnList<TCheckListBox> {
 public:
  using TwoColumnList::TwoColumnList;

 protected:
  void ItemClicked(int index, TPoint at) override { TwoColumnList::ItemClicked(index, {0, at.y}); }
};

}  // namespace

void TSpellCheckConfigDialog::DialogControlConfigurationAvailable() {
  TColumn* frame = MakeFrame(Text(lsSpellingOptions));
  AddOptions(AddGroup(frame, lsOptionsGroup));
  AddDictionaries(AddGroup(frame, lsDictionariesGroup));
  auto* row = Make<TRow>(frame);
  FollowCommand(*AddButton(row, lsResetDefaults, "ResetButton", [this] { ResetButtonClick(); }), sdcResetDefaults);
  auto* closing = Make<TColumn>(row);
  closing->SetStretch(1);
  FollowCommand(*AddClosingButtons(closing, Spell().HelpCtxConfigDialog), sdcConfigOK);
  ShowOptions();
  FillMainDictionaries();
  FillCustomCombo();
}

TColumn* TSpellCheckConfigDialog::AddGroup(TWinControl* parent, TSpellLanguageString caption) {
  auto* column = Make<TColumn>(Make<TGroupBox>(parent, Text(caption)));
  column->SetAlign(alClient);
  column->Padding = 8;
  return column;
}

void TSpellCheckConfigDialog::AddOptions(TWinControl* parent) {
  constexpr size_t kMostBoxes = 10;
  for (int number = soLiveSpelling; number <= soUser4 && options_.size() < kMostBoxes; ++number) {
    const auto option = static_cast<TSpellOption>(number);
    if (!Spell().ConfigAvailableOptions.Has(option)) continue;
    auto* box = options_.emplace_back(Make<TCheckBox>(parent, Spell().GetOptionCaption(option)));
    box->SetName("Option" + std::to_string(options_.size()));
    box->Tag = option;
    box->OnClick = [this, box, option](TObject*) {
      TSpellOptions options = Spell().Configuration().GetSpellOptions();
      options.Set(option, box->GetChecked());
      Spell().Configuration().SetSpellOptions(options);
    };
  }
}

void TSpellCheckConfigDialog::AddDictionaries(TWinControl* parent) {
  constexpr int kListWidth = 390, kListHeight = 100, kTickWidth = 23;
  auto* headings = Make<TRow>(parent);
  headings->Spacing = 0;
  headings->AddSpace(kTickWidth);
  Make<TLabel>(headings, Text(lsName))->SetMinSize(kListWidth / 2 - kTickWidth + 6, 0);
  Make<TLabel>(headings, Text(lsFilename));
  main_ = Make<TickList>(parent);
  main_->SetName("MainDictionaries");
  main_->SetBounds(0, 0, kListWidth, kListHeight);
  main_->SecondText = [this](int row) { return row < std::ssize(main_files_) ? main_files_[row] : std::string(); };
  main_->OnClickCheck = [this](TObject*) { MainDictionariesChange(); };

  auto* row = Make<TRow>(parent);
  auto* choice = Make<TRow>(row);
  choice->SetStretch(1);
  custom_ = AddField<TComboBox>(choice, lsCustomDictionary, "CustomCombo");
  custom_->SetStretch(1);
  custom_->OnChange = [this](TObject*) {
    if (custom_->GetItemIndex() >= 0) Spell().Configuration().SetActiveCustom(custom_->GetText());
  };
  FollowCommand(*choice, sdcCustomDictionary);
  TButton* more = AddButton(row, lsDictionariesButton, "DictionariesButton", [this] {
    Spell().DoShowCustomDictionariesDialog(DialogControl);
    FillCustomCombo();
  });
  FollowCommand(*more, sdcCustomDictionaries);
}

void TSpellCheckConfigDialog::ShowOptions() {
  const TSpellOptions options = Spell().Configuration().GetSpellOptions();
  for (TCheckBox* box : options_) box->SetChecked(options.Has(static_cast<TSpellOption>(box->Tag)));
}

void TSpellCheckConfigDialog::FillMainDictionaries() {
  main_files_ = Spell().GetAvailableMainDictionaries();
  main_->Items().Clear();
  for (const std::string& file : main_files_) {
    const std::unique_ptr<TMainDictionary> dictionary = Spell().OpenMainDictionary(file);
    const int row = main_->Items().Add(dictionary ? dictionary->Title() : "???");
    main_->SetChecked(row, Spell().Configuration().GetMainDictionaries().IndexOf(file) >= 0);
  }
  if (Spell().CommandsVisible.Has(sdcMainDictFolderBrowse)) main_->Items().Add(Text(lsLocate));
}

void TSpellCheckConfigDialog::MainDictionariesChange() {
  const int files = static_cast<int>(main_files_.size());
  if (files < main_->Items().GetCount() && main_->GetChecked(files)) {
    main_->SetChecked(files, false);
    if (Allows(sdcMainDictFolderBrowse)) Spell().DoShowAddDictionaryDir(DialogControl);
    FillMainDictionaries();
    return FillCustomCombo();
  }
  TStringList& in_use = Spell().Configuration().GetMainDictionaries();
  for (int row = 0; row < files; ++row) {
    const int index = in_use.IndexOf(main_files_[row]);
    if (main_->GetChecked(row) && index < 0) in_use.Add(main_files_[row]);
    if (!main_->GetChecked(row) && index >= 0) in_use.Delete(index);
  }
}

void TSpellCheckConfigDialog::FillCustomCombo() {
  custom_->Items().Clear();
  for (const std::string& name : Spell().GetAvailableCustomDictionaries()) custom_->Items().Add(name);
  custom_->SetItemIndex(custom_->Items().IndexOf(Spell().Configuration().GetActiveCustom()));
}

void TSpellCheckConfigDialog::ResetButtonClick() {
  Spell().Configuration().ResetToDefaults();
  FillMainDictionaries();
  FillCustomCombo();
  ShowOptions();
}

}  // namespace quillbox::spelling
