#include "controls/entry/ini_store.h"

#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"

namespace quillbox {

void TOvcAbstractStore::Open() {
  if (open_count_ == 0) OpenStorage();
  ++open_count_;
}

void TOvcAbstractStore::Close() {
  if (open_count_ > 0 && --open_count_ == 0) CloseStorage();
}

bool TOvcAbstractStore::ReadBoolean(const std::string& section, const std::string& item, bool fallback) {
  return ReadString(section, item, fallback ? "1" : "0").starts_with('1');
}

const ClassInfo& TOvcIniFileStore::Info() {
  static const ClassInfo info =
      ClassTable<TOvcIniFileStore>("TOvcIniFileStore", TOvcComponent::Info())
          .Property("IniFileName", &TOvcIniFileStore::GetIniFileName, &TOvcIniFileStore::SetIniFileName)
          .StoredIf([](const TOvcIniFileStore& s) { return !s.ini_file_name_.empty(); })
          .Field("UseExeDir", &TOvcIniFileStore::UseExeDir, false);
  return info;
}
const ClassInfo& TOvcIniFileStore::Class() const { return Info(); }

std::string TOvcIniFileStore::GetIniFileName() const {
  if (!ini_file_name_.empty()) return ini_file_name_;
  std::error_code unknown;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", unknown);
  return ChangeFileExt(NameFromSystem(program.filename().string()), ".INI");
}

std::string TOvcIniFileStore::FileName() const {
  std::string name = GetIniFileName();
  if (name.find('.') == std::string::npos) name += ".INI";
  return UseExeDir ? JoinPath(ProgramFolder(), ExtractFileName(name)) : name;
}

void TOvcIniFileStore::OpenStorage() { file_ = std::make_unique<TIniFile>(FileName()); }

TIniFile& TOvcIniFileStore::File() {
  if (!file_) throw EInvalidOperation("The settings are not open");
  return *file_;
}

std::string TOvcIniFileStore::ReadString(const std::string& section, const std::string& item,
                                         const std::string& fallback) {
  const std::string verbatim = File().ReadVerbatim(section, item, fallback);
  return verbatim.starts_with(' ') ? verbatim
                                   : File().ReadString(section, item, fallback);  // a leading blank counts
}

void TOvcIniFileStore::WriteString(const std::string& section, const std::string& item, const std::string& value) {
  File().WriteString(section, item, value);
}

void TOvcIniFileStore::EraseSection(const std::string& section) { File().EraseSection(section); }

}  // namespace quillbox
