#include "spell/ui/spell_dialog.h"

#include "spell/ui/exact_edit.h"

namespace quillbox::spelling {

TSpellDialog::TSpellDialog(TComponent* owner) : BoundDialog(owner) {
  DialogControl->OnPromptWord = [this](TObject*, const std::string& word, bool repeated) {
    DialogControlPromptWord(word, repeated);
  };
}

void TSpellDialog::DialogControlConfigurationAvailable() {
  TColumn* frame = MakeFrame(Text(lsSpelling));
  auto* upper = Make<TRow>(frame);
  upper->CrossAlign = TCrossAlign::Start;
  upper->Spacing = 12;
  AddFields(upper);
  AddCommands(Make<TTable>(upper, 2));

  auto* lower = Make<TRow>(frame);
  AddCommand(lower, sdcOptions, lsOptions, "OptionsButton", [this] { OptionsButtonClick(); });
  AddCommand(lower, sdcUndo, lsUndo, "UndoButton", [this] { Spell().Undo(); });
  lower->AddSpring();
  AddHelpButton(lower, Spell().HelpCtxSpellDialog);
  AddCommand(lower, sdcCancel, lsCancel, "CancelButton", [this] { Spell().Cancel(); });
  buttons_[sdcCancel]->Cancel = true;
  EnableControls();
}

void TSpellDialog::AddFields(TWinControl* parent) {
  constexpr int kWidthInChars = 24, kListHeight = 120;
  auto* fields = Make<TTable>(parent, 2);
  fields->StretchColumn = 1;
  not_found_text_ = Make<TLabel>(fields, Text(lsNotFound));
  not_found_text_->SetMinSize(Font().Metrics().Width(Text(lsRepeatedWord)), 0);  // nothing moves when that comes
  not_found_ = Make<TEdit>(fields);
  not_found_->SetName("NotFoundEdit");
  not_found_->SetReadOnly(true);
  not_found_->SetTabStop(false);
  not_found_->SetWidthInChars(kWidthInChars);
  not_found_->OnDblClick = [this](TObject*) { replace_with_->SetText(not_found_->GetText()); };

  replace_with_ = AddField<ExactEdit>(fields, lsReplaceWith, "ReplaceWithEdit");
  replace_with_->OnChange = [this](TObject*) { EnableControls(); };
  suggestions_ = AddField<TListBox>(fields, lsSuggestions, "SuggestionsListbox");
  suggestions_->SetHeight(kListHeight);
  const auto take_suggestion = [this] {
    const int index = suggestions_->GetItemIndex();
    if (index >= 0) replace_with_->SetText(suggestions_->Items()[index]);
    return index >= 0;
  };
  suggestions_->OnClick = [take_suggestion](TObject*) { take_suggestion(); };
  suggestions_->OnDblClick = [this, take_suggestion](TObject*) {
    if (take_suggestion() && Allows(sdcChange)) ChangeButtonClick();
  };
}

void TSpellDialog::AddCommands(TWinControl* parent) {
  AddCommand(parent, sdcIgnore, lsIgnore, "IgnoreButton", [this] { Spell().Ignore(); });
  AddCommand(parent, sdcIgnoreAll, lsIgnoreAll, "IgnoreAllButton", [this] { Spell().IgnoreAll(); });
  AddCommand(parent, sdcChange, lsChange, "ChangeButton", [this] { ChangeButtonClick(); });
  AddCommand(parent, sdcChangeAll, lsChangeAll, "ChangeAllButton",
             [this] { Spell().ChangeAll(replace_with_->GetText()); });
  AddCommand(parent, sdcAdd, lsAdd, "AddButton", [this] { Spell().Add(); });
  AddCommand(parent, sdcAutoCorrect, lsAutoCorrect, "AutoCorrectButton",
             [this] { Spell().AutoCorrect(replace_with_->GetText()); });
  int widest = 0;
  for (const auto& entry : buttons_) widest = std::max(widest, entry.second->PreferredSize().cx);
  for (const auto& entry : buttons_) entry.second->SetMinSize(widest, 0);
  buttons_[sdcChange]->SetDefault(true);
}

void TSpellDialog::AddCommand(TWinControl* parent, TSpellDialogCommand command, TSpellLanguageString caption,
                              const char* name, std::function<void()> click) {
  buttons_[command] = AddButton(parent, caption, name, std::move(click));
  FollowCommand(*buttons_[command], command);
  buttons_[command]->SetStepping(command == sdcIgnore || command == sdcIgnoreAll || command == sdcUndo);
}

void TSpellDialog::EnableControls() {
  if (!buttons_.contains(sdcCancel)) return;  // it is still being built
  const bool on = !deactivated_, word = on && !repeated_;
  const bool replaces = word && !replace_with_->GetText().empty();
  const bool stores = Spell().ActiveCustomDictionary() != nullptr;
  const std::pair<TSpellDialogCommand, bool> states[] = {{sdcIgnore, on},
                                                         {sdcIgnoreAll, word},
                                                         {sdcChange, replaces || (on && repeated_)},
                                                         {sdcChangeAll, replaces},
                                                         {sdcAdd, word && stores},
                                                         {sdcAutoCorrect, replaces && stores},
                                                         {sdcUndo, on && Spell().CanUndo()},
                                                         {sdcOptions, on}};
  for (const auto& [command, enabled] : states) buttons_[command]->SetEnabled(enabled && Allows(command));
  replace_with_->SetEnabled(!repeated_);  // it keeps the keyboard
  suggestions_->SetEnabled(word && has_suggestions_);
}

void TSpellDialog::DialogControlPromptWord(const std::string& word, bool repeated) {
  const auto place = std::exchange(place_, std::pair(Spell().TextNumber, Spell().Parser()->GetPosition()));
  if (std::exchange(deactivated_, false) && place == place_ && word == not_found_->GetText()) {
    EnableControls();  // she was elsewhere, and goes on with what she was typing
    return NewQuestion();
  }
  repeated_ = repeated;
  not_found_text_->SetCaption(Text(repeated ? lsRepeatedWord : lsNotFound));
  not_found_->SetText(word);
  TStringList& list = suggestions_->Items();
  list.Clear();
  if (!repeated) Spell().GetSuggestions(word, list);
  has_suggestions_ = !list.Empty();
  suggestions_->SetItemIndex(has_suggestions_ ? 0 : -1);
  replace_with_->SetText(repeated ? word.substr(0, word.size() / 2) : has_suggestions_ ? list[0] : std::string());
  if (!repeated && !has_suggestions_) list.Add(Text(lsNoSuggestions));
  EnableControls();
  if (suggestions_->Focused()) replace_with_->FocusIfPossible();
  replace_with_->SelectAll();
  NewQuestion();
}

bool TSpellDialog::IsAsking() const {
  return !DialogControl->ProofSpell() || (Spell().IsChecking() && !deactivated_);
}

void TSpellDialog::ChangeButtonClick() {
  repeated_ ? Spell().DeleteRepeated() : Spell().Change(replace_with_->GetText());
}

void TSpellDialog::OptionsButtonClick() {
  Spell().DoShowConfigDialog(DialogControl);
  Show();  // for window managers that turn to the text
  place_.reset();
  Spell().ResyncAfterActivation();
}

void TSpellDialog::Deactivate() {
  deactivated_ = true;
  if (DialogControl->ProofSpell()) EnableControls();
  BoundDialog::Deactivate();
}

bool TSpellDialog::CloseQuery() {
  if (DialogControl->ProofSpell() && Spell().IsChecking()) Spell().Cancel();
  return true;
}

}  // namespace quillbox::spelling
