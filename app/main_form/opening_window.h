#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "platform/ui/forms.h"

namespace quillbox {

// Stands for the main window, with a gauge and a Stop button, when a data file takes longer than a second to
// open. Stopping raises EAbort out of what opens it.
class OpeningWindow : public WindowProgress {
 public:
  // `begin` sees to it that there is an application object.
  OpeningWindow(std::string data_file, std::function<void()> begin);
  ~OpeningWindow() override;
  void Percent(double percent) override;

 protected:
  void Pump() override;

 private:
  class Form;
  const std::string data_file_;
  const std::function<void()> begin_;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
  std::unique_ptr<Form> form_;
};

}  // namespace quillbox
