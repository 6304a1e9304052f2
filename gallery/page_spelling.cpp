#include "gallery/pages.h"
#include "platform/base/files.h"
#include "spell/ui/proof_spell.h"

namespace quillbox {
namespace {

using namespace spelling;

constexpr const char* kAnswer =
    "We definately like the the park, and our neighbors are freindly.\r\n"
    "The trafic on Saturdays gets worse evry year; see www.example.org/news.";

TProofSpell3* MakeChecker(Gallery& gallery) {
  auto* spell = new TProofSpell3(&gallery);
  // What is added here is not to reach the dictionaries of whoever tries it.
  spell->SetConfigStorage(csNone);
  spell->SetSuggestionsLearning(false);
  spell->ConfigDictionaryDir.Put(0, TempFolder());
  spell->ConfigDictionaryDir.Add(JoinPath(ResourceFolder(), "Proof"));
  spell->ConfigAvailableOptions = TSpellOptions::UpTo(soRepeated);
  spell->EndMessageWordCount = true;
  return spell;
}

void ShowMenuOfWord(TProofSpell3& spell, TMemo& memo, TPoint at) {
  const std::string text = memo.GetText();
  int start = memo.PlaceAt(at), end = start;
  while (start > 0 && IsCharAlpha(text[start - 1])) --start;
  while (end < std::ssize(text) && IsCharAlpha(text[end])) ++end;
  std::string word = text.substr(start, end - start);
  if (word.empty() || spell.WordAccepted(word)) return;
  memo.Select(start, end - start);
  const TSpellPopupOption choice =
      spell.ShowPopupMenu(&memo, TSpellPopupOptions::UpTo(spReplace), memo.ClientToScreen(at), word);
  if (word != memo.GetSelText()) memo.SetSelText(word);
  if (choice == spDialog) spell.CheckWinControl(memo, CheckMode::FromCursor);
}

}  // namespace

void AddSpellingPage(Gallery& gallery) {
  constexpr int kTextHeight = 120;
  auto* page = gallery.AddPage("Spelling");
  TProofSpell3* spell = MakeChecker(gallery);

  auto* memo = Make<TMemo>(AddSection(page, "A right click on a misspelled word opens its menu"));
  memo->SetHeight(kTextHeight);
  memo->SetText(kAnswer);
  memo->OnContextPopup = [spell, memo](TObject*, TPoint at, bool& handled) {
    handled = true;
    ShowMenuOfWord(*spell, *memo, at);
  };

  auto* row = Make<TRow>(AddSection(page, "The dialogs, in one of their languages"));
  auto* language = Make<TComboBox>(row);
  for (const char* name : {"English", "Swedish", "Portuguese", "Afrikaans", "German", "Spanish", "Russian", "Czech",
                           "Dutch", "Danish", "Polish", "Norwegian", "French"})
    language->Items().Add(name);
  language->SetItemIndex(ltEnglish);
  language->OnChange = [spell, language](TObject*) {
    spell->UILanguage = static_cast<TSpellLanguageType>(language->GetItemIndex());
  };
  Make<TButton>(row, "&Check")->OnClick = [spell, memo](TObject*) {
    spell->CheckWinControl(*memo, CheckMode::SelectionThenRest);
  };
  Make<TButton>(row, "&Options...")->OnClick = [spell](TObject*) { spell->ShowConfigDialog(); };
  Make<TButton>(row, "&Dictionaries...")->OnClick = [spell](TObject*) { spell->ShowCustomDictionariesDialog(); };
}

}  // namespace quillbox
