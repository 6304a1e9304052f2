// The checker's other dialogs, and its popup menu.

#include "platform/base/scope_guards.h"
#include "platform/ui/captions.h"
#include "platform/ui/desktop.h"
#include "platform/ui/menus.h"
#include "spell/ui/config_dialog.h"
#include "spell/ui/dictionaries_dialog.h"
#include "spell/ui/dictionary_edit_dialog.h"
#include "spell/ui/proof_spell.h"

namespace quillbox::spelling {

// ---- Dialogs ----

TConfigurationDialogCtrl* TProofSpell3::BindDialogControl(TForm& form, TCustomDictionary* words) {
  for (int i = 0; i < form.ComponentCount(); ++i) {
    auto* control = dynamic_cast<TConfigurationDialogCtrl*>(form.Components(i));
    if (!control) continue;
    control->SetProofSpell(*this);
    control->SetCustomDictionary(words);
    return control;
  }
  return nullptr;
}

void TProofSpell3::ApplyUIFonts(TForm& form, bool text_fonts) {
  if (!UILanguageUseFonts) return;
  form.Font().Assign(UILanguageFontControls);  // its controls take it over, those still to be made too
  for (int i = 0; text_fonts && i < form.ComponentCount(); ++i) {
    auto* control = dynamic_cast<TControl*>(form.Components(i));
    if (dynamic_cast<TListBox*>(control) || dynamic_cast<TCustomEdit*>(control) ||
        dynamic_cast<TComboBox*>(control))
      control->Font().Assign(UILanguageFontText);
  }
}

void TProofSpell3::RunDialog(TForm& form, bool text_fonts, TCustomDictionary* words) {
  BindDialogControl(form, words);
  ApplyUIFonts(form, text_fonts);
  form.ShowModal();
}

void TProofSpell3::DoShowConfigDialog(TComponent* owner) {
  if (OnShowConfigDialog) return OnShowConfigDialog(this, owner);
  TellOfDamage();
  TSpellCheckConfigDialog form;
  RunDialog(form, false, nullptr);
}

void TProofSpell3::DoShowCustomDictionariesDialog(TComponent* owner) {
  if (OnShowCustomDictionariesDialog) return OnShowCustomDictionariesDialog(this, owner);
  TCustomDictionariesDialog form;
  RunDialog(form, false, nullptr);
}

void TProofSpell3::DoShowEditCustomDictionaryDialog(TComponent* owner, TCustomDictionary& words) {
  if (OnShowEditCustomDictionaryDialog) {
    OnShowEditCustomDictionaryDialog(this, owner, words);
  } else {
    TCustomDictionaryEditDialog form;
    RunDialog(form, true, &words);
  }
  if (!words.Save()) SaveFailed(words.SaveError());
  ConfigChanged(true);
}

void TProofSpell3::DoShowAddDictionaryDir(TComponent* owner) {
  if (OnShowAddDictionaryDir) return OnShowAddDictionaryDir(this, owner);
  const std::string folder = ChooseFolder(GetString(lsChooseFolder));
  if (!folder.empty()) Configuration().GetNewDictionaryPaths().Add(folder);
}

// ---- The popup menu ----

// A standard menu, or the one that the owner's handlers make.
class TProofSpell3::Popup {
 public:
  Popup(TProofSpell3& spell, TComponent* control) : spell_(spell) {
    if (spell.OnPopupCreateMenu)
      spell.OnPopupCreateMenu(&spell, control, menu_);
    else
      menu_ = &own_;
  }

  void Fill(TSpellPopupOptions items, const Words& suggestions) {
    const bool can_add = spell_.ActiveCustomDictionary() != nullptr;
    if (items.Has(spReplace)) {
      AddWords(nullptr, suggestions, spReplace);
      if (suggestions.empty()) Add(lsNoSuggestions, spCancel, false);
      AddPopupMenuItem(nullptr, spCancel, false, true, "-");
    }
    if (items.Has(spIgnore)) Add(lsMenuIgnore, spIgnore, true);
    if (items.Has(spIgnoreAll)) Add(lsMenuIgnoreAll, spIgnoreAll, true);
    if (items.Has(spAdd)) Add(lsMenuAdd, spAdd, can_add);
    AddPopupMenuItem(nullptr, spCancel, false, true, "-");
    if (items.Has(spChangeAll)) AddSubmenu(lsMenuChangeAll, suggestions, spChangeAll);
    if (items.Has(spAutoCorrect) && can_add) AddSubmenu(lsMenuAutoCorrect, suggestions, spAutoCorrect);
    if (items.Has(spDialog)) Add(lsMenuSpelling, spDialog, true);
  }

