#include "wordproc/ui/base/edit_class.h"

#include "wordproc/document/styles/paragraph_styles.h"

namespace quillbox::wp {

TWPCustomRtfEditClass::~TWPCustomRtfEditClass() { LeaveStyleCollection(); }

TWPCustomStyleCollection* TWPCustomRtfEditClass::GetWPStyleCollection() const {
  return dynamic_cast<TWPCustomStyleCollection*>(style_collection_.Get());
}

void TWPCustomRtfEditClass::SetWPStyleCollection(TWPCustomStyleCollection* collection) {
  LeaveStyleCollection();
  style_collection_ = collection;
  if (collection) collection->Editors.push_back(this);
}

void TWPCustomRtfEditClass::LeaveStyleCollection() {
  if (TWPCustomStyleCollection* collection = GetWPStyleCollection()) std::erase(collection->Editors, this);
}

}  // namespace quillbox::wp
