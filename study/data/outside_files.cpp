#include "study/data/outside_files.h"

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"
#include "study/options_file.h"

namespace quillbox::study {
namespace {

constexpr const char* kSection = "Files outside their study";  // 1=yes /home/anna/words/Shared.CAT
constexpr std::string_view kYes = "yes ", kNo = "no ";

// Hidden files there are no part of a study: its folder may be the user's home.
bool IsWithin(const std::string& place, const std::string& folder) {
  const std::string start = RealPath(folder);
  return place.size() > start.size() && place.starts_with(start) &&
         (start.ends_with('/') || place[start.size()] == '/') &&
         place.find("/.", start.size()) == std::string::npos;
}

}  // namespace

OutsideFiles::OutsideFiles(const std::string& data_file) : data_file_(data_file) {
  const TIniFile settings(ProgramIniPath());
  TStringList keys;
  settings.ReadSection(kSection, keys);
  for (int i = 0; i < keys.GetCount(); ++i) {
    const std::string line = settings.ReadString(kSection, keys.Get(i), "");
    if (line.starts_with(kYes)) answers_[line.substr(kYes.size())] = true;
    if (line.starts_with(kNo)) answers_[line.substr(kNo.size())] = false;
  }
}

std::string OutsideFiles::PlaceOutside(const std::string& name) const {
  const std::string place = RealPath(name);
  for (const std::string& folder :
       {ExtractFileDir(data_file_), JoinPath(ProgramFolder(), "Dict"), JoinPath(ResourceFolder(), "Dict")})
    if (IsWithin(place, folder)) return {};
  return place;
}

void OutsideFiles::Keep(const std::string& place, bool answer) {
  answers_[place] = answer;
  TIniFile settings(ProgramIniPath());  // read anew: another study may have added its own
  TStringList keys;
  settings.ReadSection(kSection, keys);
  settings.WriteString(kSection, IntToStr(keys.GetCount() + 1), std::string(answer ? kYes : kNo) + place);
}

void OutsideFiles::NoteChosen(const std::string& name) {
  const std::string place = PlaceOutside(name);
  if (const auto known = answers_.find(place); !place.empty() && (known == answers_.end() || !known->second))
    Keep(place, true);
}

bool OutsideFiles::MayWrite(const std::string& name, const Confirm& confirm) {
  const std::string place = PlaceOutside(name);
  if (place.empty()) return true;
  if (const auto known = answers_.find(place); known != answers_.end()) return known->second;
  if (!confirm) return false;
  const bool answer = confirm(
      Format("This study keeps words in a file outside its folder:\r\n\r\n%s\r\n\r\nDo you want to save your "
             "changes there? If you do not know the file, choose No.",
             {NameFromSystem(place)}));
  Keep(place, answer);
  return answer;
}

void OutsideFiles::AskForDataFiles(const Confirm& confirm) {
  for (const char* extension : {".FPT", ".DBT", ".CDX", ".IDX"}) {
    const std::string name = FileOfTable(data_file_, extension);
    if (!FileExists(name)) continue;
    const std::string place = PlaceOutside(name);
    if (place.empty()) continue;
    if (const auto known = answers_.find(place); known != answers_.end() && known->second) continue;
    const std::string where = Format("\"%s\" leads to a file outside the folder of the study:\r\n\r\n%s\r\n\r\n",
                                     {ExtractFileName(name), NameFromSystem(place)});
    if (!confirm) throw Exception(where + "It is not opened. Copy it to the folder of the study.");
    if (!confirm(where + "Do you want to open it? Quillbox may show and change what it holds. If you do not know "
                         "the file, choose No."))
      throw EAbort();
    Keep(place, true);
  }
}

}  // namespace quillbox::study
