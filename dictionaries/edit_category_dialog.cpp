#include "dictionaries/edit_category_dialog.h"

#include <algorithm>

#include "dictionaries/typed_words.h"
#include "engine/dictionary.h"
#include "engine/text_functions.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace outline;
using namespace study;
using namespace workbench;

double WeightFrom(const std::string& text) {
  const std::optional<double> weight = ReadWeight(text);
  if (!weight || *weight < 0 || *weight > 1000)
    throw Exception(
        "The weight must be a number from 0 to 1000, for example 1. A negative one counts too, but can only be "
        "written into the file, with a text editor: BAD (-1).");
  return *weight;
}

std::string CategoryNameFrom(const std::string& text) {
  constexpr size_t kLongest = 200;
  std::string name = text;
  for (const char other_line_or_level : {'\t', '\r', '\n'})
    std::replace(name.begin(), name.end(), other_line_or_level, ' ');
  name = TrimBlanks(name);
  if (name.empty()) throw Exception("Type a name for the category.");
  if (name.size() > kLongest)
    throw Exception(Format("The name of a category has at most %d letters. For a list of words, choose \"Words\".",
                           {kLongest}));
  if (IsWordEntry(name, false))
    throw Exception(
        "The name of a category cannot hold a blank followed by \"(\": this is how the weight of a word begins.");
  return name;
}

std::string NameTakenText(const TOutlineNodePlus& entry, const std::string& name) {
  return Format("There is %s \"%s\" in this place already. Choose another name or another place.",
                {IsWord(entry) ? "an entry" : "a category", name});
}

TEditCatDlg::TEditCatDlg(TOutlineNodePlus& entry, const EngineOptions& options)
    : entry_(&entry), options_(options), word_(IsWord(entry)) {
  TColumn* column = MakeDialogFrame(*this, word_ ? "Edit word" : "Edit category");
  auto* table = Make<TTable>(column, 2);
  table->StretchColumn = 1;
  name_label_ = Make<TLabel>(table, word_ ? "W&ord:" : "&Name:");
  name_ = Make<TEdit>(table, NameOf(entry));
  name_->SetName("EntryName");
  name_->SetWidthInChars(40);
  name_label_->FocusControl = name_;
  weight_label_ = Make<TLabel>(table, "&Weight:");
  weight_ = Make<TEdit>(Make<TRow>(table), word_ ? WordText(entry.GetText()).weight : "");  // as wide as a number
  weight_->SetName("EntryWeight");
  weight_->SetWidthInChars(8);
  weight_label_->FocusControl = weight_;
  weight_label_->SetVisible(word_);
  weight_->SetVisible(word_);
  AddOkCancel(column, [this] { Check(); });
}

std::optional<std::string> TEditCatDlg::NewName() {
  const std::string text(TrimBlanks(name_->GetText()));
  if (text == TrimBlanks(NameOf(*entry_))) return {};
  if (!word_) return CategoryNameFrom(text);
  const std::string entries = ReadTypedWords(AsPhrase(text), options_);
  if (entries.empty())
    throw Exception("Type a word. The words of a phrase are joined by \"_\"; \"*\" stands for any ending.");
  return AsPhrase(entries);
}

std::optional<std::string> TEditCatDlg::NewWeight() const {
  const std::string& text = weight_->GetText();
  if (!word_ || text == WordText(entry_->GetText()).weight) return {};
  return WeightText(WeightFrom(text));
}

void TEditCatDlg::Check() {
  if (!entry_) throw Exception("This entry is no longer in the dictionary: the file has been changed elsewhere.");
  NewWeight();
  new_name_ = NewName();
  if (new_name_ && HasNamesake(*entry_, *new_name_)) throw Exception(NameTakenText(*entry_, *new_name_));
}

bool TEditCatDlg::ShowForm() {
  name_->SelectAll();
  SetActiveControl(name_);
  return ShowModal() == mrOk;
}

void TEditCatDlg::Apply() {
  if (word_)
    ChangeWord(*entry_, new_name_, NewWeight());
  else if (new_name_)
    entry_->SetText(*new_name_);
}

}  // namespace quillbox
