#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/links.h"

namespace quillbox::study {

using Confirm = std::function<bool(const std::string& question)>;

// A study may come from somebody else. Its options can name any file of the user's, and a link in its folder can
// lead to one. So one rule holds for every file that is opened or replaced while the study is open: where it really
// lies decides. What lies in its folder is the study's. Whatever else the study leads to is used after a question
// that names the place, and the answer holds for this study. What she names herself, she has agreed to: to read
// what she opens, and to change what she saves.
//
// Nobody needs to ask, as every file is judged when it is opened. The functions are for the lists of words, which a
// study names and reads again and again: for them a refusal holds as well.
class OutsideFiles : public FileJudge {
 public:
  OutsideFiles(const std::string& data_file, Confirm confirm);
  void SetConfirm(Confirm confirm) { confirm_ = std::move(confirm); }

  void AskAboutAll(const std::vector<std::string>& names);       // that nobody has answered for, in one question
  bool MayUse(const std::string& name, bool after_all = false);  // after a refusal
  bool MayUseChosen(const std::string& name);  // in a dialog, where a link of the study may hide its place
  bool MayChange(const std::string& name);     // which she has opened; a refusal holds for this time only
  void NoteSaved(const std::string& name) { NoteChosen(name, Answer::Change); }
  bool IsRefused(const std::string& name) const;

 private:
  enum class Answer { None, No, Read, Change };  // each of the last two holds the one before
  void NoteChosen(const std::string& name, Answer answer);
  void Judge(const std::string& name, const std::string& place) override;
  bool Agrees(const std::string& name, const std::string& place, bool refusal_holds);
  // `where` names the places to the user.
  bool Ask(const std::string& where, const std::vector<std::string>& places);
  Answer AnswerOn(const std::string& name, const std::string& place) const;
  void Keep(const std::string& place, Answer answer);
  bool IsInside(const std::string& place) const;
  bool LeadsOut(const std::string& name) const;

  const std::string data_file_;
  const std::vector<std::string> folders_;  // each with a "/" at its end
  Confirm confirm_;
  std::set<std::string> lists_;            // of words, by the names that the study has for them
  std::map<std::string, Answer> answers_;  // by real place and study
};

}  // namespace quillbox::study
