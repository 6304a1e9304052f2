#pragma once

#include <string>
#include <vector>

#include "app/main_page.h"
#include "controls/entry/outline.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TFileDialog;

// The categorisation dictionary, the exclusion list and the stemming rules. The tree
// on this page is the dictionary: it is what counts use, and every change is saved at
// once.
class DictionaryPage : public MainPage {
 public:
  explicit DictionaryPage(TForm1& main);
  std::string Title() const override { return "&Dictionaries"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;
  void CountsChanged() override { TakeOverOverlap(); }

  void SaveTrees();        // what could not be saved when it was changed
  bool MayClose();         // false: the user wants to save a changed dictionary elsewhere
  void CheckFiles();       // a missing file: its option goes off, its name turns red
  void TakeOverOverlap();  // the user may have allowed overlaps when a run asked

  // Asks for a category and adds the words to it; false when nothing was added.
  bool AskForCategory(const std::vector<std::string>& words);
  // Takes words and categories out of the tree, after a question when several entries
  // go; false when nothing was removed.
  bool RemoveWords(const std::vector<std::string>& words);
  int AddToExclusionList(const std::vector<std::string>& words);  // how many are new

 private:
  // A file of words that the user chooses: its switch, its name, the tree that shows it.
  struct WordFile {
    std::string kind, extension;  // as file dialogs tell them
    TCheckBox* active = nullptr;
    TEdit* name = nullptr;
    TButton* save_as = nullptr;
    TCustomOutline* tree = nullptr;
    TRadioButton* show = nullptr;
    bool open = false;  // it could be read whole
  };
  // What a count depends on and no more than a tick.
  struct Check {
    const char* key;
    bool EngineOptions::*field;
    TCheckBox* box;
  };

  void AddFile(TWinControl* table, WordFile& file, const std::string& caption);
  void BuildViewer(TWinControl* parent);
  void BuildChoices(TWinControl* parent);
  TCheckBox* AddCheck(TWinControl* parent, const std::string& caption, bool EngineOptions::*field, const char* key);
  void Changed();  // an option: the counts are out of date
  void UpdateControls();
  WordFile& Shown() const;

  // dictionary_page_files.cpp
  void Open(WordFile& file, const std::string& name);
  void Read(WordFile& file);  // raises when it cannot be read whole
  void OpenClick(WordFile& file);
  bool NewClick(WordFile& file);
  void SaveAsClick(WordFile& file);
  bool Ask(TFileDialog& dialog, const WordFile& file) const;
  bool Save(WordFile& file);  // false after a word to the user
  // The installed list stays as it is: from the first change on the user has a copy.
  void MakeOwnExclusionList();
  void SetLevels(int levels);

  // dictionary_page_edit.cpp
  void AddClick();
  void EditClick();
  void DeleteClick();
  void NodeMoved();
  bool AddEntries(bool word_mode, const std::string& text, TOutlineNodePlus* target);
  void DictionaryChanged();

  WordFile dictionary_{"Categorization dictionaries", "CAT"};
  WordFile exclusion_{"Exclusion lists", "EXC"};
  TCheckBox* stemming_active_;
  TComboBox* stemming_list_;
  TOutlineCPlus* list_box_;
  TOutlinePlus* e_list_box_;
  TLabel* note_;  // in place of an empty tree
  TButton* add_button_;
  TButton* edit_button_;
  TButton* delete_button_;
  TWinControl* choices_;
  TSpinEdit* include_level_;
  TCheckBox* can_select_;
  TCheckBox* overlap_;
  std::vector<Check> checks_;
  std::string target_;  // the path of the category that words went to last
  bool saved_ = true;   // the dictionary's file holds what the tree shows
  bool quiet_ = false;  // the program sets controls, not the user
};

}  // namespace quillbox
