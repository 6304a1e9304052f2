#include "platform/ui/aligned_check_box.h"

#include "platform/ui/src/core/host_widget.h"

namespace quillbox {
namespace {

void Align(NativeWidget* box, TAlignment alignment) {
  ToWidget(box)->setLayoutDirection(alignment == taLeftJustify ? Qt::RightToLeft : Qt::LeftToRight);
}

}  // namespace

void TAlignedCheckBox::SetAlignment(TAlignment alignment) {
  alignment_ = alignment;
  if (HandleAllocated()) Align(Native(), alignment);
}

NativeWidget* TAlignedCheckBox::CreateNative(NativeWidget* parent) {
  NativeWidget* box = TCheckBox::CreateNative(parent);
  Align(box, alignment_);
  return box;
}

}  // namespace quillbox
