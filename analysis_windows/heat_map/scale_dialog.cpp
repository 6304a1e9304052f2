#include "analysis_windows/heat_map/scale_dialog.h"

#include <algorithm>
#include <cmath>

#include "platform/base/numbers.h"
#include "spell/ui/new_label.h"
#include "workbench/form_parts.h"

namespace quillbox::heat_map {
namespace {

constexpr double kMostPercent = 100;

TNumEdit* AddLimit(TTable* table, const std::string& caption, const std::string& label_name,
                   const std::string& name) {
  auto* label = Make<spelling::TNewLabel>(table, caption);
  auto* edit = Make<TNumEdit>(table);
  label->SetName(label_name);
  label->FocusControl = edit;
  edit->SetName(name);
  edit->RangeCheck = true;
  edit->RangeMaximum = kMostPercent;
  return edit;
}

// Enter closes the dialog before an edit is left, which is when it checks its range.
double LimitIn(const TNumEdit& edit) { return std::clamp(edit.GetValue(), edit.RangeMinimum, edit.RangeMaximum); }

}  // namespace

THeatmapScaleDlg::THeatmapScaleDlg() {
  TColumn* column = workbench::MakeDialogFrame(*this, "Heatmap Scale Limits");
  auto* table = Make<TTable>(column, 2);
  table->StretchColumn = 1;
  from_x_edit_ = AddLimit(table, "Minimum value:", "MinimumLbl", "FromXEdit");
  to_x_edit_ = AddLimit(table, "Maximum value:", "NewLabel2", "ToXEdit");

  auto* buttons = Make<TButtonRow>(column);
  TButton* ok = workbench::AddOkButton(buttons, "Ok", [this] {
    if (LimitIn(*to_x_edit_) < LimitIn(*from_x_edit_))
      throw Exception("The minimum value must be lower than the maximum value");
  });
  for (TButton* button : {ok, buttons->AddButton("Cancel", mrCancel)})
    button->SetHint("Cancel operation and return to Corvane");
}

bool THeatmapScaleDlg::Execute(HeatScale& scale, double smallest_percent) {
  for (TNumEdit* edit : {from_x_edit_, to_x_edit_}) {
    edit->RangeMinimum = std::floor(smallest_percent);
    edit->PositiveOnly = edit->RangeMinimum == 0;
  }
  from_x_edit_->SetText(FixedText(scale.minimum, 2));
  to_x_edit_->SetText(FixedText(scale.maximum, 2));
  from_x_edit_->SelectAll();
  if (ShowModal() != mrOk) return false;
  scale.minimum = LimitIn(*from_x_edit_);
  scale.maximum = LimitIn(*to_x_edit_);
  return true;
}

}  // namespace quillbox::heat_map
