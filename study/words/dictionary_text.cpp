#include "study/words/dictionary_text.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/unicode.h"

namespace quillbox::study {
namespace {

bool IsAscii(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

size_t IndentOf(std::string_view line) { return std::min(line.find_first_not_of(" \t"), line.size()); }

}  // namespace

DictionaryText::DictionaryText(std::string_view bytes) {
  if (bytes.find('\0') != bytes.npos)
    throw Exception("It is no plain text. Save it as text (UTF-8) in the program that made it.");
  marked_ = bytes.starts_with(kUtf8ByteOrderMark);
  std::string plain(bytes.substr(marked_ ? kUtf8ByteOrderMark.size() : 0));
  std::erase(plain, '\x1A');  // an old end mark: what stands behind it would be lost
  utf8_ = IsValidUtf8(plain) && (marked_ || !IsAscii(plain));
  if (plain.find('\n') != plain.npos && plain.find('\r') == plain.npos) line_end_ = "\n";

  ForEachLine(plain, [this](std::string_view line) {
    const size_t indent = IndentOf(line);
    const std::string_view written = line.substr(indent, line.find_last_not_of(" \t") + 1 - indent);
    const std::string entry = utf8_ ? Utf8ToAnsi(written, kStandInOfTexts) : std::string(written);
    if (utf8_ && AnsiToUtf8(entry) != written) originals_[entry].emplace_back(written);
    text_.append(line.substr(0, indent)).append(entry).append("\r\n");
  });
}

int DictionaryText::EntriesWithLostCharacters() const {
  size_t count = 0;
  for (const auto& entry : originals_) count += entry.second.size();
  return static_cast<int>(count);
}

std::string DictionaryText::Bytes(std::string_view text) const {
  std::string bytes(utf8_ && marked_ ? kUtf8ByteOrderMark : "");
  std::map<std::string_view, size_t> used;  // of the originals of each entry
  ForEachLine(text, [&](std::string_view line) {
    const size_t indent = IndentOf(line);
    const std::string_view entry = line.substr(indent);
    bytes += line.substr(0, indent);
    const auto lost = originals_.find(entry);
    if (lost != originals_.end() && used[entry] < lost->second.size())
      bytes += lost->second[used[entry]++];
    else
      bytes += utf8_ ? AnsiToUtf8(entry) : std::string(entry);
    bytes += line_end_;
  });
  return bytes;
}

}  // namespace quillbox::study
