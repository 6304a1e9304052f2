#include "app/report/report_window.h"

#include "platform/base/files.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"

namespace quillbox {

TReportDlg::TReportDlg(TComponent* owner) : TForm(owner) {
  SetCaption("Report");
  SetPosition(poOwnerFormCenter);
  SetClientSize(760, 560);
  auto* column = Make<TColumn>(this);
  column->SetAlign(alClient);
  column->Padding = 12;
  column->Spacing = 10;
  memo_ = Make<TMemo>(column);
  memo_->SetReadOnly(true);
  memo_->SetStretch(1);
  auto* buttons = Make<TButtonRow>(column);
  buttons->AddButton("&Copy", mrNone)->OnClick = [this](TObject*) { Clipboard().SetText(text_); };
  buttons->AddButton("&Save...", mrNone)->OnClick = [this](TObject*) { Save(); };
  buttons->AddButton("Close", mrCancel);
}

void TReportDlg::ClearText() {
  text_.clear();
  parts_.clear();
}

void TReportDlg::AddText(const std::string& text, int spacing) {
  if (!text_.empty()) text_ += spacing >= 200 ? "\r\n\r\n" : "\r\n";
  text_ += text;
}

void TReportDlg::AppendText(const std::string& text, Style style) {
  parts_.push_back({static_cast<int>(text_.size()), static_cast<int>(text.size()), style});
  text_ += text;
}

void TReportDlg::DoShow() {
  memo_->SetText(text_);
  for (const Part& part : parts_) {
    if (part.style == kHeading) memo_->Highlight(part.start, part.length, clGray, true);
    if (part.style == kKeyword) memo_->Highlight(part.start, part.length, RGB(0x1F, 0x5F, 0xB0), true);
  }
  memo_->Select(0, 0);
  TForm::DoShow();
}

void TReportDlg::Save() {
  TSaveDialog dialog(this);
  dialog.Title = "Save report";
  dialog.Filter = "Text files (*.txt)|*.txt|All files|*";
  dialog.DefaultExt = "txt";
  if (dialog.Execute()) SaveFile(dialog.FileName, text_);
}

}  // namespace quillbox
