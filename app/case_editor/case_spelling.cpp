// The spelling check of the case editor: from the text on the screen on, text after text.

#include "app/case_editor/case_editor.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;
using namespace spelling;

namespace {

std::string WithoutRoom(const std::vector<std::string>& texts) {
  constexpr size_t kMostNamed = 20;
  std::string message = "These texts could not be corrected, as their column is too narrow:\r\n";
  for (size_t i = 0; i < std::min(texts.size(), kMostNamed); ++i) message += "\r\n" + texts[i];
  if (texts.size() > kMostNamed) message += Format("\r\nand %d more", {texts.size() - kMostNamed});
  return message + "\r\n\r\ndocs/files.md says how a spreadsheet makes it wider.";
}

}  // namespace

void CaseEditor::BuildSpellingRow(TRow* row) {
  command_rows_.push_back(row);
  editable_ = Make<TCheckBox>(row, "&Edit text");
  editable_->SetChecked(editing_);
  editable_->OnClick = [this](TObject*) {
    editing_ = editable_->GetChecked();
    ShowState();
    // Better now than after an hour of corrections.
    const std::string obstacle = editable_->GetChecked() ? study_.Data().ObstacleToWriting() : "";
    if (!obstacle.empty()) MessageDlg(obstacle, mtWarning, mbOK);
    view_->Editor().FocusIfPossible();
  };
  row->AddSpring();
  ignore_capitals_ = Make<TCheckBox>(row, "Ignore words in c&apitals");
  ignore_numbers_ = Make<TCheckBox>(row, "Ignore words with &numbers");
  AddButton(row, "Spelling &options...", "", "Languages and dictionaries of the spelling check", [this] {
    spelling_choices_.Restore();
    spell_->ShowConfigDialog();
  });
  AddButton(row, "&Check spelling", "check", "This text and all that follow it", [this] { CheckSpelling(); });

  SetUpSpelling(*spell_, study_);
  spell_->EndMessage = emExceptCancel;
  spell_->OnConfigChanged = [this](TObject*) {
    const TSpellOptions options = spell_->Configuration().GetSpellOptions();  // its dialog has the same two
    ignore_capitals_->OnClick = ignore_numbers_->OnClick = nullptr;
    ignore_capitals_->SetChecked(options.Has(soUpcase));
    ignore_numbers_->SetChecked(options.Has(soNumbers));
    ignore_capitals_->OnClick = ignore_numbers_->OnClick = [this](TObject*) { SpellingOptionsChange(); };
    spelling_choices_.Store();
  };
  spelling_choices_.Restore();
}

void CaseEditor::SpellingOptionsChange() {
  TSpellOptions options = spell_->Configuration().GetSpellOptions();
  options.Set(soUpcase, ignore_capitals_->GetChecked());
  options.Set(soNumbers, ignore_numbers_->GetChecked());
  spell_->Configuration().SetSpellOptions(options);
}

