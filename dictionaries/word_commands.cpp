#include "dictionaries/word_commands.h"

#include <algorithm>

#include "dictionaries/change_to_dialog.h"
#include "dictionaries/edit_category_dialog.h"
#include "dictionaries/suggest_dialog.h"
#include "engine/text_functions.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/spelling.h"

namespace quillbox {

using namespace outline;
using namespace study;

namespace {

constexpr const char* kNothingAdded = "Nothing was added: the other version of the dictionary has been read.";

std::string AsPhrase(std::string words) {
  std::replace(words.begin(), words.end(), ' ', '_');
  return words;
}

std::string Joined(const std::vector<std::string>& words) {
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : " ") + AsPhrase(word);
  return text;
}

constexpr const char* kExclusionLists = "Exclusion lists (*.EXC)|*.EXC|All files|*";

bool IsDictionary(const WordFile& file) { return file.GetKind() == WordFile::Kind::Dictionary; }

void ExpandDownTo(TOutlineNodePlus& node) {
  if (node.GetLevel() > 1) ExpandDownTo(*node.Parent());
  node.Expand();
}

std::string NameTakenText(std::string_view entry) {
  return Format("There is %s \"%s\" in this place already. Choose another name or another place.",
                {IsWordEntry(entry) ? "an entry" : "a category", std::string(EntryName(entry))});
}

}  // namespace

// ---- Files ----

bool WordCommands::AskForName(TFileDialog& dialog, const WordFile& file) const {
  dialog.DefaultExt = IsDictionary(file) ? "CAT" : "EXC";
  dialog.InitialDir = ExtractFileDir(file.Name().empty() ? study_.Data().FileName() : file.Name());
  return dialog.Execute();
}

bool WordCommands::AskForNewName(TSaveDialog& dialog, const WordFile& file) const {
  dialog.Filter = IsDictionary(file) ? "Categorization dictionaries (*.CAT)|*.CAT|All files|*" : kExclusionLists;
  if (!AskForName(dialog, file)) return false;
  if (!SameFile(dialog.FileName, file.Name())) study_.RefuseOwnFile(dialog.FileName);
  return true;
}

bool WordCommands::OpenFile(WordFile& file) {
  TOpenDialog dialog;
  dialog.Filter = IsDictionary(file)
                      ? "Categorization dictionaries (*.CAT)|*.CAT|Older dictionaries (*.SUB)|*.SUB|All files|*"
                      : kExclusionLists;
  if (!MayClose(file) || !AskForName(dialog, file)) return false;
  const WaitCursor wait;
  study_.OpenWordFile(file, dialog.FileName);
  return true;
}

bool WordCommands::NewFile(WordFile& file) {
  TSaveDialog dialog;
  dialog.Title = "New";
  if (!MayClose(file) || !AskForNewName(dialog, file)) return false;
  study_.NewWordFile(file, dialog.FileName);
  return file.IsOpen();
}

void WordCommands::SaveFileAs(WordFile& file) {
  TSaveDialog dialog;
  if (AskForNewName(dialog, file)) study_.SaveWordFileAs(file, dialog.FileName);
}

bool WordCommands::MayClose(WordFile& file) {
  if (file.Edited()) study_.RefreshWordFiles();  // one more try
  if (file.Edited())
    return ConfirmLoss(Format("Your changes of \"%s\" could not be saved. Close and lose them?", {file.Name()}));
  return !file.IsOnlyCopy() ||
         ConfirmLoss(
             Format("The file \"%s\" has gone, so its entries are only here. Close and lose them?", {file.Name()}));
}

bool WordCommands::HaveOpen(WordFile& file, const std::string& kind) {
  study_.RefreshWordFiles();
  return file.IsOpen() ||
         (ConfirmYesNo("No " + kind + " is open. Do you want to begin a new one?") && NewFile(file));
}

// ---- The dictionary ----

// How many entries are new; -1 when the user cancels.
int WordCommands::AskAndAdd(bool word_mode, const std::string& text, TOutlineNodePlus* target) {
  WordFile& file = study_.Dictionary();
  TChangeToDlg dialog(file.Tree(), ExtractFileName(file.Name()), study_.GetOptions());
  if (!dialog.ShowForm(word_mode, text, target)) return -1;
  int added = 0;
  TOutlineNodePlus& category = *dialog.Apply(added);
  ExpandDownTo(category);
  target_ = PathOf(category);
  const std::string status = Format("%d new in the dictionary, in %s", {added, category.GetText()});
  if (!study_.WordsEdited(file)) {
    workbench_.ShowStatusText(kNothingAdded);
    return 0;
  }
  study_.ChangeOptions([](Options& options) { options.SubstitutionActive = true; });
  workbench_.ShowStatusText(status);
  return added;
}

TOutlineNodePlus* WordCommands::AddEntries(TOutlineNodePlus* target) {
  if (!study_.Dictionary().IsOpen() || AskAndAdd(target != nullptr, "", target) < 0) return nullptr;
  return FindPath(study_.Dictionary().Tree(), target_);
}

bool WordCommands::AddToDictionary(const std::vector<std::string>& words) {
  if (words.empty() || !HaveOpen(study_.Dictionary(), "categorization dictionary")) return false;
  return AskAndAdd(true, Joined(words), FindPath(study_.Dictionary().Tree(), target_)) > 0;
}

