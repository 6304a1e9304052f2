#include "platform/ui/classes.h"

#include "platform/base/properties.h"
#include "platform/ui/grids.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

void RegisterStandardClasses() {
  RegisterClass<TButton>();
  RegisterClass<TDrawGrid>();
  RegisterClass<TLabel>();
  RegisterClass<TStringGrid>();
}

}  // namespace quillbox