  TSpellPopupOption DoPopupMenu(TPoint screen) {
    if (spell_.OnPopupDoMenu)
      spell_.OnPopupDoMenu(&spell_, menu_, screen, chosen_tag_, chosen_word_);
    else if (menu_ == &own_)
      own_.Popup(screen);
    return chosen_tag_ >= spCancel && chosen_tag_ <= spReplace ? static_cast<TSpellPopupOption>(chosen_tag_)
                                                               : spCancel;
  }
  const std::string& ChosenWord() const { return chosen_word_; }

 private:
  void Add(TSpellLanguageString caption, TSpellPopupOption tag, bool enabled) {
    AddPopupMenuItem(nullptr, tag, false, enabled, spell_.GetString(caption));
  }

  void AddSubmenu(TSpellLanguageString caption, const Words& words, TSpellPopupOption tag) {
    if (!words.empty())
      AddWords(AddPopupMenuItem(nullptr, spCancel, true, true, spell_.GetString(caption)), words, tag);
  }

  void AddWords(TObject* parent, const Words& words, TSpellPopupOption tag) {
    for (const std::string& word : words) AddPopupMenuItem(parent, tag, false, true, AsCaption(word), word);
  }

  TObject* AddPopupMenuItem(TObject* parent, TSpellPopupOption tag, bool has_children, bool enabled,
                            const std::string& caption, const std::string& word = {}) {
    TObject* made = nullptr;
    if (spell_.OnPopupAddMenuItem) {
      spell_.OnPopupAddMenuItem(&spell_, menu_, parent, caption, enabled, has_children, tag, made);
    } else if (menu_ == &own_) {
      TMenuItem* item = (parent ? static_cast<TMenuItem&>(*parent) : own_.Items()).Add(caption);
      item->Enabled = enabled;
      item->Tag = tag;
      made = item;
    }
    auto* item = menu_ == &own_ ? dynamic_cast<TMenuItem*>(made) : nullptr;
    if (item && tag != spCancel) {
      item->OnClick = [this, tag, word, clicked = item->OnClick](TObject* sender) {
        PopupItemClick(tag, word);
        if (clicked) clicked(sender);
      };
    }
    return made;
  }

  void PopupItemClick(TSpellPopupOption tag, const std::string& word) {
    chosen_tag_ = tag;
    chosen_word_ = word;
  }

  TProofSpell3& spell_;
  TPopupMenu own_{nullptr};
  TObject* menu_ = nullptr;
  int chosen_tag_ = spCancel;
  std::string chosen_word_;
};

TSpellPopupOption TProofSpell3::ShowPopupMenu(TComponent* control, TSpellPopupOptions items, TPoint screen,
                                              std::string& word) {
  constexpr int kMostSuggestions = 5;
  if (word.empty() || popup_active_) return spCancel;
  const ScopedValue active(popup_active_, true);
  const std::string original = word;
  Popup popup(*this, control);
  popup.Fill(items, items.Has(spReplace) ? BuildSuggestions(word, kMostSuggestions) : Words());
  const TSpellPopupOption choice = popup.DoPopupMenu(screen);
  TSpellPopupOption result = ApplyPopupChoice(choice, popup.ChosenWord(), word);
  SaveDictionaries();
  if (OnPopupResult) OnPopupResult(this, original, word, result);
  PopupResultListeners.Result = result;
  PopupResultListeners.Notify(this);
  return result;
}

TSpellPopupOption TProofSpell3::ApplyPopupChoice(TSpellPopupOption choice, const std::string& chosen,
                                                 std::string& word) {
  TCustomDictionary* const words =
      choice == spAutoCorrect || choice == spAdd ? ActiveCustomDictionary() : &InternalDictionary();
  if (!words) return spCancel;
  if (choice == spAdd || choice == spIgnoreAll) words->AddIgnore(word);
  if (choice == spAutoCorrect || choice == spChangeAll) words->AddAutoCorrect(word, chosen);
  if (choice == spAutoCorrect || choice == spChangeAll || choice == spReplace)
    LearnChange(std::exchange(word, chosen), chosen);
  return choice;
}

}  // namespace quillbox::spelling
