#include "app/case_editor/case_spelling.h"

#include "app/case_editor/case_editor.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;
using namespace spelling;

CaseSpelling::CaseSpelling(CaseEditor& editor, Workbench& workbench)
    : editor_(editor), workbench_(workbench), study_(workbench.GetStudy()), spell_(&editor) {}

void CaseSpelling::BuildControls(TRow* row) {
  const auto add_option = [&](const char* caption, TSpellOption option) {
    auto* box = Make<TCheckBox>(row, caption);
    box->OnClick = [this, box, option](TObject*) {
      TSpellOptions options = spell_.Configuration().GetSpellOptions();
      options.Set(option, box->GetChecked());
      spell_.Configuration().SetSpellOptions(options);
    };
    return box;
  };
  TCheckBox* const capitals = add_option("Ignore words in c&apitals", soUpcase);
  TCheckBox* const numbers = add_option("Ignore words with &numbers", soNumbers);
  AddButton(row, "Spelling &options...", "", "Languages and dictionaries of the spelling check", [this] {
    choices_.Restore();
    spell_.ShowConfigDialog();
  });
  AddButton(row, "&Check spelling", "check", "This text and all that follow it", [this] { Check(); });

  SetUpSpelling(spell_, study_);
  spell_.OnConfigChanged = [this, capitals, numbers](TObject*) {
    const TSpellOptions options = spell_.Configuration().GetSpellOptions();  // its dialog has the same two
    capitals->SetChecked(options.Has(soUpcase));
    numbers->SetChecked(options.Has(soNumbers));
    choices_.Store();
  };
  choices_.Restore();
}

void CaseSpelling::Check() {
  choices_.Restore();
  if (spell_.MainDictionaries().empty())
    throw Exception(
        Format("The spelling dictionary %s is missing. Install the program again.", {spell_.ConfigDefaultMain[0]}));
  texts_.clear();
  without_room_.clear();
  typed_in_ = editor_.Changed();
  std::string message = "The spelling check is complete." + NotChecked();
  editor_.SetChecking(true);
  spell_.BeginMultiPartCheck();
  const auto end = [this] {
    spell_.EndMultiPartCheck();
    editor_.SetChecking(false);
  };
  try {
    while (CheckText() && GoOn()) continue;
    if (editor_.SavesUnasked && editor_.GetModalResult() == mrNone) Keep();  // a window that closes asks
  } catch (...) {
    spell_.Cancel();
    end();
    throw;
  }
  end();
  const bool stopped = spell_.Cancelled();
  if (stopped) {
    message = "Stopped at " + editor_.Title() + ". The texts behind it were neither checked nor changed.";
    editor_.StatusLine().ShowStatusText(message);
  }
  if (!without_room_.empty())
    message +=
        "\r\n\r\nThese texts could not be corrected, as their column is too narrow: " + SomeOf(without_room_) +
        ".\r\n\r\ndocs/files.md says how a spreadsheet makes it wider.";
  if (!stopped || !without_room_.empty()) ShowMessage(message);
}

std::string CaseSpelling::NotChecked() const {
  const CasePlace& first = editor_.Place();
  const bool any_before =
      first.text_variable > 0 || study_.CaseFrom(first.record_number, study::Study::Step::Previous);
  return (any_before ? " The texts before " + editor_.Title() + " were not checked." : "") +
         (study_.Filter().FilterActive ? " Only cases that pass the filter were checked." : "");
}

bool CaseSpelling::CheckText() {
  spell_.TextNumber = static_cast<int>(texts_.size());
  texts_.push_back(editor_.Place());
  if (editor_.View().MayEdit()) spell_.CheckParser(editor_.View().MakeParser(), CheckMode::WholeText);
  return !spell_.Cancelled();
}

bool CaseSpelling::GoOn() {
  const std::optional<int> back = spell_.TextToUndo();
  const std::optional<CasePlace> next = back ? texts_[*back] : NextTextInQuestion();
  if (!next || !Keep()) return false;
  if (back) texts_.resize(*back);
  editor_.ShowPlace(*next);
  return true;
}

// Saves the text as it was corrected. False when the user wants to have it on the screen only.
bool CaseSpelling::Keep() {
  if (!editor_.Changed()) return true;
  editor_.SavesUnasked =
      editor_.SavesUnasked || ConfirmYesNo(editor_.Title() +
                                           " has been corrected. Save it in the data file, and go on saving each "
                                           "corrected text while this window is open?");
  try {
    if (editor_.SavesUnasked && editor_.Save()) return true;
  } catch (const study::ETextTooLong&) {
    if (typed_in_ && texts_.size() == 1) throw;  // what she has written herself stays on the screen
    without_room_.push_back(editor_.Title());
    spell_.ForgetText();
    editor_.ShowPlace(editor_.Place());  // as it was
    return true;
  }
  spell_.Cancel();
  return false;
}

std::optional<CasePlace> CaseSpelling::NextTextInQuestion() {
  const int variables = static_cast<int>(study_.Data().TextVariables().size());
  const CasePlace here = editor_.Place();
  std::optional<CasePlace> found;
  const auto search = [&](TProgress& progress) {
    int position = study_.PositionOfCase(here.record_number), first_variable = here.text_variable + 1;
    for (std::optional<int> record = here.record_number; record;
         record = study_.CaseFrom(*record, study::Study::Step::Next)) {
      for (int variable = std::exchange(first_variable, 0); variable < variables; ++variable) {
        if (!spell_.HasWordInQuestion(study_.CaseText(*record, variable))) continue;
        found = CasePlace{*record, variable};
        return;
      }
      progress.Percent(100.0 * ++position / std::max(study_.RecordCount(), 1));  // the filter may pass none
      if (progress.Stopped() || editor_.GetModalResult() != mrNone) spell_.Cancel();
      if (spell_.Cancelled()) return;
    }
  };
  if (workbench_.RunPass(search, &editor_.StatusLine()) != PassEnd::Finished) spell_.Cancel();
  return spell_.Cancelled() ? std::nullopt : found;
}

}  // namespace quillbox
