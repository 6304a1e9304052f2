#pragma once

#include "platform/ui/std_controls.h"
#include "wordproc/ui/dialogs/localization.h"

namespace quillbox::wp {

Shading& WPDialogShading();  // of all dialogs; plain at first

void PaintShadedArea(TCanvas& canvas, const TRect& area, TColor color, const Shading& shading);

class TWPShadedPanel : public TPanel {
 public:
  using TPanel::TPanel;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  const Shading& GetShading() const { return shading_; }
  void SetShading(const Shading& shading);
  void LoadGlobalShading() { SetShading(WPDialogShading()); }
  TNotifyEvent OnPaint;

  void Paint() override;

 private:
  Shading shading_;
};

// The window of a dialog. An owner that is a TWPCustomAttrDlg hears when it is shown.
class TWPShadedForm : public TWPLocalizeForm {
 public:
  explicit TWPShadedForm(TComponent* owner);
  void PaintBackground(TCanvas& canvas) override;

 protected:
  void DoShow() override;
};

}  // namespace quillbox::wp
