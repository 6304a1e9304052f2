#include "controls/grid/classes.h"

#include "controls/grid/adv_grid.h"
#include "controls/grid/markup/html_pictures.h"
#include "platform/base/properties.h"

namespace quillbox {

void RegisterGridClasses() {
  RegisterClass<TAdvStringGrid>();
  RegisterClass<TAdvStringGridCheck>();
  RegisterClass<TPictureContainer>();
}

}  // namespace quillbox
