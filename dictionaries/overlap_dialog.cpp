#include "dictionaries/overlap_dialog.h"

#include "platform/ui/dialogs.h"
#include "workbench/text_dialog.h"

namespace quillbox {

OverlapAnswer AskAboutOverlaps(const OverlapQuestion& question) {
  switch (MessageDlg(question.Text, mtWarning, mbYes | mbAbort | mbIgnore)) {
    case mrYes: return OverlapAnswer::Yes;
    case mrIgnore: return OverlapAnswer::Ignore;
  }
  std::string lines;
  for (const std::string& line : question.Lines) lines += line + "\r\n";
  workbench::ShowText("List of Overlaps", "Words that stand in more than one category:", lines);
  return OverlapAnswer::Abort;
}

}  // namespace quillbox
