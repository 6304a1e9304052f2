#include "spell/checker/proof_config.h"

#include <optional>

#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/registry.h"
#include "platform/base/scope_guards.h"
#include "spell/checker/spell_settings.h"
#include "spell/support/paths.h"

namespace quillbox::spelling {
namespace {

constexpr std::pair<TSpellOption, const char*> kOptionKeys[] = {{soUpcase, "_soUpcase"},
                                                                {soNumbers, "_soNumbers"},
                                                                {soHTML, "_soHTML"},
                                                                {soInternet, "_soInternet"},
                                                                {soQuoted, "_soQuoted"},
                                                                {soAbbreviations, "_soAbbreviations"},
                                                                {soPrimaryOnly, "_soPrimaryOnly"},
                                                                {soRepeated, "_soRepeated"},
                                                                {soLiveSpelling, "_soLiveSpelling"},
                                                                {soLiveCorrect, "_soLiveCorrect"},
                                                                {soUser1, "_soUser1"},
                                                                {soUser2, "_soUser2"},
                                                                {soUser3, "_soUser3"},
                                                                {soUser4, "_soUser4"}};

}  // namespace

// The storage for the time of one load or save.
class TProofConfig::Store {
 public:
  explicit Store(const TProofConfig& config) : config_(config) {
    if (config.storage_ == csFile) {
      ForceFolders(ExtractFileDir(config.place_));
      file_.emplace(config.place_);
    }
    if (config.storage_ == csRegistry) registry_.emplace(config.place_);
  }

  std::string ReadString(const std::string& key, const std::string& fallback) {
    if (file_) return file_->ReadString(config_.id_, key, fallback);
    if (registry_) return registry_->ReadString(config_.id_, key, fallback);
    std::string value = fallback;
    SpellSettings& owner = config_.owner_;
    if (config_.storage_ == csCallback && owner.OnConfigReadString)
      owner.OnConfigReadString(&owner, config_.id_, key, fallback, value);
    return value;
  }

  void WriteString(const std::string& key, const std::string& value) {
    if (file_) file_->WriteString(config_.id_, key, value);
    if (registry_) registry_->WriteString(config_.id_, key, value);
    SpellSettings& owner = config_.owner_;
    if (config_.storage_ == csCallback && owner.OnConfigWriteString)
      owner.OnConfigWriteString(&owner, config_.id_, key, value);
  }

  int ReadNumber(const std::string& key, const std::string& fallback) {
    constexpr std::int64_t kLargest = 100'000;
    return static_cast<int>(std::clamp(StrToIntDef(ReadString(key, fallback), -1), -kLargest, kLargest));
  }

  void ReadList(const std::string& key, TStrings& list) {
    list.Clear();
    const int count = ReadNumber(key + "_count", "-");
    for (int i = 0; i < count; ++i)
      if (const std::string item = ReadString(key + "_" + IntToStr(i), ""); !item.empty()) list.Add(item);
  }

  void WriteList(const std::string& key, const TStrings& list) {
    WriteString(key + "_count", IntToStr(list.GetCount()));
    for (int i = 0; i < list.GetCount(); ++i) WriteString(key + "_" + IntToStr(i), list[i]);
  }

  void Flush() {
    if (file_) file_->UpdateFile();
    if (registry_) registry_->UpdateFile();
  }

