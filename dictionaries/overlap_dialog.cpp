#include "dictionaries/overlap_dialog.h"

#include "platform/ui/dialogs.h"
#include "workbench/form_parts.h"

namespace quillbox {

TOverlapDlg::TOverlapDlg(const std::vector<std::string>& lines) {
  TColumn* column = workbench::MakeDialogFrame(*this, "List of Overlaps");
  SetClientSize(520, 400);
  Make<TLabel>(column, "Words that stand in more than one category:");
  auto* memo = Make<TMemo>(column);
  memo->SetStretch(1);
  memo->SetReadOnly(true);
  memo->SetWordWrap(false);
  std::string text;
  for (const std::string& line : lines) text += line + "\r\n";
  memo->SetText(text);
  auto* buttons = Make<TButtonRow>(column);
  buttons->AddButton("C&opy", mrNone)->OnClick = [memo](TObject*) {
    memo->SelectAll();
    memo->CopyToClipboard();
  };
  buttons->AddButton("Close", mrCancel)->SetDefault(true);
}

OverlapAnswer AskAboutOverlaps(const OverlapQuestion& question) {
  switch (MessageDlg(question.Text, mtWarning, mbYes | mbAbort | mbIgnore)) {
    case mrYes: return OverlapAnswer::Yes;
    case mrIgnore: return OverlapAnswer::Ignore;
  }
  TOverlapDlg(question.Lines).ShowModal();
  return OverlapAnswer::Abort;
}

}  // namespace quillbox
