#include "study/words/dictionary_text.h"

#include "engine/dictionary_files.h"
#include "platform/base/ansi.h"
#include "platform/base/ansi_losses.h"
#include "platform/base/errors.h"
#include "platform/base/unicode.h"

namespace quillbox::study {

using namespace outline;

namespace {

bool IsAscii(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

std::string TreeOfOlderDictionary(std::string_view text) {
  TStringList rows, tree;
  ForEachLine(text, [&](std::string_view line) { rows.Add(std::string(line)); });
  SubToCatLines(rows, tree);
  return tree.GetTextStr();
}

std::string WithoutClosestLetters(std::string_view written) {
  std::string entry;
  for (const char16_t c : Utf8ToUtf16(written)) entry += c < 0x80 ? static_cast<char>(c) : kStandInOfTexts;
  return entry;
}

}  // namespace

DictionaryText::DictionaryText(std::string_view bytes, Layout layout) {
  if (bytes.find('\0') != bytes.npos)
    throw Exception("It is no plain text. Save it as text (UTF-8) in the program that made it.");
  marked_ = bytes.starts_with(kUtf8ByteOrderMark);
  std::string plain(bytes.substr(marked_ ? kUtf8ByteOrderMark.size() : 0));
  std::erase(plain, '\x1A');  // an old end mark: what stands behind it would be lost
  utf8_ = IsValidUtf8(plain) && (marked_ || !IsAscii(plain));
  ansi_ = !utf8_ && !IsAscii(plain);
  if (plain.find('\n') != plain.npos && plain.find('\r') == plain.npos) line_end_ = "\n";
  if (layout == Layout::OlderDictionary) plain = TreeOfOlderDictionary(plain);

  const bool is_list = layout == Layout::List || layout == Layout::ListForAll;
  int number = 0;
  ForEachLine(plain, [&](std::string_view line) {
    ++number;
    const size_t indent = line.find_first_not_of(" \t");
    const std::string_view written = line.substr(indent, line.find_last_not_of(" \t") + 1 - indent);
    std::string entry = utf8_ ? OutlineText(Utf8ToAnsi(written, kStandInOfTexts)) : std::string(written);
    if (utf8_ && AnsiToUtf8(entry) != written) {
      originals_.push_back({number, std::string(written)});
      const bool lost = !KeepsInAnsi(Utf8ToUtf16(written)), expected = layout == Layout::ListForAll;
      if (lost && expected) entry = OutlineText(WithoutClosestLetters(written));
      if (lost && !expected) lost_.emplace_back(written);
    }
    if (!is_list) text_.append(line.substr(0, indent));
    text_.append(entry).append("\r\n");
  });
}

void DictionaryText::Load(TOutlineTree& tree) const {
  TMemoryStream stream(text_);
  tree.LoadFromStream(stream);
  for (const Original& original : originals_) {
    TOutlineNodePlus& node = *tree.GetItem(original.line);
    node.SetText(node.GetText(), original.written);
  }
}

std::string DictionaryText::Bytes(TOutlineTree& tree) const {
  TMemoryStream check;
  tree.SaveToStream(check);  // raises when an entry could not be read again
  if (!ansi_) return (utf8_ && marked_ ? std::string(kUtf8ByteOrderMark) : "") + Lines(tree, true);
  std::string bytes = Lines(tree, false);
  return IsAscii(bytes) || !IsValidUtf8(bytes) ? bytes : Lines(tree, true);
}

std::string DictionaryText::Lines(TOutlineTree& tree, bool utf8) const {
  std::string lines;
  ForEachNode(tree, [&](const TOutlineNodePlus& node) {
    lines.append(node.GetLevel() - 1, '\t');
    const std::string& written = node.GetWritten();
    lines += !utf8 ? node.GetText() : written.empty() ? AnsiToUtf8(node.GetText()) : written;
    lines += line_end_;
  });
  return lines;
}

}  // namespace quillbox::study
