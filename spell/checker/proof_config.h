#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/base/lists.h"
#include "spell/checker/options.h"

namespace quillbox::spelling {

class SpellSettings;

// What the user has chosen: the dictionaries in use, the options, and where the dialog stood. It
// is loaded when it is first asked; the lists are edited in place, and each edit takes effect at once.
class TProofConfig : public TObject {
 public:
  explicit TProofConfig(SpellSettings& owner);

  TStringList& GetMainDictionaries() { return Loaded().main_; }
  TStringList& GetCustomDictionaries() { return Loaded().custom_; }  // the active one is among them
  TStringList& GetMSWordCustomDictionaries() { return Loaded().word_lists_; }
  TStringList& GetNewDictionaryPaths() { return Loaded().new_paths_; }
  std::string GetActiveCustom();  // with its macros expanded
  void SetActiveCustom(const std::string& name);
  TSpellOptions GetSpellOptions() { return Loaded().options_; }
  void SetSpellOptions(TSpellOptions options) { Set(options_, options); }
  int GetDialogX() { return Loaded().dialog_x_; }  // -1: it has not been shown yet
  int GetDialogY() { return Loaded().dialog_y_; }
  void SetDialogX(int x) { Set(dialog_x_, x); }
  void SetDialogY(int y) { Set(dialog_y_, y); }
  std::string GetUserData(const std::string& name);
  void SetUserData(const std::string& name, const std::string& value);
  // Several edits, after which the dictionaries are opened once.
  void Edit(const std::function<void()>& edits);

  bool GetConfigLoaded() const { return loaded_; }
  void SetConfigLoaded(bool loaded);
  void EnsureLoaded() {
    if (!loaded_) Load();
  }
  void Reload();
  void ResetToDefaults();
  void Save();  // raises when its file cannot be written

 private:
  class Store;
  TProofConfig& Loaded() {
    EnsureLoaded();
    return *this;
  }
  template <class T>
  void Set(T& field, T value) {
    EnsureLoaded();
    if (std::exchange(field, value) != value) NotifyChanged(false);
  }
  void NotifyChanged(bool reload_dictionaries);
  void Load();
  void TakeDefaults();
  void ReadStored(Store& store);
  void UseActiveCustom(const std::string& name);
  std::string* FindUserData(const std::string& name);

  SpellSettings& owner_;
  TStringList main_, custom_, word_lists_, new_paths_;
  std::string active_custom_;
  TSpellOptions options_;
  int dialog_x_ = -1, dialog_y_ = -1;
  std::vector<std::pair<std::string, std::string>> user_data_;

  // Where it was loaded from, and goes back to.
  TConfigStorage storage_ = csNone;
  std::string id_, place_;
  bool loaded_ = false, modified_ = false, reset_next_load_ = false;
  bool quiet_ = false;
};

}  // namespace quillbox::spelling
