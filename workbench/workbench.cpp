#include "workbench/workbench.h"

#include "controls/el/store/ini_file.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/forms.h"
#include "workbench/settings.h"

namespace quillbox::workbench {

Workbench::Workbench(study::Study& study) : study_(study), window_states_(std::make_unique<el::TElIniFile>()) {
  window_states_->SetPath(WindowStatePath());
  window_states_->LoadIfPossible();
}

Workbench::~Workbench() = default;

// The progress of the pass that runs, and all that is put back when it ends.
class Workbench::Running : public WindowProgress {
 public:
  Running(Workbench& workbench, PassDisplay& display) : workbench_(workbench), display_(display) {
    workbench_.running_ = this;
    display_.ShowRunning(true);
  }
  ~Running() override {
    workbench_.running_ = nullptr;
    display_.ShowProgress(0);
    display_.ShowRunning(false);
    workbench_.PassEnded();
  }

  // Work that reports is not always work that asks often whether to stop.
  void Percent(double percent) override {
    display_.ShowProgress(percent);
    if (percent > 0) Breathe();
  }
  void Status(const std::string& text) override { display_.ShowStatusText(text); }

  void PressStop() {
    stop_pressed_ = true;
    Stop();
  }
  bool StopPressed() const { return stop_pressed_; }

 protected:
  void Pump() override {
    WindowProgress::Pump();
    if (stop_pressed_) Stop();  // an engine that begins a second step starts afresh
  }

 private:
  Workbench& workbench_;
  PassDisplay& display_;
  const WaitCursor cursor_;
  bool stop_pressed_ = false;
};

PassEnd Workbench::RunPass(const std::function<void(TProgress&)>& pass, PassDisplay* display) {
  const RunningPass token;
  if (!token) {
    Beep();
    return PassEnd::Refused;
  }
  Running running(*this, display ? *display : MainDisplay());
  pass(running);
  return running.StopPressed() ? PassEnd::Stopped : PassEnd::Finished;
}

bool Workbench::RunTask(const Outcome& outcome, const std::function<bool(TProgress&)>& task, PassDisplay* display) {
  bool done = false;
  const ScopedValue saves(saves_, !outcome.done.empty());
  const ScopeExit tell(
      [&] { (display ? *display : MainDisplay()).ShowStatusText(done ? outcome.done : outcome.not_done); });
  RunPass([&](TProgress& progress) { done = task(progress); }, display);
  return done;
}

bool Workbench::PassRuns() const { return RunningPass::Active(); }

void Workbench::StopPass() {
  if (running_) running_->PressStop();
}

bool Workbench::Recount(PassDisplay* display) {
  bool whole = false;
  RunPass([&](TProgress& progress) { whole = study_.Recount(progress); }, display);
  return whole && !study_.RecountNeeded();
}

bool Workbench::RecountIfNeeded(PassDisplay* display) {
  if (!PassRuns()) study_.RefreshWordFiles();
  return !study_.RecountNeeded() || Recount(display);
}

}  // namespace quillbox::workbench
