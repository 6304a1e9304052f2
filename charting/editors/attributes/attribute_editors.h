#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/core/shape.h"
#include "platform/ui/std_controls.h"

// The editors of gradients, fonts and framed texts that other pages embed.
namespace quillbox::chart {

class TPlotGradientEditor : public TEditorForm {
 public:
  enum class Use { Embedded, Dialog, DialogWithoutExtras };
  TPlotGradientEditor(TComponent* owner, Use use);
  void SetGradient(TCustomPlotGradient* gradient) { Edit(gradient); }

 private:
  TCustomPlotGradient& Gradient() const { return Subject<TCustomPlotGradient>(); }
  void SwapColors();
  void SetNoMiddle(bool none);
};

class TPlotFontEditor : public TEditorForm {
 public:
  explicit TPlotFontEditor(TComponent* owner);
  void SetFont(TPlotFont* font) { Edit(font); }
};

class TFormPlotShape : public TEditorForm {
 public:
  explicit TFormPlotShape(TComponent* owner);
  void SetShape(TPlotCustomShape* shape) { Edit(shape); }
};

// Each editor belongs to the owner of the place that it is put in.
TPlotFontEditor* InsertPlotFontEditor(TTabSheet& sheet);
TPlotGradientEditor* InsertPlotGradientEditor(TTabSheet& sheet);
TFormPlotShape* InsertShapeEditorPages(TPageControl& pages, TPlotCustomShape* shape);  // it goes on serving them

Field OkAndCancel();  // the foot of an editor that is a dialog
// Shows it for `subject`, and gives that the settings of `backup` unless the answer is OK.
bool RunEditorDialog(TEditorForm& dialog, TPersistent& subject, TPersistent& backup);

}  // namespace quillbox::chart
