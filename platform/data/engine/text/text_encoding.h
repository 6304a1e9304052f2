#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/ansi.h"

namespace quillbox {

using CharacterCounts = std::map<char32_t, std::uint64_t>;  // of the characters beyond ASCII

// How a table stores its texts, and the way to the page of the process and back.
// A character that the page lacks is shown as its closest form, or as kStandInOfTexts.
class TextEncoding {
 public:
  TextEncoding() = default;  // the file's bytes are taken as they are
  explicit TextEncoding(CodePage page);
  // "UTF-8", "1252", "CP863", "ISO-8859-2". None for what is unknown or needs
  // several bytes for a character in another way than UTF-8.
  static std::optional<TextEncoding> Named(std::string_view name);
  static TextEncoding Utf8();

  bool Known() const { return kind_ != Kind::AsItIs; }
  bool IsUtf8() const { return kind_ == Kind::Utf8; }
  bool IsWindowsPage() const { return page_.has_value(); }
  bool Same() const { return kind_ == Kind::AsItIs || page_ == ProcessCodePage(); }

  // In place; a text never grows. Gives the new length.
  std::size_t ToProcess(char* text, std::size_t length) const;
  // The first character of `stored`, with its accents: appends what is shown for it, gives its length in the file.
  std::size_t ShowFirst(std::string_view stored, std::string& shown) const;
  bool AppendToFile(char shown, std::string& stored) const;  // false when the file cannot hold it
  std::string ToFile(std::string_view text) const;           // for keys: "?" for what it cannot hold

  void Count(std::string_view stored, CharacterCounts& counts) const;
  CharacterCounts Repertoire() const;  // each character of a one-byte encoding, once

 private:
  enum class Kind { AsItIs, OneByte, Utf8 };
  struct Tables {
    std::optional<CodePage> process;            // that they were made for
    std::array<char, 128> to_process, to_file;  // of the upper halves; 0: there is none
  };
  const Tables& CurrentTables() const;

  Kind kind_ = Kind::AsItIs;
  std::optional<CodePage> page_;  // when the process may have the same
  std::array<char16_t, 128> upper_half_{};
  mutable Tables tables_{};
};

// What the bytes of one text say about UTF-8. A character that was cut off by the end of
// its field says nothing.
enum class Utf8Evidence { None, For, Against };
Utf8Evidence WeighUtf8(std::string_view stored);

std::uint64_t CountLacking(CodePage page, const CharacterCounts& counts);
CodePage BestWindowsPage(const CharacterCounts& counts);

}  // namespace quillbox
