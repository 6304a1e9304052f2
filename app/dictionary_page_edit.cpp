// Changes of the categorisation dictionary and of the exclusion list.
#include <algorithm>

#include "app/dictionary_page.h"
#include "app/main_form.h"
#include "dictionaries/category_tree.h"
#include "dictionaries/change_to_dialog.h"
#include "dictionaries/edit_category_dialog.h"
#include "engine/dictionary_files.h"
#include "engine/text_functions.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

std::string Joined(const std::vector<std::string>& words) {
  std::string text;
  for (std::string word : words) {
    std::replace(word.begin(), word.end(), ' ', '_');  // the words of a phrase
    text += (text.empty() ? "" : " ") + word;
  }
  return text;
}

void ShowNode(TOutlineCPlus& tree, TOutlineNodePlus& node) {
  std::vector<TOutlineNodePlus*> above;
  for (TOutlineNodePlus* up = node.Parent(); up != &tree.Tree().Root(); up = up->Parent()) above.push_back(up);
  for (auto up = above.rbegin(); up != above.rend(); ++up) (*up)->Expand();
  tree.SetSelectedItem(node.Index());
}

}  // namespace

void DictionaryPage::AddClick() {
  if (&Shown() == &exclusion_) {
    std::string text;
    if (!InputQuery("Exclusion list", "Words that are not to be counted, parted by blanks:", text)) return;
    TStringList words;
    SplitOnBlanks(text, words);
    std::vector<std::string> list;
    for (int i = 0; i < words.GetCount(); ++i) list.push_back(words.Text(i));
    if (AddToExclusionList(list) > 0) main_.SimplyReActivate();
    return;
  }
  TOutlineNodePlus* node = list_box_->SelectedNode();
  if (node && IsWordEntry(node->GetText())) node = node->Parent();
  AddEntries(node != nullptr, "", node);
}

void DictionaryPage::EditClick() {
  TOutlineNodePlus* node = Shown().tree->SelectedNode();
  if (!node) return;
  std::string text = node->GetText();
  if (&Shown() == &dictionary_) {
    if (!TEditCatDlg(main_.CurrentOptions()).Edit(text)) return;
    node->SetText(text);
    return DictionaryChanged();
  }
  if (!InputQuery("Exclusion list", "Word:", text) || text == node->GetText()) return;
  DeleteClick();
  AddToExclusionList({text});
}

void DictionaryPage::DeleteClick() {
  WordFile& file = Shown();
  TOutlineNodePlus* node = file.tree->SelectedNode();
  if (!node) return;
  const int below = EntriesBelow(*node);
  if (below > 0 && !ConfirmYesNo(Format("Delete \"%s\" with the %d entries in it?", {node->GetText(), below})))
    return;
  file.tree->Tree().Delete(*node);
  if (&file == &dictionary_) return DictionaryChanged();
  MakeOwnExclusionList();
  if (!Save(exclusion_)) Open(exclusion_, exclusion_.name->GetText());
  UpdateControls();
  main_.SimplyReActivate();
}

// The selected node is the moved one, or the collapsed one that it went into.
void DictionaryPage::NodeMoved() {
  TOutlineTree& tree = list_box_->Tree();
  TOutlineNodePlus* node = list_box_->SelectedNode();
  if (IsWordEntry(node->GetText()) && node->HasChildren()) {  // nothing stands in a word, only beside it
    TOutlineNodePlus* moved = node->FirstChild();
    tree.MoveTo(*node, *moved, oaInsert);
    node = moved;
    list_box_->SetSelectedItem(node->Index());
  }
  if (LowestLevel(*node) > kMaxCategoryLevels) {
    Open(dictionary_, dictionary_.name->GetText());  // as it was before
    throw Exception(Format("A dictionary has at most %d levels.", {kMaxCategoryLevels}));
  }
  DictionaryChanged();
}

void DictionaryPage::DictionaryChanged() {
  // One word about a folder that cannot be written is enough.
  if (saved_ || FileIsWritable(dictionary_.name->GetText())) saved_ = Save(dictionary_);
  SetLevels(std::max(LowestLevel(list_box_->Tree().Root()), 2));
  UpdateControls();
  main_.SimplyReActivate();
}

// ---- Words from everywhere ----

bool DictionaryPage::AddEntries(bool word_mode, const std::string& text, TOutlineNodePlus* target) {
  TChangeToDlg dialog(list_box_->Tree(), ExtractFileName(dictionary_.name->GetText()), main_.CurrentOptions());
  if (!dialog.ShowForm(word_mode, text, target)) return false;
  int added = 0;
  TOutlineNodePlus* category = dialog.Apply(added);
  target_ = category->GetFullPath();
  dictionary_.active->SetChecked(true);
  DictionaryChanged();
  ShowNode(*list_box_, *category);
  main_.ShowStatusText(Format("%d new in the dictionary, in %s", {added, category->GetText()}));
  return added > 0;
}

bool DictionaryPage::AskForCategory(const std::vector<std::string>& words) {
  if (words.empty()) return false;
  if (!dictionary_.open &&
      (!ConfirmYesNo("No categorization dictionary is open. Do you want to begin a new one?") ||
       !NewClick(dictionary_)))
    return false;
  TOutlineNodePlus* target = nullptr;
  for (int i = 1; !target_.empty() && i <= list_box_->GetItemCount(); ++i)
    if (list_box_->GetItem(i)->GetFullPath() == target_) target = list_box_->GetItem(i);
  return AddEntries(true, Joined(words), target);
}

bool DictionaryPage::RemoveWords(const std::vector<std::string>& words) {
  TOutlineTree& tree = list_box_->Tree();
  const std::vector<TOutlineNodePlus*> entries = FindEntries(tree, words, main_.CurrentOptions());
  if (entries.empty()) {
    main_.ShowStatusText("Not in the categorization dictionary: " + Joined(words));
    return false;
  }
  int count = 0;
  for (const TOutlineNodePlus* entry : entries) count += 1 + EntriesBelow(*entry);
  if (count > 1 && !ConfirmYesNo(Format("Remove %d entries from the categorization dictionary?", {count})))
    return false;
  tree.BeginUpdate();
  for (TOutlineNodePlus* entry : entries) tree.Delete(*entry);
  tree.EndUpdate();
  DictionaryChanged();
  return true;
}

int DictionaryPage::AddToExclusionList(const std::vector<std::string>& words) {
  if (!exclusion_.open &&
      (!ConfirmYesNo("No exclusion list is open. Do you want to begin a new one?") || !NewClick(exclusion_)))
    return 0;
  MakeOwnExclusionList();
  const int added = AddExclusionText(main_.CurrentOptions(), Joined(words));
  if (added == 0) return 0;
  Open(exclusion_, exclusion_.name->GetText());
  exclusion_.active->SetChecked(true);
  return added;
}

}  // namespace quillbox
