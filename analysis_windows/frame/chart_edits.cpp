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

void ChartEdits::Copy(chart::TChart& chart, workbench::ChartCopy kind) {
  workbench::CopyChart(chart, kind);
  edited_ = false;
}

bool ChartEdits::Save(chart::TChart& chart) {
  const bool saved = workbench::SaveChartToDisk(form_.GetWorkbench(), chart, form_.StatusLine(), proposal_);
  if (saved) edited_ = false;
  return saved;
}

bool ChartEdits::MayLeave(chart::TChart& chart) {
  if (!edited_) return true;
  const int answer = MessageDlg("Save " + what_ + " as you have edited it?", mtConfirmation, mbYesNoCancel);
  return answer == mrYes ? Save(chart) : answer == mrNo;
}

}  // namespace quillbox
