#include "dictionaries/word_commands.h"

#include <algorithm>

#include "dictionaries/change_to_dialog.h"
#include "dictionaries/edit_category_dialog.h"
#include "dictionaries/suggest_dialog.h"
#include "engine/dictionary.h"
#include "engine/text_functions.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/words/counted_entries.h"
#include "study/words/dictionary_text.h"
#include "workbench/spelling.h"

namespace quillbox {

using namespace outline;
using namespace study;

namespace {

// "OF, THE and A"
std::string InOneSentence(const std::vector<std::string>& names) {
  std::string text;
  for (size_t i = 0; i < names.size(); ++i)
    text += (i == 0 ? "" : i + 1 == names.size() ? " and " : ", ") + names[i];
  return text;
}

std::string Joined(const Count& count, const std::vector<std::string>& rows) {
  std::string text;
  for (const std::string& row : rows) text += (text.empty() ? "" : " ") + AsPhrase(count.Row(row).name);
  return text;
}

constexpr const char* kExclusionLists = "Exclusion lists (*.EXC)|*.EXC|All files|*";

bool IsDictionary(const WordFile& file) { return file.GetKind() == WordFile::Kind::Dictionary; }

std::string PathFromTop(const TOutlineNodePlus& node) { return node.GetLevel() > 0 ? PathOf(node) : ""; }

std::string GoneText(const std::string& path) {
  return Format("%s is no longer there: the file has been changed elsewhere.", {path});
}

void ExpandDownTo(TOutlineNodePlus& node) {
  if (node.GetLevel() > 1) ExpandDownTo(*node.Parent());
  node.Expand();
}

// Where an entry has moved from another category, or inside its own.
std::string MovedTo(const TOutlineNodePlus& entry, const TOutlineNodePlus& category_before) {
  if (entry.Parent() == &category_before)
    return entry.NextSibling() ? "before " + NameOf(*entry.NextSibling()) : "to the end";
  return entry.GetLevel() > 1 ? "into " + PathOf(*entry.Parent()) : "to the top level";
}

// "PEOPLE\FAMILY with 12 entries"
std::string Described(const TOutlineNodePlus& entry) {
  const int below = EntriesBelow(entry);
  return PathOf(entry) + (below > 0 ? " with " + IntToStr(below) + (below == 1 ? " entry" : " entries") : "");
}

}  // namespace

// ---- Files ----

bool WordCommands::AskForName(TFileDialog& dialog, const WordFile& file, const std::string& beside) const {
  dialog.DefaultExt = IsDictionary(file) ? "CAT" : "EXC";
  dialog.InitialDir = ExtractFileDir(beside);
  return dialog.Execute();
}

bool WordCommands::AskForNewName(TSaveDialog& dialog, const WordFile& file) const {
  dialog.Filter = IsDictionary(file) ? "Categorization dictionaries (*.CAT)|*.CAT|All files|*" : kExclusionLists;
  if (!AskForName(dialog, file, study_.Data().FileName())) return false;
  if (!SameFile(dialog.FileName, file.Name())) study_.RefuseOwnFile(dialog.FileName);
  return true;
}

bool WordCommands::OpenFile(WordFile& file) {
  TOpenDialog dialog;
  dialog.Filter =
      IsDictionary(file)
          ? "Categorization dictionaries (*.CAT)|*.CAT|Older dictionaries (*.SUB, *.~AT)|*.SUB;*.~AT|All files|*"
          : kExclusionLists;
  if (!IsDictionary(file)) dialog.Places = {ExtractFileDir(DefaultExclusionList())};
  // Nobody's own list lies among the program's files, where the common one does, or in a folder that has gone.
  const bool beside_data = file.Name() == DefaultExclusionList() || !DirectoryExists(ExtractFileDir(file.Name()));
  if (!MayClose(file) || !AskForName(dialog, file, beside_data ? study_.Data().FileName() : file.Name()))
    return false;
  const WaitCursor wait;
  study_.Words().Open(file, dialog.FileName);
  return true;
}

bool WordCommands::NewFile(WordFile& file) {
  TSaveDialog dialog;
  dialog.Title = "New";
  if (!MayClose(file) || !AskForNewName(dialog, file)) return false;
  study_.Words().New(file, dialog.FileName);
  return file.IsOpen();
}

void WordCommands::SaveFileAs(WordFile& file) {
  TSaveDialog dialog;
  if (AskForNewName(dialog, file)) study_.Words().SaveAs(file, dialog.FileName);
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

bool WordCommands::IsStillThere(EntryRef entry) {
  const std::string path = PathFromTop(*entry);
  study_.RefreshWordFiles();
  if (entry) return true;
  workbench_.ShowStatusText(GoneText(path));
  return false;
}

bool WordCommands::Edit(WordFile& file, const std::vector<EntryRef>& entries, const std::function<void()>& edit) {
  std::vector<std::string> paths;
  for (const EntryRef& entry : entries) paths.push_back(entry ? PathFromTop(*entry) : "The entry");
  std::string trouble;
  const bool stands = study_.Words().Edit(file, [&] {
    for (size_t i = 0; i < entries.size() && trouble.empty(); ++i)
      if (!entries[i]) trouble = GoneText(paths[i]);
    if (trouble.empty()) edit();
  });
  if (!stands)
    trouble = Format("Nothing was changed: the other version of %s has been read.", {ExtractFileName(file.Name())});
  if (!trouble.empty()) workbench_.ShowStatusText(trouble);
  return trouble.empty();
}

int WordCommands::Add(const std::function<TOutlineNodePlus&(int& added)>& put) {
  int added = 0;
  std::string status;
  const bool stands = Edit(study_.Dictionary(), {}, [&] {
    TOutlineNodePlus& category = put(added);
    status = Format("%d new in the dictionary", {added});
    if (category.GetLevel() == 0) return;
    ExpandDownTo(category);
    status += ", in " + PathOf(category);
  });
  if (!stands) return 0;
  study_.ChangeOptions([](Options& options) { options.SubstitutionActive = true; });
  workbench_.ShowStatusText(status);
  return added;
}

// How many entries are new; -1 when the user cancels.
int WordCommands::AskAndAdd(bool word_mode, const std::string& text, TOutlineNodePlus* target) {
  WordFile& file = study_.Dictionary();
  TChangeToDlg dialog(file.Tree(), ExtractFileName(file.Name()), study_.GetOptions(),
                      [this](const std::string& words) { return RemarkOn(words); });
  if (!dialog.ShowForm(word_mode, text, target)) return -1;
  return Add([&](int& added) -> TOutlineNodePlus& {
    TOutlineNodePlus& category = *dialog.Apply(added);
    target_ = &category;
    return category;
  });
}

// Who types a phrase without joining its words would get each alone. Where commas part the entries, a blank stands
// inside of one; who joins words herself needs no such advice.
std::string WordCommands::RemarkOn(std::string typed) const {
  constexpr size_t kLongestPhrase = 60;
  std::ranges::replace_if(
      typed, [](char c) { return c == ',' || c == ';'; }, '\n');
  std::vector<std::string> words, phrases, excluded, causes;
  ForEachLine(typed, [&](std::string_view piece) {
    TStringList list;
    SplitOnBlanks(piece, list);
    for (int i = 0; i < list.GetCount(); ++i) words.push_back(CleanWord(list.Text(i), study_.GetOptions()));
    if (list.GetCount() > 1 && piece.find('_') == piece.npos)
      phrases.push_back(CleanWord(AsPhrase(piece), study_.GetOptions()));
  });
  const auto add = [](std::vector<std::string>& names, const std::string& name) {
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  };
  for (const EntryFate& fate : study_.FatesOf(words)) {
    if (fate.fate != Fate::Excluded) continue;
    add(excluded, fate.entry);
    add(causes, fate.by);
  }
  if (excluded.empty() && typed.find('\n') == typed.npos) return {};
  std::string remark;
  if (excluded != causes)
    remark = InOneSentence(excluded) + (excluded.size() > 1 ? " do" : " does") + " not count: ";
  if (!excluded.empty())
    remark += InOneSentence(causes) + (causes.size() > 1 ? " are" : " is") + " on the exclusion list. ";
  std::vector<std::string> proposed;
  for (const EntryFate& fate : study_.FatesOf(phrases))
    if (fate.fate != Fate::Excluded && fate.entry.size() <= kLongestPhrase) proposed.push_back(fate.entry);
  if (!proposed.empty())
    remark += (proposed.size() > 1 ? "For phrases, write " : "For a phrase, write ") + Listed(proposed) + ".";
  return std::string(TrimBlanks(remark));
}

TOutlineNodePlus* WordCommands::AddEntries(TOutlineNodePlus* target) {
  if (target && !IsStillThere(target)) return nullptr;
  if (target && IsWord(*target)) target = target->Parent();
  if (target && target->GetLevel() == 0) target = nullptr;
  if (!study_.Dictionary().IsOpen() || AskAndAdd(target != nullptr, "", target) < 0) return nullptr;
  return target_.Get();
}

bool WordCommands::AddToDictionary(const std::vector<std::string>& words) {
  if (words.empty() || !HaveOpen(study_.Dictionary(), "categorization dictionary")) return false;
  return AskAndAdd(true, Joined(*study_.LastCount(), words), target_.Get()) > 0;
}

int WordCommands::AddToCategory(EntryRef category, const std::vector<std::string>& words, double weight) {
  return Add([&](int& added) -> TOutlineNodePlus& {
    if (!category) throw Exception("This category is no longer in the dictionary. Choose another.");
    if (category->GetLevel() >= kMaxCategoryLevels)
      throw Exception(
          Format("A dictionary has at most %d levels. Choose a higher category.", {kMaxCategoryLevels}));
    added = AddWords(study_.Dictionary().Tree(), *category, Joined(*study_.LastCount(), words), weight,
                     study_.GetOptions());
    return *category;
  });
}

void WordCommands::Suggest(TOutlineNodePlus& entry, SuggestionKind kind) {
  if (!IsStillThere(&entry)) return;
  const EntryRef category = IsWord(entry) ? entry.Parent() : &entry;
  const std::string path = PathFromTop(*category), word = NameOf(entry);
  const double weight = IsWord(entry) ? ReadWeight(WordText(entry.GetText()).weight).value_or(1) : 1;
  if (!workbench_.RecountIfNeeded() && !study_.LastCount()->Exists()) return;

  spelling::TProofSpell3 spell(nullptr);
  workbench::SetUpSpelling(spell, study_);
  workbench::SpellingChoices(spell, study_).Restore();
  const std::vector<SuggestedWord> found = FindSuggestions(word, kind, *study_.LastCount(), spell);
  if (found.empty()) return ShowMessage(Format("No further words like %s were found.", {word}));
  const std::vector<std::string> chosen = TSuggestDlg(word, kind, found, path).Ask();
  if (!chosen.empty()) AddToCategory(category, chosen, weight);
}

bool WordCommands::ConfirmRemoval(const std::vector<TOutlineNodePlus*>& entries) const {
  constexpr size_t kMostNamed = 12;
  if (entries.size() == 1 && !entries[0]->HasChildren()) return true;
  std::string question = "Remove from the categorization dictionary?\r\n";
  for (size_t i = 0; i < std::min(entries.size(), kMostNamed); ++i) question += "\r\n" + Described(*entries[i]);
  if (entries.size() > kMostNamed) question += Format("\r\nand %d more", {entries.size() - kMostNamed});
  return ConfirmLoss(question);
}

// Of a row that was not counted as one, such as a word that was added since, the words of that name go.
bool WordCommands::RemoveFromDictionary(const std::vector<std::string>& rows) {
  study_.RefreshWordFiles();
  TOutlineTree& tree = study_.Dictionary().Tree();
  const CountPtr count = study_.LastCount();
  const EngineOptions& options = count->Exists() ? count->Options() : study_.GetOptions();
  std::vector<TOutlineNodePlus*> entries = EntriesOfRows(tree, rows, options, study_.GetOptions().CanSelect);
  if (entries.empty()) entries = WordsNamed(tree, rows, options);
  if (entries.empty()) {
    workbench_.ShowStatusText(
        !rows.empty() && count->Row(rows[0]).is_category
            ? rows[0] +
                  " is counted because a category has this name. See \"Exclude words equal to category names\"."
            : "Not in the categorization dictionary: " + Joined(*study_.LastCount(), rows));
    return false;
  }
  const std::string deleted = entries.size() == 1 ? PathOf(*entries[0]) : Format("%d entries", {entries.size()});
  const std::vector<EntryRef> still_there(entries.begin(), entries.end());
  if (!ConfirmRemoval(entries)) return false;
  const bool stands = Edit(study_.Dictionary(), {}, [&] {
    tree.BeginUpdate();
    for (const EntryRef& entry : still_there)
      if (entry) tree.Delete(*entry);
    tree.EndUpdate();
  });
  if (!stands) return false;
  workbench_.ShowStatusText("Deleted: " + deleted);
  return true;
}

bool WordCommands::MoveEntry(TOutlineNodePlus& entry, TOutlineNodePlus& place, TAttachMode mode) {
  std::string status = "Moved: " + Described(entry) + ", ";
  const bool moved = Edit(study_.Dictionary(), {&entry, &place}, [&] {
    if (mode == oaAddChild && IsWord(place)) mode = oaInsert;
    TOutlineNodePlus& category = mode == oaAddChild ? place : *place.Parent();
    if (category.GetLevel() + 1 + LowestLevel(entry) - entry.GetLevel() > kMaxCategoryLevels)
      throw Exception(Format("A dictionary has at most %d levels.", {kMaxCategoryLevels}));
    if (&category != entry.Parent() && HasNamesake(entry, category))
      throw Exception(NameTakenText(entry, NameOf(entry)));
    const TOutlineNodePlus& category_before = *entry.Parent();
    study_.Dictionary().Tree().MoveTo(place, entry, mode);
    if (category.GetLevel() > 0) ExpandDownTo(category);
    status += MovedTo(entry, category_before);
  });
  if (moved) workbench_.ShowStatusText(status);
  return moved;
}

// ---- Either ----

void WordCommands::EditEntry(WordFile& file, TOutlineNodePlus& entry) {
  const EntryRef edited = &entry;
  if (!IsStillThere(edited)) return;
  if (IsDictionary(file)) {
    TEditCatDlg dialog(entry, study_.GetOptions());
    if (dialog.ShowForm()) Edit(file, {edited}, [&] { dialog.Apply(); });
  } else {
    EditExclusionWord(entry);
  }
}

void WordCommands::DeleteEntries(WordFile& file, const std::vector<TOutlineNodePlus*>& entries) {
  const std::vector<EntryRef> deleted(entries.begin(), entries.end());
  if (deleted.empty() || !IsStillThere(deleted[0])) return;
  const std::string described =
      deleted.size() == 1 ? Described(*deleted[0]) : Format("%d entries", {deleted.size()});
  if ((deleted[0]->HasChildren() || deleted.size() > kMostUnasked) &&
      !ConfirmLoss(Format("Delete %s?", {described})))
    return;
  if (Edit(file, deleted, [&] {
        for (const EntryRef& entry : deleted) file.Tree().Delete(*entry);
      }))
    workbench_.ShowStatusText("Deleted: " + described);
}

}  // namespace quillbox
