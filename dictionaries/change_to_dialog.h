#pragma once

#include <functional>
#include <string>
#include <vector>

#include "controls/entry/outline.h"
#include "engine/options.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "study/words/category_tree.h"

namespace quillbox {

// "Add Words / Categories": asks where in the dictionary words, or a new category, go.
class TChangeToDlg : public TForm {
 public:
  // `dictionary` is shown with this name as its top. `remark` is shown below the words while they are typed.
  using Remark = std::function<std::string(const std::string& words)>;
  TChangeToDlg(outline::TOutlineTree& dictionary, const std::string& name, const EngineOptions& options,
               Remark remark);

  // Shows the dialog with words, or for a category, and a category to begin with (null:
  // the top): words go into it, and a new category beside it. False when cancelled.
  bool ShowForm(bool word_mode, const std::string& text, outline::TOutlineNodePlus* target);

  // Puts what was chosen into the dictionary. Returns the category that it went to,
  // and how many entries are new.
  outline::TOutlineNodePlus* Apply(int& added);

 private:
  void ModeChange();
  void WordsTyped();
  void ProposePlace();
  void AddCategories(outline::TOutlineNodePlus& copy, outline::TOutlineNodePlus& category);
  void Check();  // raises when something is missing
  outline::TOutlineNodePlus& Target() const;

  outline::TOutlineTree& dictionary_;
  const EngineOptions options_;
  const Remark remark_of_;
  std::string entries_;
  TRadioButton* words_;
  TRadioButton* categories_;
  TLabel* from_label_;
  TEdit* from_str_;
  TLabel* remark_;
  TLabel* weight_label_;
  TEdit* weight_;
  TOutlinePlus* to_str_;
  std::vector<study::EntryRef> categories_shown_;  // what its nodes stand for
  int last_used_ = 1, proposed_ = 1;               // of its nodes
  TLabel* new_label_;
  TEdit* new_category_;
};

}  // namespace quillbox
