#pragma once

#include <chrono>
#include <string>

namespace quillbox {

// How a long computation reports and learns that it should end. Engines see only
// this. Stopped() may be asked for every word: it looks at the clock now and then
// and lets the owner work (repaint, take clicks) about every 50 ms.
class TProgress {
 public:
  virtual ~TProgress() = default;

  bool Stopped() {
    if (!stopped_ && (++calls_ & 63) == 0) Breathe();
    return stopped_;
  }
  void Stop() { stopped_ = true; }
  void Reset() { stopped_ = false; }

  virtual void Percent(double percent) {}  // 0 hides the gauge
  virtual void Status(const std::string& text) {}

 protected:
  virtual void Pump() {}  // processes what is waiting; may call Stop()
  void Breathe() {        // pumps when it is time again
    const auto now = std::chrono::steady_clock::now();
    if (now - last_ < std::chrono::milliseconds(50)) return;
    Pump();
    last_ = std::chrono::steady_clock::now();
  }

 private:
  bool stopped_ = false;
  unsigned calls_ = 0;
  std::chrono::steady_clock::time_point last_ = std::chrono::steady_clock::now();
};

}  // namespace quillbox
