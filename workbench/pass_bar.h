#pragma once

#include "controls/entry/meter.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "workbench/workbench.h"

namespace quillbox::workbench {

// A window's status line. While a pass shows itself in it, a gauge and a Stop button stand
// beside the text, and Esc presses that button and no other.
//
//   bar_ = Make<PassBar>(column, workbench);
//   workbench.RunPass([&](TProgress& progress) { tree = Cluster(input, progress); }, bar_);
class PassBar : public TRow, public PassDisplay {
 public:
  PassBar(TComponent* owner, Workbench& workbench);

  void ShowRunning(bool running) override;
  void ShowProgress(double percent) override;
  void ShowStatusText(const std::string& text) override;

  bool Running() const { return running_; }
  std::string StatusText() const { return status_; }
  TEvent<bool> OnRunning;  // the time to disable, and enable again, what the pass works on

 private:
  std::string status_;
  TLabel* info_;
  TOvcMeter* gauge_;
  TButton* stop_;
  std::vector<TRef<TButton>> cancel_buttons_;  // of the window, while Esc is not theirs
  bool running_ = false;
};

}  // namespace quillbox::workbench
