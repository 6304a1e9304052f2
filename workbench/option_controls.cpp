#include "workbench/option_controls.h"

#include "platform/ui/forms.h"

namespace quillbox::workbench {

void OptionControls::Follow(std::function<void()> show) {
  show();
  views_.push_back(std::move(show));
}

bool OptionControls::Change(const std::function<void(Options&)>& change) {
  if (showing_) return false;
  if (RunningPass::Active()) {
    Beep();
    OptionsChanged();
    return false;
  }
  study_.ChangeOptions(change);
  return true;
}

void OptionControls::OptionsChanged() {
  const bool before = std::exchange(showing_, true);
  for (const auto& show : views_) show();
  showing_ = before;
}

TCheckBox* OptionControls::AddCheck(TWinControl* parent, const std::string& caption, bool Options::*option,
                                    bool Options::*opposite) {
  auto* box = Make<TCheckBox>(parent, caption);
  Follow([this, box, option] { box->SetChecked(study_.GetOptions().*option); });
  box->OnClick = [this, box, option, opposite](TObject*) {
    Change([&](Options& options) {
      options.*option = box->GetChecked();
      if (opposite && box->GetChecked()) options.*opposite = false;
    });
  };
  return box;
}

void OptionControls::AddEitherOr(TWinControl* parent, const std::string& off, const std::string& on,
                                 bool Options::*option) {
  auto* no = Make<TRadioButton>(parent, off);
  auto* yes = Make<TRadioButton>(parent, on);
  Follow([this, no, yes, option] { (study_.GetOptions().*option ? yes : no)->SetChecked(true); });
  no->OnClick = yes->OnClick = [this, yes, option](TObject*) {
    Change([&](Options& options) { options.*option = yes->GetChecked(); });
  };
}

TSpinEdit* OptionControls::Tie(TSpinEdit* number, int Options::*option) {
  Follow([this, number, option] { number->SetValue(study_.GetOptions().*option); });
  number->OnChange = [this, number, option](TObject*) {
    Change([&](Options& options) { options.*option = number->GetValue(); });
  };
  return number;
}

TEdit* OptionControls::Tie(TEdit* text, std::string Options::*option) {
  Follow([this, text, option] { text->SetText(study_.GetOptions().*option); });
  text->OnChange = [this, text, option](TObject*) {
    Change([&](Options& options) { options.*option = text->GetText(); });
  };
  return text;
}

}  // namespace quillbox::workbench
