#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/colors.h"
#include "platform/base/ini_files.h"

namespace quillbox::study {

// The program's own ini file, the same for all studies.
std::string ProgramIniPath();

// The keys of the two word files, and of the chosen codes, behind any prefix.
inline constexpr const char *kDictionaryKey = "Category List", *kExclusionKey = "Exclusion List",
                            *kCodesKey = "Codes";

// The options that belong to a data file. An existing project file (.WPJ) beside it
// is read and written, else its options file (.OPT). What neither says comes from
// the program's own ini file, then from the caller's default. Keys that the program
// does not know are kept. The file names the code page of its texts.
class OptionsFile {
 public:
  explicit OptionsFile(const std::string& data_file);

  std::string ReadString(const std::string& key, const std::string& fallback) const;
  int ReadInteger(const std::string& key, int fallback) const;
  bool ReadBool(const std::string& key, bool fallback) const;
  void WriteString(const std::string& key, const std::string& value) { file_->WriteString(kSection, key, value); }
  void WriteInteger(const std::string& key, int value) { file_->WriteInteger(kSection, key, value); }
  void WriteBool(const std::string& key, bool value) { file_->WriteBool(kSection, key, value); }

  void Remove(const std::string& key) { file_->DeleteKey(kSection, key); }

  // What would be told at every start is told once for a study, which remembers it.
  bool IsNews(const std::string& thing);

  // Texts without tabs.
  std::vector<std::string> ReadList(const std::string& key) const;
  void WriteList(const std::string& key, const std::vector<std::string>& texts);

  // File names inside the data file's folder are stored without it, so that the
  // folder can be moved.
  std::string ReadFileName(const std::string& key, const std::string& fallback) const;
  void WriteFileName(const std::string& key, const std::string& name);

  // The user's colours of single words.
  std::map<std::string, TColor> WordColors() const;

  void Save();  // raises EFileError
  const std::string& FileName() const { return file_->FileName(); }

 private:
  static constexpr const char* kSection = "Quillbox";
  std::string folder_;
  std::unique_ptr<TIniFile> file_;
  TIniFile defaults_;
};

}  // namespace quillbox::study
