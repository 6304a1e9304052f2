#pragma once

#include <functional>
#include <string>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "spell/ui/proof_spell.h"

namespace quillbox::spelling {

// Binds a dialog to a spell checker. A form that holds one can take the place of a built-in dialog.
class TConfigurationDialogCtrl : public TComponent {
 public:
  using TComponent::TComponent;
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }
  static std::string Version() { return SpellSettings::Version(); }

  TProofSpell3* ProofSpell() const { return spell_.Get(); }       // null until it is bound
  void SetProofSpell(TProofSpell3& spell);                        // only the first call counts
  TCustomDictionary* CustomDictionary() const { return words_; }  // the one that an editor edits
  void SetCustomDictionary(TCustomDictionary* words);

  TNotifyEvent OnConfigurationAvailable, OnCustomDictionaryAvailable;
  TEvent<const std::string&, bool> OnPromptWord;  // word, repeated

 private:
  TRef<TProofSpell3> spell_;
  TCustomDictionary* words_ = nullptr;
};

// What the built-in dialogs share. Each makes its controls when it is bound, in the checker's language.
class BoundDialog : public TForm {
 public:
  explicit BoundDialog(TComponent* owner);
  TConfigurationDialogCtrl* const DialogControl;

 protected:
  virtual void DialogControlConfigurationAvailable() = 0;
  TProofSpell3& Spell() const { return *DialogControl->ProofSpell(); }
  std::string Text(TSpellLanguageString id) const { return Spell().GetString(id); }
  bool Allows(TSpellDialogCommand command) const { return Spell().CommandsEnabled.Has(command); }

  TColumn* MakeFrame(const std::string& caption);
  TButton* AddButton(TWinControl* parent, TSpellLanguageString caption, const char* name,
                     std::function<void()> click);
  void FollowCommand(TControl& control, TSpellDialogCommand command);  // in being seen and being enabled
  TButton* AddHelpButton(TWinControl* parent, int context);
  TButton* AddClosingButtons(TColumn* frame, int help_context);  // Help, and OK, which it returns
  // A labelled control, found by its name.
  template <class Control>
  Control* AddField(TWinControl* parent, TSpellLanguageString caption, const char* name) {
    auto* label = Make<TLabel>(parent, Text(caption));
    auto* control = Make<Control>(parent);
    control->SetName(name);
    label->FocusControl = control;
    return control;
  }
};

}  // namespace quillbox::spelling
