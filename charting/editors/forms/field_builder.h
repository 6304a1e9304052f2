#pragma once

#include "charting/editors/forms/editor_form.h"

namespace quillbox {
class TBox;
class TPageControl;
}  // namespace quillbox

namespace quillbox::chart {

// Makes the controls and boxes of an editor's fields.
class FieldBuilder {
 public:
  explicit FieldBuilder(TEditorForm& form) : form_(form) {}
  void FillPage(TWinControl& page, const FieldSpec& content);

 private:
  void FillColumn(TBox& column, const FieldSpec& content);
  void Add(TWinControl& parent, const Field& field);
  void AddLabelled(TWinControl& parent, Binding& binding);
  TControl* MakeBox(TWinControl& parent, Binding& binding);
  TControl* MakePage(TPageControl& pages, Binding& binding);
  TControl* MakeControl(TWinControl& parent, const Binding& binding);
  TControl* MakeButton(TWinControl& parent, const FieldSpec& field);

  TEditorForm& form_;
  const Binding* box_ = nullptr;  // that is being filled
};

}  // namespace quillbox::chart
