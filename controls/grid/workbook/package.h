#pragma once

#include <list>
#include <map>
#include <pugixml.hpp>
#include <string>

#include "platform/base/errors.h"

struct zip;
struct zip_source;

namespace quillbox {

// Its message ends the sentence "The sheet cannot be put into the workbook: ...".
QUILLBOX_ERROR(EWorkbookError, Exception);

[[noreturn]] void ThrowUnreadableWorkbook();

// The archive of XML parts that a workbook is, in memory. Parts that nobody asks for stay as they are.
class WorkbookPackage {
 public:
  explicit WorkbookPackage(const std::string& bytes);
  ~WorkbookPackage();
  WorkbookPackage(const WorkbookPackage&) = delete;
  WorkbookPackage& operator=(const WorkbookPackage&) = delete;

  bool Has(const std::string& part) const;
  // The outermost element of a part, which must be called `root`. What is changed in it is kept.
  pugi::xml_node Open(const std::string& part, const char* root);
  pugi::xml_node Add(const std::string& part, pugi::xml_node root);  // a copy
  void Remove(const std::string& part);
  std::string Pack();  // the last call

 private:
  std::string Unpacked(const std::string& part) const;

  zip_source* source_ = nullptr;
  zip* archive_ = nullptr;
  std::map<std::string, pugi::xml_document> opened_;
  std::list<std::string> written_;  // the archive reads them when it is closed
};

}  // namespace quillbox
