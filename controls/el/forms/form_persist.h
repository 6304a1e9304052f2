#pragma once

#include "controls/el/forms/hook.h"
#include "controls/el/store/property_store.h"
#include "platform/ui/forms.h"

namespace quillbox::el {

enum TElPersistOption : unsigned {
  epoState = 1,
  epoPosition = 2,
  epoProperties = 4,
  epoActiveControl = 8,
  epoSize = 16
};
using TElPersistOptions = unsigned;

// Limits of a window, taken when it is shown; 0 leaves the desktop's own.
struct TElMinMaxInfo : TPersistent {
  const ClassInfo& Class() const override;
  void Assign(const TPersistent& source) override;
  int MaxSizeX = 0, MaxSizeY = 0, MaxPosX = 0, MaxPosY = 0;  // when it is maximised
  int MinTrackX = 0, MinTrackY = 0, MaxTrackX = 0, MaxTrackY = 0;
};

// Keeps the state of the form that owns it in a store, under the form's name: saved when the form is
// hidden, restored when it is shown.
class TElFormPersist : public TComponent {
 public:
  explicit TElFormPersist(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void DefineProperties(TFiler& filer) override;  // "PropsToStore"
  void Loaded() override;

  void SaveState();
  void RestoreState();  // onto a visible screen, and never smaller than the form's content
  void SaveProperties();
  void RestoreProperties();

  TRef<TElIniFile> Storage;
  std::string StoragePath;
  TElPersistOptions PersistOptions = epoState | epoPosition | epoSize;
  TElMinMaxInfo MinMaxInfo;
  TElStoredProps StoredProps;
  TNotifyEvent OnSave, OnRestore;
  bool GetActive() const { return hook_.GetActive(); }
  void SetActive(bool on) { hook_.SetActive(on); }
  bool GetTopMost() const { return top_most_; }
  void SetTopMost(bool on);
  bool GetFlipped() const { return flipped_; }
  void SetFlipped(bool on);  // rolled up to its title bar

 protected:
  virtual void DoSave();
  virtual void DoRestore();
  void BeforeDestruction() override;

 private:
  std::string StorageKey() const;
  void VisibilityChanges();
  void RestoreBounds();
  void ApplyLimits();
  void ApplyFlipped();
  TRef<TForm> form_;
  TElHook hook_;
  int unflipped_height_ = 0;
  bool top_most_ = false, flipped_ = false, limited_ = false;
};

}  // namespace quillbox::el
