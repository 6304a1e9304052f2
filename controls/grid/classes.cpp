#include "controls/grid/classes.h"

#include "controls/grid/adv_grid.h"
#include "platform/base/properties.h"

namespace quillbox {

void RegisterGridClasses() { RegisterClass<TAdvStringGrid>(); }

}  // namespace quillbox
