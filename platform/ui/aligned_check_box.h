#pragma once

#include "platform/ui/buttons.h"

namespace quillbox {

// A check box whose caption may stand on either side of the box.
class TAlignedCheckBox : public TCheckBox {
 public:
  using TCheckBox::TCheckBox;
  void SetAlignment(TAlignment alignment);

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  TAlignment alignment_ = taRightJustify;
};

}  // namespace quillbox
