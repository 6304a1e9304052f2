#include <array>
#include <cstdlib>
#include <vector>

#include "platform/base/ansi.h"
#include "study/data/data_file.h"

// Reads the words of formatted memos. Everything but the running text is skipped:
// fonts, colours, styles, pictures, notes about the document.

namespace quillbox::study {
namespace {

struct Group {
  bool skip = false;
  int unicode_length = 1;  // how many characters stand in for one in Unicode
};

bool IsSkippedPart(std::string_view word) {
  static constexpr std::array<std::string_view, 14> parts = {
      "fonttbl", "colortbl", "stylesheet", "info",    "pict",    "object",    "header",
      "footer",  "headerl",  "headerr",    "footerl", "footerr", "listtable", "themedata"};
  for (const auto part : parts)
    if (part == word) return true;
  return false;
}

const char* SignOf(std::string_view word) {
  struct Sign {
    std::string_view word;
    const char* text;
  };
  static constexpr Sign signs[] = {
      {"par", "\r\n"},       {"line", "\r\n"},   {"sect", "\r\n"},   {"page", "\r\n"},   {"row", "\r\n"},
      {"tab", "\t"},         {"cell", "\t"},     {"lquote", "\x91"}, {"rquote", "\x92"}, {"ldblquote", "\x93"},
      {"rdblquote", "\x94"}, {"bullet", "\x95"}, {"endash", "\x96"}, {"emdash", "\x97"},
  };
  for (const auto& sign : signs)
    if (sign.word == word) return sign.text;
  return nullptr;
}

}  // namespace

std::string PlainTextOfMemo(std::string_view memo) {
  const auto start = memo.find_first_not_of(" \t\r\n");
  if (start == std::string_view::npos || memo.substr(start, 5) != "{\\rtf") return std::string(memo);

  std::string text;
  std::vector<Group> groups(1);
  int stand_ins = 0;  // characters to drop behind one in Unicode
  const auto put = [&](std::string_view part) {
    if (groups.back().skip) return;
    if (stand_ins > 0)
      --stand_ins;
    else
      text += part;
  };
  for (size_t i = start; i < memo.size(); ++i) {
    const char c = memo[i];
    if (c == '{') {
      groups.push_back(groups.back());
    } else if (c == '}') {
      if (groups.size() > 1) groups.pop_back();
      stand_ins = 0;
    } else if (c == '\r' || c == '\n') {
      continue;
    } else if (c != '\\') {
      put(memo.substr(i, 1));
    } else if (++i < memo.size()) {
      if (!isalpha(static_cast<unsigned char>(memo[i]))) {
        if (memo[i] == '\'' && i + 2 < memo.size()) {
          const char byte = static_cast<char>(strtol(std::string(memo.substr(i + 1, 2)).c_str(), nullptr, 16));
          put({&byte, 1});
          i += 2;
        } else if (memo[i] == '*') {
          groups.back().skip = true;
        } else if (memo[i] == '~') {
          put(" ");
        } else if (memo[i] == '\r' || memo[i] == '\n') {
          put("\r\n");
        } else if (memo[i] != '-' && memo[i] != '_') {
          put(memo.substr(i, 1));
        } else if (memo[i] == '_') {
          put("-");
        }
        continue;
      }
      const size_t word_start = i;
      while (i < memo.size() && isalpha(static_cast<unsigned char>(memo[i]))) ++i;
      const std::string_view word = memo.substr(word_start, i - word_start);
      const size_t number_start = i;
      if (i < memo.size() && memo[i] == '-') ++i;
      while (i < memo.size() && isdigit(static_cast<unsigned char>(memo[i]))) ++i;
      const int number =
          atoi(std::string(memo.substr(number_start, std::min<size_t>(i - number_start, 9))).c_str());
      if (i >= memo.size() || memo[i] != ' ') --i;  // one blank belongs to the word

      if (IsSkippedPart(word)) {
        groups.back().skip = true;
      } else if (word == "uc") {
        groups.back().unicode_length = number;
      } else if (word == "u") {
        const char16_t unicode = static_cast<char16_t>(number);
        put(Utf16ToAnsi({&unicode, 1}));
        stand_ins = groups.back().skip ? 0 : groups.back().unicode_length;
      } else if (word == "bin") {
        i += static_cast<size_t>(std::max(number, 0));
      } else if (const char* sign = SignOf(word)) {
        put(sign);
      }
    }
  }
  return text;
}

}  // namespace quillbox::study
