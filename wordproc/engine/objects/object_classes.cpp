#include "wordproc/engine/objects/object_classes.h"

#include <mutex>

#include "wordproc/document/objects/registry.h"
#include "wordproc/engine/objects/form_controls.h"
#include "wordproc/engine/objects/object_drawing.h"
#include "wordproc/engine/objects/paint_box.h"
#include "wordproc/engine/objects/shape.h"
#include "wordproc/formats/formats.h"

namespace quillbox::wp {

void RegisterObjectClasses() {
  static std::once_flag once;
  std::call_once(once, [] {
    RegisterFormats();
    WPRegisterClasses<TWPOPaintBox, TWPOShape, TWPOEdit, TWPOComboBox, TWPOCheckBox, TWPOMemo>();
    TWPOImage::PictureOfGraphic = PictureOfGraphic;
    WPRegisterObjectExt("TWPOMemo", ".TXT");
  });
}

}  // namespace quillbox::wp
