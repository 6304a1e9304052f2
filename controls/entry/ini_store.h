#pragma once

#include <memory>
#include <string>

#include "controls/entry/controller.h"
#include "platform/base/ini_files.h"

namespace quillbox {

// Settings behind four operations on strings; open before use.
class TOvcAbstractStore : public TOvcComponent {
 public:
  using TOvcComponent::TOvcComponent;
  void Open();   // counts; the first one opens the storage
  void Close();  // the last one closes it
  bool ReadBoolean(const std::string& section, const std::string& item,
                   bool fallback);  // text that begins with "1"

  virtual std::string ReadString(const std::string& section, const std::string& item,
                                 const std::string& fallback) = 0;
  virtual void WriteString(const std::string& section, const std::string& item, const std::string& value) = 0;
  virtual void EraseSection(const std::string& section) {}

 protected:
  virtual void OpenStorage() = 0;
  virtual void CloseStorage() = 0;

 private:
  int open_count_ = 0;
};

class TOvcIniFileStore : public TOvcAbstractStore {
 public:
  using TOvcAbstractStore::TOvcAbstractStore;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  std::string GetIniFileName() const;
  void SetIniFileName(const std::string& name) { ini_file_name_ = name; }  // empty: the program's own name
  bool UseExeDir = false;  // in the program folder, else where settings are kept
  std::string FileName() const;

  std::string ReadString(const std::string& section, const std::string& item, const std::string& fallback) override;
  void WriteString(const std::string& section, const std::string& item, const std::string& value) override;
  void EraseSection(const std::string& section) override;

 protected:
  void OpenStorage() override;
  void CloseStorage() override { file_.reset(); }

 private:
  TIniFile& File();
  std::string ini_file_name_;
  std::unique_ptr<TIniFile> file_;
};

}  // namespace quillbox
