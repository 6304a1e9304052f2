#pragma once

#include <vector>

#include "spell/ui/dialog_control.h"

namespace quillbox::spelling {

// The user's own dictionaries: which are in use; making, renaming, editing and deleting them.
// F2, or a click on the chosen name, renames.
class TCustomDictionariesDialog : public BoundDialog {
 public:
  explicit TCustomDictionariesDialog(TComponent* owner = nullptr) : BoundDialog(owner) {}

 protected:
  void DialogControlConfigurationAvailable() override;

 private:
  struct TListEntry {
    enum class Kind { Internal, Custom, WordList } kind;
    std::string name;
  };
  void Fill(const std::string& chosen);
  bool InUse(const TListEntry& entry) const;
  const TListEntry* Chosen() const;
  void CustomDictionariesSelectItem();
  void CustomDictionariesChange();
  void CustomDictionariesEditing();
  void CustomDictionariesEdited(bool take);
  void EditButtonClick();
  void DeleteButtonClick();
  void NewButtonClick();

  std::vector<TListEntry> entries_;
  TCheckListBox* list_ = nullptr;
  TEdit* rename_ = nullptr;
  TButton *edit_ = nullptr, *delete_ = nullptr, *ok_ = nullptr;
  int chosen_before_click_ = -1;
};

// Asks for the name of a new dictionary.
class TNewCustomDictionary : public BoundDialog {
 public:
  explicit TNewCustomDictionary(TComponent* owner = nullptr) : BoundDialog(owner) {}
  std::string EnteredName() const { return name_->GetText(); }

 protected:
  void DialogControlConfigurationAvailable() override;

 private:
  TEdit* name_ = nullptr;
};

}  // namespace quillbox::spelling
