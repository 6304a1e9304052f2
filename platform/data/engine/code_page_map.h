#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/ansi.h"

namespace quillbox {

// The letters of a file's code page in the page of the process and back, byte by
// byte: a text keeps its length.
class CodePageMap {
 public:
  // No page: the file's bytes are taken as they are.
  static const CodePageMap& For(std::optional<CodePage> file_page);

  bool Same() const { return same_; }
  void ToProcess(char* text, std::size_t length) const { Apply(to_process_, text, length); }
  void ToFile(char* text, std::size_t length) const { Apply(to_file_, text, length); }
  std::string ToFile(std::string_view text) const {
    std::string result(text);
    ToFile(result.data(), result.size());
    return result;
  }

  CodePageMap(CodePage file_page, CodePage process_page);

 private:
  void Apply(const unsigned char* table, char* text, std::size_t length) const {
    if (same_) return;
    for (std::size_t i = 0; i < length; ++i)
      text[i] = static_cast<char>(table[static_cast<unsigned char>(text[i])]);
  }
  CodePage file_page_, process_page_;
  bool same_;
  unsigned char to_process_[256], to_file_[256];
};

}  // namespace quillbox
