// The life of the spell dialog during a check, and its place on the screen.

#include "spell/ui/proof_spell.h"

#include "platform/ui/desktop.h"
#include "platform/ui/message_box.h"
#include "spell/ui/dialog_placement.h"
#include "spell/ui/edit_parser.h"
#include "spell/ui/spell_dialog.h"

namespace quillbox::spelling {

TProofSpell3::TProofSpell3(TComponent* owner) : TProofSpell3Base(owner) { UIType = suiDialog; }

TProofSpell3::~TProofSpell3() {
  Destroying();
  if (dialog_) dialog_->OnShow = dialog_->OnActivate = dialog_->OnDeactivate = nullptr;
}

void TProofSpell3::CheckWinControl(TWinControl& edit, CheckMode mode) {
  auto parser = std::make_unique<TWinAPIControlParser>();
  parser->Initialize(&edit);
  CheckParser(std::move(parser), mode);
}

int TProofSpell3::WordCountOfWinControl(TWinControl& edit, CheckMode mode) {
  TWinAPIControlParser parser;
  parser.Initialize(&edit);
  return WordCountOfParser(parser, mode);
}

// ---- The check ----

void TProofSpell3::RunCheck(bool wait) {
  const auto life = Life();
  if (!DialogShowImmediate || !ShowSpellDialog()) ResumeCheck();
  if (life.expired() || !IsChecking() || !(wait || SynchronousCheck)) return;

  const TRef<TForm> window = dynamic_cast<TForm*>(Owner());
  const bool was_shown = window && window->GetVisible();
  const auto window_closed = [&] {
    return was_shown && (!window->GetVisible() || window->GetModalResult() != mrNone);
  };
  ProcessMessagesUntil([&] { return life.expired() || !IsChecking() || window_closed(); });
  if (!life.expired() && IsChecking()) Cancel();
}

void TProofSpell3::AskUser() {
  if (UIType != suiDialog) return TProofSpell3Base::AskUser();
  if (!ShowSpellDialog() && IsChecking()) PromptWord();
}

void TProofSpell3::PromptWord() {
  PromoteBestMainDictionary();
  if (dialog_control_ && dialog_control_->OnPromptWord)
    dialog_control_->OnPromptWord(this, CurrentWord(), RepeatedPrompt());
  TProofSpell3Base::PromptWord();
}

void TProofSpell3::ShowBusy(bool busy) {
  if (!UseHourglassCursor) return;
  if (busy) cursor_before_ = Screen().GetCursor();
  Screen().SetCursor(busy ? crHourGlass : cursor_before_);
}

void TProofSpell3::ShowMessage(const std::string& text) {
  MessageBox(text, GetString(lsSpelling), mtInformation, mbOK);
}

bool TProofSpell3::AskToCheckRest() {
  return MessageBox(GetString(lsCheckRest), GetString(lsSpelling), mtInformation, mbYesNo) == mrYes;
}

void TProofSpell3::SaveFailed(const std::string& message) {
  if (OnSaveFailed || UIType != suiDialog) return TProofSpell3Base::SaveFailed(message);
  ShowErrorBox(
      "The words that were added could not be saved, and last only until the window of the text closes. "
      "They are kept if the file can be written by then.\r\n\r\n" +
      message);
}

void TProofSpell3::DictionaryDamaged(const std::string& message) {
  if (UIType == suiDialog) ShowErrorBox(message);
}

// ---- The dialog ----

TForm* TProofSpell3::CreateSpellDialog() {
  auto* form = new TSpellDialog(this);
  ApplyUIFonts(*form, false);  // its controls are measured with them
  BindDialogControl(*form, nullptr);
  ApplyUIFonts(*form, true);
  return form;
}

// True when the rest of the check has run inside a modal dialog.
bool TProofSpell3::ShowSpellDialog() {
  if (UIType != suiDialog) return false;
  if (!dialog_) {
    TForm* form = nullptr;
    OnCreateSpellDialog ? OnCreateSpellDialog(this, form, true) : void(form = CreateSpellDialog());
    dialog_ = form;
    dialog_control_ = form ? BindDialogControl(*form, nullptr) : nullptr;
    dialog_deactivated_ = false;
  }
  const bool appears = !std::exchange(dialog_shown_, true);
  if (appears) Fire(OnSpellDialogShow);
  if (!dialog_) return false;
  if (appears) PlaceDialogInitially();
  AvoidSelection();
  // After a question between two parts the keys would go into the text, over the marked word.
  if (!appears && dialog_deactivated_) {
    LeaveText();
    dialog_->Show();
  }
  if (!appears) return false;
  HookDialog();
  if (!DialogShowModal) {
    dialog_->Show();
    return false;
  }
  dialog_->ShowModal();
  return true;
}

void TProofSpell3::HookDialog() {
  saved_on_show_ = std::exchange(dialog_->OnShow, [this](TObject*) { DialogShowHook(); });
  saved_on_activate_ = std::exchange(dialog_->OnActivate, [this](TObject*) { DialogActivateHook(); });
  saved_on_deactivate_ = std::exchange(dialog_->OnDeactivate, [this](TObject*) { DialogDeactivateHook(); });
}

void TProofSpell3::DialogShowHook() {
  if (saved_on_show_) saved_on_show_(dialog_.Get());
  if (DialogShowModal) Application().Post(this, [this] { DialogShowImmediate ? ResumeCheck() : PromptWord(); });
}

void TProofSpell3::DialogDeactivateHook() {
  LeaveText();
  if (!std::exchange(dialog_deactivated_, true)) Fire(OnDialogDeactivate);
  if (saved_on_deactivate_) saved_on_deactivate_(dialog_.Get());
}

void TProofSpell3::DialogActivateHook() {
  if (saved_on_activate_) saved_on_activate_(dialog_.Get());
  if (!std::exchange(dialog_deactivated_, false)) return;
  Fire(OnDialogActivate);
  Application().Post(this, [this] { ResyncAfterActivation(); });  // it may end the check, and this window with it
}

void TProofSpell3::HideSpellDialog() {
  TForm* form = dialog_.Get();
  if (!form) return void(dialog_shown_ = false);
  if (DialogInitialPos == ipLastUserPos) {
    Configuration().SetDialogX(form->NormalBounds().left);
    Configuration().SetDialogY(form->NormalBounds().top);
  }
  if (InMultiPartCheck() && !DialogShowModal) return;

  dialog_ = nullptr;
  dialog_control_ = nullptr;
  dialog_shown_ = false;
  form->OnShow = std::move(saved_on_show_);
  form->OnActivate = std::move(saved_on_activate_);
  form->OnDeactivate = std::move(saved_on_deactivate_);
  if (form->IsModal()) form->SetModalResult(mrOk);
  form->Hide();
  Fire(OnSpellDialogHide);
  OnCreateSpellDialog ? OnCreateSpellDialog(this, form, false) : form->Release();
}

// ---- Its place ----

void TProofSpell3::PlaceDialogInitially() {
  TProofConfig& config = Configuration();
  switch (DialogInitialPos) {
    case ipScreenCenter: return dialog_->SetPosition(poScreenCenter);
    case ipIgnore: return dialog_->SetPosition(poDefault);
    case ipUserDefined: return Fire(OnPositionDialog);
    case ipAvoidControl: return PlaceDialogAvoidingControl();
    case ipUnderSelection:
      if (!DialogShowImmediate) PlaceDialogNearWord(true, true);
      return;
    case ipLastUserPos:
      if (config.GetDialogX() == -1) return PlaceDialogAvoidingControl();
      return ClampDialogToScreen(*dialog_, config.GetDialogX(), config.GetDialogY());
  }
}

void TProofSpell3::PlaceDialogAvoidingControl() {
  if (!dialog_ || !IsChecking()) return;
  const TRect control = Parser()->GetControlRect(), own = DialogRect(*dialog_);
  if (control.Empty()) return;  // a text without a window: the dialog comes up where any would
  std::optional<TPoint> corner = BesideControl({own.Width(), own.Height()}, control, WorkAreaAt(control.TopLeft()));
  if (!corner && DialogShowImmediate)
    corner =
        control.TopLeft() + TPoint{control.Width() / 2 - own.Width() / 2, control.Height() / 2 - own.Height() / 2};
  corner ? ClampDialogToScreen(*dialog_, corner->x, corner->y) : PlaceDialogNearWord(true, true);
}

void TProofSpell3::PlaceDialogNearWord(bool horizontal, bool vertical) {
  if (!dialog_ || !IsChecking()) return;
  const TRect word = Parser()->GetWordRect();
  if (word.Height() > 0) PlaceDialogNearRect(*dialog_, word, horizontal, vertical);
}

void TProofSpell3::AvoidSelection() {
  const TSpellDialogAvoidPos how = DialogSelectionAvoid;
  const bool covered = !Parser()->GetWordRect().Intersected(DialogRect(*dialog_)).Empty();
  if (how == saMove || how == saMoveUpDown || (covered && how != saNone))
    PlaceDialogNearWord(how == saAvoid || how == saMove, true);
}

}  // namespace quillbox::spelling
