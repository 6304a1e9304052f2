#include "spell/checker/spell_dictionaries.h"

#include "platform/base/files.h"
#include "spell/support/paths.h"

namespace quillbox::spelling {

// ---- Files ----

Words SpellDictionaries::SearchPath() {
  Words folders;
  for (const TStrings* list :
       std::initializer_list<const TStrings*>{&ConfigDictionaryDir, &Configuration().GetNewDictionaryPaths()})
    for (int i = 0; i < list->GetCount(); ++i) folders.push_back(ExcludeTrailingDelimiter(ExpandPath((*list)[i])));
  for (std::string& folder : folders) std::replace(folder.begin(), folder.end(), '\\', '/');  // messages name them
  return folders;
}

Words SpellDictionaries::ListDictionaryFiles(const std::string& extension) {
  Words names;
  for (const std::string& folder : SearchPath()) {
    for (const std::string& name : FindFiles(folder, "*." + extension))
      if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
  }
  return names;
}

Words SpellDictionaries::GetAvailableCustomDictionaries() {
  Words names = ListDictionaryFiles("adu");
  const std::string active = Configuration().GetActiveCustom();
  if (!active.empty() && !HoldsInAnyCase(names, active)) names.insert(names.begin(), active);
  return names;
}

std::unique_ptr<TMainDictionary> SpellDictionaries::OpenMainDictionary(const std::string& name) {
  Words paths = HasFolder(name) ? Words{ExpandPath(name)} : SearchPath();
  for (std::string& path : paths) {
    if (!HasFolder(name)) path = JoinPath(path, ExpandPath(name));
    auto dictionary = std::make_unique<TMainDictionary>();
    try {
      dictionary->LoadFromFile(path);
    } catch (const EMathError&) {
      continue;  // damaged; a later folder may hold a sound one
    }
    if (dictionary->FileName() == path) return dictionary;
  }
  return nullptr;
}

std::string SpellDictionaries::CustomPath(const std::string& name) {
  const std::string expanded = ExpandPath(name);
  const Words folders = SearchPath();
  if (HasFolder(expanded) || folders.empty()) return expanded;
  for (const std::string& folder : folders)
    if (FileExists(JoinPath(folder, expanded))) return JoinPath(folder, expanded);
  return JoinPath(folders.front(), expanded);
}

std::unique_ptr<TCustomDictionary> SpellDictionaries::OpenCustomDictionary(const std::string& name) {
  if (name.empty()) return nullptr;
  std::unique_ptr<TCustomDictionary> dictionary;
  if (OnCreateCustomDictionary) OnCreateCustomDictionary(this, dictionary);
  if (!dictionary) dictionary = std::make_unique<TCustomDictionary>();
  const std::string path = CustomPath(name);
  for (TCustomDictionary* open : SavedDictionaries())
    if (open->GetFileName() == path) open->Save();
  dictionary->SetFileName(path);
  if (dictionary->GetFileName() != path) return nullptr;
  return dictionary;
}

std::unique_ptr<TCustomDictionary> SpellDictionaries::OpenMSWordCustomDictionary(const std::string& path) try {
  TStringList lines;
  lines.LoadFromFile(path);
  auto dictionary = std::make_unique<TCustomDictionary>();
  for (int i = 0; i < lines.GetCount(); ++i) dictionary->AddIgnore(lines.Text(i));
  return dictionary;
} catch (const EStreamError&) {
  return nullptr;
}

void SpellDictionaries::SetCustomDictionaryInUse(const std::string& name, bool use) {
  TProofConfig& config = Configuration();
  TStringList& list = config.GetCustomDictionaries();
  const int index = list.IndexOf(name);
  if (use && index < 0 && OpenCustomDictionary(name)) list.Add(name);
  if (use || index < 0) return;
  config.Edit([&] {
    list.Delete(index);
    if (SameLetters(config.GetActiveCustom(), name)) config.SetActiveCustom(list.Empty() ? std::string() : list[0]);
  });
}

void SpellDictionaries::SetMSWordCustomInUse(const std::string& path, bool use) {
  TStringList& list = Configuration().GetMSWordCustomDictionaries();
  const int index = list.IndexOf(path);
  if (!use && index >= 0) list.Delete(index);
  if (use && index < 0 && FileExists(path)) list.Add(path);
}

std::string SpellDictionaries::CustomFileName(const std::string& name) {
  std::string file = ExtractFileName(name);
  std::erase(file, '%');  // a macro in it could lead anywhere
  return ChangeFileExt(file, ".adu");
}

void SpellDictionaries::NewCustomDictionary(const std::string& name) {
  const std::string file = CustomFileName(name);
  const std::unique_ptr<TCustomDictionary> dictionary = OpenCustomDictionary(file);
  if (!dictionary)
    throw EFileError("The dictionary \"" + CustomPath(file) + "\" cannot be made. Choose another name.");
  dictionary->SetModified();
  if (!dictionary->Save()) throw EFileError(dictionary->SaveError());
  SetCustomDictionaryInUse(file, true);
}

// Also a damaged one. It is out of use first, or its words would be saved once more.
void SpellDictionaries::DeleteCustomDictionary(const std::string& name) {
  TProofConfig& config = Configuration();
  const std::string path = CustomPath(name), active = config.GetActiveCustom(),
                    in_use = config.GetCustomDictionaries().GetCommaText();
  SetCustomDictionaryInUse(name, false);
  if (!FileExists(path) || DeleteFile(path)) return;
  config.Edit([&] {
    config.GetCustomDictionaries().SetCommaText(in_use);
    config.SetActiveCustom(active);
  });
  throw EFileError("\"" + path + "\" cannot be deleted. See whether its folder is read-only.");
}

bool SpellDictionaries::RenameCustomDictionary(const std::string& old_name, const std::string& new_name) {
  if (old_name == new_name || !HoldsInAnyCase(GetAvailableCustomDictionaries(), old_name)) return false;
  const std::unique_ptr<TCustomDictionary> dictionary = OpenCustomDictionary(old_name);
  if (!dictionary || ChangeFileExt(CustomFileName(new_name), "").empty()) return false;
  const std::string file = CustomFileName(new_name);
  const std::string path = ExtractFilePath(dictionary->GetFileName()) + file;
  if (FileExists(path) || !CanCreateFile(path)) return false;
  dictionary->SetModified();
  if (!dictionary->Save() || !RenameFile(dictionary->GetFileName(), path)) return false;

  TProofConfig& config = Configuration();
  config.Edit([&] {
    TStringList& list = config.GetCustomDictionaries();
    if (const int index = list.IndexOf(old_name); index >= 0) {
      list.Delete(index);
      list.Add(file);
    }
    if (SameLetters(config.GetActiveCustom(), old_name)) config.SetActiveCustom(file);
  });
  return true;
}

// ---- In use ----

std::vector<TCustomDictionary*> SpellDictionaries::SavedDictionaries() const {
  std::vector<TCustomDictionary*> all{active_.get(), learning_.get()};
  for (const auto& dictionary : custom_) all.push_back(dictionary.get());
  std::erase(all, nullptr);
  return all;
}

// One that is open stays, with the words that it could not save yet.
std::unique_ptr<TCustomDictionary> SpellDictionaries::KeptOrOpened(CustomList& before, const std::string& name) {
  const std::string path = CustomPath(name);
  for (std::unique_ptr<TCustomDictionary>& open : before) {
    if (!open || open->GetFileName() != path) continue;
    open->Refresh();
    return std::move(open);
  }
  return OpenCustomDictionary(name);
}

void SpellDictionaries::LoadDictionaries() {
  TProofConfig& config = Configuration();
  const auto add_each = [](auto& in_use, const TStrings& names, const auto& open) {
    in_use.clear();
    for (int i = 0; i < names.GetCount(); ++i)
      if (auto dictionary = open(names[i])) in_use.push_back(std::move(dictionary));
  };
  add_each(main_, config.GetMainDictionaries(),
           [this](const std::string& name) { return OpenMainDictionary(name); });
  add_each(word_lists_, config.GetMSWordCustomDictionaries(), OpenMSWordCustomDictionary);

  CustomList before = std::exchange(custom_, {});
  before.push_back(std::move(active_));
  const std::string active = config.GetActiveCustom();
  add_each(custom_, config.GetCustomDictionaries(), [&](const std::string& name) {
    return SameLetters(ExpandPath(name), active) ? nullptr : KeptOrOpened(before, name);
  });
  active_ = KeptOrOpened(before, active);
  before.clear();

  if (!mapping_) mapping_ = OpenCustomDictionary(mapping_name_);
  if (!learning_ && learns_) learning_ = OpenCustomDictionary(learning_name_);
  generator_->SetLanguage(GetMainLanguage());
  Fire(OnDictionariesChanged);
}

void SpellDictionaries::ReloadIfLoaded() {
  if (Configuration().GetConfigLoaded()) LoadDictionaries();
}

void SpellDictionaries::SetMappingDictionaryName(const std::string& name) {
  if (std::exchange(mapping_name_, name) == name) return;
  mapping_.reset();
  ReloadIfLoaded();
}

void SpellDictionaries::SetSuggestionsLearning(bool on) {
  if (std::exchange(learns_, on) == on) return;
  learning_.reset();
  if (on) ReloadIfLoaded();
}

void SpellDictionaries::SetSuggestionsLearningDict(const std::string& name) {
  if (std::exchange(learning_name_, name) == name) return;
  learning_.reset();
  if (learns_) ReloadIfLoaded();
}

void SpellDictionaries::PromoteBestMainDictionary() {
  if (main_.empty()) return;
  const auto best = std::max_element(
      main_.begin(), main_.end(), [](const auto& a, const auto& b) { return a->WordsFound() < b->WordsFound(); });
  std::rotate(main_.begin(), best, best + 1);
  generator_->SetLanguage(GetMainLanguage());
}

void SpellDictionaries::RefreshDictionaries() {
  for (TCustomDictionary* dictionary : SavedDictionaries()) dictionary->Refresh();
}

void SpellDictionaries::SaveDictionaries() {
  for (TCustomDictionary* dictionary : SavedDictionaries()) {
    const std::string told = dictionary->SaveError();
    if (!dictionary->Save() && dictionary->SaveError() != told) SaveFailed(dictionary->SaveError());
  }
}

void SpellDictionaries::TellOfDamage() {
  TProofConfig& config = Configuration();
  if (!config.GetConfigLoaded()) return;
  Words names{config.GetActiveCustom()};
  for (int i = 0; i < config.GetCustomDictionaries().GetCount(); ++i)
    names.push_back(config.GetCustomDictionaries()[i]);
  for (const std::string& name : names) {
    const std::string path = name.empty() ? "" : CustomPath(name);
    const std::vector<TCustomDictionary*> open = SavedDictionaries();
    const bool opened =
        std::any_of(open.begin(), open.end(), [&](const auto* d) { return d->GetFileName() == path; });
    if (opened || !FileExists(path) || std::find(told_.begin(), told_.end(), path) != told_.end()) continue;
    told_.push_back(path);
    DictionaryDamaged("The user dictionary \"" + path +
                      "\" is damaged, so its words are not known. Put a copy of it back, or delete it in the "
                      "options of the spelling check.");
  }
}

void SpellDictionaries::SaveFailed(const std::string& message) {
  if (OnSaveFailed) OnSaveFailed(this, message);
}

void SpellDictionaries::ReleaseDictionaries() {
  if (keep_active_ || DictionariesBusy()) return;
  SaveDictionaries();
  for (const auto& dictionary : main_) dictionary->SetActive(false);
  for (TCustomDictionary* dictionary : SavedDictionaries()) dictionary->SetActive(false);
  try {
    Configuration().Save();
  } catch (const EStreamError& error) {
    SaveFailed(error.Message());
  }
}

void SpellDictionaries::SetKeepDictionariesActive(bool on) {
  keep_active_ = on;
  ReleaseDictionaries();
}

}  // namespace quillbox::spelling
