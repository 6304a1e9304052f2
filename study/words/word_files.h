#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "platform/base/file_state.h"
#include "study/data/data_file.h"
#include "study/options.h"
#include "study/words/word_file.h"

namespace quillbox::study {

// The dictionary and the exclusion list of a study, kept in step with their files: what others have changed is
// read again, what she edits is saved at once, and of two versions none is lost. The options hold whether she wants
// them; either takes part only while its file is there.
class WordFiles {
 public:
  // What they ask of their study.
  struct Owner {
    DataFile& data;
    OptionsFile& settings;
    Options& options;
    const Confirm& confirm;  // may be empty
    std::function<void(const std::string& text)> notice;
    std::function<void()> outdate;  // a count would find something else
  };
  explicit WordFiles(Owner owner) : owner_(std::move(owner)) {}

  WordFile& Dictionary() { return dictionary_; }
  const WordFile& Dictionary() const { return dictionary_; }
  WordFile& ExclusionList() { return exclusion_list_; }
  const WordFile& ExclusionList() const { return exclusion_list_; }

  // ---- By the user's choice ----
  // What she makes or saves is written wherever it lies; what she opens outside the study, after a question.
  // She wants it from then on; when it cannot be read, a notice says so and the present one stays.
  void Open(WordFile& file, const std::string& name);
  void New(WordFile& file, const std::string& name);  // the same with an empty one
  void SaveAs(WordFile& file, const std::string& name);
  void Switch(WordFile& file, bool on);        // one that was missing or refused is tried again
  bool TakesPart(const WordFile& file) const;  // she wants it, and it is there
  bool IsRefused(const WordFile& file) const;  // it lies elsewhere, and the user chose not to open it

  // ---- In step with the files, and with that of the exceptions of stemming ----
  bool ChangedOutside() const;
  // Reads again what others have changed, and saves what could not be saved before. True when a tree has new
  // nodes afterwards.
  bool Refresh();
  // Every edit: the files are read again, `edit` changes the tree, unless what it is about has gone, and the file
  // is saved. The nodes of the tree may be new afterwards. False: others had changed the file at the same time, and
  // the user has chosen their version.
  bool Edit(WordFile& file, const std::function<void()>& edit);
  int Exclude(const std::vector<std::string>& words);  // the list must be open; returns how many are new
  void MarksChanged() { owner_.outdate(); }            // in the dictionary's tree
  // When nobody can be asked any more: what has not been saved goes where it can, and is open next time.
  void KeepUnsaved();

  // ---- With the options ----
  void Load();                              // those that the settings name
  void WriteKeys();                         // their names and marks
  void FitLevel();                          // to those of the dictionary
  std::vector<std::string> Absent() const;  // she wants them, but they are missing or refused
  Options InEffect() const;                 // without the switches of what takes no part
  // For a pass, which reads the trees, whether their files could be written or not.
  EngineOptions InOptions(EngineOptions options);

 private:
  void Read(WordFile& file, const std::string& name);
  bool Reload(WordFile& file);
  FileState StateOfExceptions() const;
  void Keep(WordFile& file);
  bool Synchronize(WordFile& file);
  bool SettleConflict(WordFile& file);
  void ChoosePlace(WordFile& file);
  void Save(WordFile& file);
  void TellWhatIsKept(const std::string& replaced, const std::string& kept) const;
  void TellOfUnsaved(const WordFile& file, const Exception& error);
  void TellOfLostCharacters(const WordFile& file);

  const Owner owner_;
  WordFile dictionary_{WordFile::Kind::Dictionary};
  WordFile exclusion_list_{WordFile::Kind::ExclusionList};
  FileState exceptions_;
  std::set<const WordFile*> unsaved_;                      // as the user has been told
  std::map<std::string, std::vector<std::string>> marks_;  // what she has unticked, by the place of its file
};

}  // namespace quillbox::study
