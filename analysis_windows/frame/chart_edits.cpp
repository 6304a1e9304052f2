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
    : form_(form), what_(std::move(what)), proposal_(std::move(proposal)) {
  Begin();
}

void ChartEdits::Begin(const std::string& file) {
  last_file_ = chart_file_ = file.empty() ? proposal_ : file;
  state_ = Kept;
}

void ChartEdits::Edit(chart::TChart& chart, const std::function<void()>& editor) {
  const std::string before = StoredForm(chart, true);
  editor();
  if (StoredForm(chart, true) != before) state_ = Edited;
}

void ChartEdits::Save(chart::TChart& chart) {
  if (!workbench::SaveChartToDisk(form_.GetWorkbench(), chart, form_.StatusLine(), last_file_)) return;
  if (workbench::IsChartFile(last_file_)) {
    Begin(last_file_);
  } else {
    if (!workbench::IsChartFile(chart_file_)) chart_file_ = ChangeFileExt(last_file_, "");
    if (state_ == Edited) state_ = OnlyPictured;
  }
}

bool ChartEdits::MayLeave(chart::TChart& chart) {
  if (state_ == Kept) return true;
  const std::string pictured = state_ == OnlyPictured ? "The picture is saved, but cannot be edited again. " : "";
  const int answer =
      MessageDlg(pictured + "Save " + what_ + " so that you can go on editing it?", mtConfirmation, mbYesNoCancel);
  if (answer != mrYes) return answer == mrNo;
  if (!workbench::SaveChartFile(form_.GetWorkbench(), chart, form_.StatusLine(), chart_file_)) return false;
  Begin(chart_file_);
  return true;
}

}  // namespace quillbox
