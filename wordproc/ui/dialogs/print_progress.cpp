#include "wordproc/ui/dialogs/print_progress.h"

#include <exception>

#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "wordproc/ui/printing/printer_engine.h"

namespace quillbox::wp {
namespace {

constexpr int kFewSheets = 30;  // done before a window could be read
constexpr int kTextWidth = 240;

// It is modal, since the text must stay as it is while it is laid out for paper.
class PrintProgressForm : public TForm {
 public:
  explicit PrintProgressForm(int sheets) : sheets_(sheets) {
    SetCaption("Print");
    SetBorderStyle(bsDialog);
    SetPosition(poOwnerFormCenter);
    auto* column = Make<TColumn>(this);
    column->Padding = 12;
    column->Spacing = 12;
    count_ = Make<TLabel>(column, "Preparing the pages...");
    count_->SetMinSize(kTextWidth, 0);
    Make<TButtonRow>(column)->AddButton("Stop", mrCancel);
  }

  void Run(const std::function<void()>& job) {
    std::exception_ptr failure;
    Application().Post(this, [&] {
      try {
        Application().ProcessMessages();
        job();
      } catch (...) {
        failure = std::current_exception();
      }
      SetModalResult(mrOk);
    });
    ShowModal();
    if (failure) std::rethrow_exception(failure);
  }

  void SheetPrinted() {
    count_->SetCaption(Format("Printing page %d of %d", {++printed_, sheets_}));
    Application().ProcessMessages();
    if (GetModalResult() != mrNone) throw EAbort();
  }

 private:
  int sheets_;
  int printed_ = 0;
  TLabel* count_;
};

}  // namespace

bool PrintWithProgress(TWPPrinterEngine& printing, int sheets, const std::function<void()>& job) {
  if (sheets <= kFewSheets) {
    const WaitCursor wait;
    job();
    return true;
  }
  PrintProgressForm window(sheets);
  const ScopedValue counting(printing.PrintFooter, [&window, own = printing.PrintFooter](auto&&... arguments) {
    if (own) own(arguments...);
    window.SheetPrinted();
  });
  try {
    window.Run(job);
  } catch (const EAbort&) {
    return false;
  }
  return true;
}

}  // namespace quillbox::wp
