#pragma once

#include "controls/entry/collections.h"
#include "controls/entry/controller.h"
#include "controls/entry/entry_errors.h"
#include "controls/entry/entry_labels.h"
#include "platform/ui/forms.h"

namespace quillbox {

class TOvcGraphicControl : public TGraphicControl {
 public:
  using TGraphicControl::TGraphicControl;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string About() const { return kEntryControlsVersion; }
};

// A window control that can have an attached label and collections, and tells of
// focus changes when they are over.
class TOvcCustomControl : public TCustomControl, public TOvcCollectionStreamer, public TOvcLabelledControl {
 public:
  explicit TOvcCustomControl(TComponent* owner);
  ~TOvcCustomControl() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string About() const { return kEntryControlsVersion; }
  TOvcLabelInfo& LabelInfo() override { return label_info_; }

  TNotifyEvent AfterEnter, AfterExit;  // once the focus change is complete

  void SetBounds(int left, int top, int width, int height) override;
  void CMVisibleChanged() override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void Loaded() override;

 protected:
  void Notification(TComponent* component, TOperation operation) override;
  void GetChildren(const std::function<void(TComponent*)>& visit) override;

 private:
  TOvcLabelInfo label_info_;
};

// One that needs the controller of its form. Without any, making its window raises
// ENoControllerAssigned.
class TOvcCustomControlEx : public TOvcCustomControl {
 public:
  using TOvcCustomControl::TOvcCustomControl;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TOvcController* GetController() const;  // the form's own, unless another was set
  virtual void SetController(TOvcController* controller) { controller_ = controller; }

 protected:
  void CreateWnd() override;

 private:
  TRef<TOvcController> controller_;
};

// A control that is an item of its owner's collection. A derived class joins at the
// end of its constructor:  JoinCollection();
class TOvcCollectibleControl : public TOvcCustomControl {
 public:
  explicit TOvcCollectibleControl(TComponent* owner);
  ~TOvcCollectibleControl() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void SetName(const std::string& name) override;
  virtual std::string DisplayName() const { return ClassName(); }
  TOvcCollection* Collection() const { return collection_; }

 protected:
  // Raises when the owner has no collection, or none for this class.
  void JoinCollection();

 private:
  TOvcCollection* collection_ = nullptr;
};

}  // namespace quillbox
