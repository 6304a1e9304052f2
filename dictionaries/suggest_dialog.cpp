#include "dictionaries/suggest_dialog.h"

#include "platform/base/numbers.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;

TSuggestDlg::TSuggestDlg(const std::string& entry, SuggestionKind kind, std::vector<SuggestedWord> words,
                         const std::string& category)
    : words_(std::move(words)) {
  constexpr int kListWidth = 380, kListHeight = 280;
  const bool beginning = kind == SuggestionKind::SameBeginning;
  TColumn* column =
      MakeDialogFrame(*this, (beginning ? "Words that begin like " : "Spellings similar to ") + entry);
  list_ = MakeLabelled<spelling::TwoColumnList<TCheckListBox>>(
      column, "&Tick the words to add" + (category.empty() ? ":" : " to " + AsCaption(category) + ":"));
  list_->SetName("Suggestions");
  list_->SetBounds(0, 0, kListWidth, kListHeight);
  list_->SecondText = [this](int row) {
    const double frequency = words_[row].frequency;
    return frequency == 0 ? std::string() : FloatToStr(frequency) + " in the texts";
  };
  for (const SuggestedWord& each : words_) list_->Items().Add(each.word);
  list_->SetItemIndex(0);

  auto* buttons = Make<TButtonRow>(column);
  TButton* add = AddOkButton(buttons, "&Add");
  buttons->AddButton("Cancel", mrCancel);
  add->SetEnabled(false);
  list_->OnClickCheck = [this, add](TObject*) { add->SetEnabled(!Ticked().empty()); };
}

std::vector<std::string> TSuggestDlg::Ticked() const {
  std::vector<std::string> ticked;
  for (int row = 0; row < std::ssize(words_); ++row)
    if (list_->GetChecked(row)) ticked.push_back(words_[row].word);
  return ticked;
}

std::vector<std::string> TSuggestDlg::Ask() { return ShowModal() == mrOk ? Ticked() : std::vector<std::string>(); }

}  // namespace quillbox
