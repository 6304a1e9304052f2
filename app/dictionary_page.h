#pragma once

#include <string>
#include <vector>

#include "app/main_page.h"

namespace quillbox {

// The categorisation dictionary, the exclusion list and the stemming rules. The tree
// on this page is the dictionary: it is saved before each count and read back by it.
class DictionaryPage : public MainPage {
 public:
  explicit DictionaryPage(TForm1& main);
  std::string Title() const override { return "&Dictionaries"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;

  void SaveTrees();         // each to the file that it was loaded from
  void CheckFiles();        // a missing file: its option goes off, its name turns red
  void ReloadExclusionList();
  // Asks for a category and adds the words to it; false when cancelled.
  bool AskForCategory(const std::vector<std::string>& words);
  // Takes words and categories out of the tree, after a question when several entries
  // go; false when nothing was removed.
  bool RemoveWords(const std::vector<std::string>& words);
};

}  // namespace quillbox
