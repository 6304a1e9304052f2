#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "spell/checker/spell_settings.h"
#include "spell/main_dictionary.h"
#include "spell/user/custom_dictionary.h"
#include "spell/words/phonetics_map.h"
#include "spell/words/suggestions_generator.h"

namespace quillbox::spelling {

// The second layer of the spell checker: the dictionaries in use, what they say of a word, and the
// suggestions for one that they don't know. A name without a folder is looked for in the
// dictionary folders.
class SpellDictionaries : public SpellSettings {
 public:
  using SpellSettings::SpellSettings;
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }

  // ---- Files (spell_dictionaries.cpp) ----
  Words GetAvailableMainDictionaries() { return ListDictionaryFiles("adm"); }
  Words GetAvailableCustomDictionaries();
  std::unique_ptr<TMainDictionary> OpenMainDictionary(const std::string& name);  // null when it cannot be
  std::unique_ptr<TCustomDictionary> OpenCustomDictionary(const std::string& name);
  static std::unique_ptr<TCustomDictionary> OpenMSWordCustomDictionary(const std::string& path);
  void SetCustomDictionaryInUse(const std::string& name, bool use);
  void SetMSWordCustomInUse(const std::string& path, bool use);
  void NewCustomDictionary(const std::string& name);  // both raise when the file cannot be changed
  void DeleteCustomDictionary(const std::string& name);
  bool RenameCustomDictionary(const std::string& old_name, const std::string& new_name);
  static std::string CustomFileName(const std::string& name);  // without a folder, ending in ".adu"

  // ---- In use ----
  const std::vector<std::unique_ptr<TMainDictionary>>& MainDictionaries() { return InUse().main_; }
  int GetMainLanguage() { return InUse().main_.empty() ? 0 : main_.front()->Language(); }
  TCustomDictionary* ActiveCustomDictionary() { return InUse().active_.get(); }  // takes added words
  TCustomDictionary& InternalDictionary() { return internal_; }  // of Ignore All and Change All; never saved
  void PromoteBestMainDictionary();
  void SaveDictionaries();  // a failure is told to OnSaveFailed, and the words are kept for the next try
  void ReleaseDictionaries();
  bool GetKeepDictionariesActive() const { return keep_active_; }
  void SetKeepDictionariesActive(bool on);
  // Its pairs are the one suggestion for their words.
  const std::string& GetMappingDictionaryName() const { return mapping_name_; }
  void SetMappingDictionaryName(const std::string& name);
  // What the user has chosen before is suggested first.
  bool GetSuggestionsLearning() const { return learns_; }
  void SetSuggestionsLearning(bool on);
  const std::string& GetSuggestionsLearningDict() const { return learning_name_; }
  void SetSuggestionsLearningDict(const std::string& name);
  bool MappingAutoReplace = true, SuggestionsAutoReplace = false;  // their pairs replace without asking

  // ---- Words (spell_words.cpp) ----
  bool WordInMainDictionaries(std::string_view word);
  bool WordKnown(std::string_view word);
  bool WordExcluded(std::string_view word);
  bool FindAutoCorrect(std::string_view word, std::string& replacement);
  bool IsPossessiveOfKnownWord(std::string_view word);

  // ---- Suggestions, the best first ----
  void GetSuggestions(const std::string& word, TStrings& list);
  virtual Words BuildSuggestions(const std::string& word, int most);          // -1: all
  void LearnChange(const std::string& word, const std::string& replacement);  // an empty one: forgets
  std::string LearnedFor(const std::string& word);
  int MaxSuggestions = -1;
  bool PhoneticSuggestions = true;
  TPhoneticsMap& PhoneticsMap() { return *phonetics_; }
  void SetPhoneticsMap(std::unique_ptr<TPhoneticsMap> map);  // null is ignored
  void SetSuggestionsGenerator(std::unique_ptr<TSuggestionsGenerator> generator);
  int GetPhoneticMaxDistance() const { return phonetics_->MaxDistance; }
  void SetPhoneticMaxDistance(int distance) { phonetics_->MaxDistance = distance; }
  int GetPhoneticDivisor() const { return phonetics_->Divisor; }
  void SetPhoneticDivisor(int divisor) { phonetics_->Divisor = divisor; }
  int GetPhoneticDepth() const { return phonetics_->GetDepth(); }
  void SetPhoneticDepth(int depth) { phonetics_->SetDepth(depth); }

  TNotifyEvent OnDictionariesChanged, OnAdjustPhoneticsMap;
  TEvent<std::unique_ptr<TCustomDictionary>&> OnCreateCustomDictionary;
  TEvent<const std::string&> OnSaveFailed;

 protected:
  virtual bool DictionariesBusy() const { return false; }
  virtual void LoadDictionaries();
  virtual void SaveFailed(const std::string& message);
  void TellOfDamage();  // once for each user dictionary in use that cannot be read
  virtual void DictionaryDamaged(const std::string& message) {}
  virtual bool SuggestionWordExists(std::string_view word);
  void RefreshDictionaries();  // with what other programs have added

 private:
  using CustomList = std::vector<std::unique_ptr<TCustomDictionary>>;
  SpellDictionaries& InUse() {
    Configuration().EnsureLoaded();
    return *this;
  }
  Words told_;  // damaged files
  Words SearchPath();
  Words ListDictionaryFiles(const std::string& extension);
  std::string CustomPath(const std::string& name);
  std::vector<TCustomDictionary*> SavedDictionaries() const;
  std::unique_ptr<TCustomDictionary> KeptOrOpened(CustomList& before, const std::string& name);
  void ReloadIfLoaded();
  Words WordsWithOtherAccents(const std::string& word);
  void AddPhoneticSuggestions(const std::string& word, Words& list);

  std::vector<std::unique_ptr<TMainDictionary>> main_;
  CustomList custom_;  // without the active one
  CustomList word_lists_;
  std::unique_ptr<TCustomDictionary> active_, mapping_, learning_;
  TCustomDictionary internal_;
  std::string mapping_name_, learning_name_ = "%AppDir%\\%UserName%_sp.adl";
  bool learns_ = true, keep_active_ = false;
  std::unique_ptr<TPhoneticsMap> phonetics_ = std::make_unique<TPhoneticsMap>();
  std::unique_ptr<TSuggestionsGenerator> generator_ = std::make_unique<TSuggestionsGenerator>();
};

}  // namespace quillbox::spelling
