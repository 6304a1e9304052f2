#pragma once

#include "controls/el/drawing/backgrounds.h"
#include "controls/el/drawing/fills.h"
#include "controls/el/forms/hook.h"
#include "platform/ui/std_controls.h"

namespace quillbox::el {

class TCustomElImageForm;

// Hears of the changes of one image form, and of its end; either may die first.
class TImgFormChangeLink {
 public:
  TImgFormChangeLink() = default;
  virtual ~TImgFormChangeLink() { Follow(nullptr); }
  TImgFormChangeLink(const TImgFormChangeLink&) = delete;
  TImgFormChangeLink& operator=(const TImgFormChangeLink&) = delete;
  TCustomElImageForm* LinkedForm() const { return form_; }
  void Follow(TCustomElImageForm* form);
  // The piece of the background behind `control`. False without a form, and for its host.
  bool PaintBehind(const TControl& control, TCanvas& canvas) const;
  virtual void DoChange();
  TNotifyEvent OnChange;

 private:
  friend class TCustomElImageForm;
  TCustomElImageForm* form_ = nullptr;
};

// One background for a window and the controls on it. It can also cut the window to the shape of a
// picture, and let the user drag the window by its empty places.
class TCustomElImageForm : public TComponent {
 public:
  explicit TCustomElImageForm(TComponent* owner);
  ~TCustomElImageForm() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;

  // `origin`: where the canvas's own lies in the host. `direct`: it is the host's.
  void PaintFormBackground(TCanvas& canvas, const TRect& rect, bool direct, TPoint origin);
  void AttachLink(TImgFormChangeLink& link);
  void DetachLink(TImgFormChangeLink& link);
  void NotifyLinks();
  TWinControl* HostControl() const;  // Control, else the owner

  TWinControl* GetControl() const { return control_; }
  void SetControl(TWinControl* control);
  TBitmap& Background() { return background_; }
  void SetBackground(const TBitmap& picture) { background_ = picture; }
  TElBkGndType GetBackgroundType() const { return type_; }
  void SetBackgroundType(TElBkGndType type);
  TColor GetGradientStartColor() const { return gradient_.start; }
  void SetGradientStartColor(TColor color);
  TColor GetGradientEndColor() const { return gradient_.end; }
  void SetGradientEndColor(TColor color);
  int GetGradientSteps() const { return gradient_.steps; }
  void SetGradientSteps(int steps);

  TImage* GetFormImage() const { return image_.Get(); }
  void SetFormImage(TImage* image);
  bool GetChangeFormRegion() const { return change_region_; }
  void SetChangeFormRegion(bool on);
  TColor GetTransparentColor() const { return transparent_color_; }
  void SetTransparentColor(TColor color);

  bool MoveForm = false;
  TRef<TGraphicControl> CaptionControl;  // when set, only this drags the window

 protected:
  void Notification(TComponent* component, TOperation operation) override;
  void BeforeDestruction() override;

 private:
  void HostEventComes(TControlEvent& event, bool& handled);
  void HostEventPassed(const TControlEvent& event);
  void WatchForDrags(TControl& control);
  void Pressed(const TControl& control, TControlEvent& event);
  TRect LayoutOf(TWinControl& host, TPoint& origin);
  const TBitmap& Stretched(TSize size);
  void BackgroundChanged();
  void GradientChanged();
  void PictureChanged();
  void UpdateRegion();
  void RemoveRegion();

  TElHook hook_;
  TWinControl* control_ = nullptr;
  TRef<TWinControl> shaped_;  // has our region
  TRef<TImage> image_;
  const TComponent* watched_image_ = nullptr;
  TNotifyEvent saved_picture_change_;
  TPoint scrolled_;  // the host, when it was last painted
  TBitmap background_, stretch_cache_;
  TElBkGndType type_ = bgtColorFill;
  Gradient gradient_;
  TColor transparent_color_ = clNone;
  bool change_region_ = false;
  std::vector<TImgFormChangeLink*> links_;
};

class TElImageForm : public TCustomElImageForm {
 public:
  using TCustomElImageForm::TCustomElImageForm;
};

}  // namespace quillbox::el
