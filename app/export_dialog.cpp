#include "app/export_dialog.h"

#include "app/data_export.h"
#include "app/frequency_page.h"
#include "app/kwic_page.h"
#include "app/main_form.h"
#include "app/result_grid.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

// The places in the filter of the save dialog.
enum TableFormat { kDataFile, kWorkbook, kHtml, kCommas, kTabs, kFixedText };
struct FormatInfo {
  const char* filter;
  const char* extension;
};
constexpr FormatInfo kFormats[] = {
    {"Data files (*.dbf)|*.dbf", "dbf"},         {"Spreadsheets (*.xlsx)|*.xlsx", "xlsx"},
    {"HTML pages (*.html)|*.html", "html"},      {"Comma-separated values (*.csv)|*.csv", "csv"},
    {"Tab-separated text (*.tab)|*.tab", "tab"}, {"Plain text (*.txt)|*.txt", "txt"},
};

// The chosen name has the extension of its format, so the extension tells the format.
bool AskForFile(TForm1& main, const std::string& title, bool with_data_file, std::string& name,
                TableFormat& format) {
  TSaveDialog dialog(&main);
  dialog.Title = "Save " + title;
  dialog.FileName = title;
  dialog.InitialDir = ExtractFileDir(main.Data.FileName());
  const int first = with_data_file ? kDataFile : kWorkbook;
  for (int i = first; i <= kFixedText; ++i)
    dialog.Filter += (i > first ? "|" : "") + std::string(kFormats[i].filter);
  dialog.DefaultExt = kFormats[first].extension;
  if (!dialog.Execute()) return false;
  name = dialog.FileName;
  format = static_cast<TableFormat>(dialog.FilterIndex - 1 + first);
  for (int i = first; i <= kFixedText; ++i)
    if (AnsiSameText(ExtractFileExt(name), "." + std::string(kFormats[i].extension)))
      format = static_cast<TableFormat>(i);
  if (ExtractFileExt(name).empty()) name += "." + std::string(kFormats[format].extension);
  return true;
}

void WriteTable(TAdvStringGrid& grid, const std::string& name, TableFormat format) {
  const WaitCursor wait;
  switch (format) {
    case kWorkbook: grid.SaveToXLS(name); break;
    case kHtml: grid.SaveToHTML(name); break;
    case kCommas:
      grid.Delimiter = ',';
      grid.SaveToCSV(name);
      break;
    case kTabs:
      grid.Delimiter = '\t';
      grid.SaveToCSV(name);
      break;
    default: grid.SaveToFixedText(name); break;
  }
}

// For results that no page shows as a table.
void WriteRowsAsTable(TForm1& main, const ExportRows& rows, const std::string& name, TableFormat format) {
  constexpr std::int64_t kMostCells = 30'000'000;
  const int columns = static_cast<int>(rows.Columns().size());
  if (static_cast<std::int64_t>(columns) * rows.Count() > kMostCells)
    throw Exception("This result is too large for a table. Analyse fewer words, or filter the cases.");
  TAdvStringGrid grid(&main);
  grid.EnableHTML = false;
  grid.SetColCount(columns);
  grid.SetRowCount(std::max(rows.Count(), 1) + 1);
  for (int col = 0; col < columns; ++col) grid.SetCellText(col, 0, rows.Columns()[static_cast<size_t>(col)].title);
  std::vector<std::string> texts;
  for (int row = 0; row < rows.Count(); ++row) {
    rows.Get(row, texts);
    for (int col = 0; col < columns; ++col) grid.SetCellText(col, row + 1, texts[static_cast<size_t>(col)]);
  }
  WriteTable(grid, name, format);
}

class TSaveInfoDlg : public TForm {
 public:
  explicit TSaveInfoDlg(TForm1& main) : TForm(&main), main_(main) {
    SetCaption("Export");
    SetBorderStyle(bsDialog);
    SetPosition(poOwnerFormCenter);
    auto* column = Make<TColumn>(this);
    column->SetAlign(alClient);
    column->Padding = 12;
    column->Spacing = 8;
    Make<TLabel>(column, "What do you want to save?");
    counts_ = Make<TRadioButton>(column, "&Word counts by case");
    kwic_ = Make<TRadioButton>(column, "&Keywords in context");
    table_ = Make<TRadioButton>(column, "&Frequency table");
    counts_->SetHint("One row for each case with the frequency of every keyword, ready for a statistics program");
    kwic_->SetEnabled(main.Kwic().ListBuilt());
    const bool records = main.TextEngine.AllCaseLines.CaseCount() > 0;
    counts_->SetEnabled(records);
    (records ? counts_ : table_)->SetChecked(true);
    column->AddSpace(8);
    auto* buttons = Make<TButtonRow>(column);
    buttons->AddButton("Save...", mrOk);
    buttons->AddButton("Cancel", mrCancel);
  }

  void SaveFile() {
    if (ShowModal() != mrOk) return;
    std::string name;
    TableFormat format;
    if (!AskForFile(main_, "Results", true, name, format)) return;
    if (kwic_->GetChecked() && !main_.Kwic().BuildKwicList()) return;
    bool saved = true;
    if (table_->GetChecked() && format != kDataFile) {
      WriteTable(main_.Frequencies().WordGrid(), name, format);
    } else {
      std::unique_ptr<ExportRows> rows;
      if (counts_->GetChecked())
        rows = CaseCountRows(main_.TextEngine, main_.Data);
      else if (kwic_->GetChecked())
        rows = KwicListRows(main_.Kwic().Rows(), main_.Data);
      else
        rows = GridRows(main_.Frequencies().WordGrid());
      if (format == kDataFile)
        saved = main_.RunPass([&](TProgress& progress) { WriteDataFile(name, *rows, progress); }) &&
                !main_.StopPressed();
      else
        WriteRowsAsTable(main_, *rows, name, format);
    }
    main_.ShowStatusText(saved ? "Saved: " + name : "Nothing was saved");
  }

 private:
  TForm1& main_;
  TRadioButton *counts_, *kwic_, *table_;
};

}  // namespace

void ExportResults(TForm1& main) {
  if (RunningPass::Active()) return;
  if (main.RecountNeeded() && !main.CountWords()) return;
  TSaveInfoDlg(main).SaveFile();
}

void TForm1::SaveTableToDisk(const std::string& title, TAdvStringGrid& grid) {
  std::string name;
  TableFormat format;
  if (!AskForFile(*this, title, false, name, format)) return;
  WriteTable(grid, name, format);
  ShowStatusText("Saved: " + name);
}

}  // namespace quillbox
