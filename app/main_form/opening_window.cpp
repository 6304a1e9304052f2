#include "app/main_form/opening_window.h"

#include <utility>

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/data/engine/engine_api.h"
#include "workbench/form_parts.h"
#include "workbench/gauge.h"

namespace quillbox {

using namespace workbench;

class OpeningWindow::Form : public TForm {
 public:
  Form(const std::string& data_file, std::function<void()> stop) {
    TColumn* const column = MakeDialogFrame(*this, "Quillbox");
    SetPosition(poScreenCenter);
    Make<TLabel>(column, AsCaption(Format("Opening %s ...", {ExtractFileName(data_file)})));
    auto* row = Make<TRow>(column);
    gauge_ = MakeGauge(row);
    gauge_->SetStretch(1);
    AddButton(row, "Sto&p", "stop", "", stop)->Cancel = true;
    OnClose = [stop](TObject*, TCloseAction&) { stop(); };
  }
  void ShowPercent(double percent) { gauge_->SetPercent(static_cast<int>(percent)); }

 private:
  TOvcMeter* gauge_;
};

OpeningWindow::OpeningWindow(std::string data_file, std::function<void()> begin)
    : data_file_(std::move(data_file)), begin_(std::move(begin)) {
  AdsSetProgress(this);
}

OpeningWindow::~OpeningWindow() { AdsSetProgress(nullptr); }

void OpeningWindow::Percent(double percent) {
  if (form_) form_->ShowPercent(percent);
}

void OpeningWindow::Pump() {
  constexpr std::chrono::seconds kPatience(1);
  if (!form_) {
    std::string why;
    if (std::chrono::steady_clock::now() - start_ < kPatience || !TApplication::DisplayAvailable(why)) return;
    begin_();
    form_ = std::make_unique<Form>(data_file_, [this] { Stop(); });
    form_->Show();
  }
  WindowProgress::Pump();
  if (Application().Terminated()) Stop();  // a logout
}

}  // namespace quillbox
