#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "controls/entry/outline.h"
#include "dictionaries/drag_list.h"
#include "dictionaries/word_commands.h"
#include "workbench/pass_bar.h"

namespace quillbox {

// The words or phrases of the texts that the dictionary does not hold yet on one side, its
// categories on the other. It stays open beside the main window, and follows the study.
class TDragDictDlg : public TForm, private study::StudyListener {
 public:
  TDragDictDlg(workbench::Workbench& workbench, WordCommands& commands);
  void Open(std::shared_ptr<const PhraseList> phrases);  // null: on the words

 protected:
  void Activate() override;
  bool CloseQuery() override;

 private:
  void BuildWordSide(TWinControl* parent);
  void BuildCategorySide(TWinControl* parent);
  void OptionsChanged() override;
  void CountEnded() override;

  bool ShowsPhrases() const { return source_->GetItemIndex() == 1; }
  void SourceChange();
  void ShowCategories();
  void ShowWords();
  bool HasFreedWords() const;
  void ListFreedWords();
  std::vector<DragList::Item> Candidates() const;
  void ShowState();

  void AddTo(outline::TOutlineNodePlus* node);
  void Select(const outline::TOutlineNodePlus& entry);
  void ChangeEntry(int key);
  void NewCategory();
  void ShowInContext();

  workbench::Workbench& workbench_;
  study::Study& study_;
  WordCommands& commands_;
  std::shared_ptr<const PhraseList> phrases_;

  std::vector<std::string> shown_lines_;  // of the dictionary, when the words were last shown

  TComboBox *source_ = nullptr, *order_ = nullptr;
  TEdit* filter_ = nullptr;
  DragList* words_ = nullptr;
  TOutlineCPlus* all_cat_ = nullptr;  // a copy: the study's tree is shown on the dictionary page
  std::unordered_map<const outline::TOutlineNodePlus*, study::EntryRef> originals_;  // by their copies
  TButton *add_ = nullptr, *context_ = nullptr;
  workbench::PassBar* bar_ = nullptr;
};

}  // namespace quillbox
