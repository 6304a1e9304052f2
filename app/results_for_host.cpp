#include "app/results_for_host.h"

#include "app/crosstab_page.h"
#include "app/frequency_page.h"
#include "app/kwic_page.h"
#include "app/main_form.h"
#include "app/result_grid.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::string ResultsFile() { return JoinPath(ProgramFolder(), "QUILLBOX.OUT"); }

std::string TableText(TAdvStringGrid& grid) {
  const std::string name = TempFileName("table", ".txt");
  grid.SaveToFixedText(name);
  std::string text = ReadFile(name);
  DeleteFile(name);
  return text;
}

class OutputDialog : public TForm {
 public:
  explicit OutputDialog(TForm1& main) : TForm(&main), main_(main) {
    SetCaption("Results to return to Corvane");
    SetBorderStyle(bsDialog);
    SetPosition(poOwnerFormCenter);
    auto* column = Make<TColumn>(this);
    column->SetAlign(alClient);
    column->Padding = 12;
    column->SetMinSize(340, 0);  // the caption fits
    column->Spacing = 8;
    const auto add = [&](const char* caption, bool available) {
      auto* box = Make<TCheckBox>(column, caption);
      box->SetEnabled(available);
      box->SetChecked(available);
      return box;
    };
    statistics_ = add("Word &statistics", true);
    frequencies_ = add("&Frequency table", HasData(main.Frequencies().WordGrid()));
    crosstab_ = add("&Crosstab", main.Crosstab().Built() && HasData(main.Crosstab().CrossGrid()));
    kwic_ = add("&Key-Word-In-Context", main.Kwic().ListBuilt());
    column->AddSpace(8);
    auto* buttons = Make<TButtonRow>(column);
    buttons->AddButton("OK", mrOk);
    buttons->AddButton("Cancel", mrCancel);
  }

  std::string Text() const {
    std::string text;
    const auto part = [&](const TCheckBox* box, const std::string& title, const auto& content) {
      if (box->GetChecked()) text += "\r\n " + title + "\r\n" + content();
    };
    part(statistics_, "Word statistics", [&] { return StatisticsText(main_.TextEngine); });
    part(frequencies_, "Frequency table", [&] { return TableText(main_.Frequencies().WordGrid()); });
    part(crosstab_, "Crosstab", [&] { return TableText(main_.Crosstab().CrossGrid()); });
    part(kwic_, "Key-Word-In-Context", [&] { return TableText(main_.Kwic().KwicGrid()); });
    return text;
  }

 private:
  TForm1& main_;
  TCheckBox *statistics_, *frequencies_, *crosstab_, *kwic_;
};

}  // namespace

std::string StatisticsText(const Engine& engine) {
  const double cases = std::max(engine.CasesProcessed, 1);
  return "Total words processed: " + IntToStr(engine.WordsProcessed) +
         "\r\nNumber of cases: " + IntToStr(engine.CasesProcessed) +
         "\r\nTotal words excluded: " + IntToStr(engine.ExcludedCount) +
         "\r\nTotal words changed: " + IntToStr(engine.DictionaryHits) +
         "\r\nTotal words included: " + IntToStr(Round(engine.IncludedCount)) +
         "\r\nIncluded words per record: " + FixedText(engine.CountedTotal / cases, 1) + "\r\n";
}

bool OfferResultsToHost(TForm1& main) {
  const TIniFile program(JoinPath(ProgramFolder(), "Quillbox.ini"));
  if (!program.ReadBool("OPTIONS", "From Corvane", false) || main.TextEngine.CountedWords.GetCount() == 0)
    return true;
  OutputDialog dialog(main);
  if (dialog.ShowModal() != mrOk) return false;
  const std::string text = dialog.Text();
  if (!text.empty()) SaveFile(ResultsFile(), text);
  return true;
}

void DeleteOldResults() {
  if (FileExists(ResultsFile())) DeleteFile(ResultsFile());
}

}  // namespace quillbox
