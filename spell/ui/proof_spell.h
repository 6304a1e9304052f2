#pragma once

#include <memory>
#include <string>

#include "platform/ui/forms.h"
#include "spell/checker/proof_spell_base.h"

namespace quillbox::spelling {

class TConfigurationDialogCtrl;

enum TSpellDialogInitialPos {
  ipScreenCenter,
  ipUnderSelection,
  ipAvoidControl,
  ipUserDefined,
  ipLastUserPos,
  ipIgnore
};
// Whether the dialog gets out of the way of a word that it covers, or follows every word.
enum TSpellDialogAvoidPos { saNone, saAvoid, saAvoidUpDown, saMove, saMoveUpDown };

// What was chosen in the popup menu. As a bit number it asks for that item.
enum TSpellPopupOption { spCancel, spDialog, spAutoCorrect, spChangeAll, spAdd, spIgnoreAll, spIgnore, spReplace };
using TSpellPopupOptions = SetOf<TSpellPopupOption>;

struct TPopupResultEventList : TEventList {
  TSpellPopupOption Result = spCancel;
};

// The spell checker with its dialogs and its popup menu.
//
//   auto parser = std::make_unique<TKeywordMemoControlParser>();
//   parser->Initialize(memo);
//   spell.CheckParser(std::move(parser), CheckMode::WholeText);  // returns when the check has ended
class TProofSpell3 : public TProofSpell3Base {
 public:
  explicit TProofSpell3(TComponent* owner);
  ~TProofSpell3() override;
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }

  void CheckWinControl(TWinControl& edit, CheckMode mode);  // an edit or a plain memo
  void CheckRichEdit(TWinControl& edit, CheckMode mode) { CheckWinControl(edit, mode); }
  int WordCountOfWinControl(TWinControl& edit, CheckMode mode);
  bool SynchronousCheck = true;  // a check is waited for; closing the owner's window cancels it
  bool UseHourglassCursor = true;

  // ---- The spell dialog ----
  TForm* SpellDialog() const { return dialog_.Get(); }  // while there is one
  void CloseDialog() { HideSpellDialog(); }
  TSpellDialogInitialPos DialogInitialPos = ipLastUserPos;
  TSpellDialogAvoidPos DialogSelectionAvoid = saAvoid;
  bool DialogShowImmediate = false;  // before the first word in question
  bool DialogShowModal = false;
  TSpellDialogCommands CommandsVisible = TSpellDialogCommands::UpTo(sdcResetDefaults);
  TSpellDialogCommands CommandsEnabled = TSpellDialogCommands::UpTo(sdcResetDefaults);
  TEvent<TForm*&, bool> OnCreateSpellDialog;  // true: make one; false: dispose of it
  TNotifyEvent OnSpellDialogShow, OnSpellDialogHide, OnPositionDialog, OnDialogActivate, OnDialogDeactivate;
  // For OnPositionDialog.
  void PlaceDialogAvoidingControl();
  void PlaceDialogNearWord(bool horizontal, bool vertical);

  // ---- The other dialogs (proof_spell_menus.cpp). A handler takes the place of its dialog. ----
  void ShowConfigDialog() { DoShowConfigDialog(this); }
  void ShowCustomDictionariesDialog() { DoShowCustomDictionariesDialog(this); }
  void ShowEditCustomDictionaryDialog(TCustomDictionary& words) { DoShowEditCustomDictionaryDialog(this, words); }
  void ShowAddDictionaryDir() { DoShowAddDictionaryDir(this); }
  virtual void DoShowConfigDialog(TComponent* owner);
  virtual void DoShowCustomDictionariesDialog(TComponent* owner);
  virtual void DoShowEditCustomDictionaryDialog(TComponent* owner, TCustomDictionary& words);
  virtual void DoShowAddDictionaryDir(TComponent* owner);
  TEvent<TComponent*> OnShowConfigDialog, OnShowCustomDictionariesDialog, OnShowAddDictionaryDir;
  TEvent<TComponent*, TCustomDictionary&> OnShowEditCustomDictionaryDialog;
  TConfigurationDialogCtrl* BindDialogControl(TForm& form, TCustomDictionary* words);

  // A dialog with a help context other than 0 has a button that opens the file.
  std::string HelpFile;
  int HelpCtxSpellDialog = 0, HelpCtxConfigDialog = 0, HelpCtxDictionariesDialog = 0,
      HelpCtxDictionaryEditDialog = 0;
  bool UILanguageUseFonts = false;
  TFont UILanguageFontControls, UILanguageFontText;
  virtual void ApplyUIFonts(TForm& form, bool text_fonts);

  // ---- The popup menu for one word, which becomes its replacement ----
  TSpellPopupOption ShowPopupMenu(TComponent* control, TSpellPopupOptions items, TPoint screen, std::string& word);
  // These three let the owner make and show a menu of another kind.
  TEvent<TComponent*, TObject*&> OnPopupCreateMenu;
  // Menu, parent item, caption, enabled, has children, tag, the new item.
  TEvent<TObject*, TObject*, const std::string&, bool, bool, int, TObject*&> OnPopupAddMenuItem;
  TEvent<TObject*, TPoint, int&, std::string&> OnPopupDoMenu;                  // menu, place, chosen tag and word
  TEvent<const std::string&, std::string&, TSpellPopupOption&> OnPopupResult;  // word, result word, choice
  TPopupResultEventList PopupResultListeners;

 protected:
  virtual TForm* CreateSpellDialog();
  void RunCheck(bool wait) override;
  void AskUser() override;
  void PromptWord() override;
  void ShowBusy(bool busy) override;
  void HideSpellDialog() override;
  bool DialogWasShown() const override { return dialog_shown_; }
  void ShowMessage(const std::string& text) override;
  bool AskToCheckRest() override;
  void SaveFailed(const std::string& message) override;
  void DictionaryDamaged(const std::string& message) override;

 private:
  class Popup;
  bool ShowSpellDialog();
  void HookDialog();
  void DialogShowHook();
  void DialogActivateHook();
  void DialogDeactivateHook();
  void PlaceDialogInitially();
  void AvoidSelection();
  void RunDialog(TForm& form, bool text_fonts, TCustomDictionary* words);
  TSpellPopupOption ApplyPopupChoice(TSpellPopupOption choice, const std::string& chosen, std::string& word);

  TRef<TForm> dialog_;
  TRef<TConfigurationDialogCtrl> dialog_control_;
  bool dialog_shown_ = false, dialog_deactivated_ = false, popup_active_ = false;
  TNotifyEvent saved_on_show_, saved_on_activate_, saved_on_deactivate_;
  TCursor cursor_before_ = crDefault;
};

}  // namespace quillbox::spelling
