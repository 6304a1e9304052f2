#pragma once

#include <optional>
#include <string>

#include "engine/options.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "study/words/category_tree.h"

namespace quillbox {

// Changes an entry of the dictionary: the name of a category, or a word and its weight.
class TEditCatDlg : public TForm {
 public:
  TEditCatDlg(outline::TOutlineNodePlus& entry, const EngineOptions& options);
  bool ShowForm();  // false when cancelled
  void Apply();

 private:
  // What the user has typed; none: as it was. Raises when it cannot be.
  std::optional<std::string> NewName();
  std::optional<std::string> NewWeight() const;
  void Check();

  const study::EntryRef entry_;
  const EngineOptions options_;
  const bool word_;
  std::optional<std::string> new_name_;
  TLabel* name_label_;
  TEdit* name_;
  TLabel* weight_label_;
  TEdit* weight_;
};

// The weight that a user has typed, 0 to 1000; raises with a word of what is expected.
double WeightFrom(const std::string& text);
// A category's name can hold anything but " (", which begins a weight.
std::string CategoryNameFrom(const std::string& text);
std::string NameTakenText(const outline::TOutlineNodePlus& entry, const std::string& name);

}  // namespace quillbox