 private:
  const TProofConfig& config_;
  std::optional<TIniFile> file_;
  std::optional<TRegIniFile> registry_;
};

TProofConfig::TProofConfig(SpellSettings& owner) : owner_(owner) {
  new_paths_.SetSorted(true);
  for (TStringList* list : {&main_, &custom_, &word_lists_, &new_paths_})
    list->OnChange = [this](TObject*) { NotifyChanged(true); };
}

void TProofConfig::NotifyChanged(bool reload_dictionaries) {
  if (!loaded_ || quiet_) return;
  modified_ = true;
  owner_.ConfigChanged(reload_dictionaries);
}

void TProofConfig::Edit(const std::function<void()>& edits) {
  EnsureLoaded();
  {
    const ScopedValue quiet(quiet_, true);
    edits();
  }
  NotifyChanged(true);
}

std::string TProofConfig::GetActiveCustom() { return owner_.ExpandPath(Loaded().active_custom_); }

void TProofConfig::SetActiveCustom(const std::string& name) {
  if (name != Loaded().active_custom_) Edit([&] { UseActiveCustom(name); });
}

void TProofConfig::UseActiveCustom(const std::string& name) {
  active_custom_ = name;
  if (!name.empty() && custom_.IndexOf(name) < 0) custom_.Add(name);
}

std::string* TProofConfig::FindUserData(const std::string& name) {
  for (auto& pair : Loaded().user_data_)
    if (AnsiSameText(pair.first, name)) return &pair.second;
  return nullptr;
}

std::string TProofConfig::GetUserData(const std::string& name) {
  const std::string* value = FindUserData(name);
  return value ? *value : std::string();
}

void TProofConfig::SetUserData(const std::string& name, const std::string& value) {
  if (std::string* stored = FindUserData(name))
    *stored = value;
  else
    user_data_.emplace_back(name, value);
  NotifyChanged(false);
}

// ---- Loading and saving ----

void TProofConfig::SetConfigLoaded(bool loaded) {
  if (loaded) return EnsureLoaded();
  Save();
  loaded_ = false;
}

void TProofConfig::Reload() {
  if (!loaded_) return;
  Save();
  Load();
}

void TProofConfig::ResetToDefaults() {
  reset_next_load_ = true;
  Reload();
}

void TProofConfig::Load() {
  loaded_ = false;
  storage_ = owner_.GetConfigStorage();
  id_ = owner_.ExpandPath(owner_.GetConfigID());
  place_ = owner_.ExpandPath(storage_ == csFile ? owner_.GetConfigFilename() : owner_.GetConfigRegistryKey());
  {
    Store store(*this);
    const bool first_run = store.ReadString("_FirstRun", "-") == "-";
    std::exchange(reset_next_load_, false) || first_run ? TakeDefaults() : ReadStored(store);
  }
  loaded_ = true;
  owner_.Fire(owner_.OnConfigLoaded);
  NotifyChanged(true);
}

void TProofConfig::TakeDefaults() {
  main_.Assign(owner_.ConfigDefaultMain);
  custom_.Assign(owner_.ConfigDefaultCustom);
  word_lists_.Clear();
  if (owner_.ConfigUseMSWordCustom && owner_.ConfigDefaultUseMSWordCustom) {
    for (const std::string& path : owner_.GetMSWordCustomDictionaries()) word_lists_.Add(path);
  }
  options_ = owner_.ConfigDefaultOptions;
  dialog_x_ = dialog_y_ = -1;
  new_paths_.Clear();
  UseActiveCustom(owner_.ExpandConfigID(owner_.ConfigDefaultActiveCustom));
}

void TProofConfig::ReadStored(Store& store) {
  store.ReadList("_Main", main_);
  store.ReadList("_Custom", custom_);
  store.ReadList("_MSWordCustom", word_lists_);
  UseActiveCustom(store.ReadString("_ActiveCustom", ""));
  for (const auto& [option, key] : kOptionKeys) options_.Set(option, store.ReadString(key, "-") == "+");
  dialog_x_ = store.ReadNumber("_DialogX", "-1");
  dialog_y_ = store.ReadNumber("_DialogY", "-1");
  store.ReadList("_NewPaths", new_paths_);
  TStringList names;
  store.ReadList("_UserData", names);
  user_data_.clear();
  for (int i = 0; i < names.GetCount(); ++i)
    user_data_.emplace_back(names[i], store.ReadString("User_" + names[i], ""));
}

void TProofConfig::Save() {
  if (!modified_ || !loaded_) return;
  Store store(*this);
  store.WriteString("_FirstRun", "+");
  store.WriteList("_Main", main_);
  store.WriteList("_Custom", custom_);
  store.WriteList("_MSWordCustom", word_lists_);
  store.WriteString("_ActiveCustom", active_custom_);
  for (const auto& [option, key] : kOptionKeys) store.WriteString(key, options_.Has(option) ? "+" : "-");
  store.WriteString("_DialogX", IntToStr(dialog_x_));
  store.WriteString("_DialogY", IntToStr(dialog_y_));
  store.WriteList("_NewPaths", new_paths_);
  TStringList names;
  for (const auto& pair : user_data_) names.Add(pair.first);
  store.WriteList("_UserData", names);
  for (const auto& [name, value] : user_data_) store.WriteString("User_" + name, value);
  store.Flush();
  modified_ = false;
  owner_.Fire(owner_.OnConfigSaved);
}

}  // namespace quillbox::spelling
