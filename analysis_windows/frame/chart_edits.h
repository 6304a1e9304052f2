#pragma once

#include <functional>
#include <string>

#include "analysis_windows/frame/analysis_form.h"
#include "workbench/chart_files.h"

namespace quillbox {

// What the user has changed in the chart of a window is not lost unasked. A picture of it cannot be edited again:
// only a chart file keeps the changes.
class ChartEdits {
 public:
  // `what` names the chart in the question; `proposal` is offered for its file until it has one.
  ChartEdits(TAnalysisForm& form, std::string what, std::string proposal);

  void Edit(chart::TChart& chart, const std::function<void()>& editor);
  void Save(chart::TChart& chart);
  bool MayLeave(chart::TChart& chart);       // asks whether an edited one is to be kept
  void Begin(const std::string& file = {});  // with another chart, which may come from a file

 private:
  TAnalysisForm& form_;
  const std::string what_, proposal_;
  std::string last_file_, chart_file_;
  enum { Kept, Edited, OnlyPictured } state_ = Kept;
};

// The chart as a file has it.
std::string StoredForm(chart::TChart& chart, bool with_data);

}  // namespace quillbox
