#include "spell/ui/dialog_control.h"

namespace quillbox::spelling {

void TConfigurationDialogCtrl::SetProofSpell(TProofSpell3& spell) {
  if (spell_) return;
  spell_ = &spell;
  if (OnConfigurationAvailable) OnConfigurationAvailable(this);
}

void TConfigurationDialogCtrl::SetCustomDictionary(TCustomDictionary* words) {
  words_ = words;
  if (words && OnCustomDictionaryAvailable) OnCustomDictionaryAvailable(this);
}

BoundDialog::BoundDialog(TComponent* owner) : TForm(owner), DialogControl(new TConfigurationDialogCtrl(this)) {
  SetBorderStyle(bsDialog);
  SetPosition(poOwnerFormCenter);
  DialogControl->OnConfigurationAvailable = [this](TObject*) { DialogControlConfigurationAvailable(); };
}

TColumn* BoundDialog::MakeFrame(const std::string& caption) {
  SetCaption(caption);
  auto* frame = Make<TColumn>(this);
  frame->SetAlign(alClient);
  frame->Padding = 12;
  frame->Spacing = 10;
  return frame;
}

TButton* BoundDialog::AddButton(TWinControl* parent, TSpellLanguageString caption, const char* name,
                                std::function<void()> click) {
  auto* button = Make<TButton>(parent, Text(caption));
  button->SetName(name);
  button->OnClick = [click = std::move(click)](TObject*) { click(); };
  return button;
}

void BoundDialog::FollowCommand(TControl& control, TSpellDialogCommand command) {
  control.SetVisible(Spell().CommandsVisible.Has(command));
  control.SetEnabled(Allows(command));
}

TButton* BoundDialog::AddHelpButton(TWinControl* parent, int context) {
  TButton* button = AddButton(parent, lsHelp, "HelpButton", [this] { OpenDocument(Spell().HelpFile); });
  FollowCommand(*button, sdcHelp);
  if (context == 0) button->Hide();
  return button;
}

TButton* BoundDialog::AddClosingButtons(TColumn* frame, int help_context) {
  auto* row = Make<TButtonRow>(frame);
  AddHelpButton(row, help_context);
  TButton* ok = row->AddButton(Text(lsOK), mrOk);
  ok->Cancel = true;  // all changes are made at once, so Escape has nothing to take back
  return ok;
}

}  // namespace quillbox::spelling
