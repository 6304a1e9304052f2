#pragma once

#include <string>
#include <vector>

#include "outline/outline_tree.h"
#include "study/words/dictionary_text.h"

namespace quillbox::study {

// A categorisation dictionary or an exclusion list: a tree in memory, and the file that it
// came from. Opening writes nothing. The file is written only when the tree has been
// edited, and what it held before the first such time stays beside it (.~AT, .~XC). A version
// that is given up whole goes to a file of its own, which nothing writes over.
class WordFile {
 public:
  enum class Kind { Dictionary, ExclusionList };
  explicit WordFile(Kind kind);

  Kind GetKind() const { return kind_; }
  const std::string& Name() const { return name_; }  // empty: none has been chosen
  std::string BackupName() const;
  bool IsBackup() const;  // the next one of the dictionary or list that it belongs to would replace it
  bool IsOpen() const { return open_; }  // it was there and could be read whole
  // It has gone since, or turned into something else. The tree holds what it held last.
  bool IsLost() const { return lost_; }
  bool IsOnlyCopy() const;  // nowhere else is what the tree holds
  // To edit it: WordFiles::Edit.
  outline::TOutlineTree& Tree() { return tree_; }
  int Levels();  // at least 1
  // As in a file; `checked_only` leaves out the words without a mark.
  std::vector<std::string> Lines(bool checked_only = false);
  const std::vector<std::string>& EntriesWithLostCharacters() const { return form_.EntriesWithLostCharacters(); }

  // A missing file leaves it closed. So does one that cannot be read whole, and then it
  // raises. An older dictionary (.SUB) becomes a .CAT beside it when it is first saved.
  void Open(const std::string& name);
  void Close(const std::string& name);  // for one that must not be read: only its name is taken
  void Reload();  // entries that are still there stay the same nodes; when it raises, all of them
  // Makes an empty one. Words that stood there are kept under another name, which it returns.
  std::string Create(const std::string& name);

  bool Edited();  // since it was last read or saved
  bool IsMissing() const;
  bool ChangedOutside() const;  // the file no longer holds what was last read or saved

  // An installed list and a backup stay as they are: the user gets a copy, and Name() changes.
  void Save();
  // So does a file whose edits go to another folder.
  void SaveIn(const std::string& folder) { copy_to_ = folder; }
  bool StaysAsItIs() const { return !copy_to_.empty(); }
  std::string NameToSaveUnder() const;
  std::string SaveAs(const std::string& name);  // the same as Create
  bool WouldReplaceChanges() const;             // made by others, if it were saved now

  // Where a version goes that is given up: a name that is unused.
  std::string NameToKeep() const;
  std::string NameToKeep(const std::string& name) const;
  void KeepOwnVersion(const std::string& name);
  void KeepOtherVersion(const std::string& name) const;

  // The entries without a mark, each as its path from the top: "ANIMALS\DOG". Several with one path are
  // numbered; a path without a number means them all. "ANIMALS\" is a category of which nothing has a mark.
  std::vector<std::string> UncheckedPaths();
  void SetUnchecked(const std::vector<std::string>& paths);

 private:
  void Read();
  void Write(const std::string& name);
  void BackUp() const;
  std::string KeepReplaced(const std::string& name) const;
  void RefuseOlderForm(const std::string& name) const;

  const Kind kind_;
  std::string name_;
  std::string copy_to_;  // a folder
  bool open_ = false, lost_ = false;
  outline::TOutlineTree tree_;
  DictionaryText form_;
  std::string bytes_;  // the file, as it was last read or saved
  std::string saved_;  // the tree at that time, as it would be written
  bool backed_up_ = false;
};

// The list that a study has until its user chooses another.
std::string DefaultExclusionList();

}  // namespace quillbox::study
