#pragma once

#include <functional>
#include <map>
#include <string>

namespace quillbox::study {

using Confirm = std::function<bool(const std::string& question)>;

// A study may come from somebody else. Its options can name any file of the user's, and a
// symbolic link hides where a file really is. So one that really lies outside the study's
// folder and the program's word lists is read and written only when she has chosen it herself,
// not knowing only a link to it, or agreed to its real place. Her answers are kept with her own
// settings, for all studies.
class OutsideFiles {
 public:
  explicit OutsideFiles(const std::string& data_file);

  // For a list of words that the study names. A refusal is kept as well, until she wants the file.
  bool MayUse(const std::string& name, const Confirm& confirm);
  bool MayUseAfterAll(const std::string& name, const Confirm& confirm);  // asks again after a refusal
  bool IsRefused(const std::string& name) const;
  void NoteChosen(const std::string& name);  // by herself, in a dialog
  // For the table, and the texts and indexes that are found by its name. It asks again each time
  // that she opens the study. Raises unless she agrees.
  void AskForDataFiles(const Confirm& confirm = {});

 private:
  std::string PlaceOutside(const std::string& name) const;  // empty when it is inside
  bool HasAgreed(const std::string& place) const;
  void Keep(const std::string& place, bool answer);

  std::string data_file_;
  std::map<std::string, bool> answers_;  // by real place
};

// The table itself, where the data file is a link to it. Its texts lie beside it, never beside the link.
std::string TableBehind(const std::string& data_file);

}  // namespace quillbox::study
