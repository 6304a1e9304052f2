#pragma once

#include "analysis/heat_map/heat_scale.h"
#include "controls/entry/numeric_edit.h"
#include "platform/ui/forms.h"

namespace quillbox::heat_map {

class THeatmapScaleDlg : public TForm {
 public:
  THeatmapScaleDlg();
  // Sets the scale's minimum and maximum, from the map's smallest value (at most 0) up; false: cancelled.
  bool Execute(HeatScale& scale, double smallest_percent);

 private:
  TNumEdit *from_x_edit_, *to_x_edit_;
};

}  // namespace quillbox::heat_map
