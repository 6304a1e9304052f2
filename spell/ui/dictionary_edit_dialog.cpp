#include "spell/ui/dictionary_edit_dialog.h"

#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "spell/ui/exact_edit.h"

namespace quillbox::spelling {
namespace {

// The row of exactly this word, or -1.
int RowOf(TListBox& list, const std::string& word) {
  int row = 0;
  return list.Items().Find(word, row) && list.Items().Text(row) == word ? row : -1;
}

}  // namespace

struct TCustomDictionaryEditDialog::SheetTexts {
  EntryKind kind;
  TSpellLanguageString caption, explanation, label;
  std::string name, edit_name;  // of its controls
};

TCustomDictionaryEditDialog::TCustomDictionaryEditDialog(TComponent* owner) : BoundDialog(owner) {
  DialogControl->OnCustomDictionaryAvailable = [this](TObject*) { DialogControlCustomDictionaryAvailable(); };
}

void TCustomDictionaryEditDialog::DialogControlConfigurationAvailable() {
  TColumn* frame = MakeFrame("Custom Dictionary");
  pages_ = Make<TPageControl>(frame);
  BuildSheet(sheets_[0],
             {EntryKind::Ignore, lsAddedWords, lsAddedWordsHint, lsIgnoreThisWord, "Ignore", "IgnoreEdit"});
  BuildSheet(sheets_[1], {EntryKind::AutoCorrect, lsAutoCorrectPairs, lsAutoCorrectHint, lsReplace, "AutoCorrect",
                          "ReplaceEdit"});
  BuildSheet(sheets_[2],
             {EntryKind::Exclude, lsExcludedWords, lsExcludedHint, lsExcludeThisWord, "Exclude", "ExcludeEdit"});
  AddClosingButtons(frame, Spell().HelpCtxDictionaryEditDialog)->SetDefault(false);  // Enter adds a word
}

void TCustomDictionaryEditDialog::BuildSheet(Sheet& sheet, const SheetTexts& texts) {
  constexpr int kWidth = 440, kListHeight = 170;
  const bool pairs = texts.kind == EntryKind::AutoCorrect;
  sheet.kind = texts.kind;
  sheet.page = pages_->AddPage(Text(texts.caption));
  auto* column = Make<TColumn>(sheet.page);
  column->SetAlign(alClient);
  column->Padding = 10;
  auto* explanation = Make<TLabel>(column, Text(texts.explanation));
  explanation->WordWrap = true;
  explanation->SetMaxSize(kWidth, 0);
  explanation->SetMinSize(0, 2 * Font().Metrics().height);  // the pages are measured before it is wrapped

  auto* entry = Make<TRow>(column);
  const auto add_edit = [&](TSpellLanguageString label, const std::string& name,
                            const std::function<void()>& enter) {
    auto* edit = AddField<ExactEdit>(entry, label, name.c_str());
    edit->SetStretch(1);
    edit->OnKeyDown = [enter](TObject*, int& key, TShiftState) {
      if (key == vkReturn) enter();
    };
    return edit;
  };
  sheet.word = add_edit(texts.label, texts.edit_name, [this, &sheet] {
    sheet.replacement ? void(sheet.replacement->FocusIfPossible()) : AddEntry(sheet);
  });
  sheet.word->OnChange = [this, &sheet](TObject*) { WordChanged(sheet); };
  if (pairs) {
    sheet.replacement = add_edit(lsWith, "WithEdit", [this, &sheet] { AddEntry(sheet); });
    sheet.replacement->OnChange = [this, &sheet](TObject*) { ReplacementChanged(sheet); };
    auto* list = Make<TwoColumnList<TListBox>>(column);
    list->SecondText = [this, list](int row) { return ReplacementOf(list->Items()[row]); };
    sheet.list = list;
  } else {
    sheet.list = Make<TListBox>(column);
  }
  sheet.list->SetName(texts.name + "List");
  sheet.list->SetMinSize(kWidth, kListHeight);
  sheet.list->SetStretch(1);
  sheet.list->Items().SetCaseSensitive(true);
  sheet.list->Items().SetSorted(true);
  sheet.list->OnClick = [this, &sheet](TObject*) { ListClicked(sheet); };

  auto* buttons = Make<TRow>(column);
  sheet.add =
      AddButton(buttons, lsAdd, ("Add" + texts.name + "Button").c_str(), [this, &sheet] { AddEntry(sheet); });
  sheet.remove = AddButton(buttons, lsDelete, ("Delete" + texts.name + "Button").c_str(),
                           [this, &sheet] { DeleteEntry(sheet); });
}

void TCustomDictionaryEditDialog::DialogControlCustomDictionaryAvailable() {
  TCustomDictionary& words = Dictionary();
  const bool internal = &words == &Spell().InternalDictionary();
  const TSpellDialogCommands shown = Spell().CommandsVisible;
  auto& [added, pairs, excluded] = sheets_;
  SetCaption(internal ? Text(lsInternalTitle) : ExtractFileName(words.GetFileName()));
  if (internal) {
    added.page->SetCaption(Text(lsIgnoreAll));
    pairs.page->SetCaption(Text(lsChangeAll));
  }
  added.page->SetTabVisible(shown.Has(sdcAddedEdit));
  pairs.page->SetTabVisible(shown.Has(sdcAutoCorrectEdit));
  excluded.page->SetTabVisible(shown.Has(sdcExcludedEdit) && Spell().UseExcludeWords && !internal);

  for (Sheet& sheet : sheets_) sheet.list->Items().BeginUpdate();
  for (int i = 0; i < words.GetIgnoreCount(); ++i) added.list->Items().Add(words.GetIgnoreWord(i));
  for (int i = 0; i < words.GetExcludeCount(); ++i) excluded.list->Items().Add(words.GetExcludeWord(i));
  for (int i = 0; i < words.GetAutoCorrectCount(); ++i) {
    std::string word, replacement;
    words.GetAutoCorrect(i, word, replacement);
    pairs.list->Items().Add(word);
  }
  for (Sheet& sheet : sheets_) {
    sheet.list->Items().EndUpdate();
    WordChanged(sheet);
  }
}

void TCustomDictionaryEditDialog::DoShow() {
  if (!DialogControl->CustomDictionary()) SetModalResult(mrCancel);
  if (pages_ && pages_->GetActivePageIndex() >= 0) SetActiveControl(sheets_[pages_->GetActivePageIndex()].word);
  BoundDialog::DoShow();
}

std::string TCustomDictionaryEditDialog::ReplacementOf(const std::string& word) const {
  std::string replacement;
  Dictionary().GetAutoCorrectReplacement(word, replacement);
  return replacement;
}

void TCustomDictionaryEditDialog::WordChanged(Sheet& sheet) {
  const std::string word = sheet.word->GetText();
  const bool complete = !word.empty() && !(sheet.replacement && sheet.replacement->GetText().empty());
  sheet.list->SetItemIndex(RowOf(*sheet.list, word));
  sheet.add->SetEnabled(complete && !Dictionary().Holds(word));
  sheet.remove->SetEnabled(sheet.list->GetItemIndex() >= 0);
}

// The pair that is chosen follows what is typed.
void TCustomDictionaryEditDialog::ReplacementChanged(Sheet& sheet) {
  const std::string word = sheet.word->GetText(), replacement = sheet.replacement->GetText();
  const std::string before = ReplacementOf(word);
  if (sheet.list->GetItemIndex() < 0) return WordChanged(sheet);
  if (replacement.empty() || replacement == before) return;
  Dictionary().RemoveAutoCorrect(word);
  if (!Dictionary().AddAutoCorrect(word, replacement)) Dictionary().AddAutoCorrect(word, before);  // too long
  sheet.list->Invalidate();
}

void TCustomDictionaryEditDialog::ListClicked(Sheet& sheet) {
  const int row = sheet.list->GetItemIndex();
  if (row >= 0) sheet.word->SetText(sheet.list->Items()[row]);
  if (row >= 0 && sheet.replacement) sheet.replacement->SetText(ReplacementOf(sheet.word->GetText()));
  WordChanged(sheet);
}

void TCustomDictionaryEditDialog::AddEntry(Sheet& sheet) {
  if (!sheet.add->GetEnabled()) return;
  TCustomDictionary& words = Dictionary();
  const std::string word = sheet.word->GetText();
  const bool added = sheet.replacement                 ? words.AddAutoCorrect(word, sheet.replacement->GetText())
                     : sheet.kind == EntryKind::Ignore ? words.AddIgnore(word)
                                                       : words.AddExclude(word);
  if (!added) return Beep();
  sheet.list->Items().Add(word);
  sheet.word->FocusIfPossible();
  sheet.word->SelectAll();
  WordChanged(sheet);
}

void TCustomDictionaryEditDialog::DeleteEntry(Sheet& sheet) {
  TCustomDictionary& words = Dictionary();
  const int row = sheet.list->GetItemIndex();
  const std::string word = sheet.list->Items()[row];
  if (!ConfirmLoss("Delete \"" + word + "\" from this dictionary?")) return;
  if (!words.RemoveIgnore(word) && !words.RemoveExclude(word)) words.RemoveAutoCorrect(word);
  sheet.list->Items().Delete(row);
  sheet.list->SetItemIndex(std::min(row, sheet.list->Items().GetCount() - 1));
  ListClicked(sheet);
}

}  // namespace quillbox::spelling
