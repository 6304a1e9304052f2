#pragma once

#include "charting/engine/drawing/painter.h"
#include "platform/ui/buttons.h"

namespace quillbox::chart {

// The colour dialog, which keeps the user's own colours while the program runs. Cancelled: `color`.
TColor EditColorDialog(TComponent* owner, TColor color);

// A button that edits one property of an object and shows it at its right side.
class TPlotButton : public TButton {
 public:
  using TButton::TButton;
  void LinkProperty(TPersistent* object, const std::string& property_name);  // borrowed; an unknown name raises
  TSize PreferredSize() override;

 protected:
  virtual void DrawSymbol(TCanvas& canvas) = 0;
  void PaintWindow(TCanvas& canvas) override;
  TPersistent* linked_ = nullptr;
  std::string property_name_;
};

// A click runs the colour dialog, writes the choice, and then runs OnClick.
class TButtonColor : public TPlotButton {
 public:
  using TPlotButton::TPlotButton;
  std::function<TColor()> GetColorProc;  // shown in place of the property's value
  TColor SymbolColor() const;
  void Click() override;

 protected:
  void DrawSymbol(TCanvas& canvas) override;
};

}  // namespace quillbox::chart
