#pragma once

#include <string>

#include "app/pages/main_page.h"
#include "controls/entry/outline.h"
#include "dictionaries/word_commands.h"
#include "workbench/option_controls.h"

namespace quillbox {

// The categorisation dictionary, the exclusion list and the stemming rules. The trees
// belong to the study; this page shows them and lets the user edit them.
class DictionaryPage : public MainPage {
 public:
  DictionaryPage(TComponent* owner, workbench::Workbench& workbench, WordCommands& commands);
  std::string Title() const override { return "D&ictionaries"; }
  void Shown() override { study_.RefreshWordFiles(); }

 private:
  // The controls of one word file.
  struct FileView {
    study::WordFile& file;
    TCheckBox* active = nullptr;
    TEdit* name = nullptr;
    TButton* save_as = nullptr;
    TRadioButton* show = nullptr;
    TCustomOutline* tree = nullptr;
  };
  enum class Move { Up, Down, Out, In };

  // While a pass reads with these words, a change is taken back.
  bool Refuses();
  void AddFile(TWinControl* table, FileView& view, const std::string& caption);
  void AddStemming(TWinControl* table);
  void BuildViewer(TWinControl* parent);
  void BuildChoices(TWinControl* parent);
  void ActiveClick(FileView& view);
  void OptionsChanged() override;
  std::string WhyAbsent(const study::WordFile& file) const;
  void ShowFile(FileView& view);
  void ShowViewer();
  FileView& InFront() { return exclusion_.show->GetChecked() ? exclusion_ : dictionary_; }

  // ---- Editing (dictionary_page_edit.cpp) ----
  void BuildMenu();
  void TreeKeyDown(int& key, TShiftState shift);
  void AddClick();
  void SuggestBtnClick();
  void Suggest(SuggestionKind kind);
  void EditClick();
  void DeleteClick();
  void MoveNode(Move move);
  void PutEntry(outline::TOutlineNodePlus& entry, outline::TOutlineNodePlus& place, outline::TAttachMode mode);
  void Select(outline::TOutlineNodePlus& entry);

  WordCommands& commands_;
  workbench::OptionControls options_;
  FileView dictionary_{study_.Dictionary()};
  FileView exclusion_{study_.ExclusionList()};
  TComboBox* stemming_list_ = nullptr;
  TLabel* stemming_note_ = nullptr;
  TOutlineCPlus* list_box_ = nullptr;
  TLabel* note_ = nullptr;  // in place of an empty tree
  TButton* add_button_ = nullptr;
  TButton* edit_button_ = nullptr;
  TButton* delete_button_ = nullptr;
  TButton* suggest_button_ = nullptr;
  TButton* drag_button_ = nullptr;
  TWinControl* choices_ = nullptr;
  TSpinEdit* include_level_ = nullptr;
};

}  // namespace quillbox
