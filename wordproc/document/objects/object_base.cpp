#include "wordproc/document/objects/object_base.h"

#include "platform/base/properties.h"
#include "wordproc/document/document.h"

namespace quillbox::wp {

const ClassInfo& TWPObjectBase::Info() {
  static const ClassInfo info("TWPObjectBase", &TComponent::Info());
  return info;
}
const ClassInfo& TWPObjectBase::Class() const { return Info(); }

bool TWPObjectBase::Place() { return Text && Text->Host().PlaceObject(*this); }
bool TWPObjectBase::IsVisible() { return Text && !ForeignCanvas && Text->Host().UpdateObjectRect(*this); }

void TWPObjectBase::Changed() {
  if (in_change_ || !Text) return;
  const ScopedValue changing(in_change_, true);
  Text->Host().RepaintObject(*this);
}

void TWPObjectBase::PaintBackground(ObjectCanvas& canvas) {
  if (Text) canvas.FillBackground(*this, TRect::Sized(0, 0, LayoutRect.Width(), LayoutRect.Height()));
}

void TWPObjectBase::Select(bool on) {
  if (Text) Text->Host().SelectObject(on ? Reference : nullptr);
}

}  // namespace quillbox::wp
