#include "spell/ui/dictionaries_dialog.h"

#include "platform/base/files.h"
#include "platform/ui/message_box.h"
#include "spell/support/paths.h"

namespace quillbox::spelling {
namespace {

constexpr int kTickWidth = 21;

}  // namespace

void TCustomDictionariesDialog::DialogControlConfigurationAvailable() {
  constexpr int kListWidth = 230, kListHeight = 150;
  TColumn* frame = MakeFrame(Text(lsDictionaries));
  auto* row = Make<TRow>(Make<TGroupBox>(frame, Text(lsCustomGroup)));
  row->SetAlign(alClient);
  row->Padding = 8;
  row->CrossAlign = TCrossAlign::Start;
  list_ = Make<TCheckListBox>(row);
  list_->SetName("CustomDictionaries");
  list_->SetBounds(0, 0, kListWidth, kListHeight);
  list_->OnClickCheck = [this](TObject*) { CustomDictionariesChange(); };
  list_->OnClick = [this](TObject*) { CustomDictionariesSelectItem(); };
  list_->OnKeyDown = [this](TObject*, int& key, TShiftState) {
    if (key == vkF2) CustomDictionariesEditing();
  };
  list_->OnMouseUp = [this](TObject*, TMouseButton button, TShiftState, int x, int) {
    const bool again = std::exchange(chosen_before_click_, list_->GetItemIndex()) == list_->GetItemIndex();
    if (again && button == mbLeft && x > kTickWidth) CustomDictionariesEditing();
  };

  rename_ = Make<TEdit>(list_);
  rename_->SetName("RenameEdit");
  rename_->Hide();
  rename_->OnExit = [this](TObject*) { CustomDictionariesEdited(true); };
  rename_->OnKeyDown = [this](TObject*, int& key, TShiftState) {
    if (key == vkReturn || key == vkEscape) CustomDictionariesEdited(std::exchange(key, 0) == vkReturn);
  };

  auto* buttons = Make<TColumn>(row);
  edit_ = AddButton(buttons, lsEdit, "EditButton", [this] { EditButtonClick(); });
  delete_ = AddButton(buttons, lsDelete, "DeleteButton", [this] { DeleteButtonClick(); });
  AddButton(buttons, lsNew, "NewButton", [this] { NewButtonClick(); });
  ok_ = AddClosingButtons(frame, Spell().HelpCtxDictionariesDialog);
  Fill({});
}

bool TCustomDictionariesDialog::InUse(const TListEntry& entry) const {
  TProofConfig& config = Spell().Configuration();
  if (entry.kind == TListEntry::Kind::Internal) return true;
  const bool custom = entry.kind == TListEntry::Kind::Custom;
  return (custom ? config.GetCustomDictionaries() : config.GetMSWordCustomDictionaries()).IndexOf(entry.name) >= 0;
}

void TCustomDictionariesDialog::Fill(const std::string& chosen) {
  entries_.clear();
  TCustomDictionary& internal = Spell().InternalDictionary();
  if (Spell().CommandsVisible.Has(sdcInternalEdit) &&
      internal.GetIgnoreCount() + internal.GetAutoCorrectCount() > 0)
    entries_.push_back({TListEntry::Kind::Internal, Text(lsInternalName)});
  for (const std::string& name : Spell().GetAvailableCustomDictionaries())
    entries_.push_back({TListEntry::Kind::Custom, name});
  if (Spell().ConfigUseMSWordCustom) {
    for (const std::string& path : Spell().GetMSWordCustomDictionaries())
      entries_.push_back({TListEntry::Kind::WordList, path});
  }

  list_->Items().Clear();
  for (const TListEntry& entry : entries_) {
    const int row =
        list_->Items().Add(entry.kind == TListEntry::Kind::Internal ? entry.name : ExtractFileName(entry.name));
    list_->SetChecked(row, InUse(entry));
  }
  list_->SetItemIndex(list_->Items().IndexOf(chosen));
  chosen_before_click_ = -1;
  CustomDictionariesSelectItem();
}

const TCustomDictionariesDialog::TListEntry* TCustomDictionariesDialog::Chosen() const {
  return list_->GetItemIndex() >= 0 ? &entries_[list_->GetItemIndex()] : nullptr;
}

void TCustomDictionariesDialog::CustomDictionariesSelectItem() {
  edit_->SetEnabled(Chosen() != nullptr);
  delete_->SetEnabled(Chosen() && Chosen()->kind == TListEntry::Kind::Custom);
}

void TCustomDictionariesDialog::CustomDictionariesChange() {
  std::string refused;
  for (int row = 0; row < std::ssize(entries_); ++row) {
    const TListEntry& entry = entries_[row];
    if (entry.kind == TListEntry::Kind::Custom)
      Spell().SetCustomDictionaryInUse(entry.name, list_->GetChecked(row));
    if (entry.kind == TListEntry::Kind::WordList) Spell().SetMSWordCustomInUse(entry.name, list_->GetChecked(row));
    if (list_->GetChecked(row) && !InUse(entry)) refused = entry.name;
    list_->SetChecked(row, InUse(entry));
  }
  CustomDictionariesSelectItem();
  if (!refused.empty())
    throw Exception("\"" + refused + "\" is damaged or is no user dictionary. It cannot be used.");
}

void TCustomDictionariesDialog::CustomDictionariesEditing() {
  if (!Chosen() || Chosen()->kind != TListEntry::Kind::Custom || HasFolder(Chosen()->name)) return;
  const TRect row = list_->ItemRect(list_->GetItemIndex());
  const int height = rename_->PreferredSize().cy;
  ok_->SetDefault(ok_->Cancel = false);  // Enter and Escape now belong to the name
  rename_->SetBounds(kTickWidth, std::max(0, (row.top + row.bottom - height) / 2), row.right - kTickWidth, height);
  rename_->SetText(Chosen()->name);
  rename_->Tag = list_->GetItemIndex();
  rename_->Show();
  rename_->SetFocus();
  rename_->Select(0, static_cast<int>(ChangeFileExt(Chosen()->name, "").size()));
}

void TCustomDictionariesDialog::CustomDictionariesEdited(bool take) {
  if (ok_->Cancel) return;
  ok_->SetDefault(ok_->Cancel = true);
  rename_->Hide();
  list_->FocusIfPossible();
  const std::string old_name = entries_[rename_->Tag].name,
                    new_name = TProofSpell3::CustomFileName(rename_->GetText());
  if (!take || new_name == old_name) return;
  if (Spell().RenameCustomDictionary(old_name, new_name)) return Fill(new_name);
  Beep();
}

void TCustomDictionariesDialog::EditButtonClick() {
  const TListEntry entry = *Chosen();
  if (entry.kind == TListEntry::Kind::WordList) return void(OpenDocument(entry.name));
  if (entry.kind == TListEntry::Kind::Internal)
    return Spell().DoShowEditCustomDictionaryDialog(DialogControl, Spell().InternalDictionary());
  const std::unique_ptr<TCustomDictionary> words = Spell().OpenCustomDictionary(entry.name);
  if (!words) throw Exception("\"" + entry.name + "\" is damaged or is no user dictionary. It cannot be edited.");
  Spell().DoShowEditCustomDictionaryDialog(DialogControl, *words);
}

void TCustomDictionariesDialog::DeleteButtonClick() {
  if (MessageBox(Text(lsConfirmDelete), Text(lsConfirmation), mtWarning, mbYesNo | mbNoIsDefault) != mrYes) return;
  Spell().DeleteCustomDictionary(std::string(Chosen()->name));
  Fill({});
}

void TCustomDictionariesDialog::NewButtonClick() {
  TNewCustomDictionary question;
  Spell().BindDialogControl(question, nullptr);
  if (question.ShowModal() != mrOk) return;
  const std::string name = TProofSpell3::CustomFileName(question.EnteredName());
  if (list_->Items().IndexOf(name) < 0) Spell().NewCustomDictionary(name);
  Fill(name);
  list_->FocusIfPossible();
}

void TNewCustomDictionary::DialogControlConfigurationAvailable() {
  constexpr int kWidthInChars = 36;
  TColumn* frame = MakeFrame(Text(lsNewTitle));
  name_ = AddField<TEdit>(frame, lsEnterName, "NameEdit");
  name_->SetWidthInChars(kWidthInChars);
  auto* row = Make<TButtonRow>(frame);
  TButton* ok = row->AddButton(Text(lsOK), mrOk);
  row->AddButton(Text(lsCancel), mrCancel);
  ok->SetEnabled(false);
  name_->OnChange = [this, ok](TObject*) { ok->SetEnabled(TProofSpell3::CustomFileName(EnteredName()) != ".adu"); };
  Spell().ApplyUIFonts(*this, false);
}

}  // namespace quillbox::spelling
