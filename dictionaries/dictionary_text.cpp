#include "dictionaries/dictionary_text.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"

namespace quillbox {

std::string ToDictionaryText(std::string_view bytes) {
  constexpr std::string_view kUtf8Mark = "\xEF\xBB\xBF";
  if (bytes.starts_with(kUtf8Mark)) bytes.remove_prefix(kUtf8Mark.size());
  const std::string text = IsValidUtf8(bytes) ? Utf8ToAnsi(bytes) : std::string(bytes);
  TStringList lines;
  lines.SetTextStr(text);
  std::string result;
  for (int i = 0; i < lines.GetCount(); ++i)
    if (lines.Text(i).find_first_not_of(" \t") != std::string::npos) result += lines.Text(i) + "\r\n";
  return result;
}

std::string ConvertDictionaryFile(const std::string& name) {
  const std::string bytes = ReadFile(name);
  const std::string text = ToDictionaryText(bytes);
  if (text == bytes) return {};
  std::string original;
  if (std::count(text.begin(), text.end(), '?') > std::count(bytes.begin(), bytes.end(), '?')) {
    original = ChangeFileExt(name, ".UTF8");
    SaveFile(original, bytes);
  }
  SaveFile(name, text);
  return original;
}

}  // namespace quillbox
