#pragma once

#include <string>

#include "platform/base/component.h"
#include "spell/checker/proof_config.h"
#include "spell/support/interface_strings.h"
#include "spell/words/word_list.h"

namespace quillbox::spelling {

// A list that begins with something in it: a form stores it when it was emptied, too.
class StartedList : public TStringList {
 public:
  explicit StartedList(const char* first) { Add(first); }
  void DefineProperties(TFiler& filer) override;
};

// The first layer of the spell checker: where its configuration is kept, what a new user starts
// with, and the language that it speaks. Paths may hold the macros of support/paths.h and %ConfigID%.
class SpellSettings : public TComponent {
 public:
  explicit SpellSettings(TComponent* owner);
  ~SpellSettings() override;  // saves the configuration
  static std::string Version();
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }

  TProofConfig& Configuration() { return config_; }
  TConfigStorage GetConfigStorage() const { return storage_; }
  void SetConfigStorage(TConfigStorage storage);
  const std::string& GetConfigID() const { return id_; }  // whose configuration it is
  void SetConfigID(const std::string& id);
  const std::string& GetConfigFilename() const { return file_name_; }
  void SetConfigFilename(const std::string& name);
  const std::string& GetConfigRegistryKey() const { return registry_key_; }
  void SetConfigRegistryKey(const std::string& key);
  StartedList ConfigDictionaryDir{"%AppDir%"};  // where dictionaries are looked for; new ones go into the first

  StartedList ConfigDefaultMain{"American.adm"};
  TStringList ConfigDefaultCustom;
  std::string ConfigDefaultActiveCustom = "%ConfigID%.adu";
  TSpellOptions ConfigDefaultOptions = {soLiveSpelling, soLiveCorrect, soInternet, soAbbreviations, soRepeated};
  bool ConfigUseMSWordCustom = true, ConfigDefaultUseMSWordCustom = false;
  TSpellOptions ConfigAvailableOptions = {soUpcase, soNumbers, soPrimaryOnly, soRepeated};  // in the dialog
  std::string ConfigUserOption1, ConfigUserOption2, ConfigUserOption3, ConfigUserOption4;   // their captions
  Words GetMSWordCustomDictionaries();  // the word lists of a word processor that the registry names

  std::string ExpandConfigID(std::string text) const;
  std::string ExpandPath(const std::string& text) const;

  TSpellLanguageType UILanguage = ltEnglish;
  std::string GetString(TSpellLanguageString id);
  std::string GetOptionCaption(TSpellOption option);

  TNotifyEvent OnConfigLoaded, OnConfigSaved;
  // With csCallback: the ID, the key, the default when reading, and the value.
  TEvent<const std::string&, const std::string&, const std::string&, std::string&> OnConfigReadString;
  TEvent<const std::string&, const std::string&, const std::string&> OnConfigWriteString;
  TEvent<TSpellLanguageString, std::string&> OnGetString;

  virtual void ConfigChanged(bool reload_dictionaries) {}
  void Fire(const TNotifyEvent& event);

 private:
  TConfigStorage storage_ = csRegistry;
  std::string id_ = "%UserName%";
  std::string file_name_ = "%AppDir%\\Spell.cfg";
  std::string registry_key_ = "Software\\Quillbox\\%AppName%";
  TProofConfig config_{*this};
};

}  // namespace quillbox::spelling
