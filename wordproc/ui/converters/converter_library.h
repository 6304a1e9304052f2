#pragma once

#include <functional>
#include <optional>
#include <string>

namespace quillbox::wp {

// A shared library that turns a foreign file into RTF. It exports, with C linkage:
//   long InitConverter32(void* window, const char* program);                     may be missing
//   short IsFormatCorrect32(const char* file, const char* description);          1: it is its format
//   short ForeignToRtf32(const char* file, void* storage, char* buffer, const char* description,
//                        const char* subset, long (*output)(long bytes, long percent));
//   const char FileDescription[];                                                may be missing
// It puts each piece of RTF into the buffer of 4096 bytes and calls `output`. 0 is success.
class ConverterLibrary {
 public:
  explicit ConverterLibrary(const std::string& path);
  ConverterLibrary(const ConverterLibrary&) = delete;
  ConverterLibrary& operator=(const ConverterLibrary&) = delete;
  ~ConverterLibrary();

  bool CanImport() const;
  // The converter's result; none when the file is not of its format.
  std::optional<int> Import(const std::string& file_name, std::string& rtf) const;

 private:
  void* Symbol(const char* name) const;
  std::string ClassText() const;
  void* handle_;
};

}  // namespace quillbox::wp
