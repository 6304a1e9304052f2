#include "app/export/export_dialog.h"

#include "app/export/grid_rows.h"
#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "study/export/data_export.h"
#include "workbench/form_parts.h"
#include "workbench/table_files.h"

namespace quillbox {

using namespace workbench;

namespace {

enum class Result { CountsByCase, Contexts, Frequencies };

class TSaveInfoDlg : public TForm {
 public:
  TSaveInfoDlg(bool records, bool contexts) {
    TColumn* column = MakeDialogFrame(*this, "Export");
    Make<TLabel>(column, "What do you want to save?");
    counts_ = Make<TRadioButton>(column, "&Word counts by case");
    counts_->SetHint("One row for each case with the frequency of every keyword, ready for a statistics program");
    counts_->SetEnabled(records);
    contexts_ = Make<TRadioButton>(column, "&Keywords in context");
    contexts_->SetEnabled(contexts);
    auto* table = Make<TRadioButton>(column, "&Frequency table");
    (records ? counts_ : table)->SetChecked(true);
    auto* buttons = Make<TButtonRow>(column);
    AddOkButton(buttons, "Save...");
    buttons->AddButton("Cancel", mrCancel);
  }

  Result Chosen() const {
    return counts_->GetChecked()     ? Result::CountsByCase
           : contexts_->GetChecked() ? Result::Contexts
                                     : Result::Frequencies;
  }

 private:
  TRadioButton *counts_, *contexts_;
};

// The user has named the table alone, but other files come and go with it. Whoever has agreed to replace a table
// is not asked again.
bool MayReplaceCompanions(const study::Study& study, const std::string& table) {
  std::string existing;
  for (const std::string& name : study::CompanionsOfDataFile(table)) {
    study.RefuseOwnFile(name);
    if (FileExists(name)) existing += "\r\n    " + ExtractFileName(NameFromSystem(NameToSystem(name)));
  }
  if (existing.empty() || FileExists(table)) return true;
  return ConfirmLoss("Saving \"" + ExtractFileName(table) + "\" also replaces or removes:\r\n" + existing +
                     "\r\n\r\nDo you want to go on?");
}

bool WriteRows(const study::ExportRows& rows, const std::string& title, const TableFile& file,
               const std::string& encoding, TProgress& progress) {
  if (file.format == TableFormat::DataFile) return study::WriteDataFile(file.name, rows, encoding, progress);
  return WriteTable(*GridOfRows(rows), title, file, progress);
}

}  // namespace

void ExportResults(Workbench& workbench, const ExportSources& sources) {
  study::Study& study = workbench.GetStudy();
  const study::CountPtr count = study.LastCount();
  TSaveInfoDlg dialog(count->Records().CaseCount() > 0, sources.contexts != nullptr);
  TableFile file;
  if (dialog.ShowModal() != mrOk || !AskForTableFile(workbench, "Results", TableFormat::DataFile, file)) return;
  if (file.format == TableFormat::DataFile && !MayReplaceCompanions(study, file.name)) return;

  const Result result = dialog.Chosen();
  const study::Contexts* contexts = result == Result::Contexts ? sources.contexts() : nullptr;
  const auto title = [&](const std::string& name, const study::Origin& origin) {
    return TitleFor(file.format, name, origin);
  };
  const std::string encoding = study.Data().Table1().GetEncoding();  // so that both files can be joined
  const auto write = [&](TProgress& progress) {
    progress.Status("Saving " + ExtractFileName(file.name));
    if (result == Result::CountsByCase)
      return WriteRows(*study::CaseCountRows(count, study.Data()), title("Word counts by case", count->GetOrigin()),
                       file, encoding, progress);
    if (result == Result::Contexts)
      return contexts &&
             WriteRows(*study::KwicListRows(contexts->rows, study.Data()),
                       title("Keywords in context\r\nKeyword: " + contexts->options.KWICWord, contexts->origin),
                       file, encoding, progress);
    if (file.format == TableFormat::DataFile)
      return study::WriteDataFile(file.name, *RowsOfGrid(sources.frequencies), encoding, progress);
    return WriteTable(sources.frequencies, title(sources.frequencies_title, count->GetOrigin()), file, progress);
  };
  const bool saved = workbench.RunTask({"Saved: " + file.name, "Nothing was saved"}, write);
  if (saved && file.format == TableFormat::DataFile && FileExists(FileOfTable(file.name, ".FPT")))
    workbench.ShowStatusText("Saved: " + file.name +
                             "   R cannot read the long texts in it: save a CSV file for R.");
}

}  // namespace quillbox
