#include "controls/el/store/sound_map.h"

#include "controls/el/tools/change.h"
#include "controls/el/tools/strings.h"
#include "controls/el/tools/tools.h"
#include "platform/base/reference_property.h"

namespace quillbox::el {

const ClassInfo& TElSoundMap::Info() {
  using T = TElSoundMap;
  static const ClassInfo info = ClassTable<T>("TElSoundMap", TComponent::Info())
                                    .Field("Mute", &T::Mute, false)
                                    .Add(Reference<T, TElIniFile>("Storage", &T::GetStorage, &T::SetStorage))
                                    .Property("StoragePath", &T::GetStoragePath, &T::SetStoragePath)
                                    .Property("ApplicationKey", &T::GetApplicationKey, &T::SetApplicationKey)
                                    .Property("ApplicationName", &T::GetApplicationName, &T::SetApplicationName)
                                    .Property("Scheme", &T::GetScheme, &T::SetScheme, std::string(".current"));
  return info;
}
const ClassInfo& TElSoundMap::Class() const { return Info(); }

TElSoundMap::TElSoundMap(TComponent* owner) : TComponent(owner) {
  registry_.SetPath("\\AppEvents");
  registry_.SetUseRegistry(true);
  registry_.LazyWrite = false;
}

void TElSoundMap::Loaded() {
  TComponent::Loaded();
  if (!storage_) storage_path_.clear();
  if (!application_name_.empty()) WriteApplicationName();  // only now is the store known
}

std::string TElSoundMap::ApplicationPath() {
  return storage_path_ + Store().GetDelimiter() + "Schemes\\Apps\\" + application_key_;
}

void TElSoundMap::Play(const std::string& event) {
  if (Mute) return;
  const std::string file(TrimBlanks(GetEventSound(event)));
  if (!file.empty() && IsEventEnabled(event)) PlaySoundFile(file);
}

std::string TElSoundMap::GetEventSound(const std::string& event) {
  std::string file;
  Store().ReadString(ApplicationPath() + '\\' + event + '\\' + scheme_, "", file, "");
  return file;
}

bool TElSoundMap::IsEventEnabled(const std::string& event) {
  bool disabled = false;
  Store().ReadBool(ApplicationPath() + '\\' + event, "Disabled", disabled, false);
  return !disabled;
}

void TElSoundMap::SetApplicationName(const std::string& name) {
  if (Changes(application_name_, name) && !Loading()) WriteApplicationName();
}

void TElSoundMap::WriteApplicationName() { Store().WriteString(ApplicationPath(), "", application_name_); }

void TElSoundMap::SetApplicationKey(const std::string& key) {
  if (!IsValidKeyName(key)) throw Exception("Key name contains invalid characters");
  application_key_ = key;
}

void TElSoundMap::SetScheme(const std::string& scheme) {
  if (!IsValidKeyName(scheme)) throw Exception("Scheme name contains invalid characters");
  scheme_ = scheme;
}

void TElSoundMap::SetStoragePath(const std::string& path) {
  if (storage_ || Loading()) storage_path_ = path;
}

void TElSoundMap::SetStorage(TElIniFile* storage) {
  storage_ = storage;
  if (storage)
    FreeNotification(storage);
  else
    storage_path_.clear();
}

void TElSoundMap::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == storage_) SetStorage(nullptr);
  TComponent::Notification(component, operation);
}

}  // namespace quillbox::el
