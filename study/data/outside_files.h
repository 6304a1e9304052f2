#pragma once

#include <functional>
#include <map>
#include <string>

namespace quillbox::study {

using Confirm = std::function<bool(const std::string& question)>;

// A study may come from somebody else. Its options can name any file of the user's, and a
// symbolic link hides where a file really is. So one that really lies outside the study's
// folder and the program's word lists is touched only when she has chosen it herself, or
// agreed to its real place. Her answers are kept with her own settings, for all studies.
class OutsideFiles {
 public:
  explicit OutsideFiles(const std::string& data_file);

  void NoteChosen(const std::string& name);  // by herself, in a dialog
  // For a file that is to be written. A refusal is kept as well, until she chooses the file.
  bool MayWrite(const std::string& name, const Confirm& confirm);
  // For the texts and the indexes, which the engine finds by the name of the data file. It asks
  // again each time that she opens the study. Raises unless she agrees.
  void AskForDataFiles(const Confirm& confirm = {});

 private:
  std::string PlaceOutside(const std::string& name) const;  // empty when it is inside
  void Keep(const std::string& place, bool answer);

  std::string data_file_;
  std::map<std::string, bool> answers_;  // by real place
};

}  // namespace quillbox::study
