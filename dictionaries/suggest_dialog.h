#pragma once

#include <string>
#include <vector>

#include "dictionaries/suggestions.h"
#include "platform/ui/forms.h"
#include "spell/ui/two_column_list.h"

namespace quillbox {

// Offers words like an entry of the dictionary, to be ticked.
class TSuggestDlg : public TForm {
 public:
  TSuggestDlg(const std::string& entry, SuggestionKind kind, std::vector<SuggestedWord> words,
              const std::string& category);
  std::vector<std::string> Ask();  // none when the user cancels

 private:
  std::vector<std::string> Ticked() const;

  const std::vector<SuggestedWord> words_;
  spelling::TwoColumnList<TCheckListBox>* list_;
};

}  // namespace quillbox
