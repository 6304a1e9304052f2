#pragma once

#include "engine/options.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// Changes an entry of the dictionary: the name of a category, or a word and its weight.
class TEditCatDlg : public TForm {
 public:
  explicit TEditCatDlg(const EngineOptions& options);
  // `entry` as the tree holds it; false when nothing is to change. `check` raises when a new text cannot stand.
  bool Edit(std::string& entry, std::function<void(const std::string&)> check);

 private:
  std::string Entry() const;  // raises when it cannot be one
  const EngineOptions options_;
  std::function<void(const std::string&)> check_;
  bool word_ = false;
  TLabel* name_label_;
  TEdit* name_;
  TLabel* weight_label_;
  TEdit* weight_;
};

// The weight that a user has typed, 0 to 1000; raises with a word of what is expected.
double WeightFrom(const std::string& text);
// A category's name can hold anything but " (", which begins a weight.
std::string CategoryNameFrom(const std::string& text);

}  // namespace quillbox
