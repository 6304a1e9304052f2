#pragma once

#include "charting/engine/buttons/plot_button.h"
#include "charting/engine/core/attributes.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// Changes a pen while it is open; Cancel gives it its settings back. Editors of series embed it without
// its buttons, set Pen before it is shown, and add their own controls to Body.
class TPenDialog : public TForm {
 public:
  explicit TPenDialog(TComponent* owner);
  TPen* Pen = nullptr;  // borrowed; a chart pen or a plain one

  TColumn* Body;
  TCheckBox* CBVisible;
  TComboBox* CBStyle;
  TComboBox* CBEndStyle;
  TSpinEdit* SEWidth;
  TButtonColor* BColor;
  TButton* BOk;
  TButton* BCancel;

 protected:
  virtual void FormShow();
  virtual void BColorClick();
  void DoShow() override;
  void DoHide() override;

 private:
  TChartPen* ChartPen() const { return dynamic_cast<TChartPen*>(Pen); }
  void CBStyleChange();
  void SEWidthChange();
  void CBVisibleClick();
  void BCancelClick();
  TLabel* end_style_label_;
  std::optional<TChartPen> backup_;  // from the showing until it is taken back
};

bool EditChartPen(TComponent* owner, TPen& pen);  // true: OK

// Shows a pen and opens the pen dialog for it; OnClick runs afterwards.
class TButtonPen : public TPlotButton {
 public:
  using TPlotButton::TPlotButton;
  void LinkPen(TPen* pen) { LinkProperty(pen, {}); }
  void Click() override;

 protected:
  void DrawSymbol(TCanvas& canvas) override;
};

}  // namespace quillbox::chart
