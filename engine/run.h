#pragma once

#include "engine/engine.h"

namespace quillbox {

// One pass at a time: a second one, asked for while the first lets the window
// work, finds Granted() false and must leave everything as it is.
class Engine::Run {
 public:
  Run(Engine& engine, TProgress& progress) : engine_(engine), progress_(progress), granted_(!engine.running_) {
    if (!granted_) return;
    engine.running_ = true;
    engine.StopPressed = false;
    engine.Warnings.clear();
    progress.Reset();
  }
  ~Run() {
    if (!granted_) return;
    engine_.running_ = false;
    progress_.Percent(0);
  }
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;
  bool Granted() const { return granted_; }

 private:
  Engine& engine_;
  TProgress& progress_;
  const bool granted_;
};

}  // namespace quillbox
