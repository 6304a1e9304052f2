#include "controls/grid/editing/cell_checker.h"

#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TAdvStringGridCheck::Info() {
  using T = TAdvStringGridCheck;
  static const ClassInfo info = ClassTable<T>("TAdvStringGridCheck", TComponent::Info())
                                    .Field("GotoCell", &T::GotoCell, false)
                                    .Field("AutoCorrect", &T::AutoCorrect, false)
                                    .Field("AutoMarkError", &T::AutoMarkError, false)
                                    .Field("UseCorrect", &T::UseCorrect, false)
                                    .Field("UseMarkError", &T::UseMarkError, false);
  return info;
}
const ClassInfo& TAdvStringGridCheck::Class() const { return Info(); }

}  // namespace quillbox
