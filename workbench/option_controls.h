#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/ui/std_controls.h"
#include "study/study.h"

namespace quillbox::workbench {

// Ties controls to options of the study: what the user chooses goes there at once, and they
// show what anybody else has set. While a pass runs, a change is taken back.
class OptionControls : private study::StudyListener {
 public:
  using Options = study::Options;
  explicit OptionControls(study::Study& study) : StudyListener(study), study_(study) {}

  // `opposite` goes off when this one goes on.
  TCheckBox* AddCheck(TWinControl* parent, const std::string& caption, bool Options::*option,
                      bool Options::*opposite = nullptr);
  // Two radio buttons; the parent must have no others.
  void AddEitherOr(TWinControl* parent, const std::string& off, const std::string& on, bool Options::*option);
  TSpinEdit* Tie(TSpinEdit* number, int Options::*option);
  TEdit* Tie(TEdit* text, std::string Options::*option);

  // A list whose items stand in the order of the enumeration. `chosen` follows the user's choice.
  template <class Choice>
  TComboBox* Tie(TComboBox* list, Choice EngineOptions::*option, std::function<void()> chosen = {}) {
    Follow([this, list, option] { list->SetItemIndex(static_cast<int>(study_.GetOptions().*option)); });
    list->OnChange = [this, list, option, chosen](TObject*) {
      const auto choice = static_cast<Choice>(list->GetItemIndex());
      if (list->GetItemIndex() >= 0 && Change([&](Options& options) { options.*option = choice; }) && chosen)
        chosen();
    };
    return list;
  }

 private:
  void OptionsChanged() override;
  void Follow(std::function<void()> show);
  bool Change(const std::function<void(Options&)>& change);

  study::Study& study_;
  std::vector<std::function<void()>> views_;
  bool showing_ = false;  // the controls are being set, and not by the user
};

}  // namespace quillbox::workbench
