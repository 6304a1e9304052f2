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
  TForm dialog;
  TColumn* column = MakeDialogFrame(dialog, "Results to return to Corvane");
  std::vector<TCheckBox*> boxes;
  for (const HostResult& result : results) {
    boxes.push_back(Make<TCheckBox>(column, result.caption));
    boxes.back()->SetEnabled(result.text != nullptr);
    boxes.back()->SetChecked(result.text != nullptr);
  }
  AddOkCancel(column);
  if (dialog.ShowModal() != mrOk) return false;
  std::string text;
  const auto write = [&](TProgress& progress) {
    for (size_t i = 0; i < results.size(); ++i)
      if (boxes[i]->GetChecked())
        text += "\r\n " + ReplaceText(results[i].caption, "&", "") + results[i].below + "\r\n" +
                results[i].text(progress);
  };
  if (workbench.RunPass(write) != PassEnd::Finished) {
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
