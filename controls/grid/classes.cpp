#include "controls/grid/classes.h"

#include "controls/grid/adv_grid.h"
#include "controls/grid/entry/edit_button.h"
#include "controls/grid/entry/flat_combo.h"
#include "controls/grid/entry/spin_edit.h"
#include "controls/grid/feedback/drag_marks.h"
#include "controls/grid/markup/html_pictures.h"
#include "platform/base/properties.h"

namespace quillbox {

void RegisterGridClasses() {
  RegisterClass<TAdvStringGrid>();
  RegisterClass<TAdvStringGridCheck>();
  RegisterClass<TPictureContainer>();
  RegisterClass<TPopupButton>();
  RegisterClass<TAdvSpeedButton>();
  RegisterClass<TAsgEditButton>();
  RegisterClass<TAsgEditBtn>();
  RegisterClass<TAsgUnitEditBtn>();
  RegisterClass<TAsgSpinButton>();
  RegisterClass<TAsgSpinEdit>();
  RegisterClass<TASGComboBox>();
}

}  // namespace quillbox
