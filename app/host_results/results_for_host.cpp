#include "app/host_results/results_for_host.h"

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

std::string TableText(const HostTable& table, TProgress& progress) {
  const TableFile file{TempFileName("table", ".txt"), TableFormat::FixedText};
  if (!WriteTable(*table.grid, "", file, progress)) return {};
  const std::string text = TextOfFile(ReadFile(file.name));  // all results are in one code page
  DeleteFile(file.name);
  return text;
}

class OutputDialog : public TForm {
 public:
  explicit OutputDialog(std::string notes) : notes_(std::move(notes)) {}

  // One result that the host may get; without a text it cannot be chosen.
  void AddResult(const std::string& caption, const HostText& result) {
    auto* box = Make<TCheckBox>(column_, caption);
    box->SetEnabled(result.text != nullptr);
    box->SetChecked(result.text != nullptr);
    std::string heading = caption;
    std::erase(heading, '&');
    results_.push_back({box, heading + result.notes + notes_, result.text});
  }

  bool Ask() {
    AddOkCancel(column_);
    return ShowModal() == mrOk;
  }

  std::string Text(TProgress& progress) const {
    std::string text;
    for (const Result& result : results_)
      if (result.box->GetChecked()) text += "\r\n " + result.heading + "\r\n" + result.text(progress);
    return text;
  }

 private:
  struct Result {
    TCheckBox* box;
    std::string heading;
    std::function<std::string(TProgress&)> text;
  };
  const std::string notes_;  // on all results
  TColumn* column_ = MakeDialogFrame(*this, "Results to return to Corvane");
  std::vector<Result> results_;
};

}  // namespace

bool OfferResultsToHost(Workbench& workbench, const std::vector<HostTable>& tables, const HostText& dendrogram) {
  const study::CountPtr count = workbench.GetStudy().LastCount();
  if (!TIniFile(ProgramIniPath()).ReadBool("OPTIONS", "From Corvane", false) || count->CountedWords().Empty())
    return true;
  OutputDialog dialog(workbench.GetStudy().OutdatedNote(*count));
  dialog.AddResult("Word &statistics",
                   {[count](TProgress&) { return count->StatisticsText(); }, count->CasesNote()});
  for (const HostTable& table : tables) {
    if (table.grid)
      dialog.AddResult(table.caption,
                       {[&table](TProgress& progress) { return TableText(table, progress); }, table.notes});
    else
      dialog.AddResult(table.caption, {});
  }
  dialog.AddResult("&Dendrogram", dendrogram);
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
