#include "dictionaries/change_to_dialog.h"

#include "dictionaries/edit_category_dialog.h"
#include "dictionaries/typed_words.h"
#include "engine/text_functions.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace outline;
using namespace study;
using namespace workbench;

TChangeToDlg::TChangeToDlg(TOutlineTree& dictionary, const std::string& name, const EngineOptions& options,
                           Remark remark)
    : dictionary_(dictionary), options_(options), remark_of_(std::move(remark)) {
  TColumn* column = MakeDialogFrame(*this, "Add Words / Categories");
  SetClientSize(460, 460);

  auto* mode = Make<TRow>(column);
  Make<TLabel>(mode, "Add:");
  words_ = Make<TRadioButton>(mode, "&Words");
  categories_ = Make<TRadioButton>(mode, "&Categories");
  words_->OnClick = categories_->OnClick = [this](TObject*) { ModeChange(); };

  auto* table = Make<TTable>(column, 2);
  table->StretchColumn = 1;
  from_label_ = Make<TLabel>(table);
  from_str_ = Make<TEdit>(table);
  from_str_->SetName("FromStr");
  from_str_->OnChange = [this](TObject*) { WordsTyped(); };
  from_label_->FocusControl = from_str_;
  Make<TLabel>(table);
  remark_ = Make<TLabel>(table);
  remark_->SetName("Remark");
  remark_->WordWrap = true;
  weight_label_ = Make<TLabel>(table, "Wei&ght:");
  weight_ = Make<TEdit>(Make<TRow>(table), "1");  // as wide as a number
  weight_->SetWidthInChars(8);
  weight_label_->FocusControl = weight_;

  auto* to_label = Make<TLabel>(column, "&To:");
  to_str_ = Make<TOutlinePlus>(column);
  to_str_->SetStretch(1);
  to_str_->OnClick = [this](TObject*) { proposed_ = 0; };
  to_str_->SetName("ToStr");
  to_label->FocusControl = to_str_;
  to_str_->Tree().BeginUpdate();
  categories_shown_.emplace_back(&dictionary.Root());
  AddCategories(*to_str_->Tree().AddChild(to_str_->Tree().Root(), name), dictionary.Root());
  to_str_->Tree().EndUpdate();
  to_str_->FullExpand();

  auto* below = Make<TRow>(column);
  new_label_ = Make<TLabel>(below, "&New category there:");
  new_category_ = Make<TEdit>(below);
  new_category_->SetName("NewCategory");
  new_category_->SetStretch(1);
  new_category_->SetPlaceholder("none: add to the chosen one");
  new_category_->OnChange = [this](TObject*) { ProposePlace(); };
  new_label_->FocusControl = new_category_;

  AddOkCancel(column, [this] { Check(); });
}

// From top to bottom, so that the numbers of the nodes are those of what they stand for.
void TChangeToDlg::AddCategories(TOutlineNodePlus& copy, TOutlineNodePlus& category) {
  for (TOutlineNodePlus* node = category.FirstChild(); node; node = node->NextSibling()) {
    if (IsWord(*node)) continue;
    categories_shown_.emplace_back(node);
    AddCategories(*to_str_->Tree().AddChild(copy, node->GetText()), *node);
  }
}

void TChangeToDlg::ModeChange() {
  const bool words = words_->GetChecked();
  from_label_->SetCaption(words ? "W&ords:" : "N&ame:");
  from_str_->SetPlaceholder(words ? "parted by blanks or commas, a phrase as NEW_YORK" : "");
  for (TControl* control : {static_cast<TControl*>(weight_label_), static_cast<TControl*>(weight_),
                            static_cast<TControl*>(new_label_), static_cast<TControl*>(new_category_)})
    control->SetVisible(words);
  WordsTyped();
  ProposePlace();
}

void TChangeToDlg::WordsTyped() {
  const std::string text = from_str_->GetText();
  const bool words = words_->GetChecked();
  if (words && text.find_first_of("\t\r\n") != text.npos) {  // a list that was pasted: its lines are phrases
    from_str_->SetText(LinesAsEntries(text));
    return from_str_->Select(static_cast<int>(from_str_->GetText().size()), 0);
  }
  const std::string remark = words ? remark_of_(text) : "";
  remark_->SetCaption(remark);
  remark_->SetVisible(!remark.empty());
}

// Until the user chooses one.
void TChangeToDlg::ProposePlace() {
  if (to_str_->GetSelectedItem() != proposed_) return;
  const bool new_category = !words_->GetChecked() || !TrimBlanks(new_category_->GetText()).empty();
  proposed_ = new_category && last_used_ > 1 ? to_str_->GetItem(last_used_)->Parent()->Index() : last_used_;
  to_str_->SetSelectedItem(proposed_);
}

TOutlineNodePlus& TChangeToDlg::Target() const {
  const EntryRef& category = categories_shown_[static_cast<size_t>(to_str_->GetSelectedItem() - 1)];
  if (!category) throw Exception("This category is no longer in the dictionary. Choose another.");
  return *category;
}

void TChangeToDlg::Check() {
  const int deepest = kMaxCategoryLevels - (words_->GetChecked() ? 1 : 0);
  int level = Target().GetLevel();
  if (words_->GetChecked()) {
    if (TrimBlanks(from_str_->GetText()).empty()) throw Exception("Type the words to add, parted by blanks.");
    WeightFrom(weight_->GetText());
    if (!TrimBlanks(new_category_->GetText()).empty()) {
      CategoryNameFrom(new_category_->GetText());
      ++level;
    }
    if (level == 0) throw Exception("Choose the category for these words, or type the name of a new one.");
  } else {
    CategoryNameFrom(from_str_->GetText());
    ++level;
  }
  if (level > deepest) throw Exception(Format("A dictionary has at most %d levels.", {kMaxCategoryLevels}));
  if (words_->GetChecked()) entries_ = ReadTypedWords(from_str_->GetText(), options_);
}

bool TChangeToDlg::ShowForm(bool word_mode, const std::string& text, TOutlineNodePlus* target) {
  for (int i = 1; target && i <= to_str_->GetItemCount(); ++i)
    if (categories_shown_[static_cast<size_t>(i - 1)] == target) last_used_ = i;
  to_str_->SetSelectedItem(proposed_);
  (word_mode ? words_ : categories_)->SetChecked(true);
  ModeChange();
  from_str_->SetText(text);
  if (text.empty())
    SetActiveControl(from_str_);
  else
    SetActiveControl(to_str_);
  return ShowModal() == mrOk;
}

TOutlineNodePlus* TChangeToDlg::Apply(int& added) {
  TOutlineNodePlus* category = &Target();
  if (!words_->GetChecked()) {
    const int before = category->ChildCount();
    TOutlineNodePlus& made = CategoryBelow(dictionary_, *category, CategoryNameFrom(from_str_->GetText()));
    added = category->ChildCount() - before;
    return &made;
  }
  if (!TrimBlanks(new_category_->GetText()).empty())
    category = &CategoryBelow(dictionary_, *category, CategoryNameFrom(new_category_->GetText()));
  added = AddWords(dictionary_, *category, entries_, WeightFrom(weight_->GetText()), options_);
  return category;
}

}  // namespace quillbox
