#pragma once

#include "analysis/heat_map/heat_scale.h"
#include "controls/entry/numeric_edit.h"
#include "platform/ui/forms.h"

namespace quillbox::heat_map {

class THeatmapScaleDlg : public TForm {
 public:
  THeatmapScaleDlg();
  bool Execute(HeatScale& scale);  // sets its minimum and maximum; false: cancelled

 private:
  TNumEdit *from_x_edit_, *to_x_edit_;
};

}  // namespace quillbox::heat_map
