#include "workbench/text_dialog.h"

#include "platform/ui/forms.h"
#include "workbench/form_parts.h"

namespace quillbox::workbench {

void ShowText(const std::string& title, const std::string& heading, const std::string& text) {
  TForm form;
  TColumn* column = MakeDialogFrame(form, title);
  form.SetClientSize(520, 400);
  Make<TLabel>(column, heading);
  auto* memo = Make<TMemo>(column);
  memo->SetName("Text");
  memo->SetStretch(1);
  memo->SetReadOnly(true);
  memo->SetText(text);
  auto* buttons = Make<TButtonRow>(column);
  buttons->AddButton("C&opy", mrNone)->OnClick = [memo](TObject*) {
    memo->SelectAll();
    memo->CopyToClipboard();
  };
  buttons->AddButton("Close", mrCancel)->SetDefault(true);
  form.ShowModal();
}

}  // namespace quillbox::workbench
