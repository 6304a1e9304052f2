#include "dictionaries/edit_category_dialog.h"

#include "engine/text_functions.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace study;
using namespace workbench;

double WeightFrom(const std::string& text) {
  double weight = -1;
  int wrong = 0;
  if (!TryStrToFloat(text, weight)) weight = Val(text, wrong);
  if (wrong || weight < 0 || weight > 1000)
    throw Exception("The weight must be a number from 0 to 1000, for example 1.");
  return weight;
}

std::string CategoryNameFrom(const std::string& text) {
  const std::string name(TrimBlanks(text));
  if (name.empty()) throw Exception("Type a name for the category.");
  if (IsWordEntry(name))
    throw Exception(
        "The name of a category cannot hold a blank followed by \"(\": this is how the weight of a word begins.");
  return name;
}

TEditCatDlg::TEditCatDlg(const EngineOptions& options) : options_(options) {
  TColumn* column = MakeDialogFrame(*this, "");
  auto* table = Make<TTable>(column, 2);
  table->StretchColumn = 1;
  name_label_ = Make<TLabel>(table);
  name_ = Make<TEdit>(table);
  name_->SetName("EntryName");
  name_->SetWidthInChars(40);
  name_label_->FocusControl = name_;
  weight_label_ = Make<TLabel>(table, "&Weight:");
  weight_ = Make<TEdit>(Make<TRow>(table));  // as wide as a number
  weight_->SetWidthInChars(8);
  weight_label_->FocusControl = weight_;
  AddOkCancel(column, [this] { check_(Entry()); });
}

std::string TEditCatDlg::Entry() const {
  if (!word_) return CategoryNameFrom(name_->GetText());
  std::string text(TrimBlanks(name_->GetText()));
  for (char& c : text)
    if (c == ' ') c = '_';
  const std::string word = CleanWord(text, options_);
  if (word.empty())
    throw Exception("Type a word. The words of a phrase are joined by \"_\"; \"*\" stands for any ending.");
  return WordEntry(word, WeightFrom(weight_->GetText()));
}

bool TEditCatDlg::Edit(std::string& entry, std::function<void(const std::string&)> check) {
  check_ = std::move(check);
  word_ = IsWordEntry(entry);
  SetCaption(word_ ? "Edit word" : "Edit category");
  name_label_->SetCaption(word_ ? "W&ord:" : "&Name:");
  name_->SetText(std::string(EntryName(entry)));
  weight_->SetText(EntryWeight(entry));
  weight_label_->SetVisible(word_);
  weight_->SetVisible(word_);
  name_->SelectAll();
  SetActiveControl(name_);
  if (ShowModal() != mrOk) return false;
  const std::string changed = Entry();
  const bool differs = changed != entry;
  entry = changed;
  return differs;
}

}  // namespace quillbox
