// How a study keeps its dictionary and its exclusion list in step with their files.
#include <algorithm>

#include "engine/dictionary_files.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/study.h"

namespace quillbox::study {
namespace {

constexpr const char* kDictionaryKey = "Category List";
constexpr const char* kExclusionKey = "Exclusion List";
constexpr const char* kMarksKey = "Unselected items";

std::string JoinWithTabs(const std::vector<std::string>& texts) {
  std::string joined;
  for (const std::string& text : texts) joined.append(joined.empty() ? "" : "\t").append(text);
  return joined;
}

std::vector<std::string> SplitAtTabs(std::string joined) {
  std::replace(joined.begin(), joined.end(), '\t', '\n');
  std::vector<std::string> texts;
  ForEachLine(joined, [&](std::string_view text) { texts.emplace_back(text); });
  return texts;
}

bool& SwitchOf(const WordFile& file, Options& options) {
  return file.GetKind() == WordFile::Kind::Dictionary ? options.SubstitutionActive : options.ExclusionActive;
}

}  // namespace

// ---- With the options ----

void Study::LoadWordFiles() {
  ReadWordFile(dictionary_, [this] { dictionary_.Open(settings_.ReadFileName(kDictionaryKey, "")); });
  dictionary_.SetUnchecked(SplitAtTabs(settings_.ReadString(kMarksKey, "")));
  const std::string list = settings_.ReadFileName(kExclusionKey, "");
  ReadWordFile(exclusion_list_, [&] { exclusion_list_.Open(list.empty() ? DefaultExclusionList() : list); });
  FitOptionsToFiles();
}

void Study::WriteWordFileKeys() {
  settings_.WriteFileName(kDictionaryKey, dictionary_.Name());
  if (dictionary_.IsOpen()) settings_.WriteString(kMarksKey, JoinWithTabs(dictionary_.UncheckedPaths()));
  const std::string& list = exclusion_list_.Name();
  settings_.WriteFileName(kExclusionKey, list == DefaultExclusionList() ? "" : list);
}

void Study::FitOptionsToFiles() {
  for (const WordFile* file : {&dictionary_, &exclusion_list_})
    if (!file->IsOpen()) SwitchOf(*file, options_) = false;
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

void Study::ReadWordFile(WordFile& file, const std::function<void()>& read) {
  std::erase(unsaved_, &file);
  try {
    read();
  } catch (const Exception& error) {
    return Notice(error.Message());
  }
  if (!file.IsOpen() || file.EntriesWithLostCharacters() == 0) return;
  Notice(
      Format("%d entries of \"%s\" hold characters that do not exist in the code page of the data, so they "
             "cannot be found as they are written. The file keeps them.",
             {file.EntriesWithLostCharacters(), file.Name()}));
}

void Study::OpenWordFile(WordFile& file, const std::string& name) {
  ReadWordFile(file, [&] { file.Open(name); });
  outside_.NoteChosen(file.NameToSaveUnder());
  SwitchOf(file, options_) = true;
  Outdate();
}

void Study::TryWordFileAgain(WordFile& file) {
  ReadWordFile(file, [&] { file.Reload(); });
  SwitchOf(file, options_) = true;
  Outdate();
}

// Brings tree and file together, whichever has changed. True when the tree is another now.
bool Study::Synchronize(WordFile& file) {
  if (!file.IsOpen()) return false;
  const bool edited = file.Edited();
  if ((edited && !MayWrite(file)) || (!file.ChangedOutside() && (edited || !file.IsMissing()))) {
    if (edited) SaveWordFile(file);
    return false;
  }
  if (edited) {
    const std::string question = Format(
        "\"%s\" has been changed by another program or study, and here as well.\r\n\r\nDo you want to replace "
        "it with your version? If not, the other version is read. The one that is given up is kept as \"%s\".",
        {file.Name(), ExtractFileName(file.BackupName())});
    if (questions_.confirm && questions_.confirm(question)) {
      SaveWordFile(file);
      return false;
    }
    try {
      file.SaveAsBackup();
    } catch (const Exception& error) {
      Notice(error.Message());
    }
  }
  ReadWordFile(file, [&] { file.Reload(); });
  return true;
}

bool Study::RefreshWordFiles() {
  const bool dictionary = Synchronize(dictionary_), exclusion_list = Synchronize(exclusion_list_);
  if (!dictionary && !exclusion_list) return false;
  Outdate();
  return true;
}

// ---- Writing ----

bool Study::MayWrite(const WordFile& file) { return outside_.MayWrite(file.NameToSaveUnder(), questions_.confirm); }

// One word about a file that cannot be written is enough.
void Study::SaveWordFile(WordFile& file) {
  try {
    if (!MayWrite(file))
      throw Exception(Format(
          "\"%s\" is really outside the folder of the study, so it was not changed. If it may be changed, choose "
          "it with \"Open...\".",
          {file.Name()}));
    file.Save();
    std::erase(unsaved_, &file);
  } catch (const Exception& error) {
    if (std::find(unsaved_.begin(), unsaved_.end(), &file) != unsaved_.end()) return;
    unsaved_.push_back(&file);
    Notice(error.Message() + "\r\n\r\nChoose \"Save as...\" to keep your changes under another name.");
  }
}

void Study::SaveWordFileAs(WordFile& file, const std::string& name) {
  outside_.NoteChosen(name);
  file.SaveAs(name);
  std::erase(unsaved_, &file);
  Tell(&StudyListener::OptionsChanged);
}

void Study::WordsEdited(WordFile& file) {
  file.Accept();
  Synchronize(file);
  Outdate();
}

void Study::MarksChanged() { Outdate(); }

int Study::AddToExclusionList(const std::vector<std::string>& entries) {
  RefreshWordFiles();
  if (!exclusion_list_.IsOpen()) return 0;
  TStringList words, lines;
  for (const std::string& entry : entries) words.Add(outline::OutlineText(entry));
  for (const std::string& line : exclusion_list_.Lines()) lines.Add(line);
  const int added = InsertExclusionWords(options_, words, lines);
  if (added == 0 && options_.ExclusionActive) return 0;
  TMemoryStream text(lines.GetTextStr());
  exclusion_list_.Tree().LoadFromStream(text);
  options_.ExclusionActive = true;
  WordsEdited(exclusion_list_);
  return added;
}

}  // namespace quillbox::study
