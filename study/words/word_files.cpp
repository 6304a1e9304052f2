#include "study/words/word_files.h"

#include <algorithm>

#include "engine/dictionary_files.h"
#include "engine/lemmatizer.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"
#include "study/data/data_file.h"
#include "study/words/category_tree.h"

namespace quillbox::study {
namespace {

constexpr const char* kMarksKey = "Unselected items";

bool Options::*SwitchOf(const WordFile& file) {
  return file.GetKind() == WordFile::Kind::Dictionary ? &Options::SubstitutionActive : &Options::ExclusionActive;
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

void WordFiles::Load() {
  OptionsFile& settings = owner_.settings;
  const std::string dictionary = settings.ReadFileName(kDictionaryKey, "");
  const std::string list = settings.ReadFileName(kExclusionKey, "");
  owner_.data.Outside().AskAboutAll({dictionary, list});
  marks_[RealPath(dictionary)] = settings.ReadList(kMarksKey);
  Read(dictionary_, dictionary);
  Read(exclusion_list_, list.empty() ? DefaultExclusionList() : list);
  exceptions_ = StateOfExceptions();
  FitLevel();
}

void WordFiles::WriteKeys() {
  OptionsFile& settings = owner_.settings;
  settings.WriteFileName(kDictionaryKey, dictionary_.Name());
  if (dictionary_.IsOpen()) settings.WriteList(kMarksKey, dictionary_.UncheckedPaths());
  const std::string& list = exclusion_list_.Name();
  settings.WriteFileName(kExclusionKey, list == DefaultExclusionList() ? "" : list);
}

void WordFiles::FitLevel() {
  if (dictionary_.IsOpen())
    owner_.options.IncludeLevel = std::min(owner_.options.IncludeLevel, dictionary_.Levels());
}

bool WordFiles::TakesPart(const WordFile& file) const {
  return owner_.options.*SwitchOf(file) && file.IsOpen() && !file.IsLost();
}

std::vector<std::string> WordFiles::Absent() const {
  std::vector<std::string> names;
  for (const WordFile* file : {&dictionary_, &exclusion_list_})
    if (const std::string& name = file->Name();
        owner_.options.*SwitchOf(*file) && !TakesPart(*file) && !name.empty() && name != DefaultExclusionList())
      names.push_back(ExtractFileName(name));
  return names;
}

Options WordFiles::InEffect() const {
  Options options = owner_.options;
  for (const WordFile* file : {&dictionary_, &exclusion_list_}) options.*SwitchOf(*file) = TakesPart(*file);
  return options;
}

EngineOptions WordFiles::InOptions(EngineOptions options) {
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

void WordFiles::Open(WordFile& file, const std::string& name) {
  if (!owner_.data.Outside().MayUseChosen(name)) return;
  try {
    WordFile(file.GetKind()).Open(name);
  } catch (const Exception& error) {
    return owner_.notice(error.Message());
  }
  Read(file, name);
  owner_.options.*SwitchOf(file) = true;
  owner_.outdate();
}

void WordFiles::Read(WordFile& file, const std::string& name) {
  unsaved_.erase(&file);
  if (file.IsOpen()) marks_[RealPath(file.Name())] = file.UncheckedPaths();  // she may only look at another one
  if (!owner_.data.Outside().MayUse(name)) return file.Close(name);
  try {
    file.Open(name);
    file.SetUnchecked(marks_[RealPath(name)]);
    if (file.IsOpen() && file.IsBackup()) {
      file.SaveIn(ExtractFileDir(owner_.data.FileName()));
      Save(file);
    }
    TellOfLostCharacters(file);
  } catch (const Exception& error) {
    owner_.notice(error.Message());
  }
}

bool WordFiles::IsRefused(const WordFile& file) const {
  return !file.IsOpen() && owner_.data.Outside().IsRefused(file.Name());
}

void WordFiles::New(WordFile& file, const std::string& name) {
  const std::string kept = file.Create(name);
  owner_.data.Outside().NoteSaved(name);
  Open(file, name);
  TellWhatIsKept(name, kept);
}

void WordFiles::TellWhatIsKept(const std::string& replaced, const std::string& kept) const {
  if (!kept.empty())
    owner_.notice(
        Format("What \"%s\" held before is kept as \"%s\".", {ExtractFileName(replaced), ExtractFileName(kept)}));
}

void WordFiles::Switch(WordFile& file, bool on) {
  if (on && file.IsOpen())
    Synchronize(file);
  else if (on && owner_.data.Outside().MayUse(file.Name(), true))
    Read(file, file.Name());
  owner_.options.*SwitchOf(file) = on && file.IsOpen();  // one that is still away is given up
  owner_.outdate();
}

// Brings tree and file together, whichever has changed. True when the tree is another now, or its file
// has gone or come back.
bool WordFiles::Synchronize(WordFile& file) {
  if (!file.IsOpen()) return false;
  if (!owner_.data.Outside().MayUse(file.Name())) return Reload(file);  // a link has taken its place
  if (file.Edited()) {
    ChoosePlace(file);
    if (file.WouldReplaceChanges()) return !SettleConflict(file);
    Save(file);
    return false;
  }
  if (!file.IsLost() && !file.IsMissing() && !file.ChangedOutside()) return false;
  return Reload(file);
}

bool WordFiles::Reload(WordFile& file) {
  const bool was_lost = file.IsLost();
  try {
    file.Reload();
  } catch (const Exception& error) {
    if (was_lost) return false;  // the user knows
    owner_.notice(error.Message() +
                  "\r\n\r\nIts entries stay here, but take no part in a count. \"Save as...\" stores them again.");
    return true;
  }
  unsaved_.erase(&file);
  TellOfLostCharacters(file);
  return true;
}

// True when the user's own version is the one that stays.
bool WordFiles::SettleConflict(WordFile& file) {
  const std::string question = Format(
      "\"%s\" has been changed by another program or study, and here as well.\r\n\r\nDo you want to replace "
      "it with your version? If not, the other version is read. The one that is given up is kept as \"%s\".",
      {file.Name(), ExtractFileName(file.NameToKeep())});
  const bool own = owner_.confirm && owner_.confirm(question);
  try {
    const std::string kept = file.NameToKeep();  // somebody may have taken the other one meanwhile
    if (own)
      file.KeepOtherVersion(kept);
    else
      file.KeepOwnVersion(kept);
  } catch (const Exception& error) {
    TellOfUnsaved(file, error);
    return true;  // both stay as they are
  }
  if (own)
    Save(file);
  else
    Reload(file);
  return own;
}

FileState WordFiles::StateOfExceptions() const {
  const Options& options = owner_.options;
  return options.StemmingActive ? StateOfFile(ExceptionsOfStemming(options.StemmingList)) : FileState();
}

bool WordFiles::ChangedOutside() const {
  return dictionary_.ChangedOutside() || exclusion_list_.ChangedOutside() || StateOfExceptions() != exceptions_;
}

bool WordFiles::Refresh() {
  const bool dictionary = Synchronize(dictionary_), exclusion_list = Synchronize(exclusion_list_);
  const FileState exceptions_before = std::exchange(exceptions_, StateOfExceptions());
  if (dictionary || exclusion_list || exceptions_ != exceptions_before) owner_.outdate();
  return dictionary || exclusion_list;
}

// ---- Writing ----

// A colleague's list may only have been opened to compare.
void WordFiles::ChoosePlace(WordFile& file) {
  if (!file.StaysAsItIs() && !owner_.data.Outside().MayChange(file.Name()))
    file.SaveIn(ExtractFileDir(owner_.data.FileName()));
}

void WordFiles::Save(WordFile& file) {
  try {
    const std::string before = file.Name();
    file.Save();
    if (file.Name() != before) owner_.data.Outside().NoteSaved(file.Name());  // a new one beside an older form
    unsaved_.erase(&file);
  } catch (const Exception& error) {
    TellOfUnsaved(file, error);
  }
}

void WordFiles::TellOfUnsaved(const WordFile& file, const Exception& error) {
  if (unsaved_.insert(&file).second)
    owner_.notice(error.Message() + "\r\n\r\nChoose \"Save as...\" to keep your changes under another name.");
}

void WordFiles::SaveAs(WordFile& file, const std::string& name) {
  if (SameFile(name, file.Name()) && file.WouldReplaceChanges()) {
    SettleConflict(file);
    return owner_.outdate();
  }
  const bool was_lost = file.IsLost();
  const std::string kept = file.SaveAs(name);
  owner_.data.Outside().NoteSaved(name);
  unsaved_.erase(&file);
  if (was_lost) owner_.outdate();
  TellWhatIsKept(name, kept);
}

bool WordFiles::Edit(WordFile& file, const std::function<void()>& edit) {
  Refresh();
  if (!file.IsOpen()) return false;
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
  owner_.outdate();
  return !replaced;
}

void WordFiles::KeepUnsaved() {
  owner_.data.Outside().SetConfirm({});
  std::string trouble;
  for (WordFile* file : {&dictionary_, &exclusion_list_}) {
    try {
      if (file->Edited() || file->IsOnlyCopy()) Keep(*file);
    } catch (const Exception& error) {  // the other one may have a place
      trouble += error.Message() + "\r\n";
    }
  }
  if (!trouble.empty()) throw Exception(trouble);
}

// Edits go on in the copy. Without any, the study stays with its file, whose drive may only be away.
void WordFiles::Keep(WordFile& file) {
  if (file.Edited()) ChoosePlace(file);
  const std::string own = file.NameToSaveUnder(), name = ExtractFileName(own);
  const std::string program = JoinPath(ProgramFolder(), "Dict");
  ForceDirectories(program);
  std::vector<std::string> places;
  if (!file.IsMissing() && !file.WouldReplaceChanges()) places.push_back(own);
  for (const std::string& folder : {ExtractFileDir(owner_.data.FileName()), program})
    places.push_back(file.NameToKeep(JoinPath(folder, name)));
  SaveInFirst(places, [&](const std::string& place) {
    file.Edited() ? void(file.SaveAs(place)) : file.KeepOwnVersion(place);
  });
}

int WordFiles::Exclude(const std::vector<std::string>& words) {
  int added = 0;
  const bool stands = Edit(exclusion_list_, [&] {
    TStringList lines;
    for (const std::string& word : words) lines.Add(outline::OutlineText(word));
    added = InsertInOrder(exclusion_list_, lines, owner_.options);
  });
  return stands ? added : 0;
}

// ---- What is said about them ----

void WordFiles::TellOfLostCharacters(const WordFile& file) {
  if (!file.IsOpen()) return;
  const std::vector<std::string>& lost = file.EntriesWithLostCharacters();
  const std::string lines = Counted(std::ssize(lost), "line");
  if (lost.empty() || !owner_.settings.IsNews(lines + " of " + ExtractFileName(file.Name()))) return;
  owner_.notice(Format(
      "\"%s\" holds letters that the character set of the texts lacks, in %s. Such an entry counts as you see "
      "it in the program; the file keeps it as it is.",
      {file.Name(), lines}));
}

}  // namespace quillbox::study
