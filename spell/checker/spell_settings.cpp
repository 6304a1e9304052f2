#include "spell/checker/spell_settings.h"

#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/registry.h"
#include "spell/support/paths.h"

namespace quillbox::spelling {

void StartedList::DefineProperties(TFiler& filer) {
  TStringList::DefineProperties(filer);  // which writes nothing of an empty list, and reads either
  const auto write_empty = [](TWriter& writer) {
    writer.WriteListBegin();
    writer.WriteListEnd();
  };
  filer.DefineProperty("Strings", {}, write_empty, Empty());
}

SpellSettings::SpellSettings(TComponent* owner) : TComponent(owner) {
  ConfigDictionaryDir.OnChange = [this](TObject*) {
    if (!Loading() && config_.GetConfigLoaded()) ConfigChanged(true);
  };
}

SpellSettings::~SpellSettings() {
  try {
    config_.Save();
  } catch (const EStreamError&) {
    // Nobody is left to tell; the choices of before are still in the file.
  }
}

std::string SpellSettings::Version() { return GetSpellVersion(); }

void SpellSettings::Fire(const TNotifyEvent& event) {
  if (event) event(this);
}

void SpellSettings::SetConfigStorage(TConfigStorage storage) {
  if (std::exchange(storage_, storage) != storage) config_.Reload();
}

void SpellSettings::SetConfigID(const std::string& id) {
  if (std::exchange(id_, id) != id) config_.Reload();
}

void SpellSettings::SetConfigFilename(const std::string& name) {
  if (std::exchange(file_name_, name) != name && storage_ == csFile) config_.Reload();
}

void SpellSettings::SetConfigRegistryKey(const std::string& key) {
  if (std::exchange(registry_key_, key) != key && storage_ == csRegistry) config_.Reload();
}

Words SpellSettings::GetMSWordCustomDictionaries() {
  const TRegIniFile registry("Software\\Microsoft\\Shared Tools\\Proofing Tools");
  const std::string folder = JoinPath(GetSpecialFolder(SpecialFolder::ApplicationData), "Microsoft\\Proof");
  Words paths;
  for (int number = 1;; ++number) {
    const std::string name = registry.ReadString("Custom Dictionaries", std::to_string(number), "");
    if (name.empty()) return paths;
    const std::string path = HasFolder(name) ? name : JoinPath(folder, name);
    if (FileExists(path)) paths.push_back(path);
  }
}

std::string SpellSettings::ExpandConfigID(std::string text) const {
  constexpr std::string_view kMacro = "%ConfigID%";
  return text.find(kMacro) == text.npos ? text : ReplaceFirst(kMacro, ExpandPathMacros(id_), text);
}

std::string SpellSettings::ExpandPath(const std::string& text) const {
  return ExpandConfigID(ExpandPathMacros(text));
}

std::string SpellSettings::GetString(TSpellLanguageString id) {
  std::string text = GetInterfaceString(id, UILanguage);
  if (OnGetString) OnGetString(this, id, text);
  return text;
}

std::string SpellSettings::GetOptionCaption(TSpellOption option) {
  switch (option) {
    case soUser1: return ConfigUserOption1;
    case soUser2: return ConfigUserOption2;
    case soUser3: return ConfigUserOption3;
    case soUser4: return ConfigUserOption4;
    default: return GetString(static_cast<TSpellLanguageString>(option));
  }
}

}  // namespace quillbox::spelling
