#include "study/data/outside_files.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"
#include "study/options_file.h"

namespace quillbox::study {
namespace {

// 1=yes /home/anna/words/Shared.CAT, a tab, /home/anna/survey/Survey.DBF
constexpr const char* kSection = "Files outside their study";
constexpr std::string_view kWords[] = {"", "no ", "read ", "yes "};  // by answer

std::string WhereItLies(const std::string& name, const std::string& place) {
  return Format("\"%s\" lies outside the folder of the study:\r\n\r\n%s\r\n\r\n",
                {ExtractFileName(name), NameFromSystem(place)});
}

}  // namespace

OutsideFiles::OutsideFiles(const std::string& data_file, Confirm confirm)
    : data_file_(RealPath(data_file)),
      folders_{data_file_.substr(0, data_file_.rfind('/') + 1), RealPath(JoinPath(ProgramFolder(), "Dict")) + '/',
               RealPath(JoinPath(ResourceFolder(), "Lists")) + '/'},
      confirm_(std::move(confirm)) {
  const TIniFile settings(ProgramIniPath());
  TStringList keys;
  settings.ReadSection(kSection, keys);
  for (int i = 0; i < keys.GetCount(); ++i) {
    const std::string line = settings.ReadString(kSection, keys.Get(i), "");
    for (const Answer answer : {Answer::No, Answer::Read, Answer::Change})
      if (const std::string_view word = kWords[static_cast<int>(answer)]; line.starts_with(word))
        answers_[line.substr(word.size())] = answer;
  }
}

void OutsideFiles::Judge(const std::string& name, const std::string& place) {
  const bool is_list = lists_.contains(name);
  if (IsInside(place) || !(is_list || LeadsOut(name)) || Agrees(name, place, is_list)) return;
  if (confirm_ && !is_list) throw EAbort();
  throw Exception(WhereItLies(name, place) + "It is not opened. To use it, copy it to the folder of the study.");
}

// Hidden files below it are no part of a folder: it may be the user's home.
bool OutsideFiles::IsInside(const std::string& place) const {
  return std::any_of(folders_.begin(), folders_.end(), [&](const std::string& folder) {
    return place.starts_with(folder) && place.find("/.", folder.size() - 1) == place.npos;
  });
}

// Has a link in such a folder led elsewhere?
bool OutsideFiles::LeadsOut(const std::string& name) const {
  if (name.starts_with(ProgramFolder() + '/') || name.starts_with(SettingsFolder() + '/')) return false;  // her own
  const std::string path = ExpandFileName(name);
  for (size_t end = path.rfind('/'); end != 0 && end != path.npos; end = path.rfind('/', end - 1))
    if (IsInside(RealPath(path.substr(0, end)) + path.substr(end))) return true;
  return false;
}

bool OutsideFiles::Agrees(const std::string& name, const std::string& place, bool refusal_holds) {
  const Answer known = IsInside(place) ? Answer::Change : AnswerOn(name, place);
  if (known >= Answer::Read) return true;
  if ((known == Answer::No && refusal_holds) || !confirm_) return false;
  return Ask(WhereItLies(name, place), {place});
}

bool OutsideFiles::Ask(const std::string& where, const std::vector<std::string>& places) {
  const bool agrees = confirm_(where +
                               "Do you want to use what lies there? Quillbox may show and change it. If you do not "
                               "know all of it, choose No. Then nothing of it is opened.");
  for (const std::string& place : places) Keep(place, agrees ? Answer::Change : Answer::No);
  return agrees;
}

// Answers once held for all studies. Such a one still does for those that name the file itself.
OutsideFiles::Answer OutsideFiles::AnswerOn(const std::string& name, const std::string& place) const {
  auto answer = answers_.find(place + '\t' + data_file_);
  if (answer == answers_.end() && !LeadsOut(name)) answer = answers_.find(place);
  return answer == answers_.end() ? Answer::None : answer->second;
}

void OutsideFiles::Keep(const std::string& place, Answer answer) {
  const std::string key = place + '\t' + data_file_;
  answers_[key] = answer;
  TIniFile settings(ProgramIniPath());  // read anew: another study may have added its own
  TStringList keys;
  settings.ReadSection(kSection, keys);
  settings.WriteString(kSection, IntToStr(keys.GetCount() + 1),
                       std::string(kWords[static_cast<int>(answer)]) + key);
}

// ---- Lists of words ----

void OutsideFiles::AskAboutAll(const std::vector<std::string>& names) {
  std::string where;
  std::vector<std::string> places;
  for (const std::string& name : names) {
    const std::string place = RealPath(name);
    if (!FileExists(name) || IsInside(place) || AnswerOn(name, place) != Answer::None) continue;
    where += WhereItLies(name, place);
    places.push_back(place);
  }
  if (!places.empty() && confirm_) Ask(where, places);
}

bool OutsideFiles::MayUse(const std::string& name, bool after_all) {
  lists_.insert(name);
  return !FileExists(name) || Agrees(name, RealPath(name), !after_all);
}

bool OutsideFiles::MayUseChosen(const std::string& name) {
  if (LeadsOut(name)) return MayUse(name, true);
  NoteChosen(name, Answer::Read);
  return true;
}

void OutsideFiles::NoteChosen(const std::string& name, Answer answer) {
  lists_.insert(name);
  const std::string place = RealPath(name);
  if (!IsInside(place) && AnswerOn(name, place) < answer) Keep(place, answer);
}

bool OutsideFiles::MayChange(const std::string& name) {
  const std::string place = RealPath(name);
  if (IsInside(place) || AnswerOn(name, place) == Answer::Change) return true;
  if (!confirm_ ||
      !confirm_(WhereItLies(name, place) +
                "From now on, do you want to change it there, also for others who use it? If you choose No, a copy "
                "beside your data takes the change, and this study goes on with the copy."))
    return false;
  Keep(place, Answer::Change);
  return true;
}

bool OutsideFiles::IsRefused(const std::string& name) const { return AnswerOn(name, RealPath(name)) == Answer::No; }

}  // namespace quillbox::study
