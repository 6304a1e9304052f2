#include "engine/lemmatizer_rules.h"

namespace quillbox {
namespace {

constexpr int kFirstCode = 31;  // codes below stay as they are
constexpr int kCodes = 224;
constexpr int kTabCode = 254;
constexpr size_t kLongestValue = 255;

}  // namespace

LemmatizerRules ParseLemmatizerRules(std::string_view text) {
  LemmatizerRules rules;
  const bool scrambled = !text.empty() && text[0] != '[' && text[0] != '\r' && text[0] != '\n';
  size_t section = 0;
  for (int index = 0; !text.empty(); ++index) {
    const size_t end = text.find_first_of("\r\n");
    std::string line(text.substr(0, end));
    text.remove_prefix(end == text.npos ? text.size() : end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
    if (scrambled) line = UnscrambleRuleLine(line, index);
    if (line.starts_with('[')) {
      ++section;
    } else if (!line.empty() && section >= 1 && section <= rules.sections.size()) {
      rules.sections[section - 1].push_back(std::move(line));
    }
  }
  return rules;
}

bool SplitRuleLine(std::string_view line, std::string& key, std::string& value) {
  const size_t equals = line.find('=');
  if (equals == line.npos) return false;
  key = line.substr(0, equals);
  value = line.substr(equals + 1, kLongestValue);
  return true;
}

std::string ScrambleRuleLine(std::string_view line, int index) {
  std::string result(line);
  for (size_t i = 0; i < result.size(); ++i) {
    const int code = result[i] == '\t' ? kTabCode : static_cast<unsigned char>(result[i]);
    if (code < kFirstCode) continue;
    const int shift = static_cast<int>((static_cast<size_t>(index) + i + 1) % kCodes);
    result[i] = static_cast<char>((code - kFirstCode + shift) % kCodes + kFirstCode);
  }
  return result;
}

std::string UnscrambleRuleLine(std::string_view line, int index) {
  std::string result(line);
  for (size_t i = 0; i < result.size(); ++i) {
    const int code = static_cast<unsigned char>(result[i]);
    if (code < kFirstCode) continue;
    const int shift = static_cast<int>((static_cast<size_t>(index) + i + 1) % kCodes);
    const int plain = (code - kFirstCode + kCodes - shift) % kCodes + kFirstCode;
    result[i] = plain == kTabCode ? '\t' : static_cast<char>(plain);
  }
  return result;
}

}  // namespace quillbox
