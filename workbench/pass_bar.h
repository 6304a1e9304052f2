#pragma once

#include "controls/entry/meter.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "workbench/workbench.h"

namespace quillbox::workbench {

// A window's status line: what was done last, and what the window shows. While a pass shows itself in it, a
// gauge and a Stop button stand beside its text, and Esc presses that button and no other.
//
//   bar_ = Make<PassBar>(column, workbench);
//   workbench.RunPass([&](TProgress& progress) { tree = Cluster(input, progress); }, bar_);
class PassBar : public TRow, public PassDisplay {
 public:
  PassBar(TComponent* owner, Workbench& workbench);

  void ShowRunning(bool running) override;
  void ShowProgress(double percent) override;
  void ShowStatusText(const std::string& text) override;
  void ShowState(const std::string& text) override;

  bool Running() const { return running_; }
  const std::string& StatusText() const { return status_.empty() ? state_ : status_; }
  TEvent<bool> OnRunning;  // the time to disable, and enable again, what the pass works on

 private:
  void ShowTexts();

  std::string status_, state_;
  TLabel* info_;
  TOvcMeter* gauge_;
  TButton* stop_;
  std::vector<TRef<TButton>> cancel_buttons_;  // of the window, while Esc is not theirs
  bool running_ = false;
};

}  // namespace quillbox::workbench