int WordCommands::AddToCategory(const std::string& path, const std::vector<std::string>& words, double weight) {
  study_.RefreshWordFiles();
  WordFile& file = study_.Dictionary();
  TOutlineNodePlus* category = path.empty() ? &file.Tree().Root() : FindPath(file.Tree(), path);
  if (!category) throw Exception(Format("The category %s is no longer in the dictionary. Choose another.", {path}));
  if (category->GetLevel() >= kMaxCategoryLevels)
    throw Exception(Format("A dictionary has at most %d levels. Choose a higher category.", {kMaxCategoryLevels}));
  const int added = AddWords(file.Tree(), *category, Joined(words), weight, study_.GetOptions());
  if (!path.empty()) ExpandDownTo(*category);
  if (!study_.WordsEdited(file)) {
    workbench_.ShowStatusText(kNothingAdded);
    return 0;
  }
  study_.ChangeOptions([](Options& options) { options.SubstitutionActive = true; });
  workbench_.ShowStatusText(Format("%d new in the dictionary", {added}) + (path.empty() ? "" : ", in " + path));
  return added;
}

void WordCommands::Suggest(TOutlineNodePlus& entry, SuggestionKind kind) {
  const bool is_word = IsWordEntry(entry.GetText());
  TOutlineNodePlus& category = is_word ? *entry.Parent() : entry;
  const std::string path = category.GetLevel() > 0 ? PathOf(category) : std::string();
  const std::string word(EntryName(entry.GetText()));
  int ignored = 0;
  const double weight = is_word ? Val(EntryWeight(entry.GetText()), ignored) : 1;
  if (!workbench_.RecountIfNeeded() && !study_.LastCount()->Exists()) return;

  spelling::TProofSpell3 spell(nullptr);
  workbench::SetUpSpelling(spell, study_.GetOptions());
  workbench::SpellingChoices(spell, study_).Restore();
  const std::vector<SuggestedWord> found = FindSuggestions(word, kind, *study_.LastCount(), spell);
  if (found.empty()) return ShowMessage(Format("No further words like %s were found.", {word}));
  const std::vector<std::string> chosen = TSuggestDlg(word, kind, found, path).Ask();
  if (!chosen.empty()) AddToCategory(path, chosen, weight);
}

bool WordCommands::RemoveFromDictionary(const std::vector<std::string>& words) {
  study_.RefreshWordFiles();
  TOutlineTree& tree = study_.Dictionary().Tree();
  const std::vector<TOutlineNodePlus*> entries = FindEntries(tree, words, study_.GetOptions());
  if (entries.empty()) {
    workbench_.ShowStatusText("Not in the categorization dictionary: " + Joined(words));
    return false;
  }
  int count = 0;
  for (const TOutlineNodePlus* entry : entries) count += 1 + EntriesBelow(*entry);
  if (count > 1 && !ConfirmLoss(Format("Remove %d entries from the categorization dictionary?", {count})))
    return false;
  tree.BeginUpdate();
  for (TOutlineNodePlus* entry : entries) tree.Delete(*entry);
  tree.EndUpdate();
  study_.WordsEdited(study_.Dictionary());
  return true;
}

void WordCommands::EntryMoved(TOutlineNodePlus& entry) {
  std::string refusal;
  if (LowestLevel(entry) > kMaxCategoryLevels)
    refusal = Format("A dictionary has at most %d levels.", {kMaxCategoryLevels});
  if (HasNamesake(entry)) refusal = NameTakenText(entry.GetText());
  if (refusal.empty()) {
    study_.WordsEdited(study_.Dictionary());
    return;
  }
  study_.Dictionary().Revert();
  throw Exception(refusal);
}

// ---- The exclusion list ----

bool WordCommands::AddToExclusionList(const std::vector<std::string>& entries) {
  if (entries.empty() || !HaveOpen(study_.ExclusionList(), "exclusion list")) return false;
  const int revision = study_.Revision();
  const int added = study_.AddToExclusionList(entries);
  const std::string& list = study_.ExclusionList().Name();
  workbench_.ShowStatusText(
      Format("%d new in the exclusion list %s", {added, ExtractFileName(list)}) +
      (list == DefaultExclusionList() ? ", which all studies without one of their own use" : ""));
  return study_.Revision() != revision;
}

void WordCommands::AskForExclusionWords() {
  std::string text;
  if (!InputQuery("Exclusion list", "Words that are not to be counted, parted by blanks:", text)) return;
  TStringList words;
  SplitOnBlanks(text, words);
  std::vector<std::string> entries;
  for (int i = 0; i < words.GetCount(); ++i) entries.push_back(words.Text(i));
  AddToExclusionList(entries);
}

bool WordCommands::EditExclusionWord(std::string& text) const {
  std::string typed = text;
  if (!InputQuery("Exclusion list", "Word:", typed)) return false;
  typed = TrimBlanks(typed);
  if (typed.empty()) throw Exception("Type a word. To take it out of the list, press Delete.");
  // Only the name of a category has blanks.
  if (text.find(' ') == text.npos) typed = AsPhrase(typed);
  return std::exchange(text, typed) != typed;
}

// ---- Either ----

void WordCommands::EditEntry(WordFile& file, TOutlineNodePlus& entry) {
  std::string text = entry.GetText();
  const auto check = [&](const std::string& changed) {
    if (EntryName(changed) != EntryName(entry.GetText()) && HasNamesake(entry, changed))
      throw Exception(NameTakenText(changed));
  };
  if (IsDictionary(file) ? !TEditCatDlg(study_.GetOptions()).Edit(text, check) : !EditExclusionWord(text)) return;
  entry.SetText(text);
  study_.WordsEdited(file);
}

void WordCommands::DeleteEntry(WordFile& file, TOutlineNodePlus& entry) {
  const int below = EntriesBelow(entry);
  if (below > 0 && !ConfirmLoss(Format("Delete \"%s\" with the %d entries in it?", {entry.GetText(), below})))
    return;
  file.Tree().Delete(entry);
  study_.WordsEdited(file);
}

}  // namespace quillbox
