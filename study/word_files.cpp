// How a study keeps its dictionary and its exclusion list in step with their files.
#include <algorithm>

#include "engine/dictionary_files.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"
#include "study/study.h"
#include "study/words/category_tree.h"

namespace quillbox::study {
namespace {

constexpr const char* kMarksKey = "Unselected items";

std::string KeyOfKind(const WordFile& file) {
  return file.GetKind() == WordFile::Kind::Dictionary ? kDictionaryKey : kExclusionKey;
}

bool& SwitchOf(const WordFile& file, Options& options) {
  return file.GetKind() == WordFile::Kind::Dictionary ? options.SubstitutionActive : options.ExclusionActive;
}

// Returns how many are new.
int InsertInOrder(WordFile& list, const TStringList& words, const EngineOptions& options) {
  const std::vector<std::string> known = list.Lines();
  TStringList lines;
  for (const std::string& line : known) lines.Add(line);
  const int added = InsertExclusionWords(options, words, lines);
  outline::TOutlineTree& tree = list.Tree();
  tree.BeginUpdate();
  size_t next = 0;  // of the known ones, which stay between the new
  for (int i = 0; i < lines.GetCount(); ++i) {
    if (next < known.size() && known[next] == lines.Text(i))
      ++next;
    else if (next < known.size())
      tree.InsertBefore(*tree.GetItem(i + 1), lines.Text(i));
    else
      tree.AddChild(tree.Root(), lines.Text(i));
  }
  tree.EndUpdate();
  return added;
}

}  // namespace

// ---- With the options ----

void Study::LoadWordFiles() {
  ReadWordFile(dictionary_, settings_.ReadFileName(kDictionaryKey, ""));
  const std::vector<std::string> marks = settings_.ReadList(kMarksKey);
  dictionary_.SetUnchecked(marks);
  TellOfLostMarks(marks);
  const std::string list = settings_.ReadFileName(kExclusionKey, "");
  ReadWordFile(exclusion_list_, list.empty() ? DefaultExclusionList() : list);
  if (options_.SubstitutionActive) TellOfAbsent(dictionary_);
  if (options_.ExclusionActive && !list.empty()) TellOfAbsent(exclusion_list_);
  FitOptionsToFiles();
}

void Study::WriteWordFileKeys() {
  settings_.WriteFileName(kDictionaryKey, dictionary_.Name());
  if (dictionary_.IsOpen()) settings_.WriteList(kMarksKey, dictionary_.UncheckedPaths());
  const std::string& list = exclusion_list_.Name();
  settings_.WriteFileName(kExclusionKey, list == DefaultExclusionList() ? "" : list);
}

// What is switched off for want of its file takes part again in the next session, if the file is back.
Options Study::OptionsToStore() const {
  Options options = options_;
  for (const WordFile* file : switched_off_) SwitchOf(*file, options) = true;
  return options;
}

// What the user has unticked in it, if it is the present one; that may not have been there until now.
std::vector<std::string> Study::MarksOf(const std::string& dictionary) {
  if (dictionary != dictionary_.Name() && !SameFile(dictionary, dictionary_.Name())) return {};
  if (dictionary_.IsOpen()) return dictionary_.UncheckedPaths();
  return settings_.ReadList(kMarksKey);
}

void Study::FitOptionsToFiles() {
  for (const WordFile* file : {&dictionary_, &exclusion_list_}) {
    if (file->IsOpen() && !file->IsLost()) continue;
    if (std::exchange(SwitchOf(*file, options_), false) && !file->Name().empty()) switched_off_.push_back(file);
  }
  if (dictionary_.IsOpen()) options_.IncludeLevel = std::min(options_.IncludeLevel, dictionary_.Levels());
}

// Passes read the trees, whether their files could be written or not.
EngineOptions Study::WithWordFiles(EngineOptions options) {
  options.ChangeL = dictionary_.Name();
  options.ExclusionL = exclusion_list_.Name();
  if (options.SubstitutionActive) {
    options.CheckedItems = dictionary_.Lines(options.CanSelect);
    options.CanSelect = true;
  }
  if (options.ExclusionActive) options.ExclusionWords = exclusion_list_.Lines();
  return options;
}

// ---- Reading ----

void Study::OpenWordFile(WordFile& file, const std::string& name) {
  if (LeadsOut(name) && !outside_.MayUseAfterAll(name, questions_.confirm)) return;
  try {
    WordFile(file.GetKind()).Open(name);
  } catch (const Exception& error) {
    return Notice(error.Message());
  }
  outside_.NoteChosen(name);
  ForgetNoticesOf(file);
  ReadWordFile(file, name);
  SwitchOf(file, options_) = true;
  Outdate();
}

void Study::ReadWordFile(WordFile& file, const std::string& name) {
  told_.Ended(Told::UnsavedWordFile, KeyOfKind(file));
  std::erase(switched_off_, &file);
  if (!outside_.MayUse(name, questions_.confirm)) return file.Close(name);
  const std::vector<std::string> marks = &file == &dictionary_ ? MarksOf(name) : std::vector<std::string>();
  try {
    file.Open(name);
    file.SetUnchecked(marks);
    TellOfLostCharacters(file);
    TellOfLostMarks(marks);
  } catch (const Exception& error) {
    Notice(error.Message());
  }
}

bool Study::IsRefused(const WordFile& file) const { return !file.IsOpen() && outside_.IsRefused(file.Name()); }

void Study::NewWordFile(WordFile& file, const std::string& name) {
  const std::string kept = file.Create(name);
  OpenWordFile(file, name);
  TellWhatIsKept(name, kept);
}

void Study::TellWhatIsKept(const std::string& replaced, const std::string& kept) {
  if (!kept.empty())
    Notice(
        Format("What \"%s\" held before is kept as \"%s\".", {ExtractFileName(replaced), ExtractFileName(kept)}));
}

void Study::TryWordFileAgain(WordFile& file) {
  if (file.IsOpen())
    Synchronize(file);
  else if (outside_.MayUseAfterAll(file.Name(), questions_.confirm))
    ReadWordFile(file, file.Name());
  SwitchOf(file, options_) = true;
  Outdate();
}

// Brings tree and file together, whichever has changed. True when the tree is another now, or its file
// has gone or come back.
bool Study::Synchronize(WordFile& file) {
  if (!file.IsOpen()) return false;
  if (file.Edited()) {
    if (file.WouldReplaceChanges()) return !SettleConflict(file);
    SaveWordFile(file);
    return false;
  }
  if (!file.IsLost() && !file.IsMissing() && !file.ChangedOutside()) return false;
  return ReloadWordFile(file);
}

bool Study::ReloadWordFile(WordFile& file) {
  const bool was_lost = file.IsLost();
  const std::vector<std::string> marks = &file == &dictionary_ ? file.UncheckedPaths() : std::vector<std::string>();
  try {
    file.Reload();
  } catch (const Exception& error) {
    if (was_lost) return false;  // the user knows
    Notice(error.Message() +
           "\r\n\r\nIts entries stay here, but take no part in a count. \"Save as...\" stores them again.");
    return true;
  }
  SwitchOnAgain(file);
  TellOfLostCharacters(file);
  TellOfLostMarks(marks);
  return true;
}

void Study::SwitchOnAgain(const WordFile& file) {
  told_.Ended(Told::UnsavedWordFile, KeyOfKind(file));
  if (std::erase(switched_off_, &file) > 0) SwitchOf(file, options_) = true;
}

// True when the user's own version is the one that stays.
bool Study::SettleConflict(WordFile& file) {
  const std::string promised = file.NameToKeep();
  const std::string question = Format(
      "\"%s\" has been changed by another program or study, and here as well.\r\n\r\nDo you want to replace "
      "it with your version? If not, the other version is read. The one that is given up is kept as \"%s\".",
      {file.Name(), ExtractFileName(promised)});
  const bool own = questions_.confirm && questions_.confirm(question);
  try {
    const std::string kept = file.NameToKeep();  // somebody may have taken the other one meanwhile
    if (own)
      file.KeepOtherVersion(kept);
    else
      file.KeepOwnVersion(kept);
    if (kept != promised) Notice(Format("The version that was given up is kept as \"%s\".", {kept}));
  } catch (const Exception& error) {
    ReportUnsaved(file, error);
    return true;  // both stay as they are
  }
  if (own)
    SaveWordFile(file);
  else
    ReloadWordFile(file);
  return own;
}

bool Study::RefreshWordFiles() {
  LookAtData();
  const bool dictionary = Synchronize(dictionary_), exclusion_list = Synchronize(exclusion_list_);
  if (!dictionary && !exclusion_list) return false;
  Outdate();
  return true;
}

// ---- Writing ----

void Study::SaveWordFile(WordFile& file) {
  try {
    file.Save();
    outside_.NoteChosen(file.Name());  // a new one beside an older form
    SwitchOnAgain(file);
  } catch (const Exception& error) {
    ReportUnsaved(file, error);
  }
}

void Study::ReportUnsaved(const WordFile& file, const Exception& error) {
  if (told_.IsNews(Told::UnsavedWordFile, KeyOfKind(file)))
    Notice(error.Message() + "\r\n\r\nChoose \"Save as...\" to keep your changes under another name.");
}

void Study::SaveWordFileAs(WordFile& file, const std::string& name) {
  if (SameFile(name, file.Name()) && file.WouldReplaceChanges()) {
    SettleConflict(file);
    return Outdate();
  }
  const bool was_lost = file.IsLost();
  const std::string kept = file.SaveAs(name);
  outside_.NoteChosen(name);
  SwitchOnAgain(file);
  if (was_lost)
    Outdate();
  else
    Tell(&StudyListener::OptionsChanged);
  TellWhatIsKept(name, kept);
}

bool Study::EditWords(WordFile& file, const std::function<void()>& edit) {
  RefreshWordFiles();
  if (!file.IsOpen()) return false;
  const std::vector<std::string> before = file.Lines();
  outline::TOutlineTree tree_before;
  tree_before.Follow(file.Tree(), KeyOf);
  try {
    edit();
    if (!file.Edited()) return true;
  } catch (...) {  // such as an entry that is too long for a file, which would keep all others from being saved
    file.Tree().Follow(tree_before, KeyOf);
    throw;
  }
  const bool replaced = Synchronize(file);
  if (!replaced) KnowsEditOf(file, before);
  Outdate();
  return !replaced;
}

void Study::MarksChanged() { Outdate(); }

void Study::KeepUnsavedWords() {
  std::string trouble;
  for (WordFile* file : {&dictionary_, &exclusion_list_}) {
    try {
      if (file->Edited() || file->IsOnlyCopy()) KeepWords(*file);
    } catch (const Exception& error) {  // the other one may have a place
      trouble += error.Message() + "\r\n";
    }
  }
  if (!trouble.empty()) throw Exception(trouble);
}

// Edits go on in the copy. Without any, the study stays with its file, whose drive may only be away.
void Study::KeepWords(WordFile& file) {
  const std::string own = file.NameToSaveUnder(), name = ExtractFileName(own);
  const std::string program = JoinPath(ProgramFolder(), "Dict");
  ForceDirectories(program);
  std::vector<std::string> places;
  if (!file.IsMissing() && !file.WouldReplaceChanges()) places.push_back(own);
  for (const std::string& folder : {ExtractFileDir(data_.FileName()), program})
    places.push_back(file.NameToKeep(JoinPath(folder, name)));
  SaveInFirst(places, [&](const std::string& place) {
    file.Edited() ? void(file.SaveAs(place)) : file.KeepOwnVersion(place);
  });
}

int Study::AddToExclusionList(const std::vector<std::string>& entries, ExcludedAs kind) {
  int added = 0;
  const bool stands = EditWords(exclusion_list_, [&] {
    TStringList words;
    for (const std::string& entry : entries) {
      const bool as_written = kind == ExcludedAs::Words || count_->WordCategoryList().IndexOfCategory(entry) >= 0;
      words.Add(outline::OutlineText(as_written ? entry : PlainWord(entry)));
      if (kind == ExcludedAs::Rows) RowIsExcluded(entry);
    }
    added = InsertInOrder(exclusion_list_, words, options_);
  });
  if (exclusion_list_.IsOpen()) ChangeOptions([](Options& options) { options.ExclusionActive = true; });
  return stands ? added : 0;
}

}  // namespace quillbox::study
