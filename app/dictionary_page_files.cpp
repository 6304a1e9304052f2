// The word files of the dictionary page: opening, making, saving.
#include "app/dictionary_page.h"
#include "app/main_form.h"
#include "dictionaries/dictionary_text.h"
#include "engine/dictionary_files.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

bool IsInstalled(const std::string& name) { return ExtractFileDir(name) == JoinPath(ResourceFolder(), "Dict"); }

}  // namespace

void DictionaryPage::Open(WordFile& file, const std::string& name) {
  const WaitCursor wait;
  file.open = false;
  file.tree->Clear();
  file.name->SetText(name);
  if (FileExists(name)) {
    try {
      Read(file);
      file.open = true;
    } catch (const Exception& error) {
      file.tree->Clear();  // never half of it over the whole file
      ShowErrorBox(Format("\"%s\" could not be opened: %s", {name, error.Message()}));
    }
  }
  UpdateControls();
}

void DictionaryPage::Read(WordFile& file) {
  const bool dictionary = &file == &dictionary_;
  std::string name = file.name->GetText();
  bool converted = false;
  try {
    const std::string original = ConvertDictionaryFile(name);
    if (!original.empty())
      ShowMessage(
          Format("Some characters of \"%s\" do not exist in the code page of the data and were replaced. "
                 "The original is kept as \"%s\".",
                 {name, original}));
    if (dictionary) name = ConvertSubToCat(name);
    converted = name != file.name->GetText();
    file.name->SetText(name);
  } catch (const EFileError&) {
    // It can be used all the same where nothing can be written.
  }
  const std::string text = ToDictionaryText(ReadFile(name));
  TMemoryStream stream(text);
  file.tree->LoadFromStream(stream);
  try {
    // The conversion keeps a backup of its own.
    if (!converted && !IsInstalled(name)) SaveFile(ChangeFileExt(name, dictionary ? ".~AT" : ".~XC"), text);
  } catch (const EFileError&) {
  }
  if (!dictionary) return;

  saved_ = true;
  TStringList lines;
  lines.SetTextStr(text);
  SetLevels(CategoryLevels(lines));
  if (file.tree->GetItemCount() == 0) return;
  TOutlineNodePlus& root = list_box_->Tree().Root();
  for (TOutlineNodePlus* node = root.FirstChild(); node; node = node->NextSibling()) node->Expand();
  list_box_->SetSelectedItem(1);
}

void DictionaryPage::SetLevels(int levels) {
  const bool quiet = quiet_;
  quiet_ = true;  // a level above the last one is none
  include_level_->SetRange(1, levels);
  quiet_ = quiet;
}

void DictionaryPage::CheckFiles() {
  for (WordFile* file : {&dictionary_, &exclusion_}) {
    const std::string name = file->name->GetText();
    const bool there = file->open && FileExists(name);
    file->name->Font().SetColor(there || name.empty() ? clWindowText : clRed);
    file->name->SetHint(there || name.empty() ? name : "This file is missing or could not be read");
    if (there || !file->active->GetChecked()) continue;
    quiet_ = true;
    file->active->SetChecked(false);
    quiet_ = false;
  }
}

// ---- Commands ----

bool DictionaryPage::Ask(TFileDialog& dialog, const WordFile& file) const {
  const std::string current = file.name->GetText();
  dialog.Filter = file.kind + " (*." + file.extension + ")|*." + file.extension +
                  (&file == &dictionary_ ? "|Older dictionaries (*.SUB)|*.SUB" : "") + "|All files|*";
  dialog.DefaultExt = file.extension;
  dialog.InitialDir = ExtractFileDir(current.empty() ? main_.Data.FileName() : current);
  return dialog.Execute();
}

void DictionaryPage::OpenClick(WordFile& file) {
  TOpenDialog dialog;
  if (!Ask(dialog, file)) return;
  file.show->SetChecked(true);
  Open(file, dialog.FileName);
  file.active->SetChecked(file.open);
  main_.SimplyReActivate();
}

bool DictionaryPage::NewClick(WordFile& file) {
  TSaveDialog dialog;
  dialog.Title = "New";
  if (!Ask(dialog, file)) return false;
  SaveFile(dialog.FileName, "");
  file.show->SetChecked(true);
  Open(file, dialog.FileName);
  file.active->SetChecked(file.open);
  main_.SimplyReActivate();
  return file.open;
}

void DictionaryPage::SaveAsClick(WordFile& file) {
  TSaveDialog dialog;
  if (!Ask(dialog, file)) return;
  file.tree->SaveToFile(dialog.FileName);
  file.name->SetText(dialog.FileName);
  if (&file == &dictionary_) saved_ = true;
  main_.SimplyReActivate();
}

// ---- Saving ----

void DictionaryPage::MakeOwnExclusionList() {
  const std::string name = exclusion_.name->GetText();
  if (!IsInstalled(name)) return;
  const std::string first = JoinPath(ProgramFolder(), RelativeTo(ResourceFolder(), name));
  std::string own = first;  // another study may have made one meanwhile
  for (int number = 2; FileExists(own); ++number)
    own = ChangeFileExt(first, " " + IntToStr(number) + ExtractFileExt(first));
  ForceDirectories(ExtractFileDir(own));
  SaveFile(own, ReadFile(name));
  exclusion_.name->SetText(own);
}

bool DictionaryPage::Save(WordFile& file) {
  try {
    file.tree->SaveToFile(file.name->GetText());
    return true;
  } catch (const Exception& error) {
    ShowErrorBox(error.Message() + "\r\n\r\nChoose \"Save as...\" to keep your changes under another name.");
    return false;
  }
}

void DictionaryPage::SaveTrees() {
  if (saved_ || !dictionary_.open || !FileIsWritable(dictionary_.name->GetText())) return;
  saved_ = Save(dictionary_);
}

bool DictionaryPage::MayClose() {
  SaveTrees();
  return saved_ ||
         ConfirmYesNo(Format("Your changes of the dictionary \"%s\" could not be saved. Close and lose them?",
                             {dictionary_.name->GetText()}));
}

}  // namespace quillbox
