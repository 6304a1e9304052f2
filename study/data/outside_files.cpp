#include "study/data/outside_files.h"

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"
#include "platform/base/links.h"
#include "platform/base/numbers.h"
#include "study/options_file.h"

namespace quillbox::study {
namespace {

constexpr const char* kSection = "Files outside their study";  // 1=yes /home/anna/words/Shared.CAT
constexpr std::string_view kYes = "yes ", kNo = "no ";

std::string WhereItLies(const std::string& name, const std::string& place) {
  return Format("\"%s\" lies outside the folder of the study:\r\n\r\n%s\r\n\r\n",
                {ExtractFileName(name), NameFromSystem(place)});
}

bool Agrees(const std::string& name, const std::string& place, const Confirm& confirm) {
  return confirm(WhereItLies(name, place) +
                 "Do you want to open it? Quillbox may show and change what it holds. If you do not know the file, "
                 "choose No.");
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

bool OutsideFiles::HasAgreed(const std::string& place) const {
  const auto known = answers_.find(place);
  return known != answers_.end() && known->second;
}

bool OutsideFiles::IsRefused(const std::string& name) const {
  const auto known = answers_.find(PlaceOutside(name));
  return known != answers_.end() && !known->second;
}

void OutsideFiles::NoteChosen(const std::string& name) {
  const std::string place = PlaceOutside(name);
  if (!place.empty() && !HasAgreed(place)) Keep(place, true);
}

bool OutsideFiles::MayUse(const std::string& name, const Confirm& confirm) {
  const auto known = answers_.find(PlaceOutside(name));
  return known != answers_.end() ? known->second : MayUseAfterAll(name, confirm);
}

bool OutsideFiles::MayUseAfterAll(const std::string& name, const Confirm& confirm) {
  const std::string place = PlaceOutside(name);
  if (place.empty() || HasAgreed(place) || !FileExists(name)) return true;
  if (!confirm) return false;
  const bool answer = Agrees(name, place, confirm);
  Keep(place, answer);
  return answer;
}

void OutsideFiles::AskForDataFiles(const Confirm& confirm) {
  const std::string table = TableBehind(data_file_);
  const auto ask = [&](const std::string& name) {
    const std::string place = FileExists(name) ? PlaceOutside(name) : "";
    if (place.empty() || HasAgreed(place)) return;
    if (!confirm)
      throw Exception(WhereItLies(name, place) + "It is not opened. Copy it to the folder of the study.");
    if (!Agrees(name, place, confirm)) throw EAbort();
    Keep(place, true);
  };
  ask(data_file_);
  for (const std::string& name : {FileOfTable(table, ".FPT"), FileOfTable(table, ".DBT"),
                                  FileOfTable(table, ".CDX"), FileOfTable(data_file_, ".IDX")})
    if (!IsWithin(RealPath(name), ExtractFileDir(table))) ask(name);
}

std::string TableBehind(const std::string& data_file) {
  return IsLink(data_file) ? NameBehindLinks(data_file) : data_file;
}

}  // namespace quillbox::study
