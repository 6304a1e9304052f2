#include "wordproc/ui/dialogs/attr_dialog.h"

#include "platform/base/reference_property.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {

const ClassInfo& TWPCustomAttrDlg::Info() {
  using D = TWPCustomAttrDlg;
  static const ClassInfo info =
      ClassTable<D>("TWPCustomAttrDlg", TComponent::Info())
          .Add(Reference<D, TWPCustomRichText>("EditBox", &D::GetEditBox, &D::SetEditBox));
  return info;
}

TWPCustomRichText* TWPCustomAttrDlg::GetEditBox() const { return static_cast<TWPCustomRichText*>(edit_box_.Get()); }
void TWPCustomAttrDlg::SetEditBox(TWPCustomRichText* editor) { edit_box_ = editor; }

bool TWPCustomAttrDlg::MayExecute() {
  TWPCustomRichText* editor = GetActiveRichText(GetEditBox());
  return !editor || editor->CanEdit();
}

bool TWPCustomAttrDlg::HookAllows(TForm& window) {
  bool allowed = true;
  if (const auto& hook = WPContext().OnBeforeDialog)
    hook(this, GetActiveRichText(GetEditBox()), allowed, window, *this);
  return allowed;
}

void TWPCustomAttrDlg::DoShowDialog(TForm& window) {
  if (OnShowDialog) OnShowDialog(&window);
}

}  // namespace quillbox::wp
