#pragma once

#include <array>

#include "spell/ui/dialog_control.h"
#include "spell/ui/two_column_list.h"

namespace quillbox::spelling {

// The entries of one user dictionary, a sheet for each kind.
class TCustomDictionaryEditDialog : public BoundDialog {
 public:
  explicit TCustomDictionaryEditDialog(TComponent* owner = nullptr);

 protected:
  void DialogControlConfigurationAvailable() override;
  void DoShow() override;

 private:
  struct SheetTexts;
  struct Sheet {
    EntryKind kind = EntryKind::Ignore;
    TTabSheet* page = nullptr;
    TEdit *word = nullptr, *replacement = nullptr;  // the second for pairs only
    TListBox* list = nullptr;
    TButton *add = nullptr, *remove = nullptr;
  };
  TCustomDictionary& Dictionary() const { return *DialogControl->CustomDictionary(); }
  void BuildSheet(Sheet& sheet, const SheetTexts& texts);
  void DialogControlCustomDictionaryAvailable();
  std::string ReplacementOf(const std::string& word) const;
  void WordChanged(Sheet& sheet);
  void ReplacementChanged(Sheet& sheet);
  void ListClicked(Sheet& sheet);
  void AddEntry(Sheet& sheet);
  void DeleteEntry(Sheet& sheet);

  TPageControl* pages_ = nullptr;
  std::array<Sheet, 3> sheets_;
};

}  // namespace quillbox::spelling
