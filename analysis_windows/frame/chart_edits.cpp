#include "analysis_windows/frame/chart_edits.h"

#include "charting/engine/file/chart_file.h"
#include "platform/base/files.h"
#include "platform/ui/dialogs.h"

namespace quillbox {

std::string StoredForm(chart::TChart& chart, bool with_data) {
  chart.EnsureLayout();  // places are stored, too
  TMemoryStream stream;
  chart::SaveChartToStream(chart, stream, with_data);
  return std::string(stream.Text());
}

ChartEdits::ChartEdits(TAnalysisForm& form, std::string what, std::string proposal)
    : form_(form), what_(std::move(what)), proposal_(std::move(proposal)) {}

void ChartEdits::Edit(chart::TChart& chart, const std::function<void()>& editor) {
  const std::string before = StoredForm(chart, true);
  editor();
  edited_ |= StoredForm(chart, true) != before;
}

void ChartEdits::Save(chart::TChart& chart) {
  if (workbench::SaveChartToDisk(form_.GetWorkbench(), chart, form_.StatusLine(), proposal_)) edited_ = false;
}

bool ChartEdits::MayLeave(chart::TChart& chart) {
  if (!edited_) return true;
  const int answer =
      MessageDlg("Save " + what_ + " so that you can go on editing it?", mtConfirmation, mbYesNoCancel);
  if (answer != mrYes) return answer == mrNo;
  edited_ = !workbench::SaveChartFile(form_.GetWorkbench(), chart, form_.StatusLine(), proposal_);
  return !edited_;
}

}  // namespace quillbox
