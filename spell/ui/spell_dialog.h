#pragma once

#include <map>
#include <optional>

#include "spell/ui/dialog_control.h"

namespace quillbox::spelling {

// Shows the word in question with its suggestions, and tells the checker what the user decides.
class TSpellDialog : public BoundDialog {
 public:
  explicit TSpellDialog(TComponent* owner);
  bool IsAsking() const override;

 protected:
  void DialogControlConfigurationAvailable() override;
  void Deactivate() override;
  bool CloseQuery() override;

 private:
  void AddFields(TWinControl* parent);
  void AddCommands(TWinControl* parent);
  void AddCommand(TWinControl* parent, TSpellDialogCommand command, TSpellLanguageString caption, const char* name,
                  std::function<void()> click);
  void DialogControlPromptWord(const std::string& word, bool repeated);
  void ChangeButtonClick();
  void OptionsButtonClick();
  void EnableControls();

  TLabel* not_found_text_ = nullptr;
  TEdit *not_found_ = nullptr, *replace_with_ = nullptr;
  TListBox* suggestions_ = nullptr;
  std::map<TSpellDialogCommand, TButton*> buttons_;
  bool repeated_ = false, has_suggestions_ = false;
  std::optional<std::pair<int, TPoint>> place_;  // the text and the place of the word in question
  bool deactivated_ = false;  // the user is working in the text, or was until the next word is asked about
};

}  // namespace quillbox::spelling
