#include "dictionaries/dictionary_text.h"

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"

namespace quillbox {

namespace {

std::string_view WithoutMark(std::string_view bytes) {
  constexpr std::string_view kUtf8Mark = "\xEF\xBB\xBF";
  return bytes.substr(bytes.starts_with(kUtf8Mark) ? kUtf8Mark.size() : 0);
}

}  // namespace

std::string ToDictionaryText(std::string_view bytes) {
  bytes = WithoutMark(bytes);
  std::string text = IsValidUtf8(bytes) ? Utf8ToAnsi(bytes) : std::string(bytes);
  std::erase(text, '\x1A');  // an old end mark: what stands behind it would be lost
  TStringList lines;
  lines.SetTextStr(text);
  std::string result;
  for (int i = 0; i < lines.GetCount(); ++i)
    if (lines.Text(i).find_first_not_of(" \t") != std::string::npos) result += lines.Text(i) + "\r\n";
  return result;
}

std::string ConvertDictionaryFile(const std::string& name) {
  const std::string bytes = ReadFile(name);
  // The user may have chosen any file, and this one is about to be written.
  if (bytes.find('\0') != std::string::npos)
    throw Exception("It is no plain text. Save it as text (UTF-8) in the program that made it.");
  const std::string text = ToDictionaryText(bytes);
  if (text == bytes) return {};
  const std::string original = name + ".original";
  SaveFile(original, bytes);
  SaveFile(name, text);
  const std::string_view plain = WithoutMark(bytes);
  const bool complete = !IsValidUtf8(plain) || AnsiToUtf8(Utf8ToAnsi(plain)) == plain;
  return complete ? std::string() : original;
}

}  // namespace quillbox
