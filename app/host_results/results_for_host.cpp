#include "app/host_results/results_for_host.h"

#include "engine/text_functions.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "workbench/form_parts.h"
#include "workbench/settings.h"
#include "workbench/table_files.h"

namespace quillbox {

using namespace workbench;

namespace {

std::string ResultsFile() { return JoinPath(ProgramFolder(), "QUILLBOX.OUT"); }

class OutputDialog : public TForm {
 public:
  explicit OutputDialog(const std::vector<HostResult>& results) {
    for (const HostResult& result : results) Add(result);
  }

  bool Ask() {
    AddOkCancel(column_);
    return ShowModal() == mrOk;
  }

  std::string Text(TProgress& progress) const {
    std::string text;
    for (const auto& [box, result] : results_)
      if (box->GetChecked())
        text += "\r\n " + ReplaceText(result.caption, "&", "") + result.below + "\r\n" + result.text(progress);
    return text;
  }

 private:
  // Without a text it cannot be chosen.
  void Add(const HostResult& result) {
    auto* box = Make<TCheckBox>(column_, result.caption);
    box->SetEnabled(result.text != nullptr);
    box->SetChecked(result.text != nullptr);
    results_.emplace_back(box, result);
  }

  TColumn* column_ = MakeDialogFrame(*this, "Results to return to Corvane");
  std::vector<std::pair<TCheckBox*, HostResult>> results_;
};

}  // namespace

std::function<std::string(TProgress&)> TextOfTable(TAdvStringGrid& grid) {
  return [&grid](TProgress& progress) -> std::string {
    const TableFile file{TempFileName("table", ".txt"), TableFormat::FixedText};
    if (!WriteTable(grid, "", file, progress)) return {};
    const std::string text = TextOfFile(ReadFile(file.name));  // all results are in one code page
    DeleteFile(file.name);
    return text;
  };
}

bool OfferResultsToHost(Workbench& workbench, const std::vector<HostResult>& results) {
  if (!TIniFile(ProgramIniPath()).ReadBool("OPTIONS", "From Corvane", false) ||
      workbench.GetStudy().LastCount()->CountedWords().Empty())
    return true;
  OutputDialog dialog(results);
  if (!dialog.Ask()) return false;
  std::string text;
  if (workbench.RunPass([&](TProgress& progress) { text = dialog.Text(progress); }) != PassEnd::Finished) {
    workbench.ShowStatusText("Nothing was saved");
    return false;
  }
  if (!text.empty()) SaveFile(ResultsFile(), text);
  return true;
}

void DeleteOldResults() {
  if (FileExists(ResultsFile())) DeleteFile(ResultsFile());
}

}  // namespace quillbox
