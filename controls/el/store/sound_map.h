#pragma once

#include "controls/el/store/ini_file.h"

namespace quillbox::el {

// Plays the sounds that the user has given to a program's events. They stand in the registry, or in
// a store, under Schemes\Apps\<application>\<event>\<scheme>.
class TElSoundMap : public TComponent {
 public:
  explicit TElSoundMap(TComponent* owner = nullptr);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;

  void Play(const std::string& event);
  std::string GetEventSound(const std::string& event);
  bool IsEventEnabled(const std::string& event);

  bool Mute = false;
  const std::string& GetApplicationName() const { return application_name_; }
  void SetApplicationName(const std::string& name);  // is written at once
  const std::string& GetApplicationKey() const { return application_key_; }
  void SetApplicationKey(const std::string& key);
  const std::string& GetScheme() const { return scheme_; }
  void SetScheme(const std::string& scheme);
  const std::string& GetStoragePath() const { return storage_path_; }
  void SetStoragePath(const std::string& path);  // only with a storage
  TElIniFile* GetStorage() const { return storage_; }
  void SetStorage(TElIniFile* storage);

 protected:
  void Notification(TComponent* component, TOperation operation) override;

 private:
  TElIniFile& Store() { return storage_ ? *storage_ : registry_; }
  std::string ApplicationPath();
  void WriteApplicationName();
  TElIniFile registry_;
  TElIniFile* storage_ = nullptr;
  std::string storage_path_, application_key_, application_name_;
  std::string scheme_ = ".current";
};

}  // namespace quillbox::el
