#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/files.h"
#include "platform/base/lists.h"

namespace quillbox {

// "[Section]" and "key=value" lines; both names ignore case. A name without a
// folder lies in SettingsFolder(). Unknown lines survive, and so does what another
// program changed in the file meanwhile. Changes are written by
// UpdateFile() and by the destructor, which swallows a failure: call UpdateFile()
// where the user must know. Links::Replace is for a file that somebody else may have
// laid there: a symbolic link is not read either, as what it leads to would be copied,
// and its folder is not made anew when it has gone.
class TIniFile : public TObject {
 public:
  explicit TIniFile(const std::string& name, Links links = Links::Follow);
  ~TIniFile() override;
  const std::string& FileName() const { return name_; }

  std::string ReadString(const std::string& section, const std::string& key, const std::string& fallback) const;
  // All that follows the "=", blanks and quotes included.
  std::string ReadVerbatim(const std::string& section, const std::string& key, const std::string& fallback) const;
  int ReadInteger(const std::string& section, const std::string& key, int fallback) const;
  bool ReadBool(const std::string& section, const std::string& key, bool fallback) const;  // a number other than 0
  void WriteString(const std::string& section, const std::string& key, const std::string& value);
  void WriteInteger(const std::string& section, const std::string& key, int value);
  void WriteBool(const std::string& section, const std::string& key, bool value);  // 1 or 0

  bool SectionExists(const std::string& section) const;
  bool ValueExists(const std::string& section, const std::string& key) const;
  void ReadSection(const std::string& section, TStrings& keys) const;
  void ReadSections(TStrings& sections) const;
  void ReadSectionValues(const std::string& section, TStrings& lines) const;
  void EraseSection(const std::string& section);
  void DeleteKey(const std::string& section, const std::string& key);
  void UpdateFile();  // raises EFileError

 private:
  struct Data;
  bool IsThere() const;
  std::string name_;
  Links links_;
  std::unique_ptr<Data> data_;
};

}  // namespace quillbox
