#include "wordproc/ui/base/tool_ctrl.h"

#include "platform/base/numbers.h"
#include "platform/ui/list_controls.h"

namespace quillbox::wp {

TWPCustomToolCtrl::TWPCustomToolCtrl(TComponent* owner)
    : TCustomControl(owner), own_palette_(TTextHeader().Colors) {}

void TWPCustomToolCtrl::DoRTFEditChanged(TWPCustomRtfEditClass* editor) {
  rtf_edit_ = editor;
  if (RTFEditChanged) RTFEditChanged(this, editor);
}

void TWPCustomToolCtrl::FillColorList(TObject* combo_box) const {
  auto* list = dynamic_cast<TComboBox*>(combo_box);
  if (!list) return;
  list->Items().Clear();
  for (int index = 0; index < static_cast<int>(Palette().size()); ++index)
    if (index < kFixedColors || Palette()[index].Used) list->Items().Add(IntToStr(index));
}

}  // namespace quillbox::wp