void CaseEditor::CheckSpelling() {
  spelling_choices_.Restore();
  if (spell_->MainDictionaries().empty())
    throw Exception(Format("The spelling dictionary %s is missing. Install the program again.",
                           {spell_->ConfigDefaultMain[0]}));
  editable_->SetChecked(true);
  const ScopeExit done([this] { ShowState(); });
  const ScopedValue checking(checking_, true);
  ShowState();

  std::string unchecked;
  if (place_.text_variable > 0 || study_.CaseFrom(place_.record_number, Step::Previous))
    unchecked = " The texts before " + Title() + " were not checked.";
  if (study_.Filter().FilterActive) unchecked += " Only cases that pass the filter were checked.";
  spell_->OnShowEndMessage = nullptr;
  if (!unchecked.empty())
    spell_->OnShowEndMessage = [unchecked](TObject*) {
      ShowMessage("The spelling check is complete." + unchecked);
    };
  spell_->BeginMultiPartCheck();
  std::vector<CasePlace> texts;  // by their numbers in this check
  std::vector<std::string> too_long;
  bool agreed = false, came_back = false;
  // A text that is saved already is to hold what the screen shows, also when the check is left now.
  spell_->OnPromptWord = [&](TObject*, const std::string&, bool) {
    if (came_back && agreed && view_->Modified()) try {
        Save();
      } catch (const study::ETextTooLong&) {
        bar_->ShowStatusText("Not saved yet: " + Title());  // the next correction may make it shorter
      }
  };
  bool changed_all = false, changed_all_before = false;  // before: in an earlier text, so this one may have more
  spell_->OnParserReplaceWord = [&](TObject*, bool, const std::string&, int state) {
    changed_all |= state == kChangedAll;
  };
  const ScopeExit forget([this] {
    spell_->OnPromptWord = nullptr;
    spell_->OnParserReplaceWord = nullptr;
  });
  try {
    for (;;) {
      spell_->TextNumber = static_cast<int>(texts.size());
      texts.push_back(place_);
      changed_all_before = changed_all;
      if (view_->MayEdit()) spell_->CheckParser(view_->MakeParser(), CheckMode::WholeText);
      if (spell_->Cancelled()) {
        bar_->ShowStatusText("Stopped at " + Title() + ". The texts behind it were neither checked nor changed.");
        break;
      }
      try {
        if (!SaveCorrections(agreed)) break;
      } catch (const study::ETextTooLong& error) {
        if (too_long.empty())
          ShowMessage(
              error.Message() +
              "\r\n\r\nThe text stays as it was, and the spelling check goes on. At its end it names all texts "
              "without room for their corrections.");
        too_long.push_back(Title());
        spell_->ForgetText();
        ShowPlace(place_);
      }
      std::optional<int> back = spell_->TextToUndo();
      std::optional<CasePlace> next = back ? std::nullopt : NextTextInQuestion();
      if (!back && !next && RegretsLastChange()) back = spell_->TextToUndo();
      if (back) next = texts[*back];
      if (!next) break;
      came_back = back.has_value();
      if (back) texts.resize(*back);
      ShowPlace(*next);
    }
  } catch (...) {
    spell_->Cancel();
    spell_->EndMultiPartCheck();
    throw;
  }
  spell_->EndMultiPartCheck();
  if (changed_all_before && spell_->Cancelled()) ChangeAllInThisText();
  if (!too_long.empty()) ShowMessage(WithoutRoom(too_long));
}

// With the check goes its Undo, and the next one does not find a word that is spelled well but wrong.
bool CaseEditor::RegretsLastChange() {
  const TProofUndo* last = spell_->Cancelled() ? nullptr : spell_->LastDecision();
  if (!last || last->action != TSpellAction::ChangeAll ||
      ConfirmYesNo(Format("The last correction has changed all \"%s\" to \"%s\". Is that right?",
                          {last->word, last->replacement})))
    return false;
  spell_->UndoLastDecision();
  return true;
}

// The check has been left at another word, and whoever has said "all" will not look for the rest.
void CaseEditor::ChangeAllInThisText() {
  if (GetModalResult() != mrNone) return;
  spell_->OnPromptWord = nullptr;  // nobody is asked now
  const ScopedValue silent(spell_->UIType, suiSilent);
  spell_->CheckParser(view_->MakeParser(), CheckMode::WholeText);
}

// False when the user wants to keep them on the screen only; the check ends there.
bool CaseEditor::SaveCorrections(bool& agreed) {
  if (!Changed()) return true;
  agreed = agreed || ConfirmYesNo(Title() +
                                  " has been corrected. Save it in the data file, and go on saving each "
                                  "corrected text during this check?");
  const bool saved = agreed && Save();
  if (!saved) spell_->Cancel();
  return saved;
}

std::optional<CasePlace> CaseEditor::NextTextInQuestion() {
  const int variables = static_cast<int>(study_.Data().TextVariables().size());
  std::optional<CasePlace> found;
  bool given_up = false;
  const auto search = [&](TProgress& progress) {
    int position = study_.PositionOfCase(place_.record_number), first_variable = place_.text_variable + 1;
    for (std::optional<int> record = place_.record_number; record; record = study_.CaseFrom(*record, Step::Next)) {
      for (int variable = std::exchange(first_variable, 0); variable < variables; ++variable) {
        if (!spell_->HasWordInQuestion(study_.CaseText(*record, variable))) continue;
        found = CasePlace{*record, variable};
        return;
      }
      progress.Percent(100.0 * ++position / std::max(study_.RecordCount(), 1));  // the filter may pass none
      given_up = progress.Stopped() || spell_->Cancelled() || GetModalResult() != mrNone;
      if (given_up) return;
    }
  };
  if (workbench_.RunPass(search, bar_) == PassEnd::Finished && !given_up) return found;
  spell_->Cancel();
  bar_->ShowStatusText("The spelling check was stopped behind " + Title());
  return std::nullopt;
}

}  // namespace quillbox
