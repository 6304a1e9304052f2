// The window in which printer, paper, tray and orientation are chosen.
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/printers.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

constexpr std::pair<TPaperSource, const char*> kTrays[] = {{TPaperSource::Default, "As the printer is set"},
                                                           {TPaperSource::Automatic, "Automatic"},
                                                           {TPaperSource::Upper, "Upper tray"},
                                                           {TPaperSource::Middle, "Middle tray"},
                                                           {TPaperSource::Lower, "Lower tray"},
                                                           {TPaperSource::LargeCapacity, "Large tray"},
                                                           {TPaperSource::Manual, "Manual feed"},
                                                           {TPaperSource::Envelope, "Envelope feeder"}};

// The choice of a printer takes effect at once, since the papers depend on it.
class PrinterSetupForm : public TForm {
 public:
  explicit PrinterSetupForm(TPrinter& printer) : printer_(printer) {
    SetCaption("Print Setup");
    SetBorderStyle(bsDialog);
    auto* column = Make<TColumn>(this);
    column->Padding = 12;
    column->Spacing = 12;
    auto* table = Make<TTable>(column, 2);
    table->StretchColumn = 1;
    printers_ = AddChoice(table, "&Printer:", "Printers");
    papers_ = AddChoice(table, "Paper &size:", "Papers");
    trays_ = AddChoice(table, "Paper s&ource:", "Trays");
    orientations_ = AddChoice(table, "O&rientation:", "Orientations");
    auto* buttons = Make<TButtonRow>(column);
    buttons->AddButton("OK", mrOk);
    buttons->AddButton("Cancel", mrCancel);
    Fill();
  }

  void Apply() {
    const TPaper& paper = paper_list_.at(papers_->GetItemIndex());
    if (!printer_.SetPaper(paper.code)) printer_.SetPaperSize(paper.size);
    printer_.SetPaperSource(kTrays[trays_->GetItemIndex()].first);
    printer_.SetOrientation(static_cast<TPrinterOrientation>(orientations_->GetItemIndex()));
  }

 private:
  static TComboBox* AddChoice(TTable* table, const std::string& caption, const std::string& name) {
    auto* label = Make<TLabel>(table, caption);
    auto* choice = Make<TComboBox>(table);
    choice->SetName(name);
    choice->SetMinSize(260, 0);
    label->FocusControl = choice;
    return choice;
  }

  void Fill() {
    const std::vector<std::string> names = printer_.Printers();
    for (const std::string& name : names) printers_->Items().Add(name);
    if (names.empty()) printers_->Items().Add("Print to File (PDF)");
    printers_->SetItemIndex(std::max(0, printer_.GetPrinterIndex()));
    printers_->SetEnabled(!names.empty());
    printers_->OnChange = [this](TObject*) {
      printer_.SetPrinterIndex(printers_->GetItemIndex());
      FillPapers();
    };
    FillPapers();
    trays_->SetEnabled(!names.empty());
    for (const auto& [source, caption] : kTrays) {
      const int index = trays_->Items().Add(caption);
      if (index == 0 || source == printer_.GetPaperSource()) trays_->SetItemIndex(index);
    }
    orientations_->Items().Add("Portrait");
    orientations_->Items().Add("Landscape");
    orientations_->SetItemIndex(printer_.GetOrientation());
  }

  void FillPapers() {
    const TPaper present = printer_.GetPaper();
    paper_list_ = printer_.Papers();
    auto found = std::find_if(paper_list_.begin(), paper_list_.end(),
                              [&](const TPaper& paper) { return paper.size == present.size; });
    if (found == paper_list_.end()) found = paper_list_.insert(paper_list_.begin(), present);
    papers_->Items().Clear();
    for (const TPaper& paper : paper_list_) papers_->Items().Add(paper.name);
    papers_->SetItemIndex(static_cast<int>(found - paper_list_.begin()));
  }

  TPrinter& printer_;
  std::vector<TPaper> paper_list_;
  TComboBox *printers_, *papers_, *trays_, *orientations_;
};

}  // namespace

bool TPrinter::SetUp() {
  const int before = GetPrinterIndex();
  PrinterSetupForm form(*this);
  const bool accepted = form.ShowModal() == mrOk;
  if (accepted)
    form.Apply();
  else if (GetPrinterIndex() != before)
    SetPrinterIndex(before);
  return accepted;
}

bool SetUpPrinter() { return Printer().SetUp(); }

}  // namespace quillbox
